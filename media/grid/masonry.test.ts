/*
 * Checks the grid's arithmetic: the number of columns for a width, the column of each entry, and
 * the pixel positions that follow from both.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { getGalleryColumnCount } from '../galleryLayout';
import type { GridEntry } from '../types';
import { layOutMasonry, placeInColumns, relativeHeight } from './masonry';

afterEach(() => vi.unstubAllGlobals());

// A width equal to a breakpoint still gets the smaller number of columns.
test.each([
  [1201, 4],
  [1200, 3],
  [301, 3],
  [300, 2],
])('a content width of %d px gives %d columns', (width, columns) => {
  expect(getGalleryColumnCount(width)).toBe(columns);
});

test('a phone has two columns, however wide its screen claims to be', () => {
  vi.stubGlobal('navigator', { userAgent: 'Mozilla/5.0 (Linux; Android 15)' });
  expect(getGalleryColumnCount(2000)).toBe(2);
});

// The heights are about 1, 1.78, 0.56, 1 and 1. The fourth entry joins column 2, which then
// reaches 1.56, so the fifth goes to column 0.
test('each entry goes into the shortest column, or into the leftmost of equal ones', () => {
  const ratios = ['1:1', '9:16', '16:9', '1:1', '1:1'];
  expect(
    placeInColumns(
      ratios.map((ratio) => relativeHeight(ratio) ?? 1),
      3,
    ),
  ).toEqual([0, 1, 2, 2, 0]);
});

test('cards fill the width, and a picture with an unknown aspect ratio gets its height once it has loaded', () => {
  const entries: GridEntry[] = [
    { id: 1, mediaType: 'image', aspectRatio: '2:1' },
    { id: 1, mediaType: 'video' },
    { id: 'new', isProcessing: true, modelName: 'Flux' },
  ];
  // Each column is (210 - 10) / 2 = 100 wide.
  const place = (measured: Map<string, number>) =>
    layOutMasonry({ entries, columns: [0, 1, 0], columnCount: 2, gap: 10, width: 210, measured });

  expect(place(new Map()).cards.map(({ left, top, height }) => [left, top, height])).toEqual([
    [0, 0, 50],
    [110, 0, 100],
    [0, 60, 100],
  ]);
  // The key includes the media type, so the picture with the same id keeps its height.
  expect(place(new Map([['video-1', 3]]))).toMatchObject({ height: 300, cards: [{}, { height: 300 }, {}] });
});
