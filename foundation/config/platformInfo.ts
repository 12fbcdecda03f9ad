// Tells whether the page runs in a browser or in the phone app, and on which kind of device.
import { nativeBridge } from '~/foundation/native/nativeBridge';

/** Tells whether the page runs in the phone app. */
export const isNativePlatform = (): boolean => nativeBridge().isNative;
/** Another name for `isNativePlatform`. */
export const isNativeApp = isNativePlatform;
export const isAndroid = (): boolean => nativeBridge().platform === 'android';
export const isIOS = (): boolean => nativeBridge().platform === 'ios';

/** Tells whether the browser's user agent names a phone or tablet. */
export const isMobileUserAgent = (): boolean =>
  typeof navigator !== 'undefined' && /iphone|ipad|ipod|android/i.test(navigator.userAgent);

export const isMobileDevice = (): boolean => isMobileUserAgent() || isNativePlatform();

/**
 * Tells whether the page may end without another event: phones and tablets can end a hidden page without 'pagehide', for
 * example after the user has locked them.
 */
export const canPageEndUnnoticed = (): boolean => document.hidden && isMobileDevice();

/** Returns the service's number for this kind of client. Requests send it as `from`. */
export function getPlatformCode(): 1 | 4 | 5 {
  if (isAndroid()) return 4;
  return isIOS() ? 5 : 1;
}
