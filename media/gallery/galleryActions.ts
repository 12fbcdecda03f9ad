// What a user does with an item of the gallery.
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { deleteMedia } from '../deleteMedia';
import { keyOfEntry } from '../entryLook';
import { toggleFavorite } from '../galleryApi';
import type { GalleryItem } from '../types';
import { galleryStore, loadMore, removeItem, updateItem } from './galleryStore';

/** How many items take the place of a deleted one. */
const GALLERY_REFILL_COUNT = 1;

const changing = new Set<string>();

/** Shows at once. The service turns the mark over each time that it is asked, so it is asked once at a time. */
export async function changeFavorite(item: GalleryItem): Promise<void> {
  const key = keyOfEntry(item);
  if (changing.has(key)) return;
  changing.add(key);
  updateItem(item, { isFavorite: !item.isFavorite });
  try {
    await toggleFavorite(item);
    // Among favourites alone an item without its mark has no place.
    if (item.isFavorite && galleryStore.getState().hasOnlyFavorites) removeItem(item);
  } catch (failure) {
    updateItem(item, { isFavorite: item.isFavorite });
    toastFailure(failure);
  } finally {
    changing.delete(key);
  }
}

export const deleteItem = (item: GalleryItem): void =>
  deleteMedia(item, () => {
    removeItem(item);
    void loadMore(GALLERY_REFILL_COUNT);
  });
