/*
 * Checks `parseRequestLimit` with a table of typed texts and remaining request counts, including
 * digits from several scripts mixed in one number.
 */
import { expect, test } from 'vitest';
import { parseRequestLimit } from './businessLimit';

// With 1500 left, 2000 is lowered to 1500. With 0 or -3 left, 20 stays 20.
test.each([
  { text: '', left: 1500, limit: null },
  { text: '0', left: 1500, limit: 0 },
  { text: '2000', left: 1500, limit: 1500 },
  { text: '2000', left: null, limit: 2000 },
  { text: '2000', left: undefined, limit: 2000 },
  { text: '20', left: 0, limit: 20 },
  { text: '20', left: -3, limit: 20 },
  { text: '١২३۴', left: 1500, limit: 1234 },
  { text: '٠٩۰۹०९০৯', left: null, limit: 9090909 },
  { text: '12a', left: 1500, limit: undefined },
  { text: '-5', left: 1500, limit: undefined },
  { text: '1.5', left: 1500, limit: undefined },
])('"$text" with $left requests left is read as $limit', ({ text, left, limit }) => {
  // `toBe` keeps null (no limit) apart from undefined (not a number).
  expect(parseRequestLimit(text, left)).toBe(limit);
});
