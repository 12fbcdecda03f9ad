/*
 * Checks that `buildAuthLink` encodes the e-mail, as in `+` to `%2B`, and that the campaign's `?`
 * becomes `&` after an e-mail.
 */
import { expect, test } from 'vitest';
import { buildAuthLink } from './authLinks';

test.each([
  ['', '', '/auth/sign-up'],
  ['', '?utm_source=a', '/auth/sign-up?utm_source=a'],
  ['a+b@c.de', '', '/auth/sign-up?email=a%2Bb%40c.de'],
  ['a&b@c.de', '?utm_source=a&connectBusiness=x', '/auth/sign-up?email=a%26b%40c.de&utm_source=a&connectBusiness=x'],
])('e-mail "%s" with campaign "%s" gives %s', (email, utmQuery, link) => {
  expect(buildAuthLink('/auth/sign-up', email, utmQuery)).toBe(link);
});
