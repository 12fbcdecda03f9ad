// What the next request will be made of: the words, the photos, and what is to be done with them.
import { create } from 'zustand';
import { findPhotos, type KeptPhoto, keepPhoto } from '~/chat/attachments/keptPhotos';
import { MAX_IMAGES_PER_EDIT } from '~/foundation/config/appConstants';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { aspectOptions } from '~/settings/aspectRatios';
import { chooseQuantity } from '~/settings/pictureQuantity';
import { readSetting } from '~/settings/userSettings';
import type { RequestDraft, Shape } from '../pictureRequests';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { configOf, type GenerationMode, getGenerationKind } from './generationModes';
import { chooseModels, type PictureKind, selectedModels } from './imageModelSelection';

interface StudioDraft {
  photos: readonly KeptPhoto[];
  /** In their place a picture is brought to life. They are back when that is done or left. */
  photosAside: readonly KeptPhoto[];
  /** Where each photo has its part to play: the first is missing and the second there. */
  isFirstMissing: boolean;
  mode: GenerationMode | null;
  /** Chosen for this film; otherwise the user's default model makes it. */
  videoModel?: string;
  /** Chosen for this request; otherwise that of the user's settings. */
  shape?: Shape;
  /** The photos are shown large, with all that can be done to them. */
  isEditing: boolean;
  /** Photos that are still being fetched: the request waits for them. */
  coming: number;
}

export const draftOptions = create<StudioDraft>(() => ({
  photos: [],
  photosAside: [],
  isFirstMissing: false,
  mode: null,
  isEditing: false,
  coming: 0,
}));

/** Whoever has chosen none is shown the first one, and gets it. */
const settledShape = (): Shape => readSetting('imageAspectRatio') ?? aspectOptions[0].value;

/** That of the next request. */
export const readShape = (): Shape => draftOptions.getState().shape ?? settledShape();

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
  const added = pictures.map(keepPhoto);
  draftOptions.setState(({ photos, isFirstMissing }) => {
    const first = isFirstMissing ? added.slice(0, 1) : [];
    return { photos: [...first, ...photos, ...added.slice(first.length)], photosAside: [], isFirstMissing: false };
  });
  return true;
}

/** A photo that is dropped where a change was chosen already is shown with the models that can make it. */
export function dropPhotos(files: readonly File[]): void {
  if (!attachPhotos(files)) return;
  const { photos, mode } = draftOptions.getState();
  if (mode === 'style' && photos.length === 1) draftOptions.setState({ isEditing: true });
}

/** Where each photo has its part to play, the others keep theirs. */
export function removePhoto(index: number): void {
  const photo = draftOptions.getState().photos[index];
  if (!photo) return;
  draftOptions.setState(({ photos, isFirstMissing, mode, isEditing }) => {
    const left = photos.filter((other) => other !== photo);
    const hasParts = (configOf(mode).fileLabels?.length ?? 0) > 1;
    return {
      photos: left,
      isFirstMissing: hasParts && left.length > 0 && (isFirstMissing || index === 0),
      isEditing: isEditing && left.length > 0,
    };
  });
}

/** The first two change places. */
export const swapPhotos = (): void =>
  draftOptions.setState(({ photos: [first, second, ...others] }) =>
    first && second ? { photos: [second, first, ...others] } : {},
  );

/** In place of whatever was attached. */
export function replacePhotos(files: readonly File[]): void {
  draftOptions.setState({ photos: [], isFirstMissing: false });
  attachPhotos(files);
}

export const setMode = (mode: GenerationMode | null): void =>
  draftOptions.setState(({ photosAside }) => ({
    mode,
    isFirstMissing: false,
    videoModel: undefined,
    ...(photosAside.length > 0 && mode !== 'animate' && { photos: photosAside, photosAside: [] }),
  }));

/** A film begins with one photo. The others are laid aside until the films are left, or a later one is attached. */
export function animatePhoto(file: File): void {
  // Brings back what an earlier film has laid aside.
  setMode(null);
  const { photos } = draftOptions.getState();
  draftOptions.setState({ photos: [keepPhoto(file)], photosAside: photos, mode: 'animate' });
}

const idsOf = (photos: readonly KeptPhoto[]) => photos.map(({ id }) => id);

/** For a request that is being sent: nothing is typed or attached any more. Some modes stay for the next one. */
export function takeDraft({ keepsMode = false, keepsText = false } = {}): RequestDraft {
  const { photos, mode } = draftOptions.getState();
  const words = readDraft(STUDIO_DRAFT_KEY);
  const [text, textLeft] = keepsText ? ['', words] : [words, ''];
  writeDraft(STUDIO_DRAFT_KEY, textLeft);
  draftOptions.setState(({ photosAside }) => ({
    photos: photosAside,
    photosAside: [],
    isFirstMissing: false,
    ...(!keepsMode && { mode: null }),
  }));
  return { text, textLeft, photoIds: idsOf(photos), mode, shape: readShape() };
}

/** Puts back what came to nothing. False when the user has begun something else: two requests never become one. */
export async function returnDraft(draft: RequestDraft, quantity: number): Promise<boolean> {
  const { text, textLeft, photoIds, mode, shape, models } = draft;
  const photos = (await findPhotos(photoIds)) ?? [];
  const present = draftOptions.getState();
  const hasBegun = present.photos.length + present.coming > 0 || readDraft(STUDIO_DRAFT_KEY) !== textLeft;
  if (hasBegun || (present.mode && present.mode !== mode)) return false;
  if (text) writeDraft(STUDIO_DRAFT_KEY, text);
  draftOptions.setState({ photos, mode });
  // A fitting has none, and leaves the chosen one as it is.
  if (shape) draftOptions.setState({ shape: shape === settledShape() ? undefined : shape });
  if (!models) return true;
  const kind = getGenerationKind(null, photoIds.length) as PictureKind;
  if (String(selectedModels(kind)) !== String(models)) chooseModels(kind, models);
  if (models.length === 1) chooseQuantity(quantity);
  return true;
}
