// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { attachmentStore } from '~/attachments/attachments';
import { readEntries } from '~/chat/drafts/draftEntries';
import { storageKeys } from '~/foundation/config/storageKeys';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { browserTabId } from '~/foundation/shell/browserTabs';
import { userStore } from '~/foundation/shell/user';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { saveDefaultModel } from '~/models/defaultModel';
import { keepFilmDraft, takeFilmInput } from './filmDraft';
import { messagesOfOrder } from './filmMessages';
import { applyNewDefault, FILM_DRAFT_KEY, filmOrders, filmStore } from './filmStore';
import { nextFilmModel, orderFilm, retryFilmOrder, syncFilmOrders } from './orderFilm';

/**
 * The local storage key under which the order store keeps the order with this id.
 */
const place = (id: string) => storageKeys.UNFINISHED_FILM_PREFIX + id;
/**
 * Writes an order straight into local storage, as an earlier page or another browser tab would
 * leave it. By default it belongs to this tab and is in progress: `newestId` says that it was
 * sent, `filmId` that it was accepted, and there is neither a film nor a failure. A field set to
 * undefined in `changes` is missing from the stored entry, because JSON.stringify drops it.
 */
const leave = (id: string, userId: number, changes = {}) => {
  const order = {
    id,
    userId,
    windowId: browserTabId(),
    prompt: id,
    photos: [],
    model: 'veo-3.1',
    duration: '5',
    orderedAt: 1,
    newestId: 1,
    filmId: 2,
    ...changes,
  };
  // This goes past `filmOrders`, so a test must call syncFilmOrders before the order appears in
  // the store.
  localStorage.setItem(place(id), JSON.stringify(order));
};

// These hooks don't empty the order store, the draft or local storage. A test that counts orders
// or needs a free composer has to set them itself, or look for its own order by id.
beforeEach(() => {
  vi.useFakeTimers();
  // By default, an accepted film is never finished. Tests that need other answers use fakeService.
  vi.stubGlobal('fetch', async () => Response.json({ videoUrl: null, status: 'IN_PROGRESS' }));
  userStore.setState({ user: { id: 1 } as never });
});
afterEach(() => vi.useRealTimers());

test('only the user’s own films are resumed, and unreadable entries are removed', async () => {
  leave('own', 1);
  leave('another', 2);
  // Each entry is unreadable in its own way. The second isn't valid JSON. The others can be
  // parsed, but `null` can't be destructured, and `{}` and `7` have no prompt, for which `revive`
  // returns undefined.
  const unreadable = ['null', '{"id"', '{}', '7'];
  unreadable.forEach((text, index) => {
    localStorage.setItem(place(String(index)), text);
  });
  syncFilmOrders();
  // Advancing by zero doesn't move the clock, but lets promises that are already pending continue.
  await vi.advanceTimersByTimeAsync(0);
  expect(filmOrders.store.getState().orders.map(({ id }) => id)).toEqual(['own']);
  // The other user's order isn't shown, but must stay stored for when that user comes back.
  // arrayContaining tolerates further keys, so the removal of the unreadable entries is checked
  // separately below.
  expect(Object.keys(localStorage).filter((key) => key.startsWith(place('')))).toEqual(
    expect.arrayContaining([place('own'), place('another')]),
  );
  expect(unreadable.map((_, index) => localStorage.getItem(place(String(index))))).toEqual([null, null, null, null]);
});

test('a request whose photo is gone stays in the conversation, and can’t be repeated', async () => {
  // Unlike the orders of `leave`, this one has no `newestId` and no `filmId`, so it counts as not
  // sent yet. No photo is stored under the id `lost`.
  const order = {
    id: 'half',
    userId: 1,
    windowId: browserTabId(),
    prompt: 'It purrs',
    photos: ['lost'],
    chosenModel: null,
    model: 'veo-3.1',
    duration: '5',
    orderedAt: 1,
  };
  localStorage.setItem(place(order.id), JSON.stringify(order));
  syncFilmOrders();
  await vi.advanceTimersByTimeAsync(0);
  // The composer was free, but the text must not return without its photo.
  expect(readDraft(FILM_DRAFT_KEY)).toBe('');
  // Picks the order by id, because orders of earlier tests may still be in the store. An order in
  // progress would give only the request, so `answer` would be undefined.
  const [request, answer] = filmOrders.store
    .getState()
    .orders.filter(({ id }) => id === order.id)
    .flatMap(messagesOfOrder);
  expect(request?.text).toBe('It purrs');
  expect(answer).toMatchObject({ isAssistant: true, mediaButtons: [] });
});

test('a refused repetition of a film can be sent again without the film’s photo', async () => {
  const { sent } = fakeService({ 'POST /gallery': { media: [] }, 'POST /video/regenerate': { id: 9 } });
  // The photo is just as lost as in the test above, but `repeatedId` makes photosToSend return an
  // empty list. `every` is true for an empty list, so the answer gets its repeat button.
  const refused = { photos: ['lost'], repeatedId: 7, isWaiting: true, failure: { statusCode: 403 } };
  leave('again', 1, { ...refused, filmId: undefined });
  await syncFilmOrders();
  await vi.advanceTimersByTimeAsync(0);
  const order = filmOrders.find('again');
  expect(order && messagesOfOrder(order)[1]?.mediaButtons).toEqual(['repeat']);
  if (order) void retryFilmOrder(order);
  await vi.advanceTimersByTimeAsync(0);
  // The service gets the id of the finished film, 7, and not the id of the order.
  expect(sent('POST /video/regenerate')).toMatchObject([{ id: 7 }]);
});

test('the text of a refused film is stored at once, because the document may end at any moment', async () => {
  fakeService({ 'POST /gallery': { media: [] }, 'POST /video': () => errorResponse(403) });
  void orderFilm({ prompt: 'An owl at noon', photos: [], chosenModel: null });
  await vi.advanceTimersByTimeAsync(0);
  expect(readDraft(FILM_DRAFT_KEY)).toBe('An owl at noon');
  expect(Object.values(localStorage).join()).toContain('An owl at noon');
  // Text left here would make the composer count as in use in later tests, and a failed film
  // couldn't return to it.
  writeDraft(FILM_DRAFT_KEY, '');
});

test('as soon as a film is ordered, its text is no longer stored as a draft, because the page may end at any moment', async () => {
  fakeService({ 'POST /gallery': { media: [] }, 'POST /video': { id: 11 } });
  const text = 'An owl at dawn';
  const isStoredAsDraft = () => readEntries().some(({ draft }) => draft.text === text);
  // Must come before the order, because this subscribes the draft to changes of `filmOrders`.
  await keepFilmDraft();
  // Nothing was ever attached, because each change of the attachments stores the draft, too.
  attachmentStore.setState({}, true);
  writeDraft(FILM_DRAFT_KEY, text);
  // Makes the page store the draft now, so that there is a stored draft which the order can
  // remove.
  window.dispatchEvent(new Event('pagehide'));
  expect(isStoredAsDraft()).toBe(true);
  writeDraft(FILM_DRAFT_KEY, '');
  void orderFilm(takeFilmInput(text));
  // Checked without advancing the clock or another `pagehide`: the draft has to leave the storage
  // in the same step in which the order is added. The text is then still stored, but as part of
  // the order.
  expect(isStoredAsDraft()).toBe(false);
  expect(Object.values(localStorage).join()).toContain(text);
});

test('a film that another browser tab has finished isn’t stored as an open order', async () => {
  leave('theirs', 1, { windowId: 'another', filmId: 5 });
  await syncFilmOrders();
  expect(filmOrders.find('theirs')?.isElsewhere).toBe(true);
  // Stands for the other tab, which removes its entry when the film is finished. The next sync
  // must not write the entry back from this tab's copy, yet this tab goes on asking for the film
  // until it can show it.
  localStorage.removeItem(place('theirs'));
  await syncFilmOrders();
  expect(localStorage.getItem(place('theirs'))).toBeNull();
  fakeService(() => ({ videoUrl: '/film.mp4' }));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(filmOrders.find('theirs')?.film?.videoUrl).toBe('/film.mp4');
});

test('a new default model makes the next film, even if the user has tried another model before', () => {
  // The model has to be chosen before the default changes. As no default is being saved by
  // applyNewDefault, the change sets the choice to null, and the new default applies.
  filmStore.setState({ model: 'sora-2' });
  userStore.setState({ user: { id: 1, currentChatVideoModelWeb: 'veo-3.1' } as never });
  expect(nextFilmModel()).toBe('veo-3.1');
});

// Each row has the answer to saving the default, the model that the service then reports for the
// user (null if loading the user fails), a model chosen meanwhile (empty for none), and the
// expected model. In the first row, applyNewDefault remembers `sora-2` as replaced, and puts it
// back because `veo-3.1` is still chosen. In the second, `grok` is chosen by then, so nothing is
// put back.
test.each([
  ['the old model, if the service refuses the new default', () => errorResponse(400), '', '', 'sora-2'],
  ['a model chosen before the service refuses the new default', () => errorResponse(400), '', 'grok', 'grok'],
  ['a model chosen before the service has saved the new default', () => ({}), 'veo-3.1', 'grok', 'grok'],
  ['the new default, if only the response was lost', () => errorResponse(502), 'veo-3.1', '', 'veo-3.1'],
  ['the new default, if the user can’t be loaded again', () => ({}), null, '', 'veo-3.1'],
])('after a new default model was set, the next film is made by %s', async (_, answer, saved, chosen, expected) => {
  filmStore.setState({ model: 'sora-2' });
  const user = { id: 1, currentChatVideoModelWeb: saved };
  fakeService({ 'POST /user/update': answer, 'GET /user': () => (saved === null ? errorResponse(500) : user) });
  // Not awaited yet, so that the next lines run while the default is still being saved.
  const end = applyNewDefault('veo-3.1', saveDefaultModel('video', 'veo-3.1'));
  expect(nextFilmModel()).toBe('veo-3.1');
  if (chosen) filmStore.setState({ model: chosen });
  await end;
  expect(nextFilmModel()).toBe(expected);
});

test('a request for a model that needs a picture waits in the conversation if the composer is in use', async () => {
  writeDraft(FILM_DRAFT_KEY, 'Rain at night');
  filmOrders.store.setState({ orders: [] });
  filmStore.setState({ model: 'kling-o1/standard' });
  // The model matches the chosen one, so it is the text about rain that keeps this request out of
  // the composer. The clock stands still here, so the order must come to its end without a timer.
  await orderFilm({ prompt: 'A dog runs', photos: [], chosenModel: 'kling-o1/standard' });
  expect(readDraft(FILM_DRAFT_KEY)).toBe('Rain at night');
  const [request, answer] = filmOrders.store.getState().orders.flatMap(messagesOfOrder);
  expect(request?.text).toBe('A dog runs');
  expect(answer?.mediaButtons).toEqual(['repeat']);
});

// Each row has the gallery's content at the time of the retry, the expected number of paid orders,
// and the answer to the first order. If the gallery has the film by then, its id is taken over and
// one order is enough. If it is still empty, a second order is sent, which gets id 8.
test.each([
  ['has been made since', [{ id: 7, mediaType: 'video', prompt: 'A kite' }], 1, () => errorResponse(502)],
  ['was accepted without an id', [{ id: 17, mediaType: 'video', prompt: 'A kite' }], 1, () => ({})],
  ['still isn’t finished', [], 2, () => errorResponse(502)],
])('a late film that %s is awaited, and paid for again only if necessary', async (_, made, times, answer) => {
  filmOrders.store.setState({ orders: [] });
  writeDraft(FILM_DRAFT_KEY, '');
  let media: object[] = [];
  let isLost = true;
  const { sent } = fakeService(({ call }) => {
    if (call === 'POST /gallery') return { media };
    if (call === 'POST /video') return isLost ? answer() : { id: 8 };
    return { videoUrl: null, status: 'IN_PROGRESS' };
  });
  void orderFilm({ prompt: 'A kite', photos: [], chosenModel: 'veo-3.1' });
  // An order becomes late after a minute without an entry in the gallery. Its text stays out of
  // the composer, because the film may still come.
  await vi.advanceTimersByTimeAsync(61_000);
  const [late] = filmOrders.store.getState().orders;
  expect(late?.isLate).toBe(true);
  expect(readDraft(FILM_DRAFT_KEY)).toBe('');
  isLost = false;
  media = made;
  if (late) void retryFilmOrder(late);
  await vi.advanceTimersByTimeAsync(120_000);
  expect(sent('POST /video')).toHaveLength(times);
  // The list must contain exactly one order, so the retry may not leave the late order beside a
  // new one.
  expect(filmOrders.store.getState().orders).toMatchObject([{ prompt: 'A kite', filmId: made[0]?.id ?? 8 }]);
});

test('the search for a late film goes on when the order that replaces it is refused', async () => {
  filmOrders.store.setState({ orders: [] });
  writeDraft(FILM_DRAFT_KEY, '');
  let media: object[] = [];
  let answer = () => errorResponse(502);
  fakeService(({ call }) => {
    if (call === 'POST /gallery') return { media };
    return call === 'POST /video' ? answer() : { videoUrl: null, status: 'IN_PROGRESS' };
  });
  void orderFilm({ prompt: 'A sail', photos: [], chosenModel: 'veo-3.1' });
  await vi.advanceTimersByTimeAsync(61_000);
  // From now on the service refuses orders, where before the response was lost. The refusal
  // concerns the retry alone and says nothing about the first order, so the order must stay late
  // and not end with a failure.
  answer = () => errorResponse(429, { message: 'Another is being made' });
  const [late] = filmOrders.store.getState().orders;
  if (late) void retryFilmOrder(late);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(readDraft(FILM_DRAFT_KEY)).toBe('');
  expect(filmOrders.store.getState().orders).toMatchObject([{ prompt: 'A sail', isLate: true }]);
  media = [{ id: 19, mediaType: 'video', prompt: 'A sail' }];
  await vi.advanceTimersByTimeAsync(20_000);
  expect(filmOrders.store.getState().orders).toMatchObject([{ prompt: 'A sail', filmId: 19 }]);
});

// Each row has the answer about the accepted film, the text typed after ordering, and the text
// expected in the composer at the end.
test.each([
  ['is refused', () => errorResponse(422, { message: 'Not this' }), '', 'A cliff'],
  ['fails', () => ({ videoUrl: null, status: 'FAILED' }), '', 'A cliff'],
  ['fails while the user describes the next one', () => ({ videoUrl: null, status: 'FAILED' }), 'A wave', 'A wave'],
  // In these cases, the film may still come, so its text doesn't return to the composer.
  ['takes too long', () => ({ videoUrl: null, status: 'IN_PROGRESS' }), '', ''],
  ['gets a status that the client doesn’t know', () => ({ videoUrl: null, status: 'QUEUED' }), '', ''],
  ['gets an empty status', () => ({ videoUrl: null, status: null }), '', ''],
])('when a film %s after the service has accepted it, its text isn’t lost', async (_, status, typed, left) => {
  // Orders that earlier tests left in local storage would otherwise show up in `filmOrders.read()`
  // below.
  localStorage.clear();
  filmOrders.store.setState({ orders: [] });
  filmStore.setState({ model: null });
  writeDraft(FILM_DRAFT_KEY, '');
  const { sent } = fakeService(({ call }) => {
    if (call === 'POST /gallery') return { media: [] };
    return call === 'POST /video' ? { id: 31 } : status();
  });
  void orderFilm({ prompt: 'A cliff', photos: [], chosenModel: null });
  writeDraft(FILM_DRAFT_KEY, typed);
  await vi.advanceTimersByTimeAsync(40 * 60_000);
  expect(readDraft(FILM_DRAFT_KEY)).toBe(left);
  const [order] = filmOrders.read();
  // With `A wave` in the composer, the failed order waits and stays stored. In the other rows
  // nothing is stored any more: the text is back in the composer, or the order has ended without
  // waiting.
  expect(order?.prompt).toBe(typed ? 'A cliff' : undefined);
  const [shown] = filmOrders.store.getState().orders;
  if (shown) void retryFilmOrder(shown);
  await vi.advanceTimersByTimeAsync(1000);
  // Only the waiting order is sent a second time. Where the film may still come, a retry must not
  // pay for it again.
  expect(sent('POST /video')).toHaveLength(typed ? 2 : 1);
});

test('a request that waits in another browser tab stays stored when its film has failed', async () => {
  fakeService(() => ({ videoUrl: null, status: 'FAILED' }));
  leave('cliff', 1, { windowId: 'another', filmId: 41 });
  await syncFilmOrders();
  // Overwrites the same entry, as the other tab does when it learns of the failure first. This tab
  // then finds the failure by itself, and must not remove the entry, which holds the other tab's
  // request.
  leave('cliff', 1, { windowId: 'another', filmId: 41, isWaiting: true, failure: { statusCode: 500 } });
  await syncFilmOrders();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(filmOrders.find('cliff')?.failure).toBeDefined();
  expect(filmOrders.read()).toMatchObject([{ id: 'cliff', isWaiting: true, windowId: 'another' }]);
});

test('a failed film is made again by the same model, even if the default model has changed', async () => {
  filmOrders.store.setState({ orders: [] });
  filmStore.setState({ model: null });
  writeDraft(FILM_DRAFT_KEY, '');
  userStore.setState({ user: { id: 1, currentChatVideoModelWeb: 'seedance-v1/lite' } as never });
  let status = 'IN_PROGRESS';
  const { sent } = fakeService(({ call }) => {
    if (call === 'POST /gallery') return { media: [] };
    return call === 'POST /video' ? { id: 51 } : { videoUrl: null, status };
  });
  void orderFilm({ prompt: 'A dune', photos: [], chosenModel: null });
  // Lets the service accept the order while the first default model is still set.
  await vi.advanceTimersByTimeAsync(1000);
  userStore.setState({ user: { id: 1, currentChatVideoModelWeb: 'veo-3.1' } as never });
  status = 'FAILED';
  await vi.advanceTimersByTimeAsync(60_000);
  // The composer is free, but the text doesn't return to it: `chosenModel` is null, which would
  // now stand for `veo-3.1`. The order waits instead, and its `model` field still names the model
  // that it was first sent with.
  expect(readDraft(FILM_DRAFT_KEY)).toBe('');
  const [order] = filmOrders.store.getState().orders;
  if (order) void retryFilmOrder(order);
  await vi.advanceTimersByTimeAsync(1000);
  expect(sent('POST /video').map(({ modelVersion }) => modelVersion)).toEqual(['seedance-v1/lite', 'seedance-v1/lite']);
});
