// The way to order a picture or a film. Either is paid for once the service has taken the order, so when the answer gets
// lost, the gallery is searched for what came of it before anybody hears of a failure.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { HttpError, isRefusal, isTransient, toHttpError } from '~/foundation/http/httpError';
import { pollUntilFound } from '~/foundation/http/lostResponse';
import { retryAfterSignIn } from '~/foundation/http/retryAfterSignIn';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { localStore } from '~/foundation/native/storage';
import { type GalleryPage, type GalleryPageSize, getGalleryPage, highestKnownId } from './galleryApi';
import type { GalleryItem, MediaType } from './types';
import { sourceAddressesOf } from './viewer/sourceAddresses';

/** By what an order's entry can be told from others, should the answer get lost. */
export interface OrderFingerprint {
  mediaType: MediaType;
  /** The newest entry of this kind when the order was placed. */
  newestId: number;
  /** Milliseconds since the epoch. Stands in where the newest entry could not be asked for. */
  orderedAt?: number;
  /** By how much the service's clock was ahead then: entries are dated by that. */
  serviceAheadMs?: number;
  /** Since when an earlier page has looked for it. */
  soughtAt?: number;
  /** Nothing where the service finds words of its own. */
  prompt?: string;
  /** Of how many photos it is made, where that is known. */
  photoCount?: number;
  /** What makes it, in the service's own words. */
  maker?: string;
  /** How long the service works before the gallery has an entry at all. */
  workMs?: number;
}

/** For whoever waits for a lost order: he may do so for as long as he likes. */
export interface OrderSearchCallbacks {
  /** It should have been done a minute ago. */
  onLate: () => void;
  /** False when he has given it up. */
  isAwaited: () => boolean;
}

const POLL_MS = 5000;
/** Between two looks, however long the search has lasted. */
const MAX_POLL_PAUSE_MS = 10 * 60_000;
/** Of an order's pause: what another one has seen since is news enough. */
const REUSABLE_AGE_FACTOR = 0.8;
/** Nobody waits longer for what another order has asked. */
const MAX_SHARED_REQUEST_MS = 2 * 60_000;
const LATE_MS = 60_000;
/** An order without known words would take whatever comes. After so long that is another's, from another device, say. */
const MAX_ENTRY_DELAY_MS = 60 * 60_000;
/** Looks after the work should be done: on a busy day it takes many times as long, and is paid for all the same. */
const POLLS_AFTER_WORK = 60;
/** Those of a page that goes on with an old search: the gallery may be out of order at the first. */
const MIN_POLLS_AFTER_RESUME = 12;
const PAGE_SIZE = 25;
/** Limits the requests of one search. These pages hold more entries than anybody makes within the longest pause. */
const MOST_PAGES = 4;
/** An answer needs no longer than this to reach its window once the gallery has the entry. */
const MAX_RESPONSE_DELAY_MS = 1000;
/** No order waits longer for the gallery, */
const GALLERY_WAIT_MS = 3000;
/** unless this page has seen nothing of it: then a lost answer is harder to find. */
const EXTENDED_GALLERY_WAIT_MS = 15_000;

const RETRY_MS = 1000;

/** The newest entry of a gallery that didn't answer in time. */
export const UNKNOWN_ID = Number.MAX_SAFE_INTEGER;
/** So far the clocks of the service and the device may be apart. */
const MAX_CLOCK_DIFFERENCE_MS = 5 * 60_000;

const fetchNewestMedia = (mediaType: MediaType, takeCount: GalleryPageSize, offset = 0) =>
  retryAfterSignIn(() =>
    getGalleryPage({ offset, takeCount, ...(mediaType === 'video' ? { isVideo: true } : { isImage: true }) }),
  );

/** Nothing when the gallery stays out of order. Rejects without a line. */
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
 * To be asked for before anything is ordered. Rejects without a line: then nothing should be ordered. A gallery that is
 * slow or out of order stops nobody: what this page has seen of it must do, or the time.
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

/** Its order is known, so no other may take it for its own: not after a reload, and not in another window. */
export function claimGalleryEntry(entry: ClaimedEntry): void {
  const isOld = (key: string) =>
    key.startsWith(CLAIM_PREFIX) && Date.now() - Number(localStore.getItem(key)) > CLAIM_LIFETIME_MS;
  localStore.keys().filter(isOld).forEach(localStore.removeItem);
  localStore.setItem(claimKey(entry), String(Date.now()));
}

/** Orders whose answers are still to come. */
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

/** On the service's clock alone: by the device's, an order could miss what it has paid for. */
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

/** The device's clock may have been set back. */
const lateAt = ({ orderedAt = 0, workMs = 0 }: OrderFingerprint) => Math.min(orderedAt, Date.now()) + workMs + LATE_MS;

const isLate = (trace: OrderFingerprint): boolean => Date.now() >= lateAt(trace);

/** Of two orders without known words, what comes now belongs to the one that should be getting it now. */
function belongsToOtherOrder(other: OrderFingerprint, trace: OrderFingerprint, item: GalleryItem): boolean {
  if (other.prompt !== undefined) return other.prompt === item.prompt?.trim();
  return isLate(trace) && !isLate(other) && matchesOrder(other, item);
}

const noFingerprints = (): readonly OrderFingerprint[] => [];

/**
 * Returns the newest entries, all pages in one. Requests the next page only while all entries so far are newer than the
 * order, because only then can the order's entry be on it. Continues after the entries that are `seen`.
 */
async function seeSince(
  trace: OrderFingerprint,
  getPage: (offset: number, seenCount: number) => Promise<GalleryPage | undefined>,
  seen: GalleryPage = { media: [], hasMore: true },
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
    // After a new beginning, the first page can bring entries that are newer than the known ones.
    if (!hasGap) media = [...media, ...added].sort((one, other) => other.id - one.id);
    hasMore = count < MOST_PAGES && (hasGap || (page.hasMore && page.media.length > 0));
    offset = hasGap ? 0 : offset + page.media.length - 1;
  }
  return { media, hasMore };
}

/** Without a line nothing is seen: whoever were told then that nothing came of his order would pay for it once more. */
async function retryFetchNewestMedia(trace: OrderFingerprint, seen?: GalleryPage): Promise<GalleryPage> {
  const getPage = (offset: number, seenCount: number) =>
    retryWithBackoff(() => fetchNewestMedia(trace.mediaType, PAGE_SIZE, offset)).catch((failure) => {
      // If a further page fails, the entries so far still count.
      if (seenCount === 0) throw failure;
      return undefined;
    });
  for (;;) {
    try {
      return await seeSince(trace, getPage, seen);
    } catch (failure) {
      if (navigator.onLine || !(failure instanceof HttpError && isTransient(failure))) throw failure;
    }
  }
}

/** What this page has seen last. */
const latestFetches = new Map<MediaType, { at: number; isAwaited: boolean; page: Promise<GalleryPage> }>();

/** One look serves all orders of this page. */
function fetchSharedNewestMedia(trace: OrderFingerprint, pause: number): Promise<GalleryPage> {
  const { mediaType } = trace;
  const last = latestFetches.get(mediaType);
  // The device's clock may have been set back.
  if (last && Math.abs(Date.now() - last.at) < (last.isAwaited ? MAX_SHARED_REQUEST_MS : pause * REUSABLE_AGE_FACTOR)) {
    // An older order may need further pages than the one that has looked.
    last.page = last.page.then((seen) => retryFetchNewestMedia(trace, seen));
    return last.page;
  }
  const page = retryFetchNewestMedia(trace).finally(() => {
    Object.assign(sight, { at: Date.now(), isAwaited: false });
    latestFetches.set(mediaType, sight);
  });
  const sight = { at: Date.now(), isAwaited: true, page };
  latestFetches.set(mediaType, sight);
  return page;
}

/** For an order that outlives its page: no reload begins the search anew. The device's clock may have been set back. */
export function limitSearchStart({ soughtAt = Date.now() }: Pick<OrderFingerprint, 'soughtAt'>): number {
  const earliest = Date.now() - (POLLS_AFTER_WORK - MIN_POLLS_AFTER_RESUME) * POLL_MS;
  return Math.min(Math.max(soughtAt, earliest), Date.now());
}

interface FindEntryOptions {
  underWay: () => readonly OrderFingerprint[];
  isAwaited: () => boolean;
  see: () => Promise<GalleryPage>;
}

async function findAndClaimEntry(
  trace: OrderFingerprint,
  { underWay, isAwaited, see }: FindEntryOptions,
): Promise<GalleryItem | undefined> {
  const isTaken = (item: GalleryItem) =>
    trace.prompt === undefined && underWay().some((other) => belongsToOtherOrder(other, trace, item));
  const isOwn = (item: GalleryItem) => matchesOrder(trace, item) && !isTaken(item);
  const { media, hasMore } = await see();
  // An order without known words takes the oldest entry that fits, and an older one may be on a page that didn't load.
  if (trace.prompt === undefined && hasMore && media.every((item) => isNewer(trace, item))) return undefined;
  if (!media.some((item) => matchesOrder(trace, item))) return undefined;
  // The answers to orders like this one tell which entries are theirs. Other windows may be hearing theirs right now.
  const alike = [...ordersInFlight].filter((order) => canBeConfused(order.trace, trace));
  await Promise.all(alike.map(({ end }) => end));
  // Last, so that of two looks for the same order the second one knows what the first has found.
  await sleep(MAX_RESPONSE_DELAY_MS);
  const oldest = isAwaited() ? media.filter(isOwn).at(-1) : undefined;
  if (oldest) claimGalleryEntry(oldest);
  return oldest;
}

/** The first look may still find it, however late that is. */
async function scheduleOnLate(trace: OrderFingerprint, { onLate, isAwaited }: OrderSearchCallbacks): Promise<void> {
  await sleep(Math.max(lateAt(trace) - Date.now(), POLL_MS));
  if (isAwaited()) onLate();
}

/**
 * Looks until the service's work should be done, and for five minutes more; ever more seldom after that, for as long as
 * somebody watches. Each entry is found once. An order without known words leaves to those `underWay` what is theirs.
 */
export async function pollGalleryForOrder(
  trace: OrderFingerprint,
  underWay = noFingerprints,
  watch?: OrderSearchCallbacks,
): Promise<GalleryItem | undefined> {
  const { isAwaited = () => true } = watch ?? {};
  let pause = POLL_MS;
  const see = () => fetchSharedNewestMedia(trace, pause);
  const find = async () => (isAwaited() ? findAndClaimEntry(trace, { underWay, isAwaited, see }) : null);
  const times = POLLS_AFTER_WORK + Math.ceil((trace.workMs ?? 0) / POLL_MS);
  if (watch) void scheduleOnLate(trace, watch);
  let found = await pollUntilFound(find, { times, everyMs: POLL_MS, since: trace.soughtAt });
  while (found === undefined && watch) {
    pause = Math.min(2 * pause, MAX_POLL_PAUSE_MS);
    await sleep(pause);
    found = await find().catch(() => undefined);
  }
  return found ?? undefined;
}

/**
 * For whoever orders anew what he has waited for in vain. Rejects without a line: then nothing should be ordered. A gallery
 * that is slow or out of order doesn't stop him. One that has what he waits for does, however long it takes to tell whose
 * that is.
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
  const see = () => seeSince(trace, getPage);
  const lookNow = () => findAndClaimEntry(trace, { underWay, isAwaited, see });
  // More may have come while the first look waited for others.
  return (await lookNow()) ?? (await lookNow());
}

/** Rejects when the service refuses, or when nothing came of a lost order, or nobody waits for it any more. */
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
