import type { ReactNode } from 'react';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';

const PhoneUpdates = lazyOverlay(() => import('./PhoneUpdates'));

/** Shows the page. In the phone app, also checks for a new version of the app, and offers it to the user. */
export function MobileShell({ children }: { children: ReactNode }) {
  return (
    <>
      {nativeBridge().isNative && <PhoneUpdates />}
      {children}
    </>
  );
}
