// All code uses the functions of the phone app through `nativeBridge`. Browsers get the same interface, but
// there only the preferences work.
import { browserBridge } from './browserBridge';
import { phoneBridge } from './phoneBridge';
import type { NativeBridge } from './types';

export type { NativeBridge, NativePlatform } from './types';

declare global {
  interface Window {
    /** The phone app sets this before any script of the page runs. */
    Capacitor?: { isNativePlatform?: () => boolean; getPlatform?: () => string };
  }
}

function detectBridge(): NativeBridge {
  const host = typeof window === 'undefined' ? undefined : window.Capacitor;
  // Only builds for the phone set VITE_SITE_URL. Because of this check, builds for the web don't contain the code of
  // `phoneBridge`.
  if (!import.meta.env.VITE_SITE_URL || !host?.isNativePlatform?.()) return browserBridge;
  return phoneBridge(host.getPlatform?.() === 'ios' ? 'ios' : 'android');
}

let bridge = detectBridge();

/** Returns the functions of the phone app. In a browser, only the preferences work. */
export const nativeBridge = (): NativeBridge => bridge;

/** Replaces the bridge in tests. */
export function setNativeBridge(replacement: NativeBridge): void {
  bridge = replacement;
}
