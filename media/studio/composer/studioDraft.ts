// What the next request will be made of: the words, the photos, and what is to be done with them.
import { create } from 'zustand';
import { MAX_IMAGES_PER_EDIT } from '~/foundation/config/appConstants';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { fillComposer, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import type { GenerationMode } from './generationModes';

export interface AttachedPhoto {
  file: File;
  /** An address that the page itself can show. Tells equal files apart. */
  url: string;
}

interface StudioDraft {
  photos: readonly AttachedPhoto[];
  mode: GenerationMode | null;
  /** Chosen for this film; otherwise the user's default model makes it. */
  videoModel?: string;
  /** The photos are shown large, with all that can be done to them. */
  isEditing: boolean;
  /** Photos that are still being fetched: the request waits for them. */
  coming: number;
}

export const draftOptions = create<StudioDraft>(() => ({ photos: [], mode: null, isEditing: false, coming: 0 }));

const isPicture = ({ type }: File) => type.startsWith('image/');

/** All or none: of too many photos nobody could tell which ones stayed. */
export function attachPhotos(files: readonly File[]): boolean {
  const pictures = files.filter(isPicture);
  if (pictures.length < files.length) toasts.errorToast(translate('common:error_upload_files'));
  if (pictures.length === 0) return false;
  if (draftOptions.getState().photos.length + pictures.length > MAX_IMAGES_PER_EDIT) {
    toasts.errorToast(translate('chat:too_many_files', { count: MAX_IMAGES_PER_EDIT }));
    return false;
  }
  const added = pictures.map((file) => ({ file, url: URL.createObjectURL(file) }));
  draftOptions.setState(({ photos }) => ({ photos: [...photos, ...added] }));
  return true;
}

/** A photo that is dropped where a change was chosen already is shown with the models that can make it. */
export function dropPhotos(files: readonly File[]): void {
  if (!attachPhotos(files)) return;
  const { photos, mode } = draftOptions.getState();
  if (mode === 'style' && photos.length === 1) draftOptions.setState({ isEditing: true });
}

export function removePhoto(index: number): void {
  const photo = draftOptions.getState().photos[index];
  if (!photo) return;
  URL.revokeObjectURL(photo.url);
  draftOptions.setState(({ photos, isEditing }) => {
    const left = photos.filter((other) => other !== photo);
    return { photos: left, isEditing: isEditing && left.length > 0 };
  });
}

/** The first two change places. */
export const swapPhotos = (): void =>
  draftOptions.setState(({ photos: [first, second, ...others] }) =>
    first && second ? { photos: [second, first, ...others] } : {},
  );

/** In place of whatever was attached. */
export function replacePhotos(files: readonly File[]): void {
  releasePhotos(draftOptions.getState().photos);
  draftOptions.setState({ photos: [] });
  attachPhotos(files);
}

export const setMode = (mode: GenerationMode | null): void => draftOptions.setState({ mode, videoModel: undefined });

export interface TakenDraft {
  text: string;
  photos: readonly AttachedPhoto[];
  mode: GenerationMode | null;
}

/** For a request that is being sent: nothing is typed or attached any more. Some modes stay for the next one. */
export function takeDraft({ keepsMode = false, keepsText = false } = {}): TakenDraft {
  const { photos, mode } = draftOptions.getState();
  const taken = { text: keepsText ? '' : readDraft(STUDIO_DRAFT_KEY), photos, mode };
  if (!keepsText) writeDraft(STUDIO_DRAFT_KEY, '');
  draftOptions.setState({ photos: [], ...(!keepsMode && { mode: null }) });
  return taken;
}

/** Puts back what came to nothing, before whatever the user has typed and attached since. */
export function returnDraft({ text, photos, mode }: TakenDraft): void {
  fillComposer(text, STUDIO_DRAFT_KEY);
  const present = draftOptions.getState();
  const room = MAX_IMAGES_PER_EDIT - present.photos.length;
  releasePhotos(photos.slice(room));
  draftOptions.setState({ photos: [...photos.slice(0, room), ...present.photos], mode: present.mode ?? mode });
}

export function releasePhotos(photos: readonly AttachedPhoto[]): void {
  for (const { url } of photos) URL.revokeObjectURL(url);
}
