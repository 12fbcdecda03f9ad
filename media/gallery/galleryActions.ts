// What a user does with an item of the gallery.
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { deleteMedia } from '../deleteMedia';
import { toggleFavorite } from '../galleryApi';
import type { GalleryItem } from '../types';
import { galleryStore, loadMore, removeItem, updateItem } from './galleryStore';

/** How many items take the place of a deleted one. */
const GALLERY_REFILL_COUNT = 1;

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

export const deleteItem = (item: GalleryItem): void =>
  deleteMedia(item, () => {
    removeItem(item);
    void loadMore(GALLERY_REFILL_COUNT);
  });
