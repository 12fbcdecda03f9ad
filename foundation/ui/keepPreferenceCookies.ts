// Keeps the language and the colour mode in Safari, which deletes a cookie seven days after a script has written it.
import { getCookie, LANG_COOKIE, setPreferenceCookie, THEME_COOKIE } from '~/foundation/config/cookieStore';
import { COLOR_MODE_COOKIE, COLOR_MODE_DAYS } from './colors/colorModeScript';

/** Reads each cookie again, because another browser tab may have changed it. */
function renewCookie(name: string, days?: number): void {
  const value = getCookie(name);
  if (value) setPreferenceCookie(name, value, days);
}

function renewCookies(): void {
  renewCookie(LANG_COOKIE);
  renewCookie(THEME_COOKIE);
  renewCookie(COLOR_MODE_COOKIE, COLOR_MODE_DAYS);
}

/**
 * Writes the cookies again now, and each time the user returns to the page. Only in Safari and the other browsers on
 * iPhones: in Chrome, a cookie that was written in a frame of another site would no longer be available there.
 */
export function keepPreferenceCookies(): void {
  if (!navigator.vendor.startsWith('Apple')) return;
  renewCookies();
  window.addEventListener('focus', renewCookies);
}
