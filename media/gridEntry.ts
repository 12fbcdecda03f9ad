// Tells what a grid shows for a picture or film, such as its small picture and its model.
import { safeImageSource } from '~/foundation/format/safeHref';
import { getShortChatModelName } from '~/models/modelNames';
import { modelsStore } from '~/models/modelsStore';
import { isVideoItem } from './mediaActions';
import type { GalleryItem, GridEntry, ProcessingItem } from './types';

/** Tells whether an entry of a grid is a picture in progress. */
export const isProcessing = (entry: GridEntry): entry is ProcessingItem =>
  'isProcessing' in entry && entry.isProcessing === true;

/** Returns a unique key. The id alone isn't unique, because a film and a picture can have the same id. */
export const keyOfEntry = (entry: GridEntry): string =>
  isProcessing(entry) ? entry.id : `${entry.mediaType}-${entry.id}`;

/** Returns the address of the small picture that a grid shows for a picture or film. */
export const thumbnailOf = (item: GalleryItem): string | undefined =>
  isVideoItem(item)
    ? safeImageSource(item.previewUrl)
    : (safeImageSource(item.imageUrl500px) ?? safeImageSource(item.imageUrl));

/** Returns the name that the client knows for a film model, or else the service's title, or else the id. */
export const filmModelNameOf = (id: string, list = modelsStore.getState().lists?.video): string =>
  getShortChatModelName(id, 'video') || list?.all.find(({ model }) => model === id)?.title || id;

/**
 * Returns what a card shows as the model, usually the model's name. For films, the service sends only the model's id,
 * so the name is looked up here.
 */
export function modelLabelOf(item: GalleryItem): string {
  const { imageGenerationType = '', videoGenerationType = '', title = imageGenerationType } = item;
  if (!isVideoItem(item)) return title;
  return filmModelNameOf(videoGenerationType);
}
