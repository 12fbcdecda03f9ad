// The way to order a picture or a film. Either is paid for once the service has taken the order, so when the answer gets
// lost, the gallery is searched for what came of it before anybody hears of a failure.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { HttpError, isPassing, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { lookFor } from '~/foundation/http/lookFor';
import { untilAnswered } from '~/foundation/http/untilAnswered';
import { untilSignedIn } from '~/foundation/http/untilSignedIn';
import { localStore } from '~/foundation/native/storage';
import { type GalleryPage, type GalleryPageSize, getGalleryPage, highestKnownId } from './galleryApi';
import type { GalleryItem, MediaType } from './types';
import { sourceAddressesOf } from './viewer/sourceAddresses';

/** By what an order's entry can be told from others, should the answer get lost. */
export interface Trace {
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
export interface Watch {
  /** It should have been done a minute ago. */
  onLate: () => void;
  /** False when he has given it up. */
  isAwaited: () => boolean;
}

const EVERY_MS = 5000;
/** Between two looks, however long the search has lasted. */
const LONGEST_PAUSE_MS = 10 * 60_000;
/** Of an order's pause: what another one has seen since is news enough. */
const NEWS = 0.8;
/** Nobody waits longer for what another order has asked. */
const HANGING_MS = 2 * 60_000;
const LATE_MS = 60_000;
/** An order without known words would take whatever comes. After so long that is another's, from another device, say. */
const LONGEST_MS = 60 * 60_000;
/** Looks after the work should be done: on a busy day it takes many times as long, and is paid for all the same. */
const LAST_LOOKS = 60;
/** Those of a page that goes on with an old search: the gallery may be out of order at the first. */
const LEAST_LOOKS = 12;
const PAGE_SIZE = 25;
/** Limits the requests of one search. These pages hold more entries than anybody makes within the longest pause. */
const MOST_PAGES = 4;
/** An answer needs no longer than this to reach its window once the gallery has the entry. */
const HEARING_MS = 1000;
/** No order waits longer for the gallery, */
const PATIENCE_MS = 3000;
/** unless this page has seen nothing of it: then a lost answer is harder to find. */
const FIRST_PATIENCE_MS = 15_000;

const RETRY_MS = 1000;

/** The newest entry of a gallery that didn't answer in time. */
export const UNKNOWN_ID = Number.MAX_SAFE_INTEGER;
/** So far the clocks of the service and the device may be apart. */
const CLOCKS_DIFFER_MS = 5 * 60_000;

const newestOf = (mediaType: MediaType, takeCount: GalleryPageSize, offset = 0) =>
  untilSignedIn(() =>
    getGalleryPage({ offset, takeCount, ...(mediaType === 'video' ? { isVideo: true } : { isImage: true }) }),
  );

/** Nothing when the gallery stays out of order. Rejects without a line. */
async function seeInTime(
  mediaType: MediaType,
  takeCount: GalleryPageSize,
  patience: number,
  offset?: number,
): Promise<GalleryPage | undefined> {
  for (let waited = 0; waited < patience; waited += RETRY_MS) {
    try {
      return await newestOf(mediaType, takeCount, offset);
    } catch (failure) {
      if (!toHttpError(failure).isAnswered) throw failure;
      await sleep(RETRY_MS);
    }
  }
  return undefined;
}

async function askForNewestId(mediaType: MediaType, patience: number): Promise<number | undefined> {
  const page = await seeInTime(mediaType, 1, patience);
  return page ? (page.media[0]?.id ?? 0) : highestKnownId(mediaType);
}

/**
 * To be asked for before anything is ordered. Rejects without a line: then nothing should be ordered. A gallery that is
 * slow or out of order stops nobody: what this page has seen of it must do, or the time.
 */
export async function findNewestId(mediaType: MediaType): Promise<number> {
  const patience = highestKnownId(mediaType) === undefined ? FIRST_PATIENCE_MS : PATIENCE_MS;
  const late = sleep(patience).then(() => highestKnownId(mediaType));
  return (await Promise.race([askForNewestId(mediaType, patience), late])) ?? UNKNOWN_ID;
}

const CLAIM_PREFIX = storageKeys.CLAIMED_MEDIA_PREFIX;
const CLAIM_LASTS_MS = 7 * 24 * 3600 * 1000;

type ClaimedEntry = Pick<GalleryItem, 'id' | 'mediaType'>;

const claimKey = ({ id, mediaType }: ClaimedEntry) => `${CLAIM_PREFIX}${mediaType}-${id}`;
const isClaimed = (entry: ClaimedEntry) => localStore.getItem(claimKey(entry)) !== null;

/** Its order is known, so no other may take it for its own: not after a reload, and not in another window. */
export function claimEntry(entry: ClaimedEntry): void {
  const isOld = (key: string) =>
    key.startsWith(CLAIM_PREFIX) && Date.now() - Number(localStore.getItem(key)) > CLAIM_LASTS_MS;
  localStore.keys().filter(isOld).forEach(localStore.removeItem);
  localStore.setItem(claimKey(entry), String(Date.now()));
}

/** Orders whose answers are still to come. */
const awaited = new Set<{ trace: Trace; end: Promise<unknown> }>();

const areAlike = (one: Trace, other: Trace) =>
  one.mediaType === other.mediaType &&
  (one.prompt === undefined || other.prompt === undefined || one.prompt === other.prompt);

function isNewer({ newestId, orderedAt = UNKNOWN_ID }: Trace, { id, createdAt = new Date(0) }: GalleryItem): boolean {
  if (newestId < UNKNOWN_ID) return id > newestId;
  return new Date(createdAt).getTime() > orderedAt - CLOCKS_DIFFER_MS;
}

/** On the service's clock alone: by the device's, an order could miss what it has paid for. */
function isMuchNewer({ orderedAt, serviceAheadMs }: Trace, { createdAt }: GalleryItem): boolean {
  if (orderedAt === undefined || serviceAheadMs === undefined || createdAt === undefined) return false;
  return new Date(createdAt).getTime() > orderedAt + serviceAheadMs + LONGEST_MS;
}

function fits(trace: Trace, item: GalleryItem): boolean {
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
const lateAt = ({ orderedAt = 0, workMs = 0 }: Trace) => Math.min(orderedAt, Date.now()) + workMs + LATE_MS;

const isLate = (trace: Trace): boolean => Date.now() >= lateAt(trace);

/** Of two orders without known words, what comes now belongs to the one that should be getting it now. */
function isRatherFor(other: Trace, trace: Trace, item: GalleryItem): boolean {
  if (other.prompt !== undefined) return other.prompt === item.prompt?.trim();
  return isLate(trace) && !isLate(other) && fits(other, item);
}

const NONE = (): readonly Trace[] => [];

/**
 * Returns the newest entries, all pages in one. Requests the next page only while all entries so far are newer than the
 * order, because only then can the order's entry be on it. Continues after the entries that are `seen`.
 */
async function seeSince(
  trace: Trace,
  getPage: (offset: number) => Promise<GalleryPage | undefined>,
  seen: GalleryPage = { media: [], hasMore: true },
): Promise<GalleryPage> {
  let { media, hasMore } = seen;
  let offset = Math.max(0, media.length - 1);
  for (let count = 1; hasMore && media.every((item) => isNewer(trace, item)); count += 1) {
    const page = await getPage(offset);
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
async function untilSeen(trace: Trace, seen?: GalleryPage): Promise<GalleryPage> {
  const getPage = (offset: number) =>
    untilAnswered(() => newestOf(trace.mediaType, PAGE_SIZE, offset)).catch((failure) => {
      // If a further page fails, the entries so far still count.
      if (offset === 0) throw failure;
      return undefined;
    });
  for (;;) {
    try {
      return await seeSince(trace, getPage, seen);
    } catch (failure) {
      if (navigator.onLine || !(failure instanceof HttpError && isPassing(failure))) throw failure;
    }
  }
}

/** What this page has seen last. */
const sights = new Map<MediaType, { at: number; isAwaited: boolean; page: Promise<GalleryPage> }>();

/** One look serves all orders of this page. */
function seeTogether(trace: Trace, pause: number): Promise<GalleryPage> {
  const { mediaType } = trace;
  const last = sights.get(mediaType);
  // The device's clock may have been set back.
  if (last && Math.abs(Date.now() - last.at) < (last.isAwaited ? HANGING_MS : pause * NEWS)) {
    // An older order may need further pages than the one that has looked.
    last.page = last.page.then((seen) => untilSeen(trace, seen));
    return last.page;
  }
  const page = untilSeen(trace).finally(() => {
    Object.assign(sight, { at: Date.now(), isAwaited: false });
    sights.set(mediaType, sight);
  });
  const sight = { at: Date.now(), isAwaited: true, page };
  sights.set(mediaType, sight);
  return page;
}

/** For an order that outlives its page: no reload begins the search anew. The device's clock may have been set back. */
export function soughtSince({ soughtAt = Date.now() }: Pick<Trace, 'soughtAt'>): number {
  const earliest = Date.now() - (LAST_LOOKS - LEAST_LOOKS) * EVERY_MS;
  return Math.min(Math.max(soughtAt, earliest), Date.now());
}

interface Look {
  underWay: () => readonly Trace[];
  isAwaited: () => boolean;
  see: () => Promise<GalleryPage>;
}

async function look(trace: Trace, { underWay, isAwaited, see }: Look): Promise<GalleryItem | undefined> {
  const isTaken = (item: GalleryItem) =>
    trace.prompt === undefined && underWay().some((other) => isRatherFor(other, trace, item));
  const isOwn = (item: GalleryItem) => fits(trace, item) && !isTaken(item);
  const { media, hasMore } = await see();
  // An order without known words takes the oldest entry that fits, and an older one may be on a page that didn't load.
  if (trace.prompt === undefined && hasMore && media.every((item) => isNewer(trace, item))) return undefined;
  if (!media.some((item) => fits(trace, item))) return undefined;
  // The answers to orders like this one tell which entries are theirs. Other windows may be hearing theirs right now.
  const alike = [...awaited].filter((order) => areAlike(order.trace, trace));
  await Promise.all(alike.map(({ end }) => end));
  // Last, so that of two looks for the same order the second one knows what the first has found.
  await sleep(HEARING_MS);
  const oldest = isAwaited() ? media.filter(isOwn).at(-1) : undefined;
  if (oldest) claimEntry(oldest);
  return oldest;
}

/** The first look may still find it, however late that is. */
async function tellWhenLate(trace: Trace, { onLate, isAwaited }: Watch): Promise<void> {
  await sleep(Math.max(lateAt(trace) - Date.now(), EVERY_MS));
  if (isAwaited()) onLate();
}

/**
 * Looks until the service's work should be done, and for five minutes more; ever more seldom after that, for as long as
 * somebody watches. Each entry is found once. An order without known words leaves to those `underWay` what is theirs.
 */
export async function findLostEntry(trace: Trace, underWay = NONE, watch?: Watch): Promise<GalleryItem | undefined> {
  const { isAwaited = () => true } = watch ?? {};
  let pause = EVERY_MS;
  const see = () => seeTogether(trace, pause);
  const find = async () => (isAwaited() ? look(trace, { underWay, isAwaited, see }) : null);
  const times = LAST_LOOKS + Math.ceil((trace.workMs ?? 0) / EVERY_MS);
  if (watch) void tellWhenLate(trace, watch);
  let found = await lookFor(find, { times, everyMs: EVERY_MS, since: trace.soughtAt });
  while (found === undefined && watch) {
    pause = Math.min(2 * pause, LONGEST_PAUSE_MS);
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
export async function lookOnceMore(
  trace: Trace,
  isAwaited: () => boolean,
  underWay = NONE,
): Promise<GalleryItem | undefined> {
  const getPage = (offset: number) =>
    Promise.race([
      seeInTime(trace.mediaType, PAGE_SIZE, FIRST_PATIENCE_MS, offset),
      sleep(FIRST_PATIENCE_MS).then(() => undefined),
    ]);
  const see = () => seeSince(trace, getPage);
  const lookNow = () => look(trace, { underWay, isAwaited, see });
  // More may have come while the first look waited for others.
  return (await lookNow()) ?? (await lookNow());
}

/** Rejects when the service refuses, or when nothing came of a lost order, or nobody waits for it any more. */
export async function placeOrder<Made extends { id: number } | undefined>(
  trace: Trace,
  request: () => Promise<Made>,
  underWay = NONE,
  watch?: Watch,
): Promise<Made | GalleryItem> {
  const answer = untilSignedIn(request).then((made) => {
    if (made) claimEntry({ id: made.id, mediaType: trace.mediaType });
    return made;
  });
  const order = { trace, end: answer.catch(() => {}) };
  awaited.add(order);
  try {
    return await answer;
  } catch (failure) {
    awaited.delete(order);
    const found = isRefusal(toHttpError(failure)) ? undefined : await findLostEntry(trace, underWay, watch);
    if (!found) throw failure;
    return found;
  } finally {
    awaited.delete(order);
  }
}
