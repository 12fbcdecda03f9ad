// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { deleteCookie, getCookie, getThemeCookie, setCookie } from './cookieStore';

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('a cookie expires after 7300 days by default', () => {
  // With the clock fixed, the dates are exact: 7300 days are 20 times 365, and five leap days
  // before 2045 move the end back to 27 December 2044.
  vi.useFakeTimers({ now: Date.UTC(2025, 0, 1) });
  // Reading `document.cookie` gives only names and values, so the expiry can be checked only in
  // the text passed to the setter.
  const written = vi.spyOn(document, 'cookie', 'set');
  setCookie('lang', 'en');
  setCookie('lang', 'en', 1);
  expect(written.mock.calls.flat()).toEqual([
    'lang=en; expires=Tue, 27 Dec 2044 00:00:00 GMT; path=/',
    'lang=en; expires=Thu, 02 Jan 2025 00:00:00 GMT; path=/',
  ]);
});

test('cookies can be read until they are deleted', () => {
  setCookie('theme', 'dark');
  setCookie('token', 'a=b==');
  expect(getCookie('token')).toBe('a=b==');
  // "theme=dark" contains "heme=", so a search not tied to the start of an entry would return
  // "dark".
  expect(getCookie('heme')).toBeNull();
  expect(getThemeCookie()).toBeUndefined();
  expect(getThemeCookie('token=x; theme=light')).toBe('light');
  deleteCookie('token');
  expect(getCookie('token')).toBeNull();
});
