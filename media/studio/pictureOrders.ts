// Carries out the user's requests for pictures. Each order has its card while it runs, and ends as a picture or as a
// message that tells why there is none. A request that leads to nothing comes back whole. One whose answer got lost may have
// been carried out: it is looked for until its user decides otherwise.
import { deleteUnusedPhotos, findPhotos, type Photo } from '~/attachments/keptFiles';
import { randomUuid } from '~/foundation/format/randomUuid';
import { sleep } from '~/foundation/format/sleep';
import { truncateText } from '~/foundation/format/text';
import { fetchFile } from '~/foundation/http/fetchFile';
import { errorMessageOf, HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { serviceAheadMs } from '~/foundation/http/serviceClock';
import { failureText } from '~/foundation/shell/failureText';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { clearProgressEntries } from '~/messages/progress/generationProgress';
import { announceFinishedMedia } from '../announceFinishedMedia';
import {
  checkGalleryForOrder,
  findNewestMediaId,
  limitSearchStart,
  type OrderFingerprint,
  type OrderSearchCallbacks,
  placeOrder,
  pollGalleryForOrder,
} from '../placeOrder';
import type { GalleryItem } from '../types';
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

export type NewOrder = Omit<PictureOrder, 'id' | 'trace' | 'end'>;

const BETWEEN_STARTS_MS = 850;

/** Resolves when every picture has come or failed. Their cards are there at once. */
export const orderPictures = (orders: readonly NewOrder[], draft?: RequestDraft): Promise<void> =>
  carryOutRequest({ id: randomUuid(), orders: orders.map(toUnsentOrder), draft });

const toUnsentOrder = (order: NewOrder): PictureOrder => ({
  ...order,
  id: randomUuid(),
  trace: undefined,
  end: undefined,
  reason: undefined,
  isLate: undefined,
});

const isIn = (orders: readonly PictureOrder[]) => (order: PictureOrder) => orders.some(({ id }) => id === order.id);

/** The user has decided about these, whatever else is still under way for the same request. Nobody looks for them any more. */
export function dismissOrders({ id, orders }: PictureRequest): void {
  const request = pictureRequests.find(id);
  const rest = request && filterRequestOrders(request, (order) => !isIn(orders)(order));
  if (rest?.orders.length) pictureRequests.save(rest);
  else pictureRequests.forget(id);
}

/** The same once more, for a request of which something is missing. */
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
  const repeated = carryOutRequest({ id: randomUuid(), orderedAt, orders: again, draft: missing.draft });
  dismissOrders(missing);
  return repeated;
}

/** They may have been made since the last look. False without a line: then they wait on. */
async function recheckLateOrders(requestId: string, late: readonly PictureOrder[]): Promise<boolean> {
  // Meanwhile they are at work like others, so nobody asks for them twice.
  for (const { id } of late) updateOrder(requestId, id, { isLate: undefined });
  try {
    const looks = late.map(async ({ id, trace }) => {
      const picture =
        trace &&
        (await checkGalleryForOrder(
          trace,
          createOrderSearchCallbacks(requestId, id).isAwaited,
          fingerprintsOfOpenOrders,
        ));
      if (picture) await addFinishedPicture(requestId, id, picture);
    });
    await Promise.all(looks);
    return true;
  } catch (failure) {
    for (const { id } of late) if (isOrderOpen(requestId, id)) updateOrder(requestId, id, { isLate: true });
    toastFailure(failure);
    return false;
  }
}

/** It never left or was refused, so the one whose place it should have taken may still come: that may be the very reason. */
const isFailedReplacement = ({ end, replaced }: PictureOrder): boolean =>
  (end === 'lost' || end === 'refused') && replaced !== undefined;

const restoreReplacedOrder = (order: PictureOrder): PictureOrder =>
  isFailedReplacement(order)
    ? { ...toUnsentOrder(order), trace: order.replaced, replaced: undefined, isLate: true }
    : order;

/** Goes on with what is still open. */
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
  void deleteUnusedPhotos(draft?.photoIds);
}

/** To the composer, or to a place of its own above it. */
async function returnRequestToUser(request: PictureRequest): Promise<void> {
  pictureRequests.save({ ...request, isWaiting: true });
  if (request.draft && (await returnDraftToStudio(request.draft, request.orders.length)))
    pictureRequests.forget(request.id);
}

/** For a request that can't be followed now: others are at work. */
export function refuseRequest(orders: readonly NewOrder[], draft: RequestDraft): Promise<void> {
  const refusal = { end: 'lost', reason: translate('chat:wait_last_message') } as const;
  return returnRequestToUser({
    id: randomUuid(),
    orders: orders.map((order) => ({ ...toUnsentOrder(order), ...refusal })),
    draft,
  });
}

/** In all windows. */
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

/** The service fetches a single photo by itself. Those that become one picture it takes as files only. */
async function loadSendablePhotos(ids: readonly string[]): Promise<Photo[] | undefined> {
  const photos = await findPhotos(ids);
  if (!photos || photos.length < 2) return photos;
  const fetched = photos.map(async (photo) => ({
    ...photo,
    file: photo.file ?? (await fetchFile(photo.url, photo.name)),
  }));
  return Promise.all(fetched).catch(() => undefined);
}

/** Whoever comes back later than that may have ordered elsewhere what hadn't gone out. */
const MAX_UNSENT_AGE_MS = 5 * 60_000;

/** For what an earlier page has left. What is no longer sent returns to the user, who decides anew. */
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
        // Photos may be on their way for longer than the next order waits.
        if (photos.length > 0) arrivals.push(hasLeft.then(() => sleep(BETWEEN_STARTS_MS)));
        await sleep(BETWEEN_STARTS_MS);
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

/** By what the picture can be found: the service may put a description into other words, or has one of its own. */
function createFingerprint(
  { task, prompt, progressConfig }: PictureOrder,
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
  return { ...common, photoCount, prompt: isPromptKept ? prompt.trim() : undefined };
}

async function sendOrder(
  requestId: string,
  order: PictureOrder,
  newestId: number,
  photos: readonly Photo[],
  onSent: () => void,
) {
  // The line may have gone since the last one left. This rejects then.
  if (navigator.onLine === false) await findNewestMediaId('image');
  const trace = createFingerprint(order, newestId, photos.length);
  // From now on it may be paid for, so it is looked for and never sent again.
  updateOrder(requestId, order.id, { trace });
  const markSent = () => {
    // Photos may have been on their way for minutes. The service begins only now.
    trace.orderedAt = Date.now();
    updateOrder(requestId, order.id, { trace: { ...trace } });
    onSent();
  };
  // An upload that breaks off has left, too, however long its picture is looked for.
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

/** Whoever looks at something else meanwhile is told what it is about. */
function toastReason({ prompt, title }: PictureOrder, failure: unknown): void {
  const reason = failureText(failure);
  const { isOpen } = studioStore.getState();
  toasts.errorToast(isOpen ? reason : `${truncateText(prompt || title, SHOWN_LENGTH)}: ${reason}`);
}

async function addFinishedPicture(requestId: string, orderId: string, picture: GalleryItem | undefined): Promise<void> {
  if (picture) addPicture(picture);
  endOrder(requestId, orderId, 'made');
  if (studioStore.getState().isOpen) announceFinishedMedia('image');
  // Nothing can be asked about a picture whose id isn't known: the service's own list has it.
  if (!picture) await refreshPictures();
}

async function runOrder(requestId: string, order: PictureOrder, make: () => Promise<GalleryItem | undefined>) {
  try {
    await addFinishedPicture(requestId, order.id, await make());
  } catch (failure) {
    // Found otherwise, or given up.
    if (!isOrderOpen(requestId, order.id)) return;
    endOrder(requestId, order.id, isRefusal(toHttpError(failure)) ? 'refused' : 'lost', errorMessageOf(failure));
    toastReason(order, failure);
  }
}
