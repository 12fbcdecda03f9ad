// Shows pictures, films and pictures in progress in a masonry grid, even thousands of them. The parent component
// handles all clicks and loads further pages.
import { useCallback, useEffect, useMemo, useState } from 'react';
import { useIsMobile, useIsNarrow } from '~/foundation/ui/screen';
import { useLayout } from '~/frame/layout/layoutContext';
import { GALLERY_LAYOUT, getGalleryColumnCount } from '../galleryLayout';
import { isProcessing, keyOfEntry } from '../gridEntry';
import type { GalleryItem, GridEntry } from '../types';
import { GridSkeleton } from './GridSkeleton';
import { type CardActions, MediaCard } from './MediaCard';
import { layOutMasonry, placeInColumns, relativeHeight } from './masonry';
import { ProcessingCard } from './ProcessingCard';
import { WindowedCards } from './WindowedCards';

interface MediaMasonryGridProps extends CardActions {
  /** The grid shows the items in this order. */
  items: readonly GridEntry[];
  /** Shows the outline of a grid in place of the items. */
  isLoading?: boolean;
  onImageClick?: (item: GalleryItem) => void;
  label?: string;
}

/** Shows pictures, films and pictures in progress in columns of the same width. */
export function MediaMasonryGrid({ items, isLoading = false, onImageClick, label, ...actions }: MediaMasonryGridProps) {
  const { isResizing } = useLayout();
  const { isMobile } = useIsMobile();
  const isNarrow = useIsNarrow();
  const gap = isNarrow ? 8 : 16;
  const columnCount = useColumnCount();
  const [measured, setMeasured] = useState<ReadonlyMap<string, number>>(new Map());

  const columns = useMemo(() => {
    const heights = items.map(({ aspectRatio }) => relativeHeight(aspectRatio) ?? 1);
    return placeInColumns(heights, columnCount);
  }, [items, columnCount]);

  const place = useCallback(
    (width: number) => layOutMasonry({ entries: items, columns, columnCount, gap, width, measured }),
    [items, columns, columnCount, gap, measured],
  );

  if (isLoading) return <GridSkeleton columnCount={columnCount} gap={gap} />;
  return (
    <WindowedCards place={place} isMovementInstant={isResizing} label={label} testId="media_grid">
      {(entry) =>
        isProcessing(entry) ? (
          <ProcessingCard item={entry} />
        ) : (
          <MediaCard
            item={entry}
            isMobile={isMobile}
            onOpen={onImageClick}
            onMeasure={
              relativeHeight(entry.aspectRatio) === undefined
                ? (height) => setMeasured((present) => new Map(present).set(keyOfEntry(entry), height))
                : undefined
            }
            {...actions}
          />
        )
      }
    </WindowedCards>
  );
}

/**
 * Returns the number of columns for the width of the content. Waits until the width has been stable for a moment, so
 * that the grid isn't rebuilt while the user drags the edge of the page's content.
 */
function useColumnCount(): number {
  const { layoutWidth, isResizing } = useLayout();
  const [columnCount, setColumnCount] = useState(() => getGalleryColumnCount(layoutWidth));

  useEffect(() => {
    if (isResizing) return;
    const next = getGalleryColumnCount(layoutWidth);
    const timer = setTimeout(() => setColumnCount(next), GALLERY_LAYOUT.RESIZE_DEBOUNCE_MS);
    return () => clearTimeout(timer);
  }, [layoutWidth, isResizing]);

  return columnCount;
}
