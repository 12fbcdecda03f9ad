// Reads and writes cookies.
const DAY_MS = 86_400_000;
const LIFETIME_DAYS = 7300;

export const LANG_COOKIE = 'lang';
export const THEME_COOKIE = 'theme';

/** Returns the date that is `days` days from now, in the format of a cookie's `expires`. */
export const cookieExpiryDate = (days = LIFETIME_DAYS): string => new Date(Date.now() + days * DAY_MS).toUTCString();

export function setCookie(name: string, value: string, days?: number, more = ''): void {
  writeCookie(`${name}=${value}; expires=${cookieExpiryDate(days)}; path=/${more}`);
}

/**
 * Sets a cookie for the language or the colour mode. Only while our page is in a frame of another site, the cookie gets
 * `SameSite=None`, because browsers keep no other cookie there. They send such a cookie with requests from any site, so
 * never store a session like this.
 */
export function setPreferenceCookie(name: string, value: string, days?: number): void {
  const isFramed = window !== window.top && window.isSecureContext;
  setCookie(name, value, days, isFramed ? '; SameSite=None; Secure' : '');
}

const pageCookies = (): string => (typeof document === 'undefined' ? '' : document.cookie);

export function getCookie(name: string, cookies = pageCookies()): string | null {
  const start = `${name}=`;
  const cookie = cookies
    .split(';')
    .map((entry) => entry.trim())
    .find((entry) => entry.startsWith(start));
  return cookie === undefined ? null : cookie.slice(start.length);
}

export function deleteCookie(name: string): void {
  writeCookie(`${name}=; Max-Age=0; path=/`);
}

function writeCookie(text: string): void {
  // biome-ignore lint/suspicious/noDocumentCookie: the session must be stored at once; `cookieStore` is asynchronous
  document.cookie = text;
}

/**
 * Finds the colour mode in `cookies`, a text such as "theme=dark; lang=en". Returns undefined if the text contains no
 * colour mode, or if no text is given. Unlike `getCookie`, never reads the page's own cookies.
 */
export const getThemeCookie = (cookies?: string): string | undefined =>
  (cookies && getCookie(THEME_COOKIE, cookies)) || undefined;
