// The colour mode, light or dark. A cookie stores the mode for a year, so that the next visit starts with it.
import { type MantineColorSchemeManager, useMantineColorScheme } from '@mantine/core';
import { getCookie, setPreferenceCookie, THEME_COOKIE } from '~/foundation/config/cookieStore';
import { COLOR_MODE_COOKIE, COLOR_MODE_DAYS } from './colorModeScript';

/** These values are stored in cookies, so they must not change. */
export type ColorMode = 'light' | 'dark';

const systemMode = (): ColorMode => (window.matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light');

/** Lets Mantine read and store the colour mode in our cookie. */
export const colorModeManager: MantineColorSchemeManager = {
  get(fallback) {
    if (typeof document === 'undefined') return fallback;
    const stored = getCookie(COLOR_MODE_COOKIE);
    return stored === 'light' || stored === 'dark' ? stored : systemMode();
  },
  set: (mode) => setPreferenceCookie(COLOR_MODE_COOKIE, mode, COLOR_MODE_DAYS),
  clear() {},
  subscribe() {},
  unsubscribe() {},
};

/** Returns the colour mode and a function that switches between light and dark. */
export function useColorMode(): { colorMode: ColorMode; toggleColorMode: () => void } {
  const { colorScheme, setColorScheme } = useMantineColorScheme();
  const colorMode = colorScheme === 'dark' ? 'dark' : 'light';

  function toggleColorMode() {
    const next = colorMode === 'dark' ? 'light' : 'dark';
    setColorScheme(next);
    setPreferenceCookie(THEME_COOKIE, next);
  }

  return { colorMode, toggleColorMode };
}
