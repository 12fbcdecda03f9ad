/*
 * Checks 50 generated passwords for their format, and for repeats by comparing the size of a
 * `Set`.
 */
import { expect, test } from 'vitest';
import { createRandomPassword } from './createRandomPassword';

test('a password is long, has only letters and digits, and is always different', () => {
  const passwords = Array.from({ length: 50 }, createRandomPassword);
  for (const password of passwords) expect(password).toMatch(/^[A-Za-z0-9]{16}$/);
  expect(new Set(passwords).size).toBe(passwords.length);
});
