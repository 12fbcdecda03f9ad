// The request for the next film, as it stands in the composer: words, a photo, and the model. It is one thing, and outlives
// the page as such.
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
import { offerDraft, readDraft, removeOfferedDraft, writeDraft } from '~/messages/composer/composerDraft';
import { FILM_DRAFT_KEY, type FilmRequest, filmStore } from './filmStore';

/** The service needs words for every film. */
export const defaultAnimationPrompt = (): string => translate('chat:animate_photo');

/** A picture of the service that is to be brought to life. */
export const usePictureToAnimate = (): Photo | undefined => useAttachments(FILM_DRAFT_KEY).pictures.find(isRemotePhoto);

/** For the film that is being ordered: the composer is free for the next one. */
export function takeFilmRequest(prompt: string): FilmRequest {
  const { pictures } = takeAttachments(FILM_DRAFT_KEY);
  if (pictures.some(isRemotePhoto)) removeOfferedDraft(FILM_DRAFT_KEY);
  return { prompt, photos: photoIdsOf(pictures), chosenModel: filmStore.getState().model };
}

/** Puts a picture of the service where the photos were, and offers words for it. */
export function setPictureToAnimate(address: string, prompt = defaultAnimationPrompt()): void {
  replacePicturesTemporarily(FILM_DRAFT_KEY, photoAt(address));
  offerDraft(prompt, FILM_DRAFT_KEY);
}

/** The user's own words stay, and his photos are attached again. */
export function removePictureToAnimate(): void {
  takeAttachments(FILM_DRAFT_KEY);
  removeOfferedDraft(FILM_DRAFT_KEY);
}

function isComposerFree({ chosenModel }: FilmRequest): boolean {
  const { model } = filmStore.getState();
  const isModelFree = model === null || model === chosenModel;
  return isModelFree && !readDraft(FILM_DRAFT_KEY).trim() && !hasAttachments(readAttachments(FILM_DRAFT_KEY));
}

/** False when the composer holds something else, or a photo is gone: two requests never become one, nor one a half. */
export async function returnRequestToComposer(request: FilmRequest): Promise<boolean> {
  const { prompt, chosenModel } = request;
  const photos = await findPhotos(request.photos);
  if (!photos || !isComposerFree(request)) return false;
  setAttachmentsIfNone(FILM_DRAFT_KEY, { pictures: photos });
  // These are ours: they stay only as long as their picture.
  if (prompt !== defaultAnimationPrompt()) writeDraft(FILM_DRAFT_KEY, prompt);
  else if (photos.some(isRemotePhoto)) offerDraft(prompt, FILM_DRAFT_KEY);
  // Last: with the model all is written down at once, and the order that had the words may go.
  filmStore.setState({ model: chosenModel });
  return true;
}

/** What the browser keeps of a request beside its words and photos. */
interface KeptFilmExtra {
  model: string | null;
}

function readExtra(): KeptFilmExtra | undefined {
  const isBegun = readDraft(FILM_DRAFT_KEY) || hasAttachments(readAttachments(FILM_DRAFT_KEY));
  return isBegun ? { model: filmStore.getState().model } : undefined;
}

const restoreExtra = (extra: unknown): void => filmStore.setState({ model: (extra as KeptFilmExtra).model });

/** Resolves when what was left for the composer is back. */
export const keepFilmDraft = (): Promise<void> =>
  keepDraftWithOptions(FILM_DRAFT_KEY, { read: readExtra, restore: restoreExtra, subscribe: filmStore.subscribe });
