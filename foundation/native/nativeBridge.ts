// The one door to the phone application that may host these pages. In a browser the same door is there,
// but only the preferences behind it work.
import { browserBridge } from './browserBridge';
import { phoneBridge } from './phoneBridge';
import type { NativeBridge } from './types';

export type { NativeBridge, NativePlatform } from './types';

declare global {
  interface Window {
    /** Put there by the phone application before any script of the page runs. */
    Capacitor?: { isNativePlatform?: () => boolean; getPlatform?: () => string };
  }
}

function detectBridge(): NativeBridge {
  const host = typeof window === 'undefined' ? undefined : window.Capacitor;
  // Only the phone application's build names a site, and no other has to carry the phone's side.
  if (!import.meta.env.VITE_SITE_URL || !host?.isNativePlatform?.()) return browserBridge;
  return phoneBridge(host.getPlatform?.() === 'ios' ? 'ios' : 'android');
}

let bridge = detectBridge();

export const nativeBridge = (): NativeBridge => bridge;

/** Lets a test stand in for the phone. */
export function setNativeBridge(replacement: NativeBridge): void {
  bridge = replacement;
}
