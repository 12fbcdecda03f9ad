// What a grid shows of a picture or film.
import { safeImageSource } from '~/foundation/format/safeHref';
import { getShortChatModelName } from '~/models/modelNames';
import { isVideoItem } from './mediaActions';
import type { GalleryItem, GridEntry, ProcessingItem } from './types';

export const isProcessing = (entry: GridEntry): entry is ProcessingItem =>
  'isProcessing' in entry && entry.isProcessing === true;

/** An item's id alone could be that of a film as well as of a picture. */
export const keyOfEntry = (entry: GridEntry): string =>
  isProcessing(entry) ? entry.id : `${entry.mediaType}-${entry.id}`;

/** The small picture. */
export const thumbnailOf = (item: GalleryItem): string | undefined =>
  isVideoItem(item)
    ? safeImageSource(item.previewUrl)
    : (safeImageSource(item.imageUrl500px) ?? safeImageSource(item.imageUrl));

/** As a rule the model's name. Of films the service tells its id. */
export function modelLabelOf(item: GalleryItem): string {
  const { imageGenerationType = '', videoGenerationType = '', title = imageGenerationType } = item;
  if (!isVideoItem(item)) return title;
  return getShortChatModelName(videoGenerationType, 'video') || videoGenerationType;
}
