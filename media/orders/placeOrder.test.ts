// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sleep } from '~/foundation/format/sleep';
import { HttpError } from '~/foundation/http/httpError';
import { type GalleryPage, type GalleryPageRequest, getGalleryPage } from '../galleryApi';
import type { GalleryItem } from '../types';
import {
  checkGalleryForOrder,
  findNewestMediaId,
  limitSearchStart,
  type OrderFingerprint,
  placeOrder,
  pollGalleryForOrder,
  UNKNOWN_ID,
} from './placeOrder';

// `highestKnownId` reads `lastId` only when it is called, so the variable may be declared further
// down. It returns a number here, never undefined, so `findNewestMediaId` waits only 3 seconds for
// a gallery that doesn't respond.
vi.mock('../galleryApi', () => ({ getGalleryPage: vi.fn(), highestKnownId: () => lastId }));

/** Newest first, as the service lists them. */
let gallery: GalleryItem[];
/**
 * The id of the newest entry. Not reset between tests, because `placeOrder.ts` remembers the entries that it has found
 * for the orders of earlier tests, and never returns them again.
 */
let lastId = 0;

/**
 * Ids only grow and each entry goes to the front, so the newest entry has the highest id, which
 * `isNewer` relies on. The returned object is the one in the gallery, so tests can compare results
 * with `toBe`.
 */
function make(prompt: string, facts: Partial<GalleryItem> = {}) {
  lastId += 1;
  const made: GalleryItem = { id: lastId, mediaType: 'image', prompt, ...facts };
  gallery.unshift(made);
  return made;
}

/**
 * Uses the fake clock. An entry without `createdAt` counts as made in 1970, so it is older than
 * any order if the newest id is unknown.
 */
const dated = () => ({ createdAt: new Date().toISOString() });
/**
 * `make` already puts the entries into the gallery. The returned list is reversed, so that it is
 * newest first and can serve as a gallery page.
 */
const makeMany = (count: number) => Array.from({ length: count }, () => make('owl', dated())).reverse();

/**
 * Rejects other page sizes with an answered error, so a changed `PAGE_SIZE` in `placeOrder.ts`
 * can't pass these tests unnoticed.
 */
async function readGallery({ offset, takeCount }: GalleryPageRequest): Promise<GalleryPage> {
  if (![25, 20, 1].includes(takeCount)) throw new HttpError(400, undefined);
  const end = offset + takeCount;
  return { media: gallery.slice(offset, end), hasMore: gallery.length > end };
}

/**
 * Enough time for `pollGalleryForOrder` to stop without a result, if the device is online. With its parameter `watch`,
 * it would go on.
 */
const LONG_MS = 10 * 60_000;

/**
 * A single object, so that tests can tell that an order fails with its original failure, and not
 * with one from the later search.
 */
const lost = new HttpError(500, { message: 'Failed to fetch' }, false);
const lose = async () => {
  throw lost;
};

/**
 * Sends the order only after the newest id is known, so entries that a test makes afterwards count
 * as newer. A failed request becomes a plain value, so `Promise.all` can collect successes and
 * failures together.
 */
const order = async (prompt: string, request: () => Promise<{ id: number }>) =>
  placeOrder({ mediaType: 'image', newestId: await findNewestMediaId('image'), prompt }, request).then(
    ({ id }) => id,
    (failure) => failure,
  );

const DAY_MS = 24 * 3600 * 1000;
/** Each test runs on a day of its own, because `placeOrder.ts` uses the gallery's latest response again for a while. */
let now = Date.now();

// The gallery begins with an old fox that has the same text as most orders. A search that ignored
// `newestId` would return it. The jump of a day also makes the last shared response too old to be
// used again.
beforeEach(() => {
  now += DAY_MS;
  vi.useFakeTimers({ now });
  gallery = [];
  make('fox');
  vi.mocked(getGalleryPage).mockImplementation(readGallery);
});
// Without this, a test that sets `navigator.onLine` to false would leave the later tests offline,
// where failed gallery requests are repeated without end.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// With 12 seconds of work, the search has 60 + 3 = 63 polls, 5 seconds apart, so it lasts about
// 315 seconds. The picture appears after 200 seconds, more than 16 times the expected duration.
test('a picture that takes many times as long as usual is found', async () => {
  const found = pollGalleryForOrder({ mediaType: 'image', newestId: lastId, prompt: 'fox', workMs: 12_000 });
  await vi.advanceTimersByTimeAsync(200_000);
  const made = make('fox');
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await found).toBe(made);
});

test('each lost response finds an entry of its own, and no old one, even if two orders are equal', async () => {
  const request = vi.fn(lose);
  const orders = Promise.all(['fox', 'fox', 'owl', 'cat'].map((prompt) => order(prompt, request)));
  await vi.advanceTimersByTimeAsync(10_000);
  // There are three entries for four orders. The cat gets none, so its search runs out of polls
  // and the order fails with the original error.
  const [owl, first, second] = [make('owl'), make('fox'), make('fox')];
  await vi.advanceTimersByTimeAsync(LONG_MS);
  const [one, other, ...rest] = await orders;
  // Either search may claim either fox, so the ids are compared as a set. Two equal ids would make
  // the set too small.
  expect(new Set([one, other])).toEqual(new Set([first.id, second.id]));
  expect(rest).toEqual([owl.id, lost]);
  // Each order was sent only once, even the one whose picture was never found.
  expect(request).toHaveBeenCalledTimes(4);
});

test('a search leaves an entry to its own order, whose response is still under way', async () => {
  let answer = (_: GalleryItem) => {};
  const answered = order('fox', () => new Promise((resolve) => (answer = resolve)));
  const other = order('fox', lose);
  await vi.advanceTimersByTimeAsync(0);
  const made = make('fox');
  // A poll may see the picture now, but the search then waits for the first order, which is still
  // in `ordersInFlight`. When the response arrives, that order claims the entry, and the search
  // finds nothing that is left for it.
  await vi.advanceTimersByTimeAsync(5000);
  answer(made);
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await Promise.all([answered, other])).toEqual([made.id, lost]);
});

test('a search leaves an entry to its own order, even if that order was sent during the search', async () => {
  const trace = { mediaType: 'image', newestId: await findNewestMediaId('image'), prompt: 'fox' } as const;
  let endLook = () => {};
  // Holds the gallery response back until `endLook` is called. The list is copied only then, so it
  // contains the picture of the order that is sent in between. The search must therefore collect
  // the orders in flight after the response, not before its request.
  vi.mocked(getGalleryPage).mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => (endLook = resolve));
    return { media: [...gallery], hasMore: false };
  });
  const search = pollGalleryForOrder(trace);
  await vi.advanceTimersByTimeAsync(0);
  let answer = (_: GalleryItem) => {};
  const order = placeOrder(trace, () => new Promise<GalleryItem>((resolve) => (answer = resolve)));
  const made = make('fox');
  endLook();
  await vi.advanceTimersByTimeAsync(10_000);
  answer(made);
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await Promise.all([search, order])).toEqual([undefined, made]);
});

test('a user who orders again gets the picture that is there, even if an equal order takes minutes', async () => {
  let answer = (_: GalleryItem) => {};
  const slow = order('fox', () => new Promise((resolve) => (answer = resolve)));
  let isFound = false;
  const search = order('fox', lose).finally(() => (isFound = true));
  await vi.advanceTimersByTimeAsync(0);
  const made = make('fox');
  await vi.advanceTimersByTimeAsync(60_000);
  // Only ids above `newestId` count as newer, so with `made.id - 1` the picture itself is still a
  // candidate.
  const trace = { mediaType: 'image', newestId: made.id - 1, prompt: 'fox' } as const;
  // `search` and `checkGalleryForOrder` look for the same picture. If `search` finds the picture first,
  // `checkGalleryForOrder` must find nothing.
  const again = checkGalleryForOrder(trace, () => !isFound).then((found) => found ?? isFound);
  await vi.advanceTimersByTimeAsync(60_000);
  // The slow order claims this second fox, which leaves the first one free for the two searches
  // that have been waiting.
  answer(make('fox'));
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await Promise.all([search, again, slow])).toEqual([made.id, true, made.id + 1]);
});

test('a user who orders again gets a picture that was finished while the check waited for an equal order', async () => {
  const trace = { mediaType: 'image', newestId: await findNewestMediaId('image'), prompt: 'fox' } as const;
  let answer = (_: GalleryItem) => {};
  void order('fox', () => new Promise((resolve) => (answer = resolve)));
  await vi.advanceTimersByTimeAsync(0);
  const other = make('fox');
  const again = checkGalleryForOrder(trace, () => true);
  await vi.advanceTimersByTimeAsync(60_000);
  // The first look loaded the gallery before this picture existed, and its only candidate is about
  // to be claimed by the equal order. Only the second look of `checkGalleryForOrder` can return
  // this one.
  const own = make('fox');
  answer(other);
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await again).toBe(own);
});

test('a user who orders again gets their picture, even if another device has made many since', async () => {
  const trace = { mediaType: 'image', newestId: lastId, prompt: 'fox' } as const;
  const made = make('fox');
  // Pages overlap by one entry, so they begin at 0, 24, 48 and so on. The picture is at index 130,
  // on the sixth page, which begins at 120. The four pages of a regular poll would end at index
  // 96.
  makeMany(130);
  const again = checkGalleryForOrder(trace, () => true);
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await again).toBe(made);
});

test('nothing is ordered again when the connection is lost between two pages of the gallery', async () => {
  const trace = { mediaType: 'image', newestId: lastId } as const;
  makeMany(30);
  // All 25 entries of the first page are newer than the order, so a second page is needed. Its
  // failure must reach the caller: a result of undefined would mean that the order can be sent
  // again.
  vi.mocked(getGalleryPage).mockImplementation((request) => (request.offset ? lose() : readGallery(request)));
  const again = checkGalleryForOrder(trace, () => true).catch((failure) => failure);
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await again).toBe(lost);
});

test('a slow gallery stops no order, and the picture of a lost response is still found', async () => {
  // Only the request for the newest id hangs. After 3 seconds, `findNewestMediaId` uses the
  // highest known id instead, so the order is sent within the 5 seconds below.
  vi.mocked(getGalleryPage).mockReturnValueOnce(new Promise(() => {}));
  const request = vi.fn(lose);
  const slow = order('fox', request);
  await vi.advanceTimersByTimeAsync(5000);
  expect(request).toHaveBeenCalled();
  const made = make('fox');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await slow).toBe(made.id);
});

test('four searches send no more requests than one, fewer and fewer, and find their pictures a day later', async () => {
  const looksWithin = async (ms: number) => {
    vi.mocked(getGalleryPage).mockClear();
    await vi.advanceTimersByTimeAsync(ms);
    return vi.mocked(getGalleryPage).mock.calls.length;
  };
  const newestId = lastId;
  const seek = (prompt: string) =>
    pollGalleryForOrder({ mediaType: 'image', newestId, prompt }, undefined, { onLate() {}, isAwaited: () => true });
  const found = [seek('fox')];
  const forOne = await looksWithin(3_600_000);
  for (const prompt of ['owl', 'cat', 'elk']) {
    found.push(seek(prompt));
    // The searches start at different moments, so their polls don't coincide. They share a
    // response only because it is still younger than 80% of the pause.
    await vi.advanceTimersByTimeAsync(850);
  }
  expect(await looksWithin(3_600_000)).toBeLessThanOrEqual(forOne);
  // With the longest pause of 10 minutes, one search polls 6 times an hour, or 144 times a day.
  // The limit of 192 leaves some room.
  expect(await looksWithin(DAY_MS)).toBeLessThanOrEqual(24 * 8);
  const made = ['fox', 'owl', 'cat', 'elk'].map((prompt) => make(prompt));
  // Combined before the clock moves, so that it is already settled when it races against the plain
  // string below.
  const all = Promise.all(found);
  await vi.advanceTimersByTimeAsync(1_200_000);
  expect(await Promise.race([all, 'still looking'])).toEqual(made);
});

test.each([
  ['seems to work', true, 5],
  ['is lost for two hours', false, 120],
])('a picture that was made while the connection %s is found, and not paid for again', async (_, isOnline, minutes) => {
  // While the device is offline, `retryFetchNewestMedia` keeps trying within a single poll, so two
  // hours don't use up the polls. While it seems online, the failure leaves that loop.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline);
  const request = vi.fn(lose);
  const waiting = order('fox', request);
  await vi.advanceTimersByTimeAsync(0);
  const made = make('fox');
  vi.mocked(getGalleryPage).mockRejectedValue(lost);
  await vi.advanceTimersByTimeAsync(minutes * 60_000);
  vi.mocked(getGalleryPage).mockResolvedValue({ media: gallery, hasMore: false });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await waiting).toBe(made.id);
  expect(request).toHaveBeenCalledTimes(1);
});

test.each([
  ['responds with errors', new HttpError(500, undefined), 20_000],
  ['can’t be reached', lost, 5 * 60_000],
])('a picture is found an hour later, even if the gallery %s at first', async (_, failure, lastsMs) => {
  const trace = { mediaType: 'image', newestId: lastId, prompt: 'fox' } as const;
  const made = make('fox');
  vi.mocked(getGalleryPage).mockRejectedValue(failure);
  // `limitSearchStart` moves the start from an hour ago to 48 × 5 seconds = 4 minutes ago. Of the
  // 60 polls, 12 are left.
  const found = pollGalleryForOrder({ ...trace, soughtAt: limitSearchStart({ soughtAt: Date.now() - 3_600_000 }) });
  await vi.advanceTimersByTimeAsync(lastsMs);
  vi.mocked(getGalleryPage).mockResolvedValue({ media: gallery, hasMore: false });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await Promise.race([found, 'still looking'])).toBe(made);
});

test.each([
  ['begin the second page', 25, {}, () => {}],
  ['are on a later page', 60, {}, () => {}],
  ['differ from old ones only by their time', 60, { newestId: UNKNOWN_ID }, () => {}],
  ['move down between two pages, because another device adds entries', 24, {}, () => makeMany(3)],
  ['move up between two pages, because another device deletes entries', 25, {}, () => gallery.splice(0, 3)],
  ['move up, and nothing of the first page is left', 25, {}, () => gallery.splice(0, 25)],
])('one check finds each of two equal pictures once when they %s', async (_, newer, known, changeGallery) => {
  const trace = { mediaType: 'image', newestId: lastId, orderedAt: Date.now(), ...known } as const;
  // With `soughtAt: 0`, a search counts as begun long ago, so it checks the gallery only once.
  const seek = (facts: Partial<OrderFingerprint>) => pollGalleryForOrder({ ...trace, ...facts, soughtAt: 0 });
  // These old foxes have ids of 0 and below and no date, so they count as old both by id and by
  // time.
  gallery = Array.from({ length: 30 }, (_, index) => ({ id: -index, mediaType: 'image', prompt: 'fox' }));
  const made = [make('fox', dated()), make('fox', dated())];
  makeMany(newer);
  // Changes the gallery right after the first page is read. If 3 of 25 newer entries are deleted,
  // the two foxes move from 25 and 26 to 22 and 23, but the next page begins at 24. It contains no
  // known entry, so the search begins again at the first page.
  vi.mocked(getGalleryPage).mockImplementationOnce(async (request) => {
    const page = await readGallery(request);
    changeGallery();
    return page;
  });
  // The first search is for a newer order and needs only the first page of the gallery. The others need more pages.
  const found = [seek({ newestId: lastId, prompt: 'elk' }), seek({ prompt: 'fox' }), seek({ prompt: 'fox' })];
  await vi.advanceTimersByTimeAsync(LONG_MS);
  // A search takes the oldest entry that fits and claims it, so the first fox search gets the
  // first picture and the next search gets the second.
  expect(await Promise.all(found)).toEqual([undefined, ...made]);
});

test.each([
  ['returns new entries each time', () => makeMany(25)],
  ['has no entries', () => []],
])('a search ends, although the gallery %s and always claims to have more', async (_, list) => {
  // New entries each time look like a gap between pages, which restarts the search at the first
  // page. The limit of four pages ends this. An empty page ends the search by itself.
  vi.mocked(getGalleryPage).mockImplementation(async () => ({ media: list(), hasMore: true }));
  const found = pollGalleryForOrder({ mediaType: 'image', newestId: lastId, prompt: 'fox', soughtAt: 0 });
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await found).toBeUndefined();
});

test('an unreadable response from the gallery ends the search, even if the device claims to be offline', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const waiting = order('fox', lose);
  await vi.advanceTimersByTimeAsync(0);
  vi.mocked(getGalleryPage).mockImplementation(async () => {
    // Lets time pass with each response, so that an endless retry could show up as 'still looking'
    // instead of blocking the test.
    await sleep(100);
    throw new TypeError('No list');
  });
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await Promise.race([waiting, 'still looking'])).toBe(lost);
});

test('a refusal ends an order at once, whatever its status', async () => {
  const refusal = new HttpError(500, { message: 'The model is asleep' });
  const refused = order('fox', async () => {
    // A search would find this entry and report success, so the test shows that a refusal skips
    // the search.
    make('fox');
    throw refusal;
  });
  await vi.advanceTimersByTimeAsync(0);
  expect(await refused).toBe(refusal);
});

test('after a reload, an order doesn’t take the picture of another order', async () => {
  const newestId = await findNewestMediaId('image');
  const first = make('fox');
  await order('fox', async () => first);
  // The new module has no orders in flight and no shared response, as after a reload. Only the
  // claim in local storage still tells that the first fox is taken.
  vi.resetModules();
  const newPage = await import('./placeOrder');
  const found = newPage.pollGalleryForOrder({ mediaType: 'image', newestId, prompt: 'fox' });
  await vi.advanceTimersByTimeAsync(10_000);
  const second = make('fox');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await found).toBe(second);
});

test.each([
  ['made from another number of photos', { photoCount: 2 }, { originalUrl: '/p/1' }],
  ['made from text alone', { photoCount: 2 }, {}],
  ['by another model', { maker: 'Flux' }, { imageGenerationType: 'Grok' }],
])('a lost order doesn’t take a picture %s', async (_, known, facts) => {
  // Without a prompt, and with entries that have no date, neither text nor age can rule the
  // picture out. Only the number of photos or the model can.
  const found = pollGalleryForOrder({ mediaType: 'image', newestId: await findNewestMediaId('image'), ...known });
  make('', facts);
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await found).toBeUndefined();
});

test('an order with an unknown text leaves a picture to the order with the same text', async () => {
  const trace = { mediaType: 'image', newestId: await findNewestMediaId('image') } as const;
  // Without the list of other orders, this search would take the fox, because an order with an
  // unknown text takes the oldest entry that fits.
  const found = pollGalleryForOrder(trace, () => [{ ...trace, prompt: 'fox' }]);
  make('fox');
  await vi.advanceTimersByTimeAsync(10_000);
  const own = make('a described owl');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await found).toBe(own);
});

test('if the newest entry is unknown, the time tells a lost picture from old ones', async () => {
  make('owl', { createdAt: new Date(Date.now() - 3_600_000) });
  // Entries count as newer if they are dated at most 5 minutes before the order. The old owl is an
  // hour older, so only its date rules it out.
  const found = pollGalleryForOrder({ mediaType: 'image', newestId: UNKNOWN_ID, orderedAt: Date.now(), prompt: 'owl' });
  await vi.advanceTimersByTimeAsync(10_000);
  const made = make('owl', { createdAt: new Date().toISOString() });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await found).toBe(made);
});

test('a user who orders again gets their picture, even while another order with an unknown text runs', async () => {
  const common = { mediaType: 'image', newestId: await findNewestMediaId('image') } as const;
  // Late since two minutes, because an order without `workMs` counts as late after one minute.
  // `present` isn't late yet, so it has priority for new entries while it is under way.
  const late = { ...common, orderedAt: Date.now() - 180_000 };
  const present = { ...common, orderedAt: Date.now() };
  let underWay: OrderFingerprint[] = [late, present];
  let answer = (_: GalleryItem) => {};
  // The list is read again after the wait for orders in flight. Once `present` has its response
  // and is gone from the list, the described owl is free for the late order.
  void placeOrder(present, () => new Promise<GalleryItem>((resolve) => (answer = resolve))).then(() => {
    underWay = [late];
  });
  const own = make('a described owl');
  const isAwaited = () => true;
  const again = checkGalleryForOrder(late, isAwaited, () => underWay);
  await vi.advanceTimersByTimeAsync(10_000);
  answer(make('a described fox'));
  await vi.advanceTimersByTimeAsync(LONG_MS);
  expect(await again).toBe(own);
});
