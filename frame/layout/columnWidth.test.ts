/*
 * Checks the calculations of the column's width with tables of numbers, without rendering
 * anything.
 */
import { expect, test } from 'vitest';
import { calculateDraggedWidth, makeRoomForPanel, readStoredWidth } from './columnWidth';

const bounds = { min: 560, max: 2000 };

test.each([
  ['920', 920],
  ['3000', 2000],
  ['100', 560],
  [null, null],
  ['', null],
  ['wide', null],
])('the stored width %j is read as %j', (text, width) => {
  expect(readStoredWidth(text, bounds)).toBe(width);
});

// Each drag starts at a width of 850. The left edge counts in reverse: from 300 to 200 adds 100
// and gives 950. The last two rows go past the bounds and are clamped.
test.each([
  { edge: 'right', from: 1000, to: 1100, width: 950 },
  { edge: 'right', from: 1000, to: 900, width: 750 },
  { edge: 'left', from: 300, to: 200, width: 950 },
  { edge: 'left', from: 300, to: 400, width: 750 },
  { edge: 'right', from: 1000, to: 9000, width: 2000 },
  { edge: 'left', from: 300, to: 1300, width: 560 },
])('dragging the $edge edge from $from to $to makes the column $width wide', ({ edge, from, to, width }) => {
  const drag = { startWidth: 850, startX: from, fromLeftEdge: edge === 'left' };
  expect(calculateDraggedWidth(drag, to, bounds)).toBe(width);
});

test.each([
  { window: 1440, column: 850 },
  { window: 1301, column: 721 },
  { window: 1300, column: 720 },
  { window: 1140, column: 560 },
  { window: 1139, column: 850 },
  { window: 900, column: 850 },
])('in a window of $window px the column is $column px wide, whatever its width was before', ({ window, column }) => {
  // Two equal panels share what the column and 80 px leave over. With a window of 1301 and a
  // column of 850, a panel gets 185.5, so the column shrinks by 2 × 64.5 to 721.
  const measurePanel = (columnWidth: number) => Math.max(0, (window - columnWidth - 80) / 2);
  // The starting width must not matter, or repeated resizing would make the column drift.
  const widths = [850, 700, 560].map((before) => makeRoomForPanel(before, measurePanel(before), 560));
  expect(widths).toEqual([column, column, column]);
});
