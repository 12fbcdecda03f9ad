// The draft of the next film in the composer: text, photos and model. They are stored and restored together.
import {
  hasAttachments,
  readAttachments,
  replacePicturesTemporarily,
  setAttachmentsIfNone,
  takeAttachments,
  useAttachments,
} from '~/attachments/attachments';
import { findPhotos, isRemotePhoto, type Photo, photoAt, photoIdsOf } from '~/attachments/keptFiles';
import { keepDraftWithOptions } from '~/chat/drafts/keepDrafts';
import { translate } from '~/foundation/shell/language';
import { prefillDraft, readDraft, removePrefilledDraft, writeDraft } from '~/messages/composer/composerDraft';
import { FILM_DRAFT_KEY, type FilmInput, filmOrders, filmStore } from './filmStore';

/**
 * Returns the default text for a film that is made from pictures. It is used if the user has written none, because the
 * service needs a text for every film.
 */
export const defaultAnimationPrompt = (): string => translate('chat:animate_photo');

/** Returns the picture that the next film begins with. It is already on the service, unlike the user's photos. */
export const usePictureToAnimate = (): Photo | undefined => useAttachments(FILM_DRAFT_KEY).pictures.find(isRemotePhoto);

/** Returns what the user asks for, and removes its photos from the composer. */
export function takeFilmInput(prompt: string): FilmInput {
  const { pictures } = takeAttachments(FILM_DRAFT_KEY);
  if (pictures.some(isRemotePhoto)) removePrefilledDraft(FILM_DRAFT_KEY);
  return { prompt, photos: photoIdsOf(pictures), chosenModel: filmStore.getState().model };
}

/**
 * Attaches a picture from the service, and offers a text for it. The user's own photos are put aside until the film is
 * ordered or the picture is removed.
 */
export function setPictureToAnimate(address: string, prompt = defaultAnimationPrompt()): void {
  replacePicturesTemporarily(FILM_DRAFT_KEY, photoAt(address));
  prefillDraft(prompt, FILM_DRAFT_KEY);
}

/** Removes the picture, and attaches the user's photos again. A text that the user has written stays. */
export function removePictureToAnimate(): void {
  takeAttachments(FILM_DRAFT_KEY);
  removePrefilledDraft(FILM_DRAFT_KEY);
}

function isComposerFree({ chosenModel }: FilmInput): boolean {
  const { model } = filmStore.getState();
  const isModelFree = model === null || model === chosenModel;
  return isModelFree && !readDraft(FILM_DRAFT_KEY).trim() && !hasAttachments(readAttachments(FILM_DRAFT_KEY));
}

/**
 * Puts the text, photos and model of a film back into the composer. Returns false if the composer contains something
 * else, or if a photo is no longer stored, because two films must never be mixed, and no film may lose a part.
 */
export async function returnInputToComposer(input: FilmInput): Promise<boolean> {
  const { prompt, chosenModel } = input;
  const photos = await findPhotos(input.photos);
  if (!photos || !isComposerFree(input)) return false;
  setAttachmentsIfNone(FILM_DRAFT_KEY, { pictures: photos });
  // Puts the user's own text back. The default text returns only as a suggestion, which disappears if the user removes
  // the picture.
  if (prompt !== defaultAnimationPrompt()) writeDraft(FILM_DRAFT_KEY, prompt);
  else if (photos.some(isRemotePhoto)) prefillDraft(prompt, FILM_DRAFT_KEY);
  // The model is set last, because this stores the whole draft in the browser at once. The caller can then delete the
  // failed order, and its text and photos aren't lost.
  filmStore.setState({ model: chosenModel });
  return true;
}

/** What the film's draft contains beside text and photos. Stored in local storage, so the field must keep its name. */
interface KeptFilmExtra {
  model: string | null;
}

function readExtra(): KeptFilmExtra | undefined {
  const isBegun = readDraft(FILM_DRAFT_KEY) || hasAttachments(readAttachments(FILM_DRAFT_KEY));
  return isBegun ? { model: filmStore.getState().model } : undefined;
}

const restoreExtra = (extra: unknown): void => filmStore.setState({ model: (extra as KeptFilmExtra).model });

/**
 * Also calls `onChange` when an order changes, so that the draft is stored as soon as a film is ordered. Otherwise, if a
 * phone ends the page right after that, the text would be in the composer again, and the user could order the film twice.
 */
function subscribeToExtra(onChange: () => void): void {
  filmStore.subscribe(onChange);
  filmOrders.store.subscribe(onChange);
}

/**
 * Restores the stored draft of the next film, and from now on stores its changes. Resolves when the stored draft is
 * back in the composer.
 */
export const keepFilmDraft = (): Promise<void> =>
  keepDraftWithOptions(FILM_DRAFT_KEY, { read: readExtra, restore: restoreExtra, subscribe: subscribeToExtra });
