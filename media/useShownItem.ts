// Keeps the item that a viewer shows, and lets the user go to the previous and the next one. If the list has more
// pages, the user can also go on from the last loaded item.
import { useState } from 'react';
import { useIsAvailable } from './deleteMedia';
import { keyOfEntry } from './gridEntry';
import type { GalleryItem } from './types';

interface ListOptions {
  hasMore?: boolean;
  isLoading?: boolean;
  loadMore?: () => unknown;
  /**
   * True in the gallery. There, the last item leads to the first one, and when the user deletes the shown item, the
   * viewer shows the one before it. Elsewhere, the viewer closes after a deletion.
   */
  isCircular?: boolean;
}

interface Place {
  key: string;
  index: number;
  /** The list in which the item has this index. */
  items: readonly GalleryItem[];
  /**
   * The user has gone on from the last item. The next one is shown when it arrives, unless the user opens another item
   * or closes the viewer before.
   */
  isNextAwaited?: boolean;
}

const placeOf = (items: readonly GalleryItem[], item: GalleryItem | undefined): Place | null =>
  item ? { key: keyOfEntry(item), index: items.indexOf(item), items } : null;

/** Returns the picture or film that a viewer shows, and the functions that open, change and close it. */
export function useShownItem(items: readonly GalleryItem[], options: ListOptions = {}) {
  const { hasMore = false, isLoading = false, loadMore, isCircular = false } = options;
  const [place, setPlace] = useState<Place | null>(null);
  const indexOf = (key: string) => items.findIndex((item) => keyOfEntry(item) === key);
  const index = place ? indexOf(place.key) : -1;
  const shownItem = items[index];
  const hasFurther = hasMore && !shownItem?.isSample;
  // The steps leave out deleted items, which stay in the list until all of them leave together.
  const isAvailable = useIsAvailable();
  const previous =
    items.slice(0, Math.max(0, index)).findLast(isAvailable) ?? (isCircular ? items.findLast(isAvailable) : undefined);
  const next =
    items.slice(index + 1).find(isAvailable) ?? (isCircular && !hasFurther ? items.find(isAvailable) : undefined);
  const show = (item: GalleryItem | undefined) => setPlace(placeOf(items, item));

  /** Returns the nearest earlier item that is left, because several items can leave the list together. */
  function findEarlier({ items: before, index: end }: Place) {
    const left = before.slice(0, end).findLast((item) => indexOf(keyOfEntry(item)) >= 0);
    return items[left ? indexOf(keyOfEntry(left)) : 0];
  }

  if (place && !shownItem) show(isCircular ? findEarlier(place) : undefined);
  else if (place?.isNextAwaited && !isLoading) setPlace(placeOf(items, next) ?? { ...place, isNextAwaited: false });
  else if (place && index !== place.index) setPlace({ ...place, index, items });

  const stepTo = (item: GalleryItem | undefined) => (item && item !== shownItem ? () => show(item) : undefined);

  function awaitNext() {
    setPlace(place && { ...place, isNextAwaited: true });
    loadMore?.();
  }

  return {
    shownItem,
    show,
    close: () => setPlace(null),
    steps: {
      onPrevious: stepTo(previous),
      onNext: stepTo(next) ?? (hasFurther ? awaitNext : undefined),
      isNextLoading: place?.isNextAwaited,
      shownId: place?.key,
    },
  };
}
