/*
 * Checks that sizes get a common or exact ratio name, and that unusable texts give undefined.
 */
import { expect, test } from 'vitest';
import { approximateAspectRatio, parseAspectRatio } from './aspectRatio';

// 100 × 70 lies 0.029 from 7:5, beyond the tolerance of 0.02, so the exact ratio is returned.
test.each([
  [512, 512, '1:1'],
  [800, 450, '16:9'],
  [640, 427, '3:2'],
  [140, 99, '7:5'],
  [100, 70, '10:7'],
  [100, 30, '10:3'],
])('%i × %i is called %s', (width, height, name) => expect(approximateAspectRatio(width, height)).toBe(name));

test.each(['auto', 'null', '0:5', '', undefined])('%s is no aspect ratio', (text) =>
  expect(parseAspectRatio(text)).toBeUndefined(),
);
