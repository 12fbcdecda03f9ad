// The item that the viewer shows, and the way from it to its neighbours.
import { useState } from 'react';
import { keyOfEntry } from '../entryLook';
import type { GalleryItem } from '../types';
import { galleryStore, loadMore } from './galleryStore';
import { filterGalleryItems } from './galleryView';

interface Place {
  key: string;
  index: number;
}

const placeOf = (items: readonly GalleryItem[], index: number): Place | null => {
  const item = items[index];
  return item ? { key: keyOfEntry(item), index } : null;
};

const latestItems = () => filterGalleryItems(galleryStore.getState());

export function useShownItem(items: readonly GalleryItem[]) {
  const [place, setPlace] = useState<Place | null>(null);
  const [isNextLoading, setIsNextLoading] = useState(false);
  const index = place ? items.findIndex((item) => keyOfEntry(item) === place.key) : -1;

  // What was deleted while it was shown gives way to the one before it.
  if (place && index < 0) setPlace(placeOf(items, Math.max(0, place.index - 1)));
  else if (place && index !== place.index) setPlace({ ...place, index });

  /** From the last to the first and back, unless the user has gone on or closed the viewer while more was loading. */
  function step(distance: 1 | -1) {
    const all = latestItems();
    const present = all.findIndex((item) => keyOfEntry(item) === place?.key);
    const neighbour = placeOf(all, (present + distance + all.length) % all.length);
    setPlace((current) => (current?.key === place?.key ? neighbour : current));
  }

  async function goToNext() {
    const { hasMore, isLoading } = galleryStore.getState();
    if (index < items.length - 1 || !hasMore) {
      step(1);
      return;
    }
    if (isLoading) return;
    setIsNextLoading(true);
    const hasGrown = await loadMore();
    setIsNextLoading(false);
    if (hasGrown || !galleryStore.getState().hasMore) step(1);
  }

  return {
    shownItem: items[index],
    show: (item: GalleryItem) => setPlace({ key: keyOfEntry(item), index: items.indexOf(item) }),
    close: () => setPlace(null),
    steps: items.length > 1 ? { onPrevious: () => step(-1), onNext: goToNext, isNextLoading } : {},
  };
}
