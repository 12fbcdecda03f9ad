/** Below this the content column narrows and the news moves to a drawer. */
export const MIN_SIDEBAR_WIDTH = 250;
// How wide the content column is: what was stored, what a drag asks for, what the panel beside it needs.

export const DEFAULT_COLUMN_WIDTH = 850;
export const MIN_COLUMN_WIDTH = 560;
export const MAX_COLUMN_WIDTH = 2000;

interface ColumnBounds {
  min: number;
  max: number;
}

interface ColumnDrag {
  startWidth: number;
  startX: number;
  fromLeftEdge: boolean;
}

const clampWidth = (width: number, { min, max }: ColumnBounds) => Math.min(Math.max(width, min), max);

/** Null when nothing usable is stored: the column then chooses its width itself. */
export function readStoredWidth(text: string | null, bounds: ColumnBounds): number | null {
  const width = Number.parseInt(text ?? '', 10);
  return Number.isNaN(width) ? null : clampWidth(width, bounds);
}

export function calculateDraggedWidth(drag: ColumnDrag, x: number, bounds: ColumnBounds): number {
  const distance = drag.fromLeftEdge ? drag.startX - x : x - drag.startX;
  return clampWidth(Math.round(drag.startWidth + distance), bounds);
}

/**
 * The width from which the panel beside the column has at least `minPanelWidth`. Where even the smallest column leaves
 * less, the column gives up nothing. It stands in the middle, so giving up the whole shortfall widens the panel by half
 * of it: this takes several steps.
 */
export function narrowForPanel(
  width: number,
  measurePanel: (columnWidth: number) => number,
  minPanelWidth: number,
  minWidth: number,
): number {
  let narrowed = width;
  while (true) {
    const shortfall = minPanelWidth - measurePanel(narrowed);
    if (shortfall <= 0) return narrowed;
    if (narrowed === minWidth) return width;
    narrowed = Math.max(narrowed - shortfall, minWidth);
  }
}
