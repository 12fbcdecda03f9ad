/*
 * Checks which type wins when the detected and the stored one differ, and that the next start
 * would read the same result.
 */
import { expect, test } from 'vitest';
import { type AppType, resolveAppType } from './appType';

test.each<[AppType, AppType | null, AppType]>([
  ['web', null, 'web'],
  ['web', 'pwa', 'pwa'],
  ['pwa', 'web', 'pwa'],
  ['webapp', 'web', 'webapp'],
  ['web', 'webapp', 'web'],
])('detected %s, stored %s: the result is %s', (detected, stored, settled) => {
  const written: string[] = [];
  const storage = { getItem: () => stored, setItem: (_: string, value: string) => void written.push(value) };
  expect(resolveAppType(detected, storage)).toBe(settled);
  // A stored "pwa" that stays isn't written again, so the stored value counts then.
  expect(written.at(-1) ?? stored).toBe(settled);
});
