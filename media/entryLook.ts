// What a grid shows of a picture or film.
import { safeImageSource } from '~/foundation/format/safeHref';
import { isVideoItem } from './mediaActions';
import type { GalleryItem, GridEntry, ProcessingItem } from './types';

export const isProcessing = (entry: GridEntry): entry is ProcessingItem =>
  'isProcessing' in entry && entry.isProcessing === true;

/** The small picture. */
export const thumbnailOf = (item: GalleryItem): string | undefined =>
  isVideoItem(item)
    ? safeImageSource(item.previewUrl)
    : (safeImageSource(item.imageUrl500px) ?? safeImageSource(item.imageUrl));

/** The model, as the service names it. */
export const makerOf = (item: GalleryItem): string =>
  (isVideoItem(item) ? item.videoGenerationType : item.imageGenerationType) ?? '';
