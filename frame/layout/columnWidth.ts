// Calculates the width of the content column from the stored width, a drag, and the room for the panel beside it.

/**
 * The least width, in pixels, of the panels beside the column, such as the chat list. If the panels have less room, the
 * column becomes narrower, unless the user has chosen its width. If the column can't give up enough, the panels'
 * content moves to a drawer or menu.
 */
export const MIN_SIDEBAR_WIDTH = 250;
/** The default, the least and the greatest width of the content column, in pixels. */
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

/** Returns the stored width of the content column, limited to `bounds`. Returns null if no number is stored. */
export function readStoredWidth(text: string | null, bounds: ColumnBounds): number | null {
  const width = Number.parseInt(text ?? '', 10);
  return Number.isNaN(width) ? null : clampWidth(width, bounds);
}

/** Returns the column's width while the user drags an edge. `x` is the pointer's present position. */
export function calculateDraggedWidth(drag: ColumnDrag, x: number, bounds: ColumnBounds): number {
  const distance = drag.fromLeftEdge ? drag.startX - x : x - drag.startX;
  return clampWidth(Math.round(drag.startWidth + distance), bounds);
}

/**
 * Returns the greatest column width, up to the default, that leaves the panel beside it `MIN_SIDEBAR_WIDTH`. If the
 * column would be narrower than `minWidth`, returns the default width. `panelWidth` is the panel's width beside a column
 * of `columnWidth`. The column is centred, so the panel gets only half of the width that the column gives up.
 */
export function makeRoomForPanel(columnWidth: number, panelWidth: number, minWidth: number): number {
  const width = Math.floor(columnWidth - 2 * (MIN_SIDEBAR_WIDTH - panelWidth));
  return width < minWidth ? DEFAULT_COLUMN_WIDTH : Math.min(width, DEFAULT_COLUMN_WIDTH);
}
