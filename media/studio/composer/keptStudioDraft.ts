// What goes with the words of the next request outlives the page together with them.
import { keepDrafts, keptExtras } from '~/chat/sending/keptDrafts';
import { readExtra, writeExtra } from '~/messages/composer/composerDraft';
import { findPhotos } from '../studioPhotos';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { draftOptions } from './studioDraft';

type Draft = ReturnType<typeof draftOptions.getState>;
type KeptDraft = Pick<Draft, 'mode' | 'isFirstMissing' | 'videoModel' | 'shape'> & { photoIds: string[] };

/** Of the photos in the composers of all windows. */
export const keptPhotoIds = (): readonly string[] =>
  (keptExtras(STUDIO_DRAFT_KEY) as KeptDraft[]).flatMap(({ photoIds }) => photoIds);

function save({ photos, mode, isFirstMissing, videoModel, shape }: Draft): void {
  const kept: KeptDraft = { photoIds: photos.map(({ id }) => id), mode, isFirstMissing, videoModel, shape };
  writeExtra(STUDIO_DRAFT_KEY, kept.photoIds.length > 0 || mode || shape ? kept : undefined);
}

let isKept = false;

/** Gives back what an earlier page left, unless something has been begun, and keeps what is attached from now on. */
export async function keepStudioDraft(): Promise<void> {
  if (isKept) return;
  isKept = true;
  keepDrafts();
  const kept = readExtra(STUDIO_DRAFT_KEY) as KeptDraft | undefined;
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
