import { expect, test } from 'vitest';
import { calculateDraggedWidth, narrowForPanel, readStoredWidth } from './columnWidth';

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
  { window: 1440, steps: [850] },
  { window: 1300, steps: [850, 785, 753, 737, 729, 725, 723, 722, 721] },
  { window: 900, steps: [850, 600, 560, 850] },
])('in a window of $window px the column makes room for the panel in the steps $steps', ({ window, steps }) => {
  const tried: number[] = [];
  const measurePanel = (columnWidth: number) => {
    tried.push(columnWidth);
    return Math.max(0, Math.round((window - columnWidth - 80) / 2));
  };
  const width = narrowForPanel(850, measurePanel, 250, 560);
  expect(width).toBe(steps.at(-1));
  expect(new Set([...tried, width])).toEqual(new Set(steps));
});
