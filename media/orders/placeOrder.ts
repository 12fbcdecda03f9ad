// Sends orders for pictures and films. The user pays as soon as the service accepts an order. So if the response is
// lost, the gallery is searched for the result before the user is told of a failure.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { HttpError, isRefusal, isTransient, toHttpError } from '~/foundation/http/httpError';
import { pollUntilFound } from '~/foundation/http/lostResponse';
import { retryAfterSignIn } from '~/foundation/http/retryAfterSignIn';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { localStore } from '~/foundation/native/storage';
import { getShortChatModelName } from '~/models/modelNames';
import { type GalleryPage, type GalleryPageSize, getGalleryPage, highestKnownId } from '../galleryApi';
import { sourceAddressesOf } from '../sourceAddresses';
import type { GalleryItem, MediaType } from '../types';

/**
 * The data by which the gallery entry of an order is found if the response is lost. Stored as `trace` within the orders
 * in local storage, so the fields must keep their names.
 */
export interface OrderFingerprint {
  mediaType: MediaType;
  /** The id of the newest gallery entry with this `mediaType` when the order was sent. */
  newestId: number;
  /** Milliseconds since the epoch. Decides which entries are newer than the order if `newestId` is unknown. */
  orderedAt?: number;
  /** How far the service's clock was ahead of the device's clock. The service dates entries by its own clock. */
  serviceAheadMs?: number;
  /** When the search for a resumed order began, possibly before the page was reloaded. */
  soughtAt?: number;
  /**
   * The text of the order. Undefined if the service writes or changes the text, because the text of the gallery entry
   * is unknown then.
   */
  prompt?: string;
  /** The number of photos that the picture is made of, if known. */
  photoCount?: number;
  /** The model, as the service names it in `imageGenerationType`. */
  maker?: string;
  /**
   * The model's name, or its id if the client knows no name. Only decides which of several open orders gets an entry
   * that fits them all, because the service may use another name in `imageGenerationType`.
   */
  modelName?: string;
  /** How long the service is expected to work before the entry appears in the gallery. */
  workMs?: number;
}

/**
 * Callbacks for the search for an order whose response was lost. A search with these callbacks goes on until the
 * order's gallery entry is found, or until `isAwaited` returns false.
 */
export interface OrderSearchCallbacks {
  /** Called one minute after the picture or film should have been finished. */
  onLate: () => void;
  /**
   * Returns false once the search can stop, because the order's gallery entry is known, the order has ended, or the
   * user has given the order up.
   */
  isAwaited: () => boolean;
}

const POLL_MS = 5000;
/** After the regular polls, the pause between two polls doubles each time, up to this limit. */
const MAX_POLL_PAUSE_MS = 10 * 60_000;
/** Orders share a gallery response while it is younger than this fraction of the pause between two polls. */
const REUSABLE_AGE_FACTOR = 0.8;
/** An order waits no longer than this for the gallery request of another order. Then it sends its own. */
const MAX_SHARED_REQUEST_MS = 2 * 60_000;
const LATE_MS = 60_000;
/**
 * The service writes or changes the prompts of some orders. For such an order, a gallery entry counts as its result
 * only if the entry is at most this much newer than the order. Otherwise the order would take any later entry, for
 * example one that was ordered on another device.
 */
const MAX_ENTRY_DELAY_MS = 60 * 60_000;
/**
 * The number of polls after the service should have finished the work. The number is high, because the work takes many
 * times as long on a busy day. If the polls ended before the work, the user would have paid for nothing.
 */
const POLLS_AFTER_WORK = 60;
/** A resumed search sends at least this many polls, because the gallery may respond with errors at first. */
const MIN_POLLS_AFTER_RESUME = 12;
const PAGE_SIZE = 25;
/** Limits the requests of one poll. */
const MAX_PAGES = 4;
/**
 * Limits the requests of the check before a late order is sent again. It looks further back than a poll, because the
 * user may have made many pictures on another device, and would pay for this one twice.
 */
const MAX_PAGES_BEFORE_REPEAT = 10;
/** The response to an order reaches the browser tab at most this long after the order's entry is in the gallery. */
const MAX_RESPONSE_DELAY_MS = 1000;
/** Limits how long a new order waits for the id of the newest gallery entry. */
const GALLERY_WAIT_MS = 3000;
/**
 * Replaces `GALLERY_WAIT_MS` if no gallery entry is known yet. Then it is worth a longer wait to learn the id of the
 * newest entry: if the order's response is lost, this id helps to find the order's result in the gallery.
 * Also limits the gallery requests that look for the result of a late order before the order is sent again.
 */
const EXTENDED_GALLERY_WAIT_MS = 15_000;

const RETRY_MS = 1000;

/** Stands for the id of the newest entry if the gallery hasn't responded in time. */
export const UNKNOWN_ID = Number.MAX_SAFE_INTEGER;
/** The clocks of the service and of the device are expected to differ by no more than this. */
const MAX_CLOCK_DIFFERENCE_MS = 5 * 60_000;

const fetchNewestMedia = (mediaType: MediaType, takeCount: GalleryPageSize, offset = 0) =>
  retryAfterSignIn(() =>
    getGalleryPage({ offset, takeCount, ...(mediaType === 'video' ? { isVideo: true } : { isImage: true }) }),
  );

/**
 * Loads the newest gallery entries. Resolves with undefined if the gallery responds with errors for as long as
 * `patience`. Rejects if offline.
 */
async function tryFetchNewestMedia(
  mediaType: MediaType,
  takeCount: GalleryPageSize,
  patience: number,
  offset?: number,
): Promise<GalleryPage | undefined> {
  for (let waited = 0; waited < patience; waited += RETRY_MS) {
    try {
      return await fetchNewestMedia(mediaType, takeCount, offset);
    } catch (failure) {
      if (!toHttpError(failure).isAnswered) throw failure;
      await sleep(RETRY_MS);
    }
  }
  return undefined;
}

async function tryFetchNewestMediaId(mediaType: MediaType, patience: number): Promise<number | undefined> {
  const page = await tryFetchNewestMedia(mediaType, 1, patience);
  return page ? (page.media[0]?.id ?? 0) : highestKnownId(mediaType);
}

/**
 * Returns the id of the newest gallery entry. Call this function before each order. Rejects if the device is offline,
 * so that nothing is ordered. A slow or failing gallery doesn't stop the order: after a few seconds, the function
 * returns the highest id that is known so far, or UNKNOWN_ID if there is none. With UNKNOWN_ID, the time of the order
 * tells which entries are newer.
 */
export async function findNewestMediaId(mediaType: MediaType): Promise<number> {
  const patience = highestKnownId(mediaType) === undefined ? EXTENDED_GALLERY_WAIT_MS : GALLERY_WAIT_MS;
  const late = sleep(patience).then(() => highestKnownId(mediaType));
  return (await Promise.race([tryFetchNewestMediaId(mediaType, patience), late])) ?? UNKNOWN_ID;
}

const CLAIM_PREFIX = storageKeys.CLAIMED_MEDIA_PREFIX;
const CLAIM_LIFETIME_MS = 7 * 24 * 3600 * 1000;

type ClaimedEntry = Pick<GalleryItem, 'id' | 'mediaType'>;

const claimKey = ({ id, mediaType }: ClaimedEntry) => `${CLAIM_PREFIX}${mediaType}-${id}`;
const isClaimed = (entry: ClaimedEntry) => localStore.getItem(claimKey(entry)) !== null;

/**
 * Marks a gallery entry as the result of an order, so that no other order takes the entry, even after a reload or in
 * another browser tab.
 */
export function claimGalleryEntry(entry: ClaimedEntry): void {
  const isOld = (key: string) =>
    key.startsWith(CLAIM_PREFIX) && Date.now() - Number(localStore.getItem(key)) > CLAIM_LIFETIME_MS;
  localStore.keys().filter(isOld).forEach(localStore.removeItem);
  localStore.setItem(claimKey(entry), String(Date.now()));
}

/** Orders that have been sent, and are still waiting for their responses. */
const ordersInFlight = new Set<{ trace: OrderFingerprint; end: Promise<unknown> }>();

const canBeConfused = (one: OrderFingerprint, other: OrderFingerprint) =>
  one.mediaType === other.mediaType &&
  (one.prompt === undefined || other.prompt === undefined || one.prompt === other.prompt);

function isNewer(
  { newestId, orderedAt = UNKNOWN_ID }: OrderFingerprint,
  { id, createdAt = new Date(0) }: GalleryItem,
): boolean {
  if (newestId < UNKNOWN_ID) return id > newestId;
  return new Date(createdAt).getTime() > orderedAt - MAX_CLOCK_DIFFERENCE_MS;
}

/**
 * Tells whether an entry is too new for an order. Uses only the service's clock: with the device's clock, an order
 * could miss the entry that the user has paid for.
 */
function isMuchNewer({ orderedAt, serviceAheadMs }: OrderFingerprint, { createdAt }: GalleryItem): boolean {
  if (orderedAt === undefined || serviceAheadMs === undefined || createdAt === undefined) return false;
  return new Date(createdAt).getTime() > orderedAt + serviceAheadMs + MAX_ENTRY_DELAY_MS;
}

function matchesOrder(trace: OrderFingerprint, item: GalleryItem): boolean {
  const { prompt, photoCount, maker } = trace;
  return (
    isNewer(trace, item) &&
    !isClaimed(item) &&
    (prompt === undefined ? !isMuchNewer(trace, item) : item.prompt?.trim() === prompt) &&
    (photoCount === undefined || sourceAddressesOf(item).length === photoCount) &&
    (maker === undefined || item.imageGenerationType === maker)
  );
}

/**
 * Returns when an order counts as late: one minute after its picture or film should have been finished. `orderedAt`
 * lies in the future if the device's clock was set back.
 */
const lateAt = ({ orderedAt = 0, workMs = 0 }: OrderFingerprint) => Math.min(orderedAt, Date.now()) + workMs + LATE_MS;

const isLate = (trace: OrderFingerprint): boolean => Date.now() >= lateAt(trace);

/** Tells whether a gallery entry names the model of the order. Returns false if the order's model is unknown. */
const isByModelOf = (
  { maker, modelName = maker }: OrderFingerprint,
  { imageGenerationType: name }: GalleryItem,
): boolean => !!modelName && [name, getShortChatModelName(name, 'image')].includes(modelName);

/**
 * Returns whether a gallery entry belongs to the order `other`, so that the order `trace` must not take it. If only the
 * prompt of `other` is known, `other` gets the entries with that prompt. If both orders have the same prompt, or if both
 * prompts are unknown, the entry may belong to either order. Then the order whose model the entry names gets it. If that
 * doesn't decide and the prompts are unknown, `other` gets the entry only if the result of `trace` is late but the
 * result of `other` isn't, because a new entry is more likely the result that is due now.
 */
function belongsToOtherOrder(other: OrderFingerprint, trace: OrderFingerprint, item: GalleryItem): boolean {
  if (other.prompt !== trace.prompt) return trace.prompt === undefined && other.prompt === item.prompt?.trim();
  if (!matchesOrder(other, item)) return false;
  const isByOther = isByModelOf(other, item);
  if (isByOther !== isByModelOf(trace, item)) return isByOther;
  return trace.prompt === undefined && isLate(trace) && !isLate(other);
}

const noFingerprints = (): readonly OrderFingerprint[] => [];

/**
 * Returns the newest gallery entries, from as many pages as the search for an order needs. The next page is requested
 * only while all loaded entries are newer than the order, because only then can the order's entry be on that page.
 * `seen` contains the entries that are already loaded.
 */
async function fetchEntriesSince(
  trace: OrderFingerprint,
  getPage: (offset: number, seenCount: number) => Promise<GalleryPage | undefined>,
  seen: GalleryPage = { media: [], hasMore: true },
  maxPages = MAX_PAGES,
): Promise<GalleryPage> {
  let { media, hasMore } = seen;
  let offset = Math.max(0, media.length - 1);
  for (let count = 1; hasMore && media.every((item) => isNewer(trace, item)); count += 1) {
    const page = await getPage(offset, media.length);
    if (!page) break;
    const known = new Set(media.map(({ id }) => id));
    // Each page begins with the last entry of the page before. If no known entry comes again, entries were deleted
    // meanwhile, and this page may have skipped others. The search then begins again at the first page.
    const hasGap = offset > 0 && !page.media.some(({ id }) => known.has(id));
    const added = page.media.filter(({ id }) => !known.has(id));
    // Sorts the entries, because a search that has begun again can find newer entries than the known ones.
    if (!hasGap) media = [...media, ...added].sort((one, other) => other.id - one.id);
    hasMore = count < maxPages && (hasGap || (page.hasMore && page.media.length > 0));
    offset = hasGap ? 0 : offset + page.media.length - 1;
  }
  return { media, hasMore };
}

/**
 * Loads the newest gallery entries, and retries for as long as the device is offline. Otherwise the user would be told
 * that the order has failed, and would pay for it again.
 */
async function retryFetchNewestMedia(trace: OrderFingerprint, seen?: GalleryPage): Promise<GalleryPage> {
  const getPage = (offset: number, seenCount: number) =>
    retryWithBackoff(() => fetchNewestMedia(trace.mediaType, PAGE_SIZE, offset)).catch((failure) => {
      // If a further page fails, the search uses the entries that have been loaded so far.
      if (seenCount === 0) throw failure;
      return undefined;
    });
  for (;;) {
    try {
      return await fetchEntriesSince(trace, getPage, seen);
    } catch (failure) {
      if (navigator.onLine || !(failure instanceof HttpError && isTransient(failure))) throw failure;
    }
  }
}

/** The latest gallery request of this browser tab, for each kind of media. */
const latestFetches = new Map<MediaType, { at: number; isAwaited: boolean; page: Promise<GalleryPage> }>();

/** Returns the newest entries. All orders of this browser tab share one request. */
function fetchSharedNewestMedia(trace: OrderFingerprint, pause: number): Promise<GalleryPage> {
  const { mediaType } = trace;
  const last = latestFetches.get(mediaType);
  // The difference is negative if the device's clock was set back.
  if (last && Math.abs(Date.now() - last.at) < (last.isAwaited ? MAX_SHARED_REQUEST_MS : pause * REUSABLE_AGE_FACTOR)) {
    // An older order may need more pages than the order that has sent the request.
    last.page = last.page.then((seen) => retryFetchNewestMedia(trace, seen));
    return last.page;
  }
  const page = retryFetchNewestMedia(trace).finally(() => {
    Object.assign(latestFetch, { at: Date.now(), isAwaited: false });
    latestFetches.set(mediaType, latestFetch);
  });
  const latestFetch = { at: Date.now(), isAwaited: true, page };
  latestFetches.set(mediaType, latestFetch);
  return page;
}

/**
 * Returns when the search for a resumed order began. If that was too long ago, returns a later time, because otherwise
 * `pollGalleryForOrder` would stop almost at once.
 */
export function limitSearchStart({ soughtAt = Date.now() }: Pick<OrderFingerprint, 'soughtAt'>): number {
  // The polls are counted from the returned time, so that a reload doesn't start the count again. From `earliest`, the
  // search can still send `MIN_POLLS_AFTER_RESUME` polls.
  const earliest = Date.now() - (POLLS_AFTER_WORK - MIN_POLLS_AFTER_RESUME) * POLL_MS;
  // `soughtAt`, the beginning of the search, lies in the future if the device's clock was set back.
  return Math.min(Math.max(soughtAt, earliest), Date.now());
}

interface FindEntryOptions {
  underWay: () => readonly OrderFingerprint[];
  isAwaited: () => boolean;
  fetchEntries: () => Promise<GalleryPage>;
}

async function findAndClaimEntry(
  trace: OrderFingerprint,
  { underWay, isAwaited, fetchEntries }: FindEntryOptions,
): Promise<GalleryItem | undefined> {
  const isTaken = (item: GalleryItem) => underWay().some((other) => belongsToOtherOrder(other, trace, item));
  const isOwn = (item: GalleryItem) => matchesOrder(trace, item) && !isTaken(item);
  const { media, hasMore } = await fetchEntries();
  // An order with an unknown prompt takes the oldest entry that fits. That entry may be on a page that isn't loaded yet.
  if (trace.prompt === undefined && hasMore && media.every((item) => isNewer(trace, item))) return undefined;
  if (!media.some((item) => matchesOrder(trace, item))) return undefined;
  // Similar orders of this browser tab learn from their responses which gallery entries belong to them. So this search
  // waits for these responses, until those orders have claimed their entries.
  const alike = [...ordersInFlight].filter((order) => canBeConfused(order.trace, trace));
  await Promise.all(alike.map(({ end }) => end));
  // Another browser tab may be receiving the response to its own order right now. The pause gives that browser tab time
  // to claim its gallery entry, so that this search doesn't take the entry.
  await sleep(MAX_RESPONSE_DELAY_MS);
  // If two searches run for the same order, the second one notices here what the first one has found.
  const oldest = isAwaited() ? media.filter(isOwn).at(-1) : undefined;
  if (oldest) claimGalleryEntry(oldest);
  return oldest;
}

/**
 * Calls `onLate` when the order counts as late, but at the earliest after `POLL_MS`, so that the first poll usually has
 * time to find the entry.
 */
async function scheduleOnLate(trace: OrderFingerprint, { onLate, isAwaited }: OrderSearchCallbacks): Promise<void> {
  await sleep(Math.max(lateAt(trace) - Date.now(), POLL_MS));
  if (isAwaited()) onLate();
}

/**
 * Polls the gallery until the order's picture or film appears there, and returns that gallery entry. Gives up five
 * minutes after the work should be done, or with `watch` only when the order is no longer awaited.
 */
export async function pollGalleryForOrder(
  trace: OrderFingerprint,
  underWay = noFingerprints,
  watch?: OrderSearchCallbacks,
): Promise<GalleryItem | undefined> {
  const { isAwaited = () => true } = watch ?? {};
  let pause = POLL_MS;
  const see = () => fetchSharedNewestMedia(trace, pause);
  const find = async () => (isAwaited() ? findAndClaimEntry(trace, { underWay, isAwaited, fetchEntries: see }) : null);
  const times = POLLS_AFTER_WORK + Math.ceil((trace.workMs ?? 0) / POLL_MS);
  if (watch) void scheduleOnLate(trace, watch);
  let found = await pollUntilFound(find, { times, everyMs: POLL_MS, since: trace.soughtAt });
  // With `watch`, the polls go on with longer and longer pauses.
  while (found === undefined && watch) {
    pause = Math.min(2 * pause, MAX_POLL_PAUSE_MS);
    await sleep(pause);
    found = await find().catch(() => undefined);
  }
  return found ?? undefined;
}

/**
 * Searches the gallery for the result of a late order, before the order is sent again. Rejects if offline, so that
 * nothing is ordered. If the gallery is slow or responds with errors, resolves with undefined, so that the order can be
 * sent again anyway. If the gallery has an entry that fits, the check lasts until it is clear which order the entry
 * belongs to.
 */
export async function checkGalleryForOrder(
  trace: OrderFingerprint,
  isAwaited: () => boolean,
  underWay = noFingerprints,
): Promise<GalleryItem | undefined> {
  const getPage = (offset: number) =>
    Promise.race([
      tryFetchNewestMedia(trace.mediaType, PAGE_SIZE, EXTENDED_GALLERY_WAIT_MS, offset),
      sleep(EXTENDED_GALLERY_WAIT_MS).then(() => undefined),
    ]);
  const see = () => fetchEntriesSince(trace, getPage, undefined, MAX_PAGES_BEFORE_REPEAT);
  const checkNow = () => findAndClaimEntry(trace, { underWay, isAwaited, fetchEntries: see });
  // More entries may have appeared while the first check waited for other orders.
  return (await checkNow()) ?? (await checkNow());
}

/**
 * Sends an order, and searches the gallery for the result if the response is lost. Rejects if the service refuses the
 * order, if the search finds nothing, or if the order is no longer awaited.
 */
export async function placeOrder<Made extends { id: number } | undefined>(
  trace: OrderFingerprint,
  request: () => Promise<Made>,
  underWay = noFingerprints,
  watch?: OrderSearchCallbacks,
): Promise<Made | GalleryItem> {
  const answer = retryAfterSignIn(request).then((made) => {
    if (made) claimGalleryEntry({ id: made.id, mediaType: trace.mediaType });
    return made;
  });
  const order = { trace, end: answer.catch(() => {}) };
  ordersInFlight.add(order);
  try {
    return await answer;
  } catch (failure) {
    ordersInFlight.delete(order);
    const found = isRefusal(toHttpError(failure)) ? undefined : await pollGalleryForOrder(trace, underWay, watch);
    if (!found) throw failure;
    return found;
  } finally {
    ordersInFlight.delete(order);
  }
}
