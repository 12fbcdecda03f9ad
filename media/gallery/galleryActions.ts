// What a user does with an item of the gallery.
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { pollUntilFound } from '~/foundation/http/lostResponse';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { deleteMedia } from '../deleteMedia';
import { fetchIsFavorite, toggleFavorite } from '../galleryApi';
import { keyOfEntry } from '../gridEntry';
import type { GalleryItem } from '../types';
import { galleryStore, loadMore, refresh, removeGalleryItem, updateGalleryItem } from './galleryStore';

/** How many items take the place of a deleted one. */
const GALLERY_REFILL_COUNT = 1;

/** The marks that were chosen last, while they are on their way. */
const pendingFavoriteChanges = new Map<string, boolean>();
/** An answer about their mark got lost: the service may have another than the one shown. */
const unconfirmedKeys = new Set<string>();

/** Asking twice would turn the mark back, so where an answer got lost it is looked at instead. */
async function saveFavorite(item: GalleryItem, isMarked: boolean): Promise<void> {
  const key = keyOfEntry(item);
  if (unconfirmedKeys.has(key) && (await fetchIsFavorite(item)) === isMarked) return;
  try {
    await toggleFavorite(item);
  } catch (failure) {
    if (isRefusal(toHttpError(failure))) throw failure;
    unconfirmedKeys.add(key);
    if ((await pollUntilFound(() => fetchIsFavorite(item))) !== isMarked) throw failure;
  }
}

/** Shows at once. The service turns the mark over each time that it is asked, so it is asked once at a time. */
export async function changeFavorite(item: GalleryItem): Promise<void> {
  const key = keyOfEntry(item);
  const isUnderWay = pendingFavoriteChanges.has(key);
  pendingFavoriteChanges.set(key, !item.isFavorite);
  updateGalleryItem(item, { isFavorite: !item.isFavorite });
  if (isUnderWay) return;
  let isMarked = Boolean(item.isFavorite);
  try {
    while (pendingFavoriteChanges.get(key) !== isMarked) {
      await saveFavorite(item, !isMarked);
      isMarked = !isMarked;
    }
    if (!galleryStore.getState().hasOnlyFavorites) return;
    // Among favourites alone an item has a place for as long as it has its mark.
    if (isMarked) void refresh();
    else removeGalleryItem(item);
  } catch (failure) {
    toastFailure(failure);
  } finally {
    // The service may have listed it meanwhile as it was before.
    updateGalleryItem(item, { isFavorite: isMarked });
    pendingFavoriteChanges.delete(key);
  }
}

export const deleteGalleryItem = (item: GalleryItem): void =>
  deleteMedia(item, () => {
    removeGalleryItem(item);
    void loadMore(GALLERY_REFILL_COUNT);
  });
