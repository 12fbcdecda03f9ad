// Carries out the user's requests for pictures. Each order has its card while it runs, and ends as a picture or as a
// message that tells why there is none. A request that leads to nothing comes back whole.
import { findPhotos, type Photo, tidyPhotos } from '~/chat/attachments/keptFiles';
import { randomUuid } from '~/foundation/format/randomUuid';
import { sleep } from '~/foundation/format/sleep';
import { fetchFile } from '~/foundation/http/fetchFile';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { clearProgressEntries } from '~/messages/progress/generationProgress';
import { announceMade } from '../announceMade';
import { findLostEntry, findNewestId, placeOrder, soughtSince, type Trace } from '../placeOrder';
import type { GalleryItem } from '../types';
import { askForPicture } from './askForPicture';
import { inShape } from './composer/aspect';
import { returnDraft } from './composer/studioDraft';
import { addPicture, refreshPictures } from './picturePages';
import {
  openOrdersOf,
  type PictureOrder,
  type PictureRequest,
  pictureRequests,
  type RequestDraft,
} from './pictureRequests';
import { studioStore } from './studioStore';

export type NewOrder = Omit<PictureOrder, 'id' | 'trace' | 'end'>;

const BETWEEN_STARTS_MS = 850;

/** Resolves when every picture has come or failed. Their cards are there at once. */
export const placeRequest = (orders: readonly NewOrder[], draft?: RequestDraft): Promise<void> =>
  begin({ id: randomUuid(), orders: orders.map(asNew), draft });

const asNew = (order: NewOrder): PictureOrder => ({ ...order, id: randomUuid(), trace: undefined, end: undefined });

/** For a refused request: the same once more. */
export const repeatRequest = ({ id, orderedAt, orders, draft }: PictureRequest): Promise<void> =>
  begin({ id, orderedAt, orders: orders.map(asNew), draft });

/** Goes on with what is still open. */
export async function begin(begun: PictureRequest): Promise<void> {
  pictureRequests.save(begun);
  const { id, draft } = begun;
  const open = openOrdersOf([begun]);
  const unsent = open.filter(({ trace }) => !trace);
  const sent = open.map((order) => order.trace && settle(id, order, () => findAgain(id, order)));
  await Promise.all([...sent, sendAll(id, unsent, draft)]);
  const request = pictureRequests.find(id);
  if (!request) return;
  const back = whatComesBack(request);
  if (back) return giveBack(back);
  pictureRequests.forget(id);
  void tidyPhotos(draft?.photoIds);
}

/** The whole request when nothing came of it, else what the service has neither made nor refused. */
function whatComesBack(request: PictureRequest): PictureRequest | undefined {
  const { draft, orders } = request;
  const isInVain = orders.every(({ end }) => end !== 'made');
  const back = orders.filter(({ end }) => isInVain || end === 'lost');
  if (!draft || back.length === 0) return undefined;
  const { models = [] } = draft;
  const left = models.length > 1 ? models.filter((_, index) => back.includes(orders[index] as PictureOrder)) : models;
  return { ...request, orders: back, draft: { ...draft, models: draft.models && left } };
}

/** To the composer, or to a place of its own above it. */
async function giveBack(request: PictureRequest): Promise<void> {
  pictureRequests.save({ ...request, isWaiting: true });
  if (request.draft && (await returnDraft(request.draft, request.orders.length))) pictureRequests.forget(request.id);
}

/** For a request that can't be followed now. */
export const refuseRequest = (orders: readonly NewOrder[], draft: RequestDraft): Promise<void> =>
  giveBack({ id: randomUuid(), orders: orders.map((order) => ({ ...asNew(order), end: 'lost' })), draft });

/** In all windows. */
const wordsUnderWay = () => openOrdersOf(pictureRequests.read()).flatMap(({ trace }) => trace?.prompt || []);

async function findAgain(requestId: string, order: PictureOrder): Promise<GalleryItem> {
  const left = order.trace as Trace;
  const trace = { ...left, soughtAt: soughtSince(left) };
  updateOrder(requestId, order.id, { trace });
  const picture = await findLostEntry(trace, wordsUnderWay);
  if (!picture) throw new HttpError(500, undefined, false);
  return picture;
}

/** The service fetches a single photo by itself. Those that become one picture it takes as files only. */
async function findSendable(ids: readonly string[]): Promise<Photo[] | undefined> {
  const photos = await findPhotos(ids);
  if (!photos || photos.length < 2) return photos;
  const fetched = photos.map(async (photo) => ({
    ...photo,
    file: photo.file ?? (await fetchFile(photo.url, photo.name)),
  }));
  return Promise.all(fetched).catch(() => undefined);
}

/** Whoever comes back later than that may have ordered elsewhere what hadn't gone out. */
const FRESH_MS = 5 * 60_000;

/** For what an earlier page has left. What is no longer sent returns to the user, who decides anew. */
export function resume(request: PictureRequest): Promise<void> {
  if (Date.now() - (request.orderedAt ?? 0) < FRESH_MS) return begin(request);
  const orders = request.orders.map((order) => (order.trace || order.end ? order : { ...order, end: 'lost' as const }));
  return begin({ ...request, orders });
}

async function sendAll(requestId: string, orders: readonly PictureOrder[], draft?: RequestDraft): Promise<void> {
  if (orders.length === 0) return;
  const ends: Promise<void>[] = [];
  const giveUp = () => {
    for (const { id } of orders) endOrder(requestId, id, 'lost');
  };
  try {
    const photos = await findSendable(draft?.photoIds ?? []);
    if (!photos) throw new HttpError(500, { message: translate('common:error_upload_files') });
    const newestId = await findNewestId('image');
    const isShapeSettled = await inShape(draft?.shape, async () => {
      const arrivals: Promise<void>[] = [];
      for (const order of orders) {
        const hasLeft = new Promise<void>((onSent) => {
          ends.push(settle(requestId, order, () => place(requestId, order, newestId, photos, onSent).finally(onSent)));
        });
        // Photos may be on their way for longer than the next order waits.
        if (photos.length > 0) arrivals.push(hasLeft.then(() => sleep(BETWEEN_STARTS_MS)));
        await sleep(BETWEEN_STARTS_MS);
      }
      await Promise.all(arrivals);
    });
    if (!isShapeSettled) giveUp();
  } catch (failure) {
    giveUp();
    toastFailure(failure, 'common:unknown_error_repeat');
  }
  await Promise.all(ends);
}

/** By what the picture can be found: the service may put a description into other words, or has one of its own. */
function traceOf({ task, prompt, progressConfig }: PictureOrder, newestId: number, photoCount: number): Trace {
  const common = { mediaType: 'image', newestId, orderedAt: Date.now(), workMs: progressConfig?.time } as const;
  if (task.kind === 'button') return { ...common, maker: task.sourceMaker, prompt: prompt.trim() || undefined };
  const isPromptKept = task.kind !== 'fit' && !(task.kind === 'create' && task.isImprovedPrompt);
  return { ...common, photoCount, prompt: isPromptKept ? prompt.trim() : undefined };
}

async function place(
  requestId: string,
  order: PictureOrder,
  newestId: number,
  photos: readonly Photo[],
  onSent: () => void,
) {
  // The line may have gone since the last one left. This rejects then.
  if (navigator.onLine === false) await findNewestId('image');
  const trace = traceOf(order, newestId, photos.length);
  // From now on it may be paid for, so it is looked for and never sent again.
  updateOrder(requestId, order.id, { trace });
  // An upload that breaks off has left, too, however long its picture is looked for.
  return placeOrder(trace, () => askForPicture(order, photos, { onSent }).finally(onSent), wordsUnderWay);
}

function updateOrder(requestId: string, orderId: string, changes: Partial<PictureOrder>): void {
  const { orders = [] } = pictureRequests.find(requestId) ?? {};
  pictureRequests.update(requestId, {
    orders: orders.map((order) => (order.id === orderId ? { ...order, ...changes } : order)),
  });
}

function endOrder(requestId: string, orderId: string, end: PictureOrder['end']): void {
  updateOrder(requestId, orderId, { end });
  clearProgressEntries(orderId);
}

async function settle(requestId: string, { id }: PictureOrder, make: () => Promise<GalleryItem | undefined>) {
  try {
    const picture = await make();
    if (picture) addPicture(picture);
    endOrder(requestId, id, 'made');
    if (studioStore.getState().isOpen) announceMade('image');
    // Nothing can be asked about a picture whose id isn't known: the service's own list has it.
    if (!picture) await refreshPictures();
  } catch (failure) {
    endOrder(requestId, id, isRefusal(toHttpError(failure)) ? 'refused' : 'lost');
    toastFailure(failure, 'common:unknown_error_repeat');
  }
}
