// Orders films, waits for them, and finds them if a response was lost.
import { deleteUnusedFiles, findPhotos, type Photo } from '~/attachments/keptFiles';
import { randomUuid } from '~/foundation/format/randomUuid';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { currentLanguage, translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { expectedVideoTime } from '~/messages/progress/generationTimes';
import { defaultModelOf } from '~/models/defaultModel';
import { readSetting, readSettingWithoutDefault, waitForSavedSettings } from '~/settings/userSettings';
import { onMediaDeleted, removeTogether } from '../deleteMedia';
import { announceFinishedMedia, announceOrderedMedia } from '../orders/announceMedia';
import { awaitFilm, isFilmOverdue } from '../orders/awaitFilm';
import {
  checkGalleryForOrder,
  claimGalleryEntry,
  findNewestMediaId,
  limitSearchStart,
  type OrderFingerprint,
  type OrderSearchCallbacks,
  placeOrder,
  pollGalleryForOrder,
} from '../orders/placeOrder';
import { createVideo, createVideoFromFile, regenerateVideo, type VideoOrder } from '../videoApi';
import { defaultAnimationPrompt, keepFilmDraft, returnInputToComposer, takeFilmInput } from './filmDraft';
import { type FilmInput, type FilmOrder, filmOrders, filmStore, isUnfinished, photosToSend } from './filmStore';

const FALLBACK_FILM_MODEL = 'seedance-v1/lite';

/** Tells whether an order can't be carried out, because its model needs a picture to begin with. */
const lacksPicture = ({ model, photos }: FilmInput & { model: string }): boolean =>
  model === 'kling-o1/standard' && photos.length === 0;

/** Returns the model for the next film: the chosen one, or else the user's default model. */
export const nextFilmModel = (): string =>
  filmStore.getState().model || defaultModelOf(userStore.getState().user, 'video') || FALLBACK_FILM_MODEL;

/** Returns the model for films that begin with a picture. For these films, Kling 1.6 Pro replaces Kling 1.5 Pro. */
const modelForPictures = (model: string) => (model === 'kling-v1.5/pro' ? 'kling-v1.6/pro' : model);

/** Returns the user's settings for a film of this model, such as its duration. */
export const filmSettingsFor = (model: string): Omit<VideoOrder, 'prompt' | 'model'> => ({
  // For each duration that users can choose, messages/progress/generationTimes.ts should contain the expected time.
  duration: readSetting(model.startsWith('sora-2') ? 'soraVideoDuration' : 'videoDuration') ?? '5',
  aspectRatio: readSettingWithoutDefault('videoAspectRatio'),
  cameraControl: readSettingWithoutDefault('videoCameraControl'),
  isCameraFixed: readSettingWithoutDefault('seedanceCameraFixed'),
});

/** Waits until the service has saved the shown settings, which the film must use. Resolves with false if that fails. */
const ensureFilmSettingsSaved = () =>
  waitForSavedSettings([
    'videoDuration',
    'soraVideoDuration',
    'videoAspectRatio',
    'videoCameraControl',
    'seedanceCameraFixed',
  ]);

/** Orders a new film from a text, photos or both. */
export async function orderFilm(input: FilmInput): Promise<void> {
  void keepFilmDraft();
  const chosen = input.chosenModel || nextFilmModel();
  const hasPicture = input.photos.length > 0;
  const prompt = input.prompt.trim() || (hasPicture ? defaultAnimationPrompt() : '');
  if (!prompt) return;
  const model = hasPicture ? modelForPictures(chosen) : chosen;
  const details = { ...input, ...filmSettingsFor(chosen), prompt, model };
  if (lacksPicture(details)) {
    const failure = new HttpError(400, { message: translate('common:video_add_image') });
    toastFailure(failure);
    if (!(await returnInputToComposer(input))) filmOrders.update(createOrder(details).id, { failure, isWaiting: true });
    return;
  }
  const order = createOrder(details);
  if (await ensureFilmSettingsSaved()) await sendAndFollowOrder(order);
  else await returnOrderToUser(order, new HttpError(500, undefined));
}

/** Orders a finished film once more, as a new film. */
export function remakeFilm({ film: _made, filmId, newestId: _before, ...order }: FilmOrder): Promise<void> {
  return sendAndFollowOrder(createOrder({ ...order, repeatedId: filmId }));
}

/**
 * Retries an order that is late or has failed. For a late order, first searches the gallery for the film, and sends a
 * new order only if the film isn't there.
 */
export async function retryFilmOrder(order: FilmOrder): Promise<void> {
  if (order.isLate) return replaceLateOrder(order);
  if (!order.isWaiting) return;
  if (lacksPicture(order)) {
    // Sends a new order with the same text, and with the picture and model of the composer. Without a picture, the old
    // order can never succeed.
    filmOrders.forget(order.id);
    return orderFilm(takeFilmInput(order.prompt));
  }
  // The order needs a new id. Another browser tab may have shown how the old one ended, and must see this one as a new
  // order.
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

/**
 * Searches the gallery for the film of a late order, because the service may have accepted the order. If the gallery
 * has no such film, a new order replaces the late one. The search for the late film goes on only if the new order fails.
 */
async function replaceLateOrder(late: FilmOrder): Promise<void> {
  const order = { ...late, isLate: undefined };
  // During the check, the order counts as in progress, so that the user can't send it again at the same time.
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
  // Keeps `newestId`, the id of the newest film in the gallery before the late order. If the new order fails, the
  // client needs this id to search the gallery for the late film again.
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

/** Sends an order. A response without the film's id counts as lost, because the service may have accepted the order. */
async function sendAndCheckId(order: FilmOrder, photos: readonly Photo[]): Promise<{ id: number }> {
  const film = await send(order, photos);
  if (!film?.id) throw new HttpError(500, undefined, false);
  return film;
}

async function sendAndFollowOrder(begun: FilmOrder): Promise<void> {
  announceOrderedMedia('video');
  try {
    const photos = await findPhotos(photosToSend(begun));
    if (!photos) throw new HttpError(400, { message: translate('common:error_upload_files') });
    const order = { ...begun, newestId: await findNewestMediaId('video') };
    filmOrders.update(order.id, { newestId: order.newestId });
    const { id: filmId } = await placeOrder(
      createFingerprint(order),
      () => sendAndCheckId(order, photos),
      undefined,
      createOrderSearchCallbacks(order.id),
    );
    await saveAndAwaitFilm({ ...order, filmId });
  } catch (failure) {
    // Ignores the failure if the film was found in another way, or if the user has given the order up.
    if (!createOrderSearchCallbacks(begun.id).isAwaited()) return;
    toastFailure(failure);
    // If this order was to replace a late one, the late film may still appear, so the search for that film goes on.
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
    const { videoUrl, previewUrl, videoGenerationType } = await awaitFilm(filmId, expectedVideoTime(model, duration));
    filmOrders.update(id, { film: { videoUrl, previewUrl, videoGenerationType } });
    void deleteUnusedFiles(photos);
    const { isOpen } = filmStore.getState();
    filmStore.setState({ hasUnread: !isOpen });
    if (isOpen) announceFinishedMedia('video');
  } catch (failure) {
    toastFailure(failure);
    // The browser tab that has sent the order handles the failure. This browser tab only shows it.
    if (order.isElsewhere)
      filmOrders.showWithoutStoring({ ...order, isElsewhere: false, failure: toHttpError(failure) });
    else if (isFilmOverdue(failure)) filmOrders.update(id, { failure: toHttpError(failure) });
    else await returnOrderToUser(order, toHttpError(failure));
  }
}

// Here and not in deleteFilm.ts, because the user can delete a film in the gallery before that file has loaded.
onMediaDeleted(({ id: deletedId, mediaType }) => {
  const isDeleted = ({ film, filmId }: FilmOrder) => film && mediaType === 'video' && filmId === deletedId;
  for (const { id } of filmOrders.store.getState().orders.filter(isDeleted)) {
    removeTogether(() => {
      filmOrders.forget(id);
      // After the last film is deleted, the conversation shows the example film again.
      filmStore.setState({ isCleared: false });
    });
  }
});

/** Tells whether the composer would send the same order now. */
function matchesPresentChoice(order: FilmOrder): boolean {
  const chosen = order.chosenModel || nextFilmModel();
  // The model that the order would use if it were sent now. The default model may have changed since the order.
  const model = order.photos.length > 0 ? modelForPictures(chosen) : chosen;
  const present = { ...filmSettingsFor(chosen), model };
  return (Object.keys(present) as (keyof typeof present)[]).every(
    (key) => (order[key] ?? null) === (present[key] ?? null),
  );
}

/**
 * Puts the text and photos of a failed order back into the composer, but only if the composer is empty and has the same
 * model and settings as the order. Otherwise, the order waits in the conversation, where the user can send it again.
 */
async function returnOrderToUser(order: FilmOrder, failure: HttpError): Promise<void> {
  const isBack = !order.repeatedId && matchesPresentChoice(order) && (await returnInputToComposer(order));
  filmOrders.update(order.id, { failure, isWaiting: !isBack });
}

/**
 * Resumes the film orders that were unfinished when this page or another browser tab was closed. Orders of browser tabs
 * that are still open are only shown.
 */
export async function syncFilmOrders(): Promise<void> {
  await keepFilmDraft();
  const kept = filmOrders.read();
  for (const { filmId } of kept) if (filmId) claimGalleryEntry({ id: filmId, mediaType: 'video' });
  // Load the photos, so that the messages can show them.
  await findPhotos(kept.flatMap(({ photos }) => photos));
  filmOrders.syncWithStorage({
    takeOver: (order) => void resumeOrder(order),
    onOtherBrowserTabOrder(before, now) {
      if (now || !before.filmId) return;
      // The order has ended in the other browser tab. This browser tab asks the service for the result. Don't store the
      // order again here, because it would be resumed when the page is loaded again.
      filmOrders.showWithoutStoring({ ...before, isElsewhere: false });
      void awaitOrderedFilm(before);
    },
  });
}

async function resumeOrder(unfinished: FilmOrder): Promise<void> {
  const order = { ...unfinished, soughtAt: limitSearchStart(unfinished) };
  filmOrders.save(order);
  if (order.isWaiting) return;
  if (order.filmId !== undefined) return saveAndAwaitFilm(order);
  if (order.newestId === undefined) {
    return returnOrderToUser(order, new HttpError(500, { message: translate('common:unknown_error_repeat') }));
  }
  const found = await pollGalleryForOrder(createFingerprint(order), undefined, createOrderSearchCallbacks(order.id));
  if (found) await saveAndAwaitFilm({ ...order, filmId: found.id });
}
