// Orders films, follows them, and finds those again whose answer was lost.
import { deleteUnusedPhotos, findPhotos, type Photo } from '~/attachments/keptFiles';
import { randomUuid } from '~/foundation/format/randomUuid';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { expectedVideoTime } from '~/messages/progress/generationTimes';
import { defaultModelOf } from '~/models/defaultModel';
import { readSetting, readSettingWithoutDefault, waitForSavedSettings } from '~/settings/userSettings';
import { announceFinishedMedia } from '../announceFinishedMedia';
import { awaitFilm, isFilmOverdue } from '../awaitFilm';
import {
  checkGalleryForOrder,
  claimGalleryEntry,
  findNewestMediaId,
  limitSearchStart,
  type OrderFingerprint,
  type OrderSearchCallbacks,
  placeOrder,
  pollGalleryForOrder,
} from '../placeOrder';
import { createVideo, createVideoFromFile, regenerateVideo, type VideoOrder } from '../videoApi';
import { defaultAnimationPrompt, keepFilmDraft, returnRequestToComposer, takeFilmRequest } from './filmDraft';
import { type FilmOrder, type FilmRequest, filmOrders, filmStore, isUnfinished, photosToSend } from './filmStore';

const FALLBACK_FILM_MODEL = 'seedance-v1/lite';

/** This model makes no film without a picture to begin with. */
const lacksPicture = ({ model, photos }: FilmRequest & { model: string }): boolean =>
  model === 'kling-o1/standard' && photos.length === 0;

/** That of the next film. */
export const nextFilmModel = (): string =>
  filmStore.getState().model || defaultModelOf(userStore.getState().user, 'video') || FALLBACK_FILM_MODEL;

/** One model brings pictures to life under another's name. */
const modelForPictures = (model: string) => (model === 'kling-v1.5/pro' ? 'kling-v1.6/pro' : model);

export const filmSettingsFor = (model: string): Omit<VideoOrder, 'prompt' | 'model'> => ({
  // How long a film of this length takes stands in messages/progress/generationTimes.ts.
  duration: readSetting(model.startsWith('sora-2') ? 'soraVideoDuration' : 'videoDuration') ?? '5',
  aspectRatio: readSettingWithoutDefault('videoAspectRatio'),
  cameraControl: readSettingWithoutDefault('videoCameraControl'),
  isCameraFixed: readSettingWithoutDefault('seedanceCameraFixed'),
});

/** The settings that the user sees hold for the film, so it waits until the service has them. */
const ensureFilmSettingsSaved = () =>
  waitForSavedSettings([
    'videoDuration',
    'soraVideoDuration',
    'videoAspectRatio',
    'videoCameraControl',
    'seedanceCameraFixed',
  ]);

export async function orderFilm(request: FilmRequest): Promise<void> {
  void keepFilmDraft();
  const chosen = request.chosenModel || nextFilmModel();
  const hasPicture = request.photos.length > 0;
  const prompt = request.prompt.trim() || (hasPicture ? defaultAnimationPrompt() : '');
  if (!prompt) return;
  const model = hasPicture ? modelForPictures(chosen) : chosen;
  const details = { ...request, ...filmSettingsFor(chosen), prompt, model };
  if (lacksPicture(details)) {
    const failure = new HttpError(400, { message: translate('common:video_add_image') });
    toastFailure(failure);
    if (!(await returnRequestToComposer(request)))
      filmOrders.update(createOrder(details).id, { failure, isWaiting: true });
    return;
  }
  const order = createOrder(details);
  if (await ensureFilmSettingsSaved()) await sendAndFollowOrder(order);
  else await returnOrderToUser(order, new HttpError(500, undefined));
}

/** Makes a film once more. */
export function remakeFilm({ film: _made, filmId, newestId: _before, ...order }: FilmOrder): Promise<void> {
  return sendAndFollowOrder(createOrder({ ...order, repeatedId: filmId }));
}

/** Sends a request again that found no room in the composer, or whose film is long in coming. */
export async function retryFilmOrder(order: FilmOrder): Promise<void> {
  if (order.isLate) return replaceLateOrder(order);
  if (!order.isWaiting) return;
  if (lacksPicture(order)) {
    // As it is, it can never be made: its words go with the picture and the model that are there now.
    filmOrders.forget(order.id);
    return orderFilm(takeFilmRequest(order.prompt));
  }
  // Another window may have shown how the first one ended. Of this one it hears as of any other.
  const another = {
    ...order,
    id: randomUuid(),
    isWaiting: undefined,
    failure: undefined,
    newestId: undefined,
    filmId: undefined,
    soughtAt: undefined,
    resentAt: Date.now(),
  };
  filmOrders.save(another);
  filmOrders.forget(order.id);
  await sendAndFollowOrder(another);
}

/** It may have been taken since the last look. If not, another order stands in its place, and nobody looks for it any more. */
async function replaceLateOrder(late: FilmOrder): Promise<void> {
  const order = { ...late, isLate: undefined };
  // Meanwhile it is at work like others, so nobody asks for it twice.
  filmOrders.update(order.id, { isLate: undefined });
  const { isAwaited } = createOrderSearchCallbacks(order.id);
  try {
    const found = await checkGalleryForOrder(createFingerprint(order), isAwaited);
    if (!isAwaited()) return;
    if (found) return saveAndAwaitFilm({ ...order, filmId: found.id });
  } catch (failure) {
    if (isAwaited()) filmOrders.update(order.id, { isLate: true });
    toastFailure(failure);
    return;
  }
  // Until it has left, the late one may still come: that is found by what was the newest film before it.
  const another = { ...order, id: randomUuid(), soughtAt: undefined, resentAt: Date.now() };
  filmOrders.save(another);
  filmOrders.forget(order.id);
  await sendAndFollowOrder(another);
}

function createOrder(details: Omit<FilmOrder, 'id' | 'orderedAt'>): FilmOrder {
  const order = { ...details, id: randomUuid(), orderedAt: Date.now(), resentAt: undefined, soughtAt: undefined };
  filmOrders.save(order);
  return order;
}

const createFingerprint = ({ newestId = 0, orderedAt, resentAt, soughtAt, prompt }: FilmOrder): OrderFingerprint => ({
  mediaType: 'video',
  newestId,
  orderedAt: resentAt ?? orderedAt,
  soughtAt,
  prompt,
});

const createOrderSearchCallbacks = (id: string): OrderSearchCallbacks => ({
  onLate() {
    filmOrders.update(id, { isLate: true });
    filmStore.setState(({ isOpen, hasUnread }) => ({ hasUnread: hasUnread || !isOpen }));
  },
  isAwaited() {
    const order = filmOrders.find(id);
    return order !== undefined && isUnfinished(order) && order.filmId === undefined;
  },
});

function send(order: FilmOrder, [first, last]: readonly Photo[]): Promise<{ id: number }> {
  if (order.repeatedId) return regenerateVideo(order.repeatedId);
  return first?.file
    ? createVideoFromFile(order, [first.file, last?.file], currentLanguage())
    : createVideo(order, first?.url);
}

async function sendAndFollowOrder(begun: FilmOrder): Promise<void> {
  try {
    const photos = await findPhotos(photosToSend(begun));
    if (!photos) throw new HttpError(400, { message: translate('common:error_upload_files') });
    const order = { ...begun, newestId: await findNewestMediaId('video') };
    filmOrders.update(order.id, { newestId: order.newestId });
    const { id: filmId } = await placeOrder(
      createFingerprint(order),
      () => send(order, photos),
      undefined,
      createOrderSearchCallbacks(order.id),
    );
    await saveAndAwaitFilm({ ...order, filmId });
  } catch (failure) {
    // Found otherwise, or given up.
    if (!createOrderSearchCallbacks(begun.id).isAwaited()) return;
    toastFailure(failure);
    // It should have taken the place of a late one, which may still come.
    if (begun.newestId !== undefined) return resumeOrder({ ...begun, isLate: true });
    await returnOrderToUser(begun, toHttpError(failure));
  }
}

function saveAndAwaitFilm(order: FilmOrder): Promise<void> {
  filmOrders.save({ ...order, isLate: undefined });
  return awaitOrderedFilm(order);
}

async function awaitOrderedFilm(order: FilmOrder): Promise<void> {
  const { id, filmId = 0, model, duration, photos } = order;
  try {
    const { videoUrl, previewUrl } = await awaitFilm(filmId, expectedVideoTime(model, duration));
    filmOrders.update(id, { film: { videoUrl, previewUrl } });
    void deleteUnusedPhotos(photos);
    const { isOpen } = filmStore.getState();
    filmStore.setState({ hasUnread: !isOpen });
    if (isOpen) announceFinishedMedia('video');
  } catch (failure) {
    toastFailure(failure);
    // The request is with the window that has sent it, and may be written down there.
    if (order.isElsewhere)
      filmOrders.showWithoutStoring({ ...order, isElsewhere: false, failure: toHttpError(failure) });
    else if (isFilmOverdue(failure)) filmOrders.update(id, { failure: toHttpError(failure) });
    else await returnOrderToUser(order, toHttpError(failure));
  }
}

/** Sent from the composer, the request would be the same. */
function matchesPresentChoice(order: FilmOrder): boolean {
  const chosen = order.chosenModel || nextFilmModel();
  // The usual model may have become another one while the film was being made.
  const model = order.photos.length > 0 ? modelForPictures(chosen) : chosen;
  const present = { ...filmSettingsFor(chosen), model };
  return (Object.keys(present) as (keyof typeof present)[]).every(
    (key) => (order[key] ?? null) === (present[key] ?? null),
  );
}

/** Nothing came of the order: its request returns to the composer, or waits in the conversation. */
async function returnOrderToUser(order: FilmOrder, failure: HttpError): Promise<void> {
  const isBack = !order.repeatedId && matchesPresentChoice(order) && (await returnRequestToComposer(order));
  filmOrders.update(order.id, { failure, isWaiting: !isBack });
}

/** Takes up what earlier visits have ordered and closed windows have left, and shows what the others wait for. */
export async function syncFilmOrders(): Promise<void> {
  await keepFilmDraft();
  const kept = filmOrders.read();
  for (const { filmId } of kept) if (filmId) claimGalleryEntry({ id: filmId, mediaType: 'video' });
  // So that they can be shown.
  await findPhotos(kept.flatMap(({ photos }) => photos));
  filmOrders.syncWithStorage({
    takeOver: (order) => void resumeOrder(order),
    onOtherBrowserTabOrder(before, now) {
      if (now || !before.filmId) return;
      // The service tells how it ended. Written down anew, the film would seem to be under way to the next page.
      filmOrders.showWithoutStoring({ ...before, isElsewhere: false });
      void awaitOrderedFilm(before);
    },
  });
}

async function resumeOrder(left: FilmOrder): Promise<void> {
  const order = { ...left, soughtAt: limitSearchStart(left) };
  filmOrders.save(order);
  if (order.isWaiting) return;
  if (order.filmId !== undefined) return saveAndAwaitFilm(order);
  if (order.newestId === undefined) {
    return returnOrderToUser(order, new HttpError(500, { message: translate('common:unknown_error_repeat') }));
  }
  const found = await pollGalleryForOrder(createFingerprint(order), undefined, createOrderSearchCallbacks(order.id));
  if (found) await saveAndAwaitFilm({ ...order, filmId: found.id });
}
