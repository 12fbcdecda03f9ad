// What the next request will be made of: the words, the photos, and what is to be done with them. The words and the photos
// are kept as those of every composer.
import { create } from 'zustand';
import {
  attachFiles,
  hasAttachments,
  readAttachments,
  registerFileLoading,
  removePicture,
  replacePicturesTemporarily,
  restoreReplacedPictures,
  setAttachmentsIfNone,
  takeAttachments,
  updateAttachedPictures,
  useAttachments,
} from '~/attachments/attachments';
import { deleteUnusedPhotos, findPhotos, keepFile, type Photo, photoIdsOf } from '~/attachments/keptFiles';
import { takeChosenFiles } from '~/foundation/ui/chosenFiles';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { aspectRatioOptions } from '~/settings/aspectRatios';
import { setPictureQuantity } from '~/settings/pictureQuantity';
import { readSetting } from '~/settings/userSettings';
import type { ImageAspectRatio, RequestDraft } from '../pictureRequests';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { type GenerationMode, getGenerationKind, modeConfigOf } from './generationModes';
import { chooseModels, type PictureKind, selectedModels } from './imageModelSelection';

interface StudioDraftOptions {
  /** Where each photo has its part to play: the first is missing and the second there. */
  isFirstMissing: boolean;
  mode: GenerationMode | null;
  /** Chosen for this film; otherwise the user's default model makes it. */
  videoModel?: string;
  /** Chosen for this request; otherwise that of the user's settings. */
  shape?: ImageAspectRatio;
  /** The photos are shown large, with all that can be done to them. */
  isEditing: boolean;
}

export const draftOptionsStore = create<StudioDraftOptions>(() => ({
  isFirstMissing: false,
  mode: null,
  isEditing: false,
}));

export const readDraftPhotos = (): readonly Photo[] => readAttachments(STUDIO_DRAFT_KEY).pictures;
export const useDraftPhotos = (): readonly Photo[] => useAttachments(STUDIO_DRAFT_KEY).pictures;

/** Whoever has chosen none is shown the first one, and gets it. */
const readAspectRatioSetting = (): ImageAspectRatio => readSetting('imageAspectRatio') ?? aspectRatioOptions[0].value;

/** That of the next request. */
export const readDraftAspectRatio = (): ImageAspectRatio =>
  draftOptionsStore.getState().shape ?? readAspectRatioSetting();

/** True when any was taken. */
export function attachPhotos(files: readonly File[]): boolean {
  const before = readDraftPhotos();
  // Photos are there at once: only documents are waited for.
  void attachFiles(STUDIO_DRAFT_KEY, files, 'image');
  const [first, ...others] = readDraftPhotos().slice(before.length);
  if (!first) return false;
  if (draftOptionsStore.getState().isFirstMissing) {
    updateAttachedPictures(STUDIO_DRAFT_KEY, () => [first, ...before, ...others]);
    draftOptionsStore.setState({ isFirstMissing: false });
  }
  return true;
}

/** The same for what the user chooses on his device. */
export const attachChosenPhotos = async (input: HTMLInputElement): Promise<boolean> =>
  attachPhotos(await registerFileLoading(STUDIO_DRAFT_KEY, takeChosenFiles(input)));

/** A photo that is dropped where a change was chosen already is shown with the models that can make it. */
export function attachDroppedPhotos(files: readonly File[]): void {
  if (!attachPhotos(files)) return;
  if (draftOptionsStore.getState().mode === 'style' && readDraftPhotos().length === 1)
    draftOptionsStore.setState({ isEditing: true });
}

/** Where each photo has its part to play, the others keep theirs. */
export function removePhoto(index: number): void {
  const photo = readDraftPhotos()[index];
  if (!photo) return;
  removePicture(STUDIO_DRAFT_KEY, photo);
  const hasOthers = readDraftPhotos().length > 0;
  draftOptionsStore.setState(({ isFirstMissing, mode, isEditing }) => {
    const hasParts = (modeConfigOf(mode).fileLabels?.length ?? 0) > 1;
    return {
      isFirstMissing: hasParts && hasOthers && (isFirstMissing || index === 0),
      isEditing: isEditing && hasOthers,
    };
  });
}

/** The first two change places. */
export const swapPhotos = (): void =>
  updateAttachedPictures(STUDIO_DRAFT_KEY, (photos) => {
    const [first, second, ...others] = photos;
    return first && second ? [second, first, ...others] : photos;
  });

/** In place of whatever was attached. */
export function replacePhotos(files: readonly File[]): void {
  const before = readDraftPhotos();
  updateAttachedPictures(STUDIO_DRAFT_KEY, () => []);
  if (attachPhotos(files)) void deleteUnusedPhotos(photoIdsOf(before));
  else updateAttachedPictures(STUDIO_DRAFT_KEY, () => before);
}

export function setGenerationMode(mode: GenerationMode | null): void {
  draftOptionsStore.setState({ mode, isFirstMissing: false, videoModel: undefined });
  if (mode !== 'animate') restoreReplacedPictures(STUDIO_DRAFT_KEY);
}

/** A film begins with one photo. The others are laid aside until the films are left, or a later one is attached. */
export function attachPhotoInAnimateMode(file: File): void {
  setGenerationMode('animate');
  replacePicturesTemporarily(STUDIO_DRAFT_KEY, keepFile(file));
}

/** For a request that is being sent: nothing is typed or attached any more. Some modes stay for the next one. */
export function takeStudioDraft({ keepsMode = false, keepsText = false } = {}): RequestDraft {
  const { mode } = draftOptionsStore.getState();
  const words = readDraft(STUDIO_DRAFT_KEY);
  const [text, textLeft] = keepsText ? ['', words] : [words, ''];
  writeDraft(STUDIO_DRAFT_KEY, textLeft);
  draftOptionsStore.setState({ isFirstMissing: false, ...(!keepsMode && { mode: null }) });
  const photoIds = photoIdsOf(takeAttachments(STUDIO_DRAFT_KEY).pictures);
  return { text, textLeft, photoIds, mode, shape: readDraftAspectRatio() };
}

/** Puts back what came to nothing. False when the user has begun something else: two requests never become one. */
export async function returnDraftToStudio(draft: RequestDraft, quantity: number): Promise<boolean> {
  const { text, textLeft, photoIds, mode, shape, models } = draft;
  const pictures = (await findPhotos(photoIds)) ?? [];
  const attached = readAttachments(STUDIO_DRAFT_KEY);
  const hasBegun = hasAttachments(attached) || attached.loadingCount > 0 || readDraft(STUDIO_DRAFT_KEY) !== textLeft;
  const present = draftOptionsStore.getState().mode;
  if (hasBegun || (present && present !== mode)) return false;
  if (text) writeDraft(STUDIO_DRAFT_KEY, text);
  setAttachmentsIfNone(STUDIO_DRAFT_KEY, { pictures });
  draftOptionsStore.setState({ mode });
  // A fitting has none, and leaves the chosen one as it is.
  if (shape) draftOptionsStore.setState({ shape: shape === readAspectRatioSetting() ? undefined : shape });
  if (!models) return true;
  const kind = getGenerationKind(null, photoIds.length) as PictureKind;
  if (String(selectedModels(kind)) !== String(models)) chooseModels(kind, models);
  if (models.length === 1) setPictureQuantity(quantity);
  return true;
}
