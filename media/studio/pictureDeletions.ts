// Deleted pictures can be brought back for a moment, whatever else is deleted meanwhile and wherever the user goes.
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts';
import { startUndoCountdown } from '~/foundation/ui/undoCountdown';
import { deleteImage } from '../imageApi';
import { removePicture } from './studioStore';

const waiting = new Set<number>();

export function deletePicture(id: number): void {
  if (waiting.has(id)) return;
  waiting.add(id);
  startUndoCountdown({
    label: translate('common:delete_label_image'),
    onUndo: () => waiting.delete(id),
    async onEnd() {
      try {
        await deleteImage(id);
        removePicture(id);
      } catch (failure) {
        toastFailure(failure, 'common:error');
      } finally {
        waiting.delete(id);
      }
    },
  });
}
