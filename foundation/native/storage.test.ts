// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { createPageStorage } from './storage';

/**
 * Throws as soon as the storage is asked for, before any of its methods is called.
 */
const forbidden = () => {
  throw new DOMException('The operation is insecure.', 'SecurityError');
};
/**
 * Still holds an earlier value, so `getItem` must prefer the value kept in memory.
 */
const full = () =>
  ({
    getItem: () => 'old',
    setItem: () => {
      throw new DOMException('No room', 'QuotaExceededError');
    },
    removeItem: () => {},
  }) as unknown as Storage;

test.each([
  ['available', () => localStorage],
  ['forbidden', forbidden],
  ['full', full],
])('when the browser storage is %s, the last written value can be read', (_, browserStorage) => {
  const storage = createPageStorage(browserStorage);
  storage.setItem('one', 'first');
  storage.setItem('one', 'second');
  expect(storage.getItem('one')).toBe('second');
  expect(storage.keys()).toContain('one');
  // 'second' isn't JSON, so `readJson` logs an error and deletes the entry.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(storage.readJson('one')).toBeNull();
  storage.removeItem('one');
  // The full storage's `removeItem` does nothing, so 'old' shows again once memory is empty.
  expect(storage.getItem('one')).toBe(browserStorage === full ? 'old' : null);
});
