// What a user does with an item of the gallery.
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { lookFor } from '~/foundation/http/lookFor';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { deleteMedia } from '../deleteMedia';
import { keyOfEntry } from '../entryLook';
import { hasMark, toggleFavorite } from '../galleryApi';
import type { GalleryItem } from '../types';
import { galleryStore, loadMore, refresh, removeItem, updateItem } from './galleryStore';

/** How many items take the place of a deleted one. */
const GALLERY_REFILL_COUNT = 1;

/** The marks that were chosen last, while they are on their way. */
const chosen = new Map<string, boolean>();
/** An answer about their mark got lost: the service may have another than the one shown. */
const unsure = new Set<string>();

/** Asking twice would turn the mark back, so where an answer got lost it is looked at instead. */
async function saveMark(item: GalleryItem, isMarked: boolean): Promise<void> {
  const key = keyOfEntry(item);
  if (unsure.has(key) && (await hasMark(item)) === isMarked) return;
  try {
    await toggleFavorite(item);
  } catch (failure) {
    if (isRefusal(toHttpError(failure))) throw failure;
    unsure.add(key);
    if ((await lookFor(() => hasMark(item))) !== isMarked) throw failure;
  }
}

/** Shows at once. The service turns the mark over each time that it is asked, so it is asked once at a time. */
export async function changeFavorite(item: GalleryItem): Promise<void> {
  const key = keyOfEntry(item);
  const isUnderWay = chosen.has(key);
  chosen.set(key, !item.isFavorite);
  updateItem(item, { isFavorite: !item.isFavorite });
  if (isUnderWay) return;
  let isMarked = Boolean(item.isFavorite);
  try {
    while (chosen.get(key) !== isMarked) {
      await saveMark(item, !isMarked);
      isMarked = !isMarked;
    }
    if (!galleryStore.getState().hasOnlyFavorites) return;
    // Among favourites alone an item has a place for as long as it has its mark.
    if (isMarked) void refresh();
    else removeItem(item);
  } catch (failure) {
    toastFailure(failure);
  } finally {
    // The service may have listed it meanwhile as it was before.
    updateItem(item, { isFavorite: isMarked });
    chosen.delete(key);
  }
}

export const deleteItem = (item: GalleryItem): void =>
  deleteMedia(item, () => {
    removeItem(item);
    void loadMore(GALLERY_REFILL_COUNT);
  });
