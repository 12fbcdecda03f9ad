const DAY_MS = 86_400_000;
const LIFETIME_DAYS = 7300;

export const LANG_COOKIE = 'lang';
export const THEME_COOKIE = 'theme';

/** In the form that a cookie takes. */
export const cookieExpiryDate = (days = LIFETIME_DAYS): string => new Date(Date.now() + days * DAY_MS).toUTCString();

export function setCookie(name: string, value: string, days?: number, more = ''): void {
  writeCookie(`${name}=${value}; expires=${cookieExpiryDate(days)}; path=/${more}`);
}

/**
 * Kept in another site's frame, too. That takes a cookie which any site can have sent along: harmless for a language, but
 * never for a session.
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
  // biome-ignore lint/suspicious/noDocumentCookie: the session must be in place at once, and the newer interface is asynchronous
  document.cookie = text;
}

/** The colour mode in a request's cookies. The page's own cookies are not asked. */
export const getThemeCookie = (cookies?: string): string | undefined =>
  (cookies && getCookie(THEME_COOKIE, cookies)) || undefined;
