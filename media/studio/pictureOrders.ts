// Carries out the user's requests for pictures. A request contains one order for each picture. Each order has a card
// while it runs, and ends with a picture or with a message that tells why there is none.
// - If all orders of a request fail, the whole request returns to the composer, or is shown above it.
// - If only some orders fail, those that the service has refused don't return. The other failed orders do.
// - If a response is lost, the service may still have made the picture. So the client searches the gallery until the
//   picture is found or the user gives the order up.
import { attachmentStore } from '~/attachments/attachments';
import { deleteUnusedFiles, findPhotos, type Photo, releasePhoto } from '~/attachments/keptFiles';
import { randomUuid } from '~/foundation/format/randomUuid';
import { sleep } from '~/foundation/format/sleep';
import { truncateText } from '~/foundation/format/text';
import { fetchFile } from '~/foundation/http/fetchFile';
import { errorMessageOf, HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { serviceAheadMs } from '~/foundation/http/serviceClock';
import { localStore } from '~/foundation/native/storage';
import { failureText } from '~/foundation/shell/failureText';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { clearProgressEntries } from '~/messages/progress/generationProgress';
import { announceFinishedMedia, announceOrderedMedia } from '../orders/announceMedia';
import {
  checkGalleryForOrder,
  findNewestMediaId,
  limitSearchStart,
  type OrderFingerprint,
  type OrderSearchCallbacks,
  placeOrder,
  pollGalleryForOrder,
} from '../orders/placeOrder';
import type { GalleryItem } from '../types';
import { filmOrders } from '../video/filmStore';
import { withSavedAspectRatio } from './composer/aspectRatioChoice';
import { returnDraftToStudio } from './composer/studioDraft';
import { addPicture, refreshPictures } from './pictureList';
import {
  filterRequestOrders,
  missingPartOf,
  openOrdersOf,
  type PictureOrder,
  type PictureRequest,
  pictureRequests,
  type RequestDraft,
} from './pictureRequests';
import { requestOrderedPicture } from './requestOrderedPicture';
import { studioStore } from './studioStore';

/** An order that was neither shown nor sent yet. */
export type NewOrder = Omit<PictureOrder, 'id' | 'trace' | 'end'>;

const PAUSE_BETWEEN_ORDERS_MS = 850;

/** Orders pictures, and shows a card for each at once. Resolves when every picture has arrived or failed. */
export const orderPictures = (orders: readonly NewOrder[], draft?: RequestDraft): Promise<void> =>
  carryOutNewRequest({ orders: orders.map(toUnsentOrder), draft });

function carryOutNewRequest(request: Omit<PictureRequest, 'id'>): Promise<void> {
  announceOrderedMedia('image');
  return carryOutRequest({ ...request, id: randomUuid() });
}

const toUnsentOrder = (order: NewOrder): PictureOrder => ({
  ...order,
  id: randomUuid(),
  trace: undefined,
  end: undefined,
  reason: undefined,
  isLate: undefined,
});

const isIn = (orders: readonly PictureOrder[]) => (order: PictureOrder) => orders.some(({ id }) => id === order.id);

/**
 * Removes only the given `orders` from the stored request with this `id`, because the user has deleted or replaced them.
 * The search for their pictures ends. Other orders of that request go on.
 */
export function dismissOrders({ id, orders }: PictureRequest): void {
  const request = pictureRequests.find(id);
  const rest = request && filterRequestOrders(request, (order) => !isIn(orders)(order));
  if (rest?.orders.length) pictureRequests.save(rest);
  else pictureRequests.forget(id);
}

/** Orders the missing pictures of a request again. */
export async function repeatRequest(request: PictureRequest): Promise<void> {
  const { id, orderedAt, orders } = request;
  const late = orders.filter(({ isLate }) => isLate);
  if (late.length > 0 && !(await recheckLateOrders(id, late))) return;
  const present = pictureRequests.find(id);
  if (!present) return;
  const missing = filterRequestOrders(present, (order) => isIn(orders)(order) && order.end !== 'made');
  if (missing.orders.length === 0) return;
  const again = missing.orders.map((order) => ({
    ...toUnsentOrder(order),
    replaced: order.end ? undefined : order.trace,
  }));
  const repeated = carryOutNewRequest({ orderedAt, orders: again, draft: missing.draft });
  dismissOrders(missing);
  return repeated;
}

/**
 * Searches the gallery before late orders are sent again, because their pictures may be finished now. If the search
 * fails, for example because the device is offline, returns false, and the orders stay late.
 */
async function recheckLateOrders(requestId: string, late: readonly PictureOrder[]): Promise<boolean> {
  // During the check, the orders count as in progress, so that the user can't order them again at the same time.
  for (const { id } of late) updateOrder(requestId, id, { isLate: undefined });
  try {
    const checks = late.map(async ({ id, trace }) => {
      const picture =
        trace &&
        (await checkGalleryForOrder(
          trace,
          createOrderSearchCallbacks(requestId, id).isAwaited,
          fingerprintsOfOpenOrders,
        ));
      if (picture) await addFinishedPicture(requestId, id, picture);
    });
    await Promise.all(checks);
    return true;
  } catch (failure) {
    for (const { id } of late) if (isOrderOpen(requestId, id)) updateOrder(requestId, id, { isLate: true });
    toastFailure(failure);
    return false;
  }
}

/**
 * Tells whether the user has repeated a late order, and the new order has failed. The client then waits for the late
 * order again, because its picture may still come. The service may even have refused the new order only because it is
 * still working on the late one.
 */
const isFailedReplacement = ({ end, replaced }: PictureOrder): boolean =>
  (end === 'lost' || end === 'refused') && replaced !== undefined;

const restoreReplacedOrder = (order: PictureOrder): PictureOrder =>
  isFailedReplacement(order)
    ? { ...toUnsentOrder(order), trace: order.replaced, replaced: undefined, isLate: true }
    : order;

/** Sends the orders that haven't been sent yet, and searches for the pictures of the others. */
export async function carryOutRequest(begun: PictureRequest): Promise<void> {
  pictureRequests.save(begun);
  const { id, draft } = begun;
  const open = openOrdersOf([begun]);
  const unsent = open.filter(({ trace }) => !trace);
  const sent = open.map((order) => order.trace && runOrder(id, order, () => findOrderedPicture(id, order)));
  await Promise.all([...sent, sendOrders(id, unsent, draft)]);
  const request = pictureRequests.find(id);
  if (!request) return;
  if (request.orders.some(isFailedReplacement))
    return carryOutRequest({ ...request, orders: request.orders.map(restoreReplacedOrder) });
  const missing = missingPartOf(request);
  if (draft && missing.orders.length > 0) return returnRequestToUser(missing);
  pictureRequests.forget(id);
  releaseUnusedPhotos(draft?.photoIds);
  void deleteUnusedFiles(draft?.photoIds);
}

/**
 * Removes the photos of an ended request from this page's memory, except those that a composer, another request or a
 * film still uses.
 */
function releaseUnusedPhotos(ids: readonly string[] = []): void {
  // Local storage alone isn't enough, because it contains no finished films, and no unsent work after a sign-out in
  // another browser tab.
  const states = [attachmentStore, pictureRequests.store, filmOrders.store].map((store) => store.getState());
  const uses = JSON.stringify([states, localStore.keys().map(localStore.getItem)]);
  for (const id of ids) if (!uses.includes(id)) releasePhoto(id);
}

/** Puts the request back into the composer. If the composer is in use, the request is shown above it. */
async function returnRequestToUser(request: PictureRequest): Promise<void> {
  pictureRequests.save({ ...request, isWaiting: true });
  if (request.draft && (await returnDraftToStudio(request.draft, request.orders.length)))
    pictureRequests.forget(request.id);
}

/**
 * Puts a request into the composer, or above it if the composer is in use, instead of sending the request. Called when
 * too many other pictures are in progress.
 */
export function refuseRequest(orders: readonly NewOrder[], draft: RequestDraft): Promise<void> {
  const refusal = { end: 'lost', reason: translate('chat:wait_last_message') } as const;
  return returnRequestToUser({
    id: randomUuid(),
    orders: orders.map((order) => ({ ...toUnsentOrder(order), ...refusal })),
    draft,
  });
}

/** Returns the data by which the pictures of all open orders are found, including orders of other browser tabs. */
const fingerprintsOfOpenOrders = () => openOrdersOf(pictureRequests.read()).flatMap(({ trace }) => trace ?? []);

function isOrderOpen(requestId: string, orderId: string): boolean {
  const request = pictureRequests.find(requestId);
  return request !== undefined && openOrdersOf([request]).some(({ id }) => id === orderId);
}

const createOrderSearchCallbacks = (requestId: string, orderId: string): OrderSearchCallbacks => ({
  onLate() {
    updateOrder(requestId, orderId, { isLate: true });
    studioStore.setState(({ isOpen, hasUnread }) => ({ hasUnread: hasUnread || !isOpen }));
  },
  isAwaited: () => isOrderOpen(requestId, orderId),
});

async function findOrderedPicture(requestId: string, order: PictureOrder): Promise<GalleryItem> {
  const left = order.trace as OrderFingerprint;
  const trace = { ...left, soughtAt: limitSearchStart(left) };
  updateOrder(requestId, order.id, { trace });
  const picture = await pollGalleryForOrder(
    trace,
    fingerprintsOfOpenOrders,
    createOrderSearchCallbacks(requestId, order.id),
  );
  if (!picture) throw new HttpError(500, undefined, false);
  return picture;
}

/**
 * Loads the files of several photos, because the service merges photos only if it gets their files. A single photo can
 * stay an address, because the service fetches it by itself.
 */
async function loadSendablePhotos(ids: readonly string[]): Promise<Photo[] | undefined> {
  const photos = await findPhotos(ids);
  if (!photos || photos.length < 2) return photos;
  const fetched = photos.map(async (photo) => ({
    ...photo,
    file: photo.file ?? (await fetchFile(photo.url, photo.name)),
  }));
  return Promise.all(fetched).catch(() => undefined);
}

/**
 * After this time, an unsent order is no longer sent automatically. The user may have ordered the picture on another
 * device.
 */
const MAX_UNSENT_AGE_MS = 5 * 60_000;

/**
 * Resumes a request from before a reload, or from a browser tab that was closed. Orders that are too old to be sent
 * return to the user, who decides about them.
 */
export function resumeRequest(request: PictureRequest): Promise<void> {
  if (Date.now() - (request.orderedAt ?? 0) < MAX_UNSENT_AGE_MS) return carryOutRequest(request);
  const orders = request.orders.map((order) => (order.trace || order.end ? order : { ...order, end: 'lost' as const }));
  return carryOutRequest({ ...request, orders });
}

async function sendOrders(requestId: string, orders: readonly PictureOrder[], draft?: RequestDraft): Promise<void> {
  if (orders.length === 0) return;
  const ends: Promise<void>[] = [];
  const giveUp = (reason?: string) => {
    for (const { id } of orders) endOrder(requestId, id, 'lost', reason);
  };
  try {
    const photos = await loadSendablePhotos(draft?.photoIds ?? []);
    if (!photos) throw new HttpError(500, { message: translate('common:error_upload_files') });
    const newestId = await findNewestMediaId('image');
    const areOrdersSent = await withSavedAspectRatio(draft?.shape, async () => {
      const arrivals: Promise<void>[] = [];
      for (const order of orders) {
        const hasLeft = new Promise<void>((onSent) => {
          ends.push(
            runOrder(requestId, order, () => sendOrder(requestId, order, newestId, photos, onSent).finally(onSent)),
          );
        });
        // The service uses the aspect ratio that the user's settings have when an order arrives. So the saved ratio
        // must stay until the photos are uploaded, which can take longer than the pause below.
        if (photos.length > 0) arrivals.push(hasLeft.then(() => sleep(PAUSE_BETWEEN_ORDERS_MS)));
        await sleep(PAUSE_BETWEEN_ORDERS_MS);
      }
      await Promise.all(arrivals);
    });
    if (!areOrdersSent) giveUp();
  } catch (failure) {
    giveUp(errorMessageOf(failure));
    for (const order of orders.slice(0, 1)) toastReason(order, failure);
  }
  await Promise.all(ends);
}

/**
 * Returns the data by which the order's entry is found in the gallery. The prompt is left out if the service may
 * rewrite the prompt or writes its own.
 */
function createFingerprint(
  { task, prompt, progressConfig, maker }: PictureOrder,
  newestId: number,
  photoCount: number,
): OrderFingerprint {
  const common = {
    mediaType: 'image',
    newestId,
    orderedAt: Date.now(),
    serviceAheadMs: serviceAheadMs(),
    workMs: progressConfig?.time,
  } as const;
  if (task.kind === 'button') return { ...common, maker: task.sourceMaker, prompt: prompt.trim() || undefined };
  const isPromptKept = task.kind !== 'fit' && !(task.kind === 'create' && task.isImprovedPrompt);
  return { ...common, photoCount, modelName: maker, prompt: isPromptKept ? prompt.trim() : undefined };
}

async function sendOrder(
  requestId: string,
  order: PictureOrder,
  newestId: number,
  photos: readonly Photo[],
  onSent: () => void,
) {
  // The connection may have been lost since the previous order was sent. `navigator.onLine` can be wrong, so a small
  // request checks this. If the device is really offline, the request fails, and the order isn't sent.
  if (navigator.onLine === false) await findNewestMediaId('image');
  const trace = createFingerprint(order, newestId, photos.length);
  // From now on the user may have paid. So if the response is lost, the client searches for the picture, and doesn't
  // send this order again.
  updateOrder(requestId, order.id, { trace });
  const markSent = () => {
    // The upload of the photos may have taken minutes, and the service begins only now.
    trace.orderedAt = Date.now();
    updateOrder(requestId, order.id, { trace: { ...trace } });
    onSent();
  };
  // A failed upload also counts as sent, because the next order must not wait for the search that follows.
  return placeOrder(
    trace,
    () => requestOrderedPicture(order, photos, { onSent: markSent }).finally(onSent),
    fingerprintsOfOpenOrders,
    createOrderSearchCallbacks(requestId, order.id),
  );
}

function updateOrder(requestId: string, orderId: string, changes: Partial<PictureOrder>): void {
  const { orders = [] } = pictureRequests.find(requestId) ?? {};
  pictureRequests.update(requestId, {
    orders: orders.map((order) => (order.id === orderId ? { ...order, ...changes } : order)),
  });
}

function endOrder(requestId: string, orderId: string, end: PictureOrder['end'], reason?: string): void {
  updateOrder(requestId, orderId, { end, reason, isLate: undefined });
  clearProgressEntries(orderId);
}

const SHOWN_LENGTH = 60;

/** Shows why an order has failed. If the studio is closed, the message also tells which order it is about. */
function toastReason({ prompt, title }: PictureOrder, failure: unknown): void {
  const reason = failureText(failure, 'common:error');
  const { isOpen } = studioStore.getState();
  toasts.errorToast(isOpen ? reason : `${truncateText(prompt || title, SHOWN_LENGTH)}: ${reason}`);
}

async function addFinishedPicture(requestId: string, orderId: string, picture: GalleryItem | undefined): Promise<void> {
  if (picture) addPicture(picture);
  endOrder(requestId, orderId, 'made');
  if (studioStore.getState().isOpen) announceFinishedMedia('image');
  // If the response has no id for the picture, the picture can't be added to the list here. So the first page of the
  // list is loaded again.
  if (!picture) await refreshPictures();
}

async function runOrder(requestId: string, order: PictureOrder, make: () => Promise<GalleryItem | undefined>) {
  try {
    await addFinishedPicture(requestId, order.id, await make());
  } catch (failure) {
    // The picture was found in another way, or the user has dismissed the order.
    if (!isOrderOpen(requestId, order.id)) return;
    endOrder(requestId, order.id, isRefusal(toHttpError(failure)) ? 'refused' : 'lost', errorMessageOf(failure));
    toastReason(order, failure);
  }
}
