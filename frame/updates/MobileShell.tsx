import type { ReactNode } from 'react';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';

const PhoneUpdates = lazyOverlay(() => import('./PhoneUpdates'));

/** Adds the updates of the phone app to every page. In a browser, it adds nothing and downloads nothing. */
export function MobileShell({ children }: { children: ReactNode }) {
  return (
    <>
      {nativeBridge().isNative && <PhoneUpdates />}
      {children}
    </>
  );
}
