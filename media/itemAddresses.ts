// Which of a picture's or film's addresses serves which purpose. They come from outside, so each is checked here.
import { safeImageSource } from '~/foundation/format/safeHref';
import type { GalleryItem, GridEntry, ProcessingItem } from './types';

export const isProcessing = (entry: GridEntry): entry is ProcessingItem =>
  'isProcessing' in entry && entry.isProcessing === true;

export const isFilm = ({ mediaType }: Pick<GalleryItem, 'mediaType'>): boolean => mediaType === 'video';

const firstSafe = (addresses: unknown[]) => addresses.map(safeImageSource).find(Boolean);

/** The small picture for a grid. */
export const thumbnailOf = (item: GalleryItem): string | undefined =>
  firstSafe(isFilm(item) ? [item.previewUrl] : [item.imageUrl500px, item.imageUrl]);

/** The whole thing, for looking, saving and sharing. */
export const fullAddressOf = (item: GalleryItem): string | undefined =>
  firstSafe(isFilm(item) ? [item.videoUrl] : [item.imageUrl, item.imageUrl500px]);

/** What made it, as the service names it. */
export const makerOf = (item: GalleryItem): string =>
  (isFilm(item) ? item.videoGenerationType : item.imageGenerationType) ?? '';
