// The request for the next film, as it stands in the composer: words, a photo or a picture, and the model. It is one thing,
// and outlives the page as such.
import {
  type AttachedPicture,
  hasAttachments,
  readAttachments,
  returnAttachments,
  takeAttachments,
} from '~/chat/attachments/attachments';
import { findPhotos, type KeptPhoto, keepOnce } from '~/chat/attachments/keptPhotos';
import { keepExtra } from '~/chat/drafts/keepDrafts';
import { translate } from '~/foundation/shell/language';
import { offerDraft, readDraft, withdrawOffer, writeDraft } from '~/messages/composer/composerDraft';
import { FILM_DRAFT_KEY, type FilmRequest, filmStore } from './filmStore';

/** The service needs words for every film. */
export const wordsForPicture = (): string => translate('chat:animate_photo');

/** For the film that is being ordered: the composer is free for the next one. */
export function takeRequest(prompt: string): FilmRequest {
  const { picture, model } = filmStore.getState();
  const photos = takeAttachments(FILM_DRAFT_KEY).pictures.map(({ file }) => keepOnce(file).id);
  if (picture) leavePicture();
  // A film begins with one picture: the one that came last.
  return { prompt, photos, picture: (photos.length === 0 && picture) || undefined, chosenModel: model };
}

/** Puts a picture of the service where the photos were, and offers words for it. */
export function bringPicture(picture: string, prompt = wordsForPicture()): void {
  const { pictures } = takeAttachments(FILM_DRAFT_KEY);
  filmStore.setState(({ photosAside }) => ({ picture, photosAside: pictures.length > 0 ? pictures : photosAside }));
  offerDraft(prompt, FILM_DRAFT_KEY);
}

/** The user's own words stay, and his photos are attached again. */
export function leavePicture(): void {
  const { photosAside } = filmStore.getState();
  filmStore.setState({ picture: null, photosAside: [] });
  withdrawOffer(FILM_DRAFT_KEY);
  returnAttachments(FILM_DRAFT_KEY, { pictures: [...photosAside], document: null });
}

const attachable = ({ file }: KeptPhoto): AttachedPicture => ({ file, url: URL.createObjectURL(file) });

function isComposerFree({ chosenModel }: FilmRequest): boolean {
  const { picture, model } = filmStore.getState();
  const isModelFree = model === null || model === chosenModel;
  return (
    isModelFree && !picture && !readDraft(FILM_DRAFT_KEY).trim() && !hasAttachments(readAttachments(FILM_DRAFT_KEY))
  );
}

/** False when the composer holds something else, or a photo is gone: two requests never become one, nor one a half. */
export async function returnRequest(request: FilmRequest): Promise<boolean> {
  const { prompt, picture, chosenModel } = request;
  const photos = await findPhotos(request.photos);
  if (!photos || !isComposerFree(request)) return false;
  filmStore.setState({ model: chosenModel, picture: picture ?? null });
  returnAttachments(FILM_DRAFT_KEY, { pictures: photos.map(attachable), document: null });
  // These are ours: they stay only as long as their picture.
  if (prompt !== wordsForPicture()) writeDraft(FILM_DRAFT_KEY, prompt);
  else if (picture) offerDraft(prompt, FILM_DRAFT_KEY);
  return true;
}

/** What the browser keeps of a request beside its words and photos. */
export interface KeptFilmExtra {
  picture: string | null;
  model: string | null;
  /** By their names. */
  photosAside: readonly string[];
}

function readExtra(): KeptFilmExtra | undefined {
  const { picture, model, photosAside } = filmStore.getState();
  const isBegun = picture || readDraft(FILM_DRAFT_KEY) || hasAttachments(readAttachments(FILM_DRAFT_KEY));
  return isBegun ? { picture, model, photosAside: photosAside.map(({ file }) => keepOnce(file).id) } : undefined;
}

async function returnExtra(extra: unknown): Promise<void> {
  const { picture, model, photosAside } = extra as KeptFilmExtra;
  const aside = (await findPhotos(photosAside)) ?? [];
  filmStore.setState({ picture, model, photosAside: aside.map(attachable) });
}

/** Resolves when what was left for the composer is back. */
export const keepFilmDraft = (): Promise<void> =>
  keepExtra(FILM_DRAFT_KEY, { read: readExtra, giveBack: returnExtra, subscribe: filmStore.subscribe });
