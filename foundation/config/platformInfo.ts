// Tells whether the page runs in a browser or in the phone app, and on which kind of device.
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { hasCoarsePointer, isScreenKeyboardLikely } from './screenKeyboard';

/** Tells whether the page runs in the phone app. */
export const isNativePlatform = (): boolean => nativeBridge().isNative;
/** Another name for `isNativePlatform`. */
export const isNativeApp = isNativePlatform;
export const isAndroid = (): boolean => nativeBridge().platform === 'android';
export const isIOS = (): boolean => nativeBridge().platform === 'ios';

/**
 * Tells whether the browser's user agent names a phone or tablet. Layouts depend on it. It is false on iPads and large
 * Android tablets, whose browsers pretend to run on a computer.
 */
export const isMobileUserAgent = (): boolean =>
  typeof navigator !== 'undefined' && /iphone|ipad|ipod|android/i.test(navigator.userAgent);

/**
 * Tells whether the user types on the screen. A focused text field then opens the keyboard, which covers a part of the
 * page, and Enter starts a new line. On a tablet with a real keyboard, this is false after the first key press.
 */
export const isMobileDevice = (): boolean => isMobileUserAgent() || isNativePlatform() || isScreenKeyboardLikely();

/**
 * Tells whether the page may end without another event: phones and tablets can end a hidden page without 'pagehide', for
 * example after the user has locked them. A tablet does so with a real keyboard, too.
 */
export const canPageEndUnnoticed = (): boolean => document.hidden && (isMobileDevice() || hasCoarsePointer());

/** Returns the service's number for this kind of client. Requests send it as `from`. */
export function getPlatformCode(): 1 | 4 | 5 {
  if (isAndroid()) return 4;
  return isIOS() ? 5 : 1;
}
