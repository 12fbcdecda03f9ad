// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { deleteCookie, getCookie, setCookie } from '~/foundation/config/cookieStore';
import { colorModeManager, useColorMode } from './colorMode';
import { COLOR_MODE_COOKIE, colorModeScript } from './colorModeScript';

const root = document.documentElement;
const shownMode = () => root.getAttribute('data-mantine-color-scheme');
/**
 * The Function constructor runs the string in the global scope, like a script element, so it sees
 * this document's cookies and the stubbed matchMedia.
 */
const runHeadScript = () => new Function(colorModeScript)();

function setSystemMode(mode: 'light' | 'dark') {
  // The stub ignores the query, so each media query gets the same answer, not only the one about
  // dark mode.
  vi.stubGlobal('matchMedia', () => ({
    matches: mode === 'dark',
    addEventListener() {},
    removeEventListener() {},
  }));
}

// The tests share one document, and a cookie left by one of them would count as the stored mode in
// the next.
beforeEach(() => {
  deleteCookie(COLOR_MODE_COOKIE);
  deleteCookie('theme');
  root.removeAttribute('data-mantine-color-scheme');
});

test('the first visit uses the mode of the system, and later visits keep that mode when the system changes', () => {
  setSystemMode('dark');
  runHeadScript();
  // The first run has stored 'dark' in the cookie, so the second one must not ask the system,
  // which now says 'light'.
  setSystemMode('light');
  runHeadScript();
  expect(shownMode()).toBe('dark');
});

test('the stored mode of the last visit has priority over the mode of the system', () => {
  setSystemMode('dark');
  setCookie(COLOR_MODE_COOKIE, 'light');
  runHeadScript();
  expect(shownMode()).toBe('light');
});

test('the toggle changes the mode of the page and stores it', () => {
  setSystemMode('light');
  const { result } = renderHook(useColorMode, {
    wrapper: ({ children }) => <MantineProvider colorSchemeManager={colorModeManager}>{children}</MantineProvider>,
  });
  act(() => result.current.toggleColorMode());

  expect(result.current.colorMode).toBe('dark');
  expect(shownMode()).toBe('dark');
  // Mantine writes the first cookie through `colorModeManager.set`, and `toggleColorMode` writes
  // the second one itself.
  expect([getCookie(COLOR_MODE_COOKIE), getCookie('theme')]).toEqual(['dark', 'dark']);
});
