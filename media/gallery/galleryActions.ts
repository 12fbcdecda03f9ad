// Marks items of the gallery as favourites, and deletes items.
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { pollUntilFound } from '~/foundation/http/lostResponse';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { deleteMedia } from '../deleteMedia';
import { fetchIsFavorite, toggleFavorite } from '../galleryApi';
import { keyOfEntry } from '../gridEntry';
import type { GalleryItem } from '../types';
import { galleryStore, loadMore, refresh, removeGalleryItem, updateGalleryItem } from './galleryStore';

/** How many items are loaded after one was deleted. */
const GALLERY_REFILL_COUNT = 1;

/** The favourite mark that the user has chosen last for each item, until the service has saved it. */
const pendingFavoriteChanges = new Map<string, boolean>();
/**
 * Items for which a response about the favourite mark was ever lost. From then on, their mark is read from the service
 * before each change.
 */
const unconfirmedKeys = new Set<string>();

/**
 * Saves an item's favourite mark. A request only switches the mark to its opposite, so a second request would undo the
 * first one. After a lost response, this function therefore first reads the mark from the service.
 */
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

/**
 * Changes an item's favourite mark, which the screen shows at once. Each request switches the mark on the service, so
 * only one request per item is sent at a time.
 */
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
    // While the user filters by favourites, an item must appear in the list when it becomes a favourite, and leave the
    // list when it no longer is one.
    if (isMarked) void refresh();
    else removeGalleryItem(item);
  } catch (failure) {
    toastFailure(failure);
  } finally {
    // A list that has loaded meanwhile may contain the earlier mark.
    updateGalleryItem(item, { isFavorite: isMarked });
    pendingFavoriteChanges.delete(key);
  }
}

/** Deletes a picture or film that the gallery page shows, and loads one more item. */
export const deleteGalleryItem = (item: GalleryItem) =>
  deleteMedia(item, { onDeleted: () => void loadMore(GALLERY_REFILL_COUNT) });
