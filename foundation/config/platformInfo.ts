// Where the page runs: in a browser, or inside the phone application.
import { nativeBridge } from '~/foundation/native/nativeBridge';

export const isNativePlatform = (): boolean => nativeBridge().isNative;
export const isNativeApp = isNativePlatform;
export const isAndroid = (): boolean => nativeBridge().platform === 'android';
export const isIOS = (): boolean => nativeBridge().platform === 'ios';

export const isMobileUserAgent = (): boolean =>
  typeof navigator !== 'undefined' && /iphone|ipad|ipod|android/i.test(navigator.userAgent);

export const isMobileDevice = (): boolean => isMobileUserAgent() || isNativePlatform();

/** The number by which the service knows the kind of client, sent as `from`. */
export function getPlatformCode(): 1 | 4 | 5 {
  if (isAndroid()) return 4;
  return isIOS() ? 5 : 1;
}
