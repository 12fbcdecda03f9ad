// The draft of the studio's next request: text, photos, and what to do with them. Text and photos are stored like those
// of every other composer.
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
import { deleteUnusedFiles, findPhotos, keepFile, type Photo, photoIdsOf } from '~/attachments/keptFiles';
import { takeChosenFiles } from '~/foundation/ui/chosenFiles';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { aspectRatioOptions } from '~/settings/aspectRatios';
import { setPictureQuantity } from '~/settings/pictureQuantity';
import { readSetting } from '~/settings/userSettings';
import type { ImageAspectRatio, RequestDraft } from '../pictureRequests';
import { STUDIO_DRAFT_KEY } from '../studioStore';
import { type GenerationMode, getGenerationKind, modeConfigOf } from './generationModes';
import { chooseModels, type PictureKind, selectedModels } from './imageModelSelection';

/** Stored in local storage with the draft, except `isEditing`, so the fields must keep their names. */
interface StudioDraftOptions {
  /** True if the second photo is attached, but not the first one. Only in modes where each photo has its own role. */
  isFirstMissing: boolean;
  mode: GenerationMode | null;
  /** The model for this film. Undefined stands for the user's default model. */
  videoModel?: string;
  /** The aspect ratio for this request. Undefined stands for the user's setting. */
  shape?: ImageAspectRatio;
  /** True while the photo editor is open. */
  isEditing: boolean;
}

/**
 * The choices for the studio's next request, such as mode and aspect ratio, but not its text and photos. Also tells
 * whether the first photo is missing, and whether the photo editor is open.
 */
export const draftOptionsStore = create<StudioDraftOptions>(() => ({
  isFirstMissing: false,
  mode: null,
  isEditing: false,
}));

/** Returns the photos that are attached to the studio's next request. */
export const readDraftPhotos = (): readonly Photo[] => readAttachments(STUDIO_DRAFT_KEY).pictures;
export const useDraftPhotos = (): readonly Photo[] => useAttachments(STUDIO_DRAFT_KEY).pictures;

/** Returns the aspect ratio from the user's settings (it can be "auto"), or the first option if none is stored. */
const readAspectRatioSetting = (): ImageAspectRatio => readSetting('imageAspectRatio') ?? aspectRatioOptions[0].value;

/** Returns the aspect ratio of the studio's next pictures. */
export const readDraftAspectRatio = (): ImageAspectRatio =>
  draftOptionsStore.getState().shape ?? readAspectRatioSetting();

/** Attaches photos to the studio's next request. Returns true if at least one photo was attached. */
export function attachPhotos(files: readonly File[]): boolean {
  const before = readDraftPhotos();
  // Photos are attached before `attachFiles` returns. Its promise waits only for the upload of documents.
  void attachFiles(STUDIO_DRAFT_KEY, files, 'image');
  const [first, ...others] = readDraftPhotos().slice(before.length);
  if (!first) return false;
  if (draftOptionsStore.getState().isFirstMissing) {
    updateAttachedPictures(STUDIO_DRAFT_KEY, () => [first, ...before, ...others]);
    draftOptionsStore.setState({ isFirstMissing: false });
  }
  return true;
}

/** Attaches the photos that the user has chosen with a file input. Resolves with true if at least one was attached. */
export const attachChosenPhotos = async (input: HTMLInputElement): Promise<boolean> =>
  attachPhotos(await registerFileLoading(STUDIO_DRAFT_KEY, takeChosenFiles(input)));

/**
 * Attaches photos that were dropped into the studio. If the composer then contains exactly one photo, and the user has
 * already chosen a style, the photo editor opens and shows the models that can apply the style.
 */
export async function attachDroppedPhotos(files: Promise<File[]>): Promise<void> {
  if (!attachPhotos(await registerFileLoading(STUDIO_DRAFT_KEY, files))) return;
  if (draftOptionsStore.getState().mode === 'style' && readDraftPhotos().length === 1)
    draftOptionsStore.setState({ isEditing: true });
}

/** Removes a photo. In modes where each photo has its own role, the other photos keep theirs. */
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

/** Swaps the first two photos. */
export const swapPhotos = (): void =>
  updateAttachedPictures(STUDIO_DRAFT_KEY, (photos) => {
    const [first, second, ...others] = photos;
    return first && second ? [second, first, ...others] : photos;
  });

/** Replaces all attached photos. The old ones stay if no new one can be attached. */
export function replacePhotos(files: readonly File[]): void {
  const before = readDraftPhotos();
  updateAttachedPictures(STUDIO_DRAFT_KEY, () => []);
  if (attachPhotos(files)) void deleteUnusedFiles(photoIdsOf(before));
  else updateAttachedPictures(STUDIO_DRAFT_KEY, () => before);
}

/**
 * Changes what the studio's composer does with its photos. Null stands for no mode. When the user leaves the mode
 * `animate`, the photos that were removed for it come back, and the chosen model for the film is forgotten.
 */
export function setGenerationMode(mode: GenerationMode | null): void {
  draftOptionsStore.setState((draft) => ({
    mode,
    isFirstMissing: false,
    videoModel: mode === draft.mode ? draft.videoModel : undefined,
  }));
  if (mode !== 'animate') restoreReplacedPictures(STUDIO_DRAFT_KEY);
}

/**
 * Switches the composer to the mode that makes a film from a photo, and attaches this photo. A film begins with a
 * single photo, so the photos that were attached before are removed for now. They come back when the user sends the
 * request or leaves this mode. But if the user attaches another photo first, they are removed for good.
 */
export function attachPhotoInAnimateMode(file: File): void {
  setGenerationMode('animate');
  replacePicturesTemporarily(STUDIO_DRAFT_KEY, keepFile(file));
}

/**
 * Takes the text, the photos and the mode out of the composer for a request that is being sent. With `keepsMode`, the
 * mode also stays in the composer. With `keepsText`, the text stays there, and the returned `text` is empty.
 */
export function takeStudioDraft({ keepsMode = false, keepsText = false } = {}): RequestDraft {
  const { mode } = draftOptionsStore.getState();
  const words = readDraft(STUDIO_DRAFT_KEY);
  const [text, textLeft] = keepsText ? ['', words] : [words, ''];
  writeDraft(STUDIO_DRAFT_KEY, textLeft);
  draftOptionsStore.setState({ isFirstMissing: false, ...(!keepsMode && { mode: null }) });
  const photoIds = photoIdsOf(takeAttachments(STUDIO_DRAFT_KEY).pictures);
  return { text, textLeft, photoIds, mode, shape: readDraftAspectRatio() };
}

/**
 * Puts the draft of a request that has failed, or wasn't sent, back into the composer. If the user has changed the
 * composer in the meantime, returns false and changes nothing, because two requests must never be mixed.
 */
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
  // The draft of a face swap or a try-on has no aspect ratio, so the one in the composer stays.
  if (shape) draftOptionsStore.setState({ shape: shape === readAspectRatioSetting() ? undefined : shape });
  if (!models) return true;
  const kind = getGenerationKind(null, photoIds.length) as PictureKind;
  if (String(selectedModels(kind)) !== String(models)) chooseModels(kind, models);
  if (models.length === 1) setPictureQuantity(quantity);
  return true;
}
