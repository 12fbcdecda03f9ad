// Deletes pictures and films when the time for "undo" is over, even if the user has opened another page by then.

import { create } from 'zustand';
import type { TextKey } from '~/foundation/format/translate';
import { type HttpError, toHttpError } from '~/foundation/http/httpError';
import { retryWhenResponseLost } from '~/foundation/http/lostResponse';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { startUndoCountdown } from '~/foundation/ui/toasts/undoCountdown';
import { keyOfEntry } from './gridEntry';
import { deleteImage } from './imageApi';
import type { GalleryItem } from './types';
import { deleteVideo } from './videoApi';

/**
 * The items that the user has deleted, by their keys. "undoable" means that no request has been sent yet. Entries stay
 * here after the deletion, because another screen may still show the item.
 */
const deletionStore = create<Record<string, 'undoable' | 'requested' | undefined>>(() => ({}));

/**
 * Tells whether the user has deleted a picture or film. True while the user can still undo the deletion, and also after
 * the service has deleted the item.
 */
export const isBeingDeleted = (item: GalleryItem): boolean => deletionStore.getState()[keyOfEntry(item)] !== undefined;
/** True once the user can no longer undo the deletion. False again if the deletion fails. */
export const useIsDeletionRequested = (item: GalleryItem): boolean =>
  deletionStore((deletions) => deletions[keyOfEntry(item)] === 'requested');
/** Returns a function that tells the opposite of `useIsDeletionRequested` about any item. */
export function useIsAvailable(): (item: GalleryItem) => boolean {
  const deletions = deletionStore();
  return (item) => deletions[keyOfEntry(item)] !== 'requested';
}

/**
 * How long "Delete" ignores presses after deleted items have left the page. The other items have moved then, so a press
 * would hit an item that the user hasn't aimed at.
 */
const MOVEMENT_MS = 500;

/** For each item that the service has deleted, a function that removes it from the page. */
let removals: (() => void)[] = [];
let removedAt = Number.NEGATIVE_INFINITY;

/**
 * Removes all deleted items from the page together, once the user can't undo any deletion. Otherwise the other items
 * would move again and again while the user deletes one after another.
 */
function removeDeletedItems(): void {
  if (removals.length === 0 || Object.values(deletionStore.getState()).includes('undoable')) return;
  const due = removals;
  removals = [];
  removedAt = Number.POSITIVE_INFINITY;
  for (const remove of due) remove();
  // The half second begins when React has rendered the other items in their new places, which can take a while.
  setTimeout(() => {
    removedAt = performance.now();
  });
}

/** Calls `remove`, which removes a deleted item from the page, together with those of the other deleted items. */
export const removeTogether = (remove: () => void): void => void removals.push(remove);

const deletionListeners = new Set<(item: GalleryItem) => void>();

/**
 * Calls the listener after the service has deleted an item, wherever the user has deleted it. Each list removes the item
 * with `removeTogether`, even while its screen is closed, because the screen may show the list again without a new
 * request.
 */
export const onMediaDeleted = (listener: (item: GalleryItem) => void): void => void deletionListeners.add(listener);

interface DeletionOptions {
  /** The text of the toast for a failure that the service doesn't explain. */
  fallback?: TextKey;
  onFailure?: (failure: HttpError) => void;
  /** Called after the listeners of `onMediaDeleted`. */
  onDeleted?: () => void;
}

/**
 * Deletes a picture or film on the service and in all lists, unless the user undoes this within a few seconds. Returns
 * false if the press was ignored, because the items have just moved.
 */
export function deleteMedia(item: GalleryItem, { fallback, onFailure, onDeleted }: DeletionOptions = {}): boolean {
  const key = keyOfEntry(item);
  if (isBeingDeleted(item)) return true;
  if (performance.now() - removedAt < MOVEMENT_MS) return false;
  deletionStore.setState({ [key]: 'undoable' });
  const clearDeletionMark = () => deletionStore.setState({ [key]: undefined });
  const isFilm = item.mediaType === 'video';
  async function deleteOnService(): Promise<true> {
    try {
      await (isFilm ? deleteVideo(item.id) : deleteImage(item.id));
    } catch (failure) {
      // 404: another browser tab has deleted the item, or the response to an earlier request was lost.
      if (toHttpError(failure).statusCode !== 404) throw failure;
    }
    return true;
  }
  startUndoCountdown({
    label: translate(isFilm ? 'common:delete_label_video' : 'common:delete_label_image'),
    onUndo() {
      clearDeletionMark();
      removeDeletedItems();
    },
    async onEnd() {
      deletionStore.setState({ [key]: 'requested' });
      try {
        await retryWhenResponseLost(deleteOnService);
        for (const listener of deletionListeners) listener(item);
        onDeleted?.();
      } catch (failure) {
        clearDeletionMark();
        toastFailure(failure, fallback);
        onFailure?.(toHttpError(failure));
      } finally {
        removeDeletedItems();
      }
    },
  });
  return true;
}
