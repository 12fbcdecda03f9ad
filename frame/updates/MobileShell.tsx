import type { ReactNode } from 'react';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';

const PhoneUpdates = lazyOverlay(() => import('./PhoneUpdates'));

/** Stands around every page. In a browser it adds nothing, not even a download. */
export function MobileShell({ children }: { children: ReactNode }) {
  return (
    <>
      {nativeBridge().isNative && <PhoneUpdates />}
      {children}
    </>
  );
}
