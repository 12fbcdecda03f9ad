/*
 * Checks on plain lists of names which buttons remain below a picture, in what order, and how wide
 * they are. One list belongs to a sheet of four pictures, the other to a single chosen picture.
 */
import { expect, test } from 'vitest';
import { columnSpanOf, hasUpscaleButtons, midjourneyButtons } from './midjourneyButtons';

test('a sheet of four pictures offers two rows of four buttons', () => {
  const buttons = midjourneyButtons(['V1', 'V2', 'V3', 'V4', '🔄', 'U1', 'U2', 'U3', 'U4']);
  expect(buttons).toEqual(['U1', 'U2', 'U3', 'U4', 'V1', 'V2', 'V3', 'V4']);
  expect(buttons.map(columnSpanOf)).toEqual(Array(8).fill(1));
  expect(hasUpscaleButtons(buttons)).toBe(true);
});

test('a chosen picture offers changes, zooms and directions, each kind in rows of its own', () => {
  const offered = ['⬅️', '➡️', '⬆️', '⬇️', 'edit_photo', '🔍 Zoom Out 2x', '🔍 Zoom Out 1.5x', 'animate_photo'];
  const buttons = midjourneyButtons([
    ...offered,
    '🪄 Vary (Strong)',
    '🪄 Vary (Subtle)',
    '↔️ Make Square',
    'repeat',
    '',
  ]);
  // Sorting is stable, so "2x" stays before "1.5x" as offered. "↔️" is not among the known arrows,
  // which puts "Make Square" last and at full width.
  expect(buttons.map((button) => [button, columnSpanOf(button)])).toEqual([
    ['🪄 Vary (Strong)', 4],
    ['🪄 Vary (Subtle)', 4],
    ['🔍 Zoom Out 2x', 2],
    ['🔍 Zoom Out 1.5x', 2],
    ['⬅️', 1],
    ['➡️', 1],
    ['⬆️', 1],
    ['⬇️', 1],
    ['↔️ Make Square', 4],
  ]);
  expect(hasUpscaleButtons(buttons)).toBe(false);
});
