/*
 * Encodes bytes of a known pattern as base64 with line breaks, and checks that `decodeBase64`
 * returns exactly the same bytes.
 */
import { expect, it } from 'vitest';
import { decodeBase64 } from './base64';

it('decodes text that is longer than one piece and has line breaks, as Android sends it', () => {
  const bytes = Buffer.alloc(2_000_003, 0);
  for (let index = 0; index < bytes.length; index++) bytes[index] = (index * 31) % 251;
  // The first piece of 1,048,576 characters contains 13,617 line breaks. That leaves 1,034,959
  // characters, so three wait for the next piece.
  const lines = bytes.toString('base64').replace(/.{76}/g, '$&\n');

  expect(bytes.equals(decodeBase64(`${lines}\n`))).toBe(true);
});
