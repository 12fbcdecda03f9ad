// Places the entries of a masonry grid: all columns have the same width, and each entry goes into the shortest one.
import { parseAspectRatio } from '../aspectRatio';
import { keyOfEntry } from '../gridEntry';
import type { GridEntry } from '../types';
import type { PlacedCard, Placement } from './WindowedCards';

/** Returns the height for a width of 1, or undefined if the aspect ratio is unknown. */
export function relativeHeight(aspectRatio: string | undefined): number | undefined {
  const ratio = parseAspectRatio(aspectRatio);
  return ratio && 1 / ratio;
}

/** Returns the column of each entry, in the order of the entries. */
export function placeInColumns(heights: readonly number[], columnCount: number): number[] {
  const filled = Array.from({ length: columnCount }, () => 0);
  return heights.map((height) => {
    const column = filled.indexOf(Math.min(...filled));
    filled[column] = (filled[column] ?? 0) + height;
    return column;
  });
}

interface MasonryOptions {
  entries: readonly GridEntry[];
  /** The result of `placeInColumns`. */
  columns: readonly number[];
  columnCount: number;
  gap: number;
  width: number;
  /** The relative heights of loaded pictures for which the service has sent no aspect ratio. */
  measured: ReadonlyMap<string, number>;
}

/** Returns the position and size of each card in a masonry grid, and the height of the grid. */
export function layOutMasonry({ entries, columns, columnCount, gap, width, measured }: MasonryOptions) {
  const columnWidth = Math.max(0, (width - gap * (columnCount - 1)) / columnCount);
  const bottoms = Array.from({ length: columnCount }, () => 0);
  const cards = entries.map((entry, index): PlacedCard<GridEntry> => {
    const column = columns[index] ?? 0;
    const key = keyOfEntry(entry);
    const height = columnWidth * (relativeHeight(entry.aspectRatio) ?? measured.get(key) ?? 1);
    const top = bottoms[column] ?? 0;
    bottoms[column] = top + height + gap;
    return { key, item: entry, left: column * (columnWidth + gap), top, width: columnWidth, height };
  });
  return { cards, height: Math.max(0, Math.max(...bottoms) - gap) } satisfies Placement<GridEntry>;
}
