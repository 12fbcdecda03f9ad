// Decides which items the gallery shows, and where it places them.

import type { PlacedCard, Placement } from '../grid/WindowedCards';
import { keyOfEntry } from '../gridEntry';
import type { GalleryItem } from '../types';
import type { GalleryQuery } from './galleryStore';

type Shown = Pick<GalleryQuery, 'filter' | 'hasOnlyFavorites'> & { items: readonly GalleryItem[] };

/** Filters the loaded items, so that a new filter works at once, before the service responds. */
export const filterGalleryItems = ({ items, filter, hasOnlyFavorites }: Shown): readonly GalleryItem[] =>
  filter === 'all' && !hasOnlyFavorites
    ? items
    : items.filter(
        ({ mediaType, isFavorite }) => (filter === 'all' || mediaType === filter) && (isFavorite || !hasOnlyFavorites),
      );

/** Tiles get about this width and height, in pixels. The exact size depends on the width that the row must fill. */
const TILE_SIZE = 270;
const GAP = 12;

/** Places square tiles in rows that fill the width. */
export function placeTiles(items: readonly GalleryItem[], width: number): Placement<GalleryItem> {
  const columnCount = Math.max(1, Math.round((width + GAP) / (TILE_SIZE + GAP)));
  const size = Math.max(0, (width + GAP) / columnCount - GAP);
  const cards = items.map((item, index): PlacedCard<GalleryItem> => {
    const [row, column] = [Math.floor(index / columnCount), index % columnCount];
    const corner = { left: column * (size + GAP), top: row * (size + GAP) };
    return { key: keyOfEntry(item), item, ...corner, width: size, height: size };
  });
  return { cards, height: Math.max(0, Math.ceil(items.length / columnCount) * (size + GAP) - GAP) };
}
