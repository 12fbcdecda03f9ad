// What the next request will be made of: the words, the photos, and what is to be done with them. The words and the photos
// are kept as those of every composer.
import { create } from 'zustand';
import {
  arrangePictures,
  attachFiles,
  attachInPlace,
  awaitFiles,
  bringBackAside,
  hasAttachments,
  readAttachments,
  removePicture,
  returnAttachments,
  takeAttachments,
  useAttachments,
} from '~/attachments/attachments';
import { findPhotos, idsOf, keepFile, type Photo, tidyPhotos } from '~/attachments/keptFiles';
import { takeChosenFiles } from '~/foundation/ui/chosenFiles';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { aspectOptions } from '~/settings/aspectRatios';
import { chooseQuantity } from '~/settings/pictureQuantity';
import { readSetting } from '~/settings/userSettings';
import type { RequestDraft, Shape } from '../pictureRequests';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { configOf, type GenerationMode, getGenerationKind } from './generationModes';
import { chooseModels, type PictureKind, selectedModels } from './imageModelSelection';

interface StudioDraft {
  /** Where each photo has its part to play: the first is missing and the second there. */
  isFirstMissing: boolean;
  mode: GenerationMode | null;
  /** Chosen for this film; otherwise the user's default model makes it. */
  videoModel?: string;
  /** Chosen for this request; otherwise that of the user's settings. */
  shape?: Shape;
  /** The photos are shown large, with all that can be done to them. */
  isEditing: boolean;
}

export const draftOptions = create<StudioDraft>(() => ({ isFirstMissing: false, mode: null, isEditing: false }));

export const readPhotos = (): readonly Photo[] => readAttachments(STUDIO_DRAFT_KEY).pictures;
export const usePhotos = (): readonly Photo[] => useAttachments(STUDIO_DRAFT_KEY).pictures;

/** Whoever has chosen none is shown the first one, and gets it. */
const settledShape = (): Shape => readSetting('imageAspectRatio') ?? aspectOptions[0].value;

/** That of the next request. */
export const readShape = (): Shape => draftOptions.getState().shape ?? settledShape();

/** True when any was taken. */
export function attachPhotos(files: readonly File[]): boolean {
  const before = readPhotos();
  // Photos are there at once: only documents are waited for.
  void attachFiles(STUDIO_DRAFT_KEY, files, 'image');
  const [first, ...others] = readPhotos().slice(before.length);
  if (!first) return false;
  if (draftOptions.getState().isFirstMissing) {
    arrangePictures(STUDIO_DRAFT_KEY, () => [first, ...before, ...others]);
    draftOptions.setState({ isFirstMissing: false });
  }
  return true;
}

/** The same for what the user chooses on his device. */
export const attachChosen = async (input: HTMLInputElement): Promise<boolean> =>
  attachPhotos(await awaitFiles(STUDIO_DRAFT_KEY, takeChosenFiles(input)));

/** A photo that is dropped where a change was chosen already is shown with the models that can make it. */
export function dropPhotos(files: readonly File[]): void {
  if (!attachPhotos(files)) return;
  if (draftOptions.getState().mode === 'style' && readPhotos().length === 1) draftOptions.setState({ isEditing: true });
}

/** Where each photo has its part to play, the others keep theirs. */
export function removePhoto(index: number): void {
  const photo = readPhotos()[index];
  if (!photo) return;
  removePicture(STUDIO_DRAFT_KEY, photo);
  const hasOthers = readPhotos().length > 0;
  draftOptions.setState(({ isFirstMissing, mode, isEditing }) => {
    const hasParts = (configOf(mode).fileLabels?.length ?? 0) > 1;
    return {
      isFirstMissing: hasParts && hasOthers && (isFirstMissing || index === 0),
      isEditing: isEditing && hasOthers,
    };
  });
}

/** The first two change places. */
export const swapPhotos = (): void =>
  arrangePictures(STUDIO_DRAFT_KEY, (photos) => {
    const [first, second, ...others] = photos;
    return first && second ? [second, first, ...others] : photos;
  });

/** In place of whatever was attached. */
export function replacePhotos(files: readonly File[]): void {
  const before = readPhotos();
  arrangePictures(STUDIO_DRAFT_KEY, () => []);
  if (attachPhotos(files)) void tidyPhotos(idsOf(before));
  else arrangePictures(STUDIO_DRAFT_KEY, () => before);
}

export function setMode(mode: GenerationMode | null): void {
  draftOptions.setState({ mode, isFirstMissing: false, videoModel: undefined });
  if (mode !== 'animate') bringBackAside(STUDIO_DRAFT_KEY);
}

/** A film begins with one photo. The others are laid aside until the films are left, or a later one is attached. */
export function animatePhoto(file: File): void {
  setMode('animate');
  attachInPlace(STUDIO_DRAFT_KEY, keepFile(file));
}

/** For a request that is being sent: nothing is typed or attached any more. Some modes stay for the next one. */
export function takeDraft({ keepsMode = false, keepsText = false } = {}): RequestDraft {
  const { mode } = draftOptions.getState();
  const words = readDraft(STUDIO_DRAFT_KEY);
  const [text, textLeft] = keepsText ? ['', words] : [words, ''];
  writeDraft(STUDIO_DRAFT_KEY, textLeft);
  draftOptions.setState({ isFirstMissing: false, ...(!keepsMode && { mode: null }) });
  const photoIds = idsOf(takeAttachments(STUDIO_DRAFT_KEY).pictures);
  return { text, textLeft, photoIds, mode, shape: readShape() };
}

/** Puts back what came to nothing. False when the user has begun something else: two requests never become one. */
export async function returnDraft(draft: RequestDraft, quantity: number): Promise<boolean> {
  const { text, textLeft, photoIds, mode, shape, models } = draft;
  const pictures = (await findPhotos(photoIds)) ?? [];
  const attached = readAttachments(STUDIO_DRAFT_KEY);
  const hasBegun = hasAttachments(attached) || attached.coming > 0 || readDraft(STUDIO_DRAFT_KEY) !== textLeft;
  const present = draftOptions.getState().mode;
  if (hasBegun || (present && present !== mode)) return false;
  if (text) writeDraft(STUDIO_DRAFT_KEY, text);
  returnAttachments(STUDIO_DRAFT_KEY, { pictures });
  draftOptions.setState({ mode });
  // A fitting has none, and leaves the chosen one as it is.
  if (shape) draftOptions.setState({ shape: shape === settledShape() ? undefined : shape });
  if (!models) return true;
  const kind = getGenerationKind(null, photoIds.length) as PictureKind;
  if (String(selectedModels(kind)) !== String(models)) chooseModels(kind, models);
  if (models.length === 1) chooseQuantity(quantity);
  return true;
}
