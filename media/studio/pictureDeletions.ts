// Pictures that were deleted and can still be brought back. Each has its own time, whatever else is deleted meanwhile
// and wherever the user goes.
import { create } from 'zustand';
import { toastFailure } from '~/foundation/ui/toasts';
import { UNDO_MS } from '~/messages/UndoToast';
import { deleteImage } from '../imageApi';
import { removePicture } from './studioStore';

type Timer = ReturnType<typeof setTimeout>;

const deletionStore = create<{ waiting: ReadonlyMap<number, Timer> }>(() => ({ waiting: new Map() }));

export const usePictureDeletions = () => deletionStore(({ waiting }) => waiting);

export function undoPictureDeletion(id: number): void {
  clearTimeout(deletionStore.getState().waiting.get(id));
  deletionStore.setState(({ waiting }) => ({ waiting: new Map([...waiting].filter(([other]) => other !== id)) }));
}

export function deletePicture(id: number): void {
  if (deletionStore.getState().waiting.has(id)) return;
  const timer = setTimeout(async () => {
    try {
      await deleteImage(id);
      removePicture(id);
    } catch (failure) {
      toastFailure(failure, 'common:error');
    }
    undoPictureDeletion(id);
  }, UNDO_MS);
  deletionStore.setState(({ waiting }) => ({ waiting: new Map([...waiting, [id, timer]]) }));
}
