import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts';
import { startUndoCountdown } from '~/foundation/ui/undoCountdown';
import { deleteVideo } from '../videoApi';
import { type FilmOrder, removeOrder } from './filmStore';

const waiting = new Set<string>();

/** Deletes a finished film with its request, once the user has had time to think better of it. */
export function deleteFilm({ id, filmId }: FilmOrder): void {
  if (filmId === undefined || waiting.has(id)) return;
  waiting.add(id);
  startUndoCountdown({
    label: translate('common:delete_label_video'),
    onUndo: () => waiting.delete(id),
    async onEnd() {
      try {
        await deleteVideo(filmId);
        removeOrder(id);
      } catch (failure) {
        toastFailure(failure);
      } finally {
        waiting.delete(id);
      }
    },
  });
}
