// Orders films, follows them, and finds those again whose answer was lost.
import { randomUuid } from '~/foundation/format/randomUuid';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts';
import { expectedVideoTime } from '~/messages/progress/generationTimes';
import { defaultModelOf } from '~/models/defaultModel';
import { readSetting } from '~/settings/userSettings';
import { awaitFilm } from '../filmWatch';
import { getGalleryPage } from '../galleryApi';
import { createVideo, createVideoFromFile, regenerateVideo, type VideoOrder } from '../videoApi';
import { addOrder, type FilmOrder, filmStore, readUnfinishedOrders, updateOrder } from './filmStore';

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
export interface FilmSource {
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
    aspectRatio: readSetting('videoAspectRatio'),
    cameraControl: readSetting('videoCameraControl'),
    isCameraFixed: readSetting('seedanceCameraFixed'),
  };
  return place(order, () =>
    first ? createVideoFromFile(wish, [first, last], currentLanguage()) : createVideo(wish, imageUrl),
  );
}

export function orderAgain({ prompt, model, duration, picture, filmId }: FilmOrder): Promise<boolean> {
  const order = beginOrder({ prompt, model, duration, picture, wording: translate('common:repeat') });
  return place(order, () => regenerateVideo(Number(filmId)));
}

function beginOrder(details: Omit<FilmOrder, 'id' | 'userId' | 'orderedAt'>): FilmOrder {
  const userId = userStore.getState().user?.id ?? 0;
  const order = { ...details, id: randomUuid(), userId, orderedAt: Date.now() };
  addOrder(order);
  return order;
}

async function place(order: FilmOrder, request: () => Promise<{ id: number }>): Promise<boolean> {
  try {
    const { id } = await request();
    void follow({ ...order, filmId: id });
    return true;
  } catch (failure) {
    return findLost(order, toHttpError(failure));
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

/** The service's clock may be behind ours. */
const CLOCK_DIFFERENCE_MS = 120_000;

/** A failure without an answer says nothing about the order: the film may be in the gallery already. */
async function findLost(order: FilmOrder, failure: HttpError): Promise<boolean> {
  const filmId = isRefusal(failure) ? undefined : await findInGallery(order).catch(() => undefined);
  if (filmId === undefined) fail(order, failure);
  else void follow({ ...order, filmId });
  return filmId !== undefined;
}

async function findInGallery({ prompt, orderedAt }: FilmOrder): Promise<number | undefined> {
  const { media } = await getGalleryPage({ offset: 0, takeCount: 20, isVideo: true });
  const known = new Set(filmStore.getState().orders.map(({ filmId }) => filmId));
  const isLost = ({ id, createdAt = '' }: (typeof media)[number]) =>
    !known.has(id) && new Date(createdAt).getTime() > orderedAt - CLOCK_DIFFERENCE_MS;
  return media.find((film) => film.prompt === prompt && isLost(film))?.id;
}

/** Takes up what an earlier visit has ordered. */
export function resumeOrders(): void {
  const known = new Set(filmStore.getState().orders.map(({ id }) => id));
  for (const order of readUnfinishedOrders().filter(({ id }) => !known.has(id))) {
    addOrder(order);
    if (order.filmId) void follow(order);
    else void findLost(order, toHttpError({ message: translate('common:unknown_error_repeat') }));
  }
}
