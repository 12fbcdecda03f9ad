// Deletes pictures and films once the user has had time to think better of it, wherever he goes meanwhile.

import { create } from 'zustand';
import type { TextKey } from '~/foundation/format/translate';
import { type HttpError, toHttpError } from '~/foundation/http/httpError';
import { orRepeat } from '~/foundation/http/lookFor';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { startUndoCountdown } from '~/foundation/ui/toasts/undoCountdown';
import { keyOfEntry } from './entryLook';
import { deleteImage } from './imageApi';
import type { GalleryItem } from './types';
import { deleteVideo } from './videoApi';

/** Keys of what is about to go. What is gone stays among them: another screen may still show it. */
const leavingStore = create<{ keys: readonly string[] }>(() => ({ keys: [] }));

export const isLeaving = (item: GalleryItem): boolean => leavingStore.getState().keys.includes(keyOfEntry(item));
export const useIsLeaving = (item: GalleryItem): boolean => leavingStore(() => isLeaving(item));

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
  if (leavingStore.getState().keys.includes(key)) return;
  leavingStore.setState(({ keys }) => ({ keys: [...keys, key] }));
  const keep = () => leavingStore.setState(({ keys }) => ({ keys: keys.filter((other) => other !== key) }));
  const isFilm = item.mediaType === 'video';
  async function remove(): Promise<true> {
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
    onUndo: keep,
    async onEnd() {
      try {
        await orRepeat(remove);
        onDeleted();
      } catch (failure) {
        keep();
        toastFailure(failure, fallback);
        onFailure?.(toHttpError(failure));
      }
    },
  });
}
