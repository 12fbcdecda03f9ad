// What goes with the words of the next request outlives the page, as they do.
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { findPhotos } from '../studioPhotos';
import { draftOptions } from './studioDraft';

const KEY = `${storageKeys.UNFINISHED_PICTURE_PREFIX}draft`;

type Draft = ReturnType<typeof draftOptions.getState>;
type KeptDraft = Pick<Draft, 'mode' | 'isFirstMissing' | 'videoModel' | 'shape'> & { photoIds: string[] };

const readKept = () => localStore.readJson(KEY) as KeptDraft | null;

/** Of the photos that the kept draft refers to. */
export const keptPhotoIds = (): readonly string[] => readKept()?.photoIds ?? [];

function save({ photos, mode, isFirstMissing, videoModel, shape }: Draft): void {
  const kept: KeptDraft = { photoIds: photos.map(({ id }) => id), mode, isFirstMissing, videoModel, shape };
  if (kept.photoIds.length === 0 && !mode && !shape) localStore.removeItem(KEY);
  else localStore.setItem(KEY, JSON.stringify(kept));
}

let isKept = false;

/** Gives back what an earlier page left, unless something has been begun, and keeps what is attached from now on. */
export async function keepStudioDraft(): Promise<void> {
  if (isKept) return;
  isKept = true;
  const kept = readKept();
  const isUntouched = ({ photos, mode }: Draft) => photos.length === 0 && !mode;
  if (kept) {
    draftOptions.setState(({ coming }) => ({ coming: coming + 1 }));
    const photos = await findPhotos(kept.photoIds);
    const { photoIds: _, ...options } = kept;
    draftOptions.setState((draft) => ({
      coming: draft.coming - 1,
      ...(photos && isUntouched(draft) && { ...options, photos }),
    }));
  }
  save(draftOptions.getState());
  draftOptions.subscribe(save);
}
