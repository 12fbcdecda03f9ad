// What a user does with an item of the gallery.
import { create } from 'zustand';
import { GALLERY_REFILL_COUNT } from '~/foundation/config/appConstants';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts';
import { startUndoCountdown } from '~/foundation/ui/undoCountdown';
import { toggleFavorite } from '../galleryApi';
import { deleteImage } from '../imageApi';
import { isVideoItem } from '../mediaActions';
import type { GalleryItem } from '../types';
import { deleteVideo } from '../videoApi';
import { galleryStore, keyOfItem, loadMore, removeItem, updateItem } from './galleryStore';

export async function changeFavorite(item: GalleryItem): Promise<void> {
  try {
    await toggleFavorite(item);
  } catch (failure) {
    toastFailure(failure);
    return;
  }
  // Among favourites alone an item without its mark has no place.
  if (item.isFavorite && galleryStore.getState().hasOnlyFavorites) removeItem(item);
  else updateItem(item, { isFavorite: !item.isFavorite });
}

async function deleteNow(item: GalleryItem): Promise<void> {
  try {
    await (isVideoItem(item) ? deleteVideo(item.id) : deleteImage(item.id));
  } catch (failure) {
    toastFailure(failure);
    return;
  }
  removeItem(item);
  await loadMore(GALLERY_REFILL_COUNT);
}

/** What is about to go, by its key. */
const deletionStore = create<{ keys: readonly string[] }>(() => ({ keys: [] }));

export const useIsLeaving = (item: GalleryItem): boolean =>
  deletionStore(({ keys }) => keys.length > 0 && keys.includes(keyOfItem(item)));

/** Deletes once the user has had time to think better of it, also when he leaves the page meanwhile. */
export function deleteItem(item: GalleryItem): void {
  const key = keyOfItem(item);
  if (deletionStore.getState().keys.includes(key)) return;
  const forget = () => deletionStore.setState(({ keys }) => ({ keys: keys.filter((other) => other !== key) }));
  deletionStore.setState(({ keys }) => ({ keys: [...keys, key] }));
  startUndoCountdown({
    label: translate(isVideoItem(item) ? 'common:delete_label_video' : 'common:delete_label_image'),
    onUndo: forget,
    onEnd: () => void deleteNow(item).finally(forget),
  });
}
