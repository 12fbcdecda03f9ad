// The request for the next film, as it stands in the composer: words, a photo or a picture, and the model. It outlives the
// page as one thing, and every window has its own.
import {
  type AttachedPicture,
  attachmentStore,
  hasAttachments,
  readAttachments,
  returnAttachments,
  takeAttachments,
} from '~/chat/attachments/attachments';
import { randomUuid } from '~/foundation/format/randomUuid';
import { HttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { draftStore, offerDraft, readDraft, withdrawOffer, writeDraft } from '~/messages/composer/composerDraft';
import type { KeptPhoto } from '../photoStore';
import { isHeld, takeWork, windowId } from '../windowWork';
import { filmPhotos } from './filmPhotos';
import { addOrder, FILM_DRAFT_KEY, type FilmRequest, filmStore } from './filmStore';
import { forgetRequest, type KeptRequest, keepRequest, readKeptRequest, readKeptRequests } from './keptRequests';

/** The service needs words for every film. */
export const wordsForPicture = (): string => translate('chat:animate_photo');

function readRequest(prompt: string): FilmRequest {
  const { picture, model } = filmStore.getState();
  const photos = readAttachments(FILM_DRAFT_KEY).pictures.map(({ file }) => filmPhotos.keepOnce(file).id);
  // A film begins with one picture: the one that came last.
  return { prompt, photos, picture: (photos.length === 0 && picture) || undefined, chosenModel: model };
}

/** For the film that is being ordered: the composer is free for the next one. */
export function takeRequest(prompt: string): FilmRequest {
  const request = readRequest(prompt);
  takeAttachments(FILM_DRAFT_KEY);
  if (request.picture) leavePicture();
  else filmStore.setState({ picture: null, photosAside: [] });
  return request;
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
export async function returnRequest(request: FilmRequest, asideNames: readonly string[] = []): Promise<boolean> {
  const { prompt, picture, chosenModel } = request;
  const [photos, aside = []] = await Promise.all([
    filmPhotos.findPhotos(request.photos),
    filmPhotos.findPhotos(asideNames),
  ]);
  if (!photos || !isComposerFree(request)) return false;
  filmStore.setState({ model: chosenModel, picture: picture ?? null, photosAside: aside.map(attachable) });
  returnAttachments(FILM_DRAFT_KEY, { pictures: photos.map(attachable), document: null });
  // These are ours: they stay only as long as their picture.
  if (prompt !== wordsForPicture()) writeDraft(FILM_DRAFT_KEY, prompt);
  else if (picture) offerDraft(prompt, FILM_DRAFT_KEY);
  return true;
}

/** The composer of this page, under whose name its request is kept. */
const page = randomUuid();

function save(): void {
  const request = readRequest(readDraft(FILM_DRAFT_KEY));
  const photosAside = filmStore.getState().photosAside.map(({ file }) => filmPhotos.keepOnce(file).id);
  if (request.prompt || request.photos.length > 0 || request.picture) keepRequest(page, request, photosAside);
  else forgetRequest(page);
}

const workOf = (id: string) => `film_draft_${id}`;

/** What finds no room is kept for the next page. */
async function giveBack(id: string): Promise<void> {
  const kept = readKeptRequest(id);
  if (!kept) return;
  if (await returnRequest(kept, kept.photosAside)) forgetRequest(id);
  else if (!(await filmPhotos.findPhotos(kept.photos))) {
    showRemains(id, kept);
    forgetRequest(id);
  }
}

/** The page went before the browser had kept the photo. The words can still be read, but ask for nothing by themselves. */
function showRemains(id: string, { photosAside: _, savedAt: orderedAt, ...request }: KeptRequest): void {
  const failure = new HttpError(400, { message: translate('common:error_upload_files') });
  addOrder({ ...request, id, orderedAt, model: request.chosenModel ?? '', duration: '', failure, isWaiting: true });
}

async function begin(): Promise<void> {
  void takeWork(workOf(page), windowId());
  draftStore.subscribe(({ texts }, before) => texts[FILM_DRAFT_KEY] !== before.texts[FILM_DRAFT_KEY] && save());
  attachmentStore.subscribe((state, before) => state[FILM_DRAFT_KEY] !== before[FILM_DRAFT_KEY] && save());
  filmStore.subscribe(({ picture, model }, before) => {
    if (picture !== before.picture || model !== before.model) save();
  });
  const left = readKeptRequests();
  save();
  for (const { id, windowId: owner } of left) {
    // A window that was copied has the same name as the first one, which still works on it.
    if (owner === windowId() && !(await isHeld(workOf(id)))) await giveBack(id);
    else void takeWork(workOf(id), owner).then(() => giveBack(id));
  }
}

let begun: Promise<void> | undefined;

/** Keeps the request from now on, for as long as the page lives. Resolves when what this window had is back. */
export function keepFilmDraft(): Promise<void> {
  begun ??= begin();
  return begun;
}
