// What goes with the words of the next request outlives the page together with them.
import { findPhotos, type KeptPhoto } from '~/chat/attachments/keptPhotos';
import { keepExtra } from '~/chat/drafts/keepDrafts';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { draftOptions } from './studioDraft';

type Draft = ReturnType<typeof draftOptions.getState>;
type KeptDraft = Pick<Draft, 'mode' | 'isFirstMissing' | 'videoModel' | 'shape'> & {
  photoIds: string[];
  asideIds?: string[];
};

const idsOf = (photos: readonly KeptPhoto[]) => photos.map(({ id }) => id);

function read(): KeptDraft | undefined {
  const { photos, photosAside, mode, isFirstMissing, videoModel, shape } = draftOptions.getState();
  const kept = { photoIds: idsOf(photos), asideIds: idsOf(photosAside), mode, isFirstMissing, videoModel, shape };
  return photos.length > 0 || mode || shape ? kept : undefined;
}

/** Unless something has been begun meanwhile. */
async function giveBack(extra: unknown): Promise<void> {
  const { photoIds, asideIds = [], ...options } = extra as KeptDraft;
  draftOptions.setState(({ coming }) => ({ coming: coming + 1 }));
  const [photos, photosAside = []] = await Promise.all([findPhotos(photoIds), findPhotos(asideIds)]);
  draftOptions.setState(({ coming, photos: present, mode }) => ({
    coming: coming - 1,
    ...(photos && present.length === 0 && !mode && { ...options, photos, photosAside }),
  }));
}

/** Resolves when what was left for the composer is back. */
export const keepStudioDraft = (): Promise<void> =>
  keepExtra(STUDIO_DRAFT_KEY, { read, giveBack, subscribe: draftOptions.subscribe });
