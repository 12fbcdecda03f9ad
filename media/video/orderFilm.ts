// Orders films, follows them, and finds those again whose answer was lost.
import { randomUuid } from '~/foundation/format/randomUuid';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { fillComposer } from '~/messages/composer/composerDraft';
import { expectedVideoTime } from '~/messages/progress/generationTimes';
import { defaultModelOf } from '~/models/defaultModel';
import { readChosenSetting, readSetting } from '~/settings/userSettings';
import { awaitFilm } from '../filmWatch';
import { claimEntry, findLostEntry, findNewestId, placeOrder, type Trace } from '../placeOrder';
import { createVideo, createVideoFromFile, regenerateVideo, type VideoOrder } from '../videoApi';
import {
  addOrder,
  FILM_DRAFT_KEY,
  type FilmOrder,
  filmStore,
  readUnfinishedOrders,
  removeOrder,
  updateOrder,
} from './filmStore';
import { takeWork, windowId } from './windowWork';

const USUAL_MODEL = 'seedance-v1/lite';

/** This model makes no film without a picture to begin with. */
const needsPicture = (model: string) => model === 'kling-o1/standard';

/** That of the next film. */
export const filmModel = (): string =>
  filmStore.getState().model || defaultModelOf(userStore.getState().user, 'video') || USUAL_MODEL;

/** One model brings pictures to life under another's name. */
const modelForPictures = (model: string) => (model === 'kling-v1.5/pro' ? 'kling-v1.6/pro' : model);

const durationOf = (model: string): string =>
  readSetting(model.startsWith('sora-2') ? 'soraVideoDuration' : 'videoDuration') ?? '5';

/** What the film begins with: nothing but words, photos of the user's own, or a picture on the service. */
interface FilmSource {
  files?: readonly File[];
  imageUrl?: string;
}

/** False when it was refused at once or failed; the user has been told then. */
export async function orderFilm(text: string, { files = [], imageUrl }: FilmSource = {}): Promise<boolean> {
  const chosen = filmModel();
  const [first, last] = files;
  const hasPicture = Boolean(first || imageUrl);
  const prompt = text.trim() || (hasPicture ? translate('chat:animate_photo') : '');
  if (!prompt) return false;
  if (!hasPicture && needsPicture(chosen)) {
    toasts.errorToast(translate('common:video_add_image'));
    return false;
  }

  const order = beginOrder({
    prompt,
    model: hasPicture ? modelForPictures(chosen) : chosen,
    duration: durationOf(chosen),
    picture: first ? URL.createObjectURL(first) : imageUrl,
  });
  const wish: VideoOrder = {
    ...order,
    aspectRatio: readChosenSetting('videoAspectRatio'),
    cameraControl: readChosenSetting('videoCameraControl'),
    isCameraFixed: readChosenSetting('seedanceCameraFixed'),
  };
  return place(order, () =>
    first ? createVideoFromFile(wish, [first, last], currentLanguage()) : createVideo(wish, imageUrl),
  );
}

export function orderAgain({ prompt, model, duration, picture, filmId }: FilmOrder): Promise<boolean> {
  const order = beginOrder({ prompt, model, duration, picture, wording: translate('common:repeat') });
  return place(order, () => regenerateVideo(Number(filmId)));
}

const workOf = (orderId: string) => `film_${orderId}`;

function beginOrder(details: Omit<FilmOrder, 'id' | 'userId' | 'windowId' | 'orderedAt'>): FilmOrder {
  const userId = userStore.getState().user?.id ?? 0;
  const order = { ...details, id: randomUuid(), userId, windowId: windowId(), orderedAt: Date.now() };
  void takeWork(workOf(order.id), order.windowId);
  addOrder(order);
  return order;
}

const traceOf = ({ newestId = 0, prompt }: FilmOrder): Trace => ({ mediaType: 'video', newestId, prompt });

async function place(begun: FilmOrder, request: () => Promise<{ id: number }>): Promise<boolean> {
  try {
    const order = { ...begun, newestId: await findNewestId('video') };
    updateOrder(order.id, order);
    const { id } = await placeOrder(traceOf(order), request);
    void follow({ ...order, filmId: id });
    return true;
  } catch (failure) {
    fail(begun, toHttpError(failure));
    return false;
  }
}

async function follow(order: FilmOrder): Promise<void> {
  const { id, filmId = 0, model, duration } = order;
  updateOrder(id, { filmId });
  try {
    const { videoUrl, previewUrl } = await awaitFilm(filmId, expectedVideoTime(model, duration));
    updateOrder(id, { film: { videoUrl, previewUrl } });
    filmStore.setState(({ isOpen }) => ({ hasUnread: !isOpen }));
  } catch (failure) {
    fail(order, toHttpError(failure));
  }
}

function fail({ id }: FilmOrder, failure: HttpError): void {
  updateOrder(id, { failure });
  toastFailure(failure);
}

/** Takes up what earlier visits have ordered, and what other windows leave behind when they are closed. */
export function resumeOrders(): void {
  const isKnown = ({ id }: FilmOrder) => filmStore.getState().orders.some((order) => order.id === id);
  for (const order of readUnfinishedOrders()) {
    const { id, filmId, windowId: owner } = order;
    if (filmId) claimEntry({ id: filmId, mediaType: 'video' });
    if (!isKnown(order)) void takeWork(workOf(id), owner).then(() => resume(id));
  }
}

async function resume(orderId: string): Promise<void> {
  // Its window may have come further with it, or to its end.
  const order = readUnfinishedOrders().find(({ id }) => id === orderId);
  if (!order) return;
  if (order.newestId === undefined && !order.filmId) {
    removeOrder(orderId);
    returnWords(order);
    return;
  }
  addOrder({ ...order, windowId: windowId() });
  const filmId = order.filmId ?? (await findLostEntry(traceOf(order)))?.id;
  if (filmId) return follow({ ...order, filmId });
  fail(order, new HttpError(500, { message: translate('common:unknown_error_repeat') }));
  returnWords(order);
}

/** Those of a film that is made again are not the user's. */
const returnWords = ({ prompt, wording }: FilmOrder) => !wording && fillComposer(prompt, FILM_DRAFT_KEY);
