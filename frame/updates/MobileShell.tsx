import type { ReactNode } from 'react';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';

const PhoneUpdates = lazyOverlay(() => import('./PhoneUpdates'));

/** In the phone app, checks on every page for a new version of the app. In a browser, adds and downloads nothing. */
export function MobileShell({ children }: { children: ReactNode }) {
  return (
    <>
      {nativeBridge().isNative && <PhoneUpdates />}
      {children}
    </>
  );
}
