// Decides which items the gallery shows, and where it places them.

import { safeImageSource } from '~/foundation/format/safeHref';
import { relativeHeight } from '../grid/masonry';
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

/** Returns the address of the small picture that stands for a picture or film in the gallery's list. */
export const tilePictureOf = ({ imageUrl500px, imageUrl, previewUrl }: GalleryItem): string | undefined =>
  safeImageSource(imageUrl500px) ?? safeImageSource(imageUrl) ?? safeImageSource(previewUrl);

/** All lengths are in pixels. */
const GAP = 6;
const WIDE_TILE_SIZE = 270;
/** The natural width of the small pictures. */
const SMALL_PICTURE_WIDTH = 500;
/** The size of the box for a film that isn't finished or has no picture. */
const FILM_BOX_SIZE = 320;

/** The relative heights of the loaded pictures whose records say something else or nothing. */
export type MeasuredHeights = ReadonlyMap<string, number>;

/** A picture's ratio differs this much from its record if the service has only rounded the picture's size. */
const MAX_ROUNDING = 0.02;

const relativeHeightOf = (item: GalleryItem, measured: MeasuredHeights): number =>
  measured.get(keyOfEntry(item)) ?? relativeHeight(item.aspectRatio) ?? 1;

/** Adds the height of a loaded picture. Returns the same map if its tile fits already, so that no tile moves. */
export function addMeasuredHeight(measured: MeasuredHeights, item: GalleryItem, height: number): MeasuredHeights {
  const known = relativeHeightOf(item, measured);
  const fits = Math.abs(height - known) <= MAX_ROUNDING * known;
  return fits ? measured : new Map(measured).set(keyOfEntry(item), height);
}

interface GalleryPlacement {
  items: readonly GalleryItem[];
  width: number;
  /** Null on wide screens, where all tiles are squares. On narrow ones, pictures aren't cropped. */
  measured: MeasuredHeights | null;
}

/** Places the tiles like the words of a centred text: each row has as many as fit. */
export function placeTiles({ items, width, measured }: GalleryPlacement): Placement<GalleryItem> {
  function sizeOf(item: GalleryItem) {
    if (!measured) return { width: WIDE_TILE_SIZE, height: WIDE_TILE_SIZE };
    if (item.status === 'IN_PROGRESS' || !tilePictureOf(item)) return { width: FILM_BOX_SIZE, height: FILM_BOX_SIZE };
    const pictureWidth = Math.min(SMALL_PICTURE_WIDTH, width);
    return { width: pictureWidth, height: pictureWidth * relativeHeightOf(item, measured) };
  }

  const cards: PlacedCard<GalleryItem>[] = [];
  let row: PlacedCard<GalleryItem>[] = [];
  let rowWidth = -GAP;
  let [top, bottom] = [0, 0];
  function endRow() {
    const indent = (width - rowWidth) / 2;
    cards.push(...row.map((card) => ({ ...card, left: indent + card.left })));
    row = [];
    rowWidth = -GAP;
    top = bottom + GAP;
  }

  for (const item of items) {
    const size = sizeOf(item);
    if (row.length > 0 && rowWidth + GAP + size.width > width) endRow();
    row.push({ key: keyOfEntry(item), item, left: rowWidth + GAP, top, ...size });
    rowWidth += GAP + size.width;
    bottom = Math.max(bottom, top + size.height);
  }
  endRow();
  return { cards, height: bottom };
}
