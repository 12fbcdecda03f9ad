// Deletes pictures and films once the user has had time to think better of it, wherever he goes meanwhile.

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

/** Keys of what is about to go. What is gone stays among them: another screen may still show it. */
const deletionStore = create<{ keys: readonly string[] }>(() => ({ keys: [] }));

export const isBeingDeleted = (item: GalleryItem): boolean => deletionStore.getState().keys.includes(keyOfEntry(item));
export const useIsBeingDeleted = (item: GalleryItem): boolean => deletionStore(() => isBeingDeleted(item));

interface FailureOptions {
  /** Said of a failure that the service doesn't explain. */
  fallback?: TextKey;
  onFailure?: (failure: HttpError) => void;
}

export function deleteMedia(
  item: GalleryItem,
  onDeleted: () => void,
  { fallback, onFailure }: FailureOptions = {},
): void {
  const key = keyOfEntry(item);
  if (deletionStore.getState().keys.includes(key)) return;
  deletionStore.setState(({ keys }) => ({ keys: [...keys, key] }));
  const clearDeletionMark = () =>
    deletionStore.setState(({ keys }) => ({ keys: keys.filter((other) => other !== key) }));
  const isFilm = item.mediaType === 'video';
  async function deleteOnService(): Promise<true> {
    try {
      await (isFilm ? deleteVideo(item.id) : deleteImage(item.id));
    } catch (failure) {
      // The service knows it no more: another window was quicker, or the answer to this one got lost.
      if (toHttpError(failure).statusCode !== 404) throw failure;
    }
    return true;
  }
  startUndoCountdown({
    label: translate(isFilm ? 'common:delete_label_video' : 'common:delete_label_image'),
    onUndo: clearDeletionMark,
    async onEnd() {
      try {
        await retryWhenResponseLost(deleteOnService);
        onDeleted();
      } catch (failure) {
        clearDeletionMark();
        toastFailure(failure, fallback);
        onFailure?.(toHttpError(failure));
      }
    },
  });
}
