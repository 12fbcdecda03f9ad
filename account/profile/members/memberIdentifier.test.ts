/*
 * Checks which texts `isEmailOrTelegram` accepts.
 */
import { expect, test } from 'vitest';
import { isEmailOrTelegram } from './memberIdentifier';

// `adal` has four characters, one too few for a Telegram name, and 33 are one too many. Spaces are
// tolerated only around the text.
test.each([
  ['ada@tavrin.example', true],
  ["o'neil+work@mail.tavrin.example", true],
  ['ada@localhost', true],
  [' ada@tavrin.example ', true],
  ['ada @tavrin.example', false],
  ['ada@-tavrin.example', false],
  ['ada@', false],
  ['@ada_l', true],
  ['ada_l', true],
  ['adal', false],
  ['ada-lovelace', false],
  [`@${'a'.repeat(33)}`, false],
])('%j may be invited: %j', (text, isAccepted) => {
  expect(isEmailOrTelegram(text)).toBe(isAccepted);
});
