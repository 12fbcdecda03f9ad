// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService, type SentRequest } from '~/foundation/http/testing/fakeService';
import type { GalleryItem } from '../types';
import { useShownItem } from '../useShownItem';
import { changeFavorite, deleteGalleryItem } from './galleryActions';
import { changeGalleryQuery, galleryStore, loadMore, removeGalleryItem } from './galleryStore';

const picture = (id: number): GalleryItem => ({ id, mediaType: 'image' });
const page = (...ids: number[]) => ({ media: ids.map(picture), hasMore: true });
const ask = vi.fn<(request: SentRequest) => unknown>();
const offsets = () => ask.mock.calls.map(([{ body }]) => body.offset);

beforeEach(() => {
  ask.mockReset();
  fakeService(ask);
  // The argument `true` replaces the whole state, so filters set by one test don't reach the next.
  // Two items count as loaded, which puts the next page at offset 2.
  galleryStore.setState({ ...galleryStore.getInitialState(), items: [picture(3), picture(2)], offset: 2 }, true);
});

test('after a failed change of the filters, the list is loaded from its beginning', async () => {
  ask.mockResolvedValueOnce(errorResponse(503));
  await changeGalleryQuery({ filter: 'image' });
  // The failed change has emptied the list, so this item is no longer in it. Removing it must not
  // move the offset, because `loadMore` still has to ask from 0.
  removeGalleryItem(picture(3));
  ask.mockResolvedValueOnce(page(2, 1));
  await loadMore();
  expect(offsets()).toEqual([0, 0]);
  expect(galleryStore.getState()).toMatchObject({ items: [{ id: 2 }, { id: 1 }], offset: 2 });
});

test.each([
  ['a film', 'all', 'video'],
  ['a picture, if pictures were requested', 'image', 'image'],
] as const)(
  'fields that the service leaves empty are removed, and an empty "videoUrl" marks %s',
  async (_, filter, mediaType) => {
    // The entry has no media type. `toGalleryItem` looks for the key `videoUrl` in the raw entry,
    // so even null means a film, unless the filter "image" made this a request for pictures.
    ask.mockResolvedValueOnce({ media: [{ id: 5, videoUrl: null, prompt: null, buttons: null }], hasMore: false });
    await changeGalleryQuery({ filter });
    expect(galleryStore.getState().items).toEqual([{ id: 5, mediaType }]);
  },
);

test.each([
  ['when the next page has loaded, the viewer shows its first picture', false, 1],
  ['a viewer that was closed while the next page was loading stays closed', true, undefined],
])('%s', async (_, isClosed, shownId) => {
  const { result } = renderHook(() => {
    const { items, hasMore, isLoading } = galleryStore();
    return useShownItem(items, { hasMore, isLoading, loadMore, isCircular: true });
  });
  act(() => result.current.show(picture(2)));
  // Holds back the answer, so that the viewer can be closed while the request is under way.
  let arrive = (_answer: object) => {};
  ask.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)));
  act(() => void result.current.steps.onNext?.());
  await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce());
  if (isClosed) act(() => result.current.close());
  await act(async () => {
    arrive(page(1));
    await vi.waitFor(() => expect(galleryStore.getState().isLoading).toBe(false));
  });
  expect(result.current.shownItem?.id).toBe(shownId);
});

test.each([
  ['as it was before the request', 0, 1500],
  ['as it is at the time of the response', 1500, 0],
])(
  'three quick deletions hide no other picture, although the gallery responds slowly, with the list %s',
  async (_, before, after) => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    // Newest first, as the service sorts. The ids run from 230 down to 201 in the first case and
    // from 1730 down to 1701 in the second, so the cases share no item.
    let stored = Array.from({ length: 30 }, (_, index) => picture(before + 230 - index));
    ask.mockImplementation(async ({ call, body }) => {
      if (call === 'DELETE /image') {
        stored = stored.filter(({ id }) => id !== body.id);
        return sleep(100);
      }
      // The list is read between the two waits. With 0 and 1500, the answer is 1500 ms old on
      // arrival and may contain items deleted since; with 1500 and 0, it is fresh.
      await sleep(before);
      const end = Number(body.offset) + Number(body.takeCount);
      const answer = { media: stored.slice(Number(body.offset), end), hasMore: stored.length > end };
      await sleep(after);
      return answer;
    });
    galleryStore.setState({ items: stored.slice(0, 20), offset: 20 });
    // `slice` copies the three items first, so the loop goes on unaffected when a deletion
    // replaces `stored`. The pauses of 300 ms are shorter than the 1500 ms of a list request, so a
    // deletion can fall into a running one.
    for (const item of stored.slice(0, 3)) {
      deleteGalleryItem(item);
      await vi.advanceTimersByTimeAsync(300);
    }
    await vi.advanceTimersByTimeAsync(20_000);
    // Other pictures have taken the places of the deleted ones.
    expect(galleryStore.getState().items.length).toBeGreaterThanOrEqual(20);
    void loadMore();
    await vi.advanceTimersByTimeAsync(5000);
    // 30 pictures minus 3 leave 27. Equal ids in equal order show that none is skipped or doubled,
    // as a wrong offset after the deletions would cause.
    expect(galleryStore.getState().items.map(({ id }) => id)).toEqual(stored.map(({ id }) => id));
    // The service rejects page sizes other than 25, 20 and 1. The gallery page uses only 20 and 1.
    const sizes = ask.mock.calls.flatMap(([{ call, body }]) => (call === 'POST /gallery' ? [body.takeCount] : []));
    // The comparison runs backwards: it passes if each requested size is 20 or 1, even if one of
    // the two never occurs.
    expect([20, 1]).toEqual(expect.arrayContaining(sizes));
  },
);

test.each([
  { what: 'only the response was lost', isTaken: true, goneMs: 0, presses: 1, isMarked: true },
  { what: 'the connection is lost for a while', isTaken: true, goneMs: 20_000, presses: 1, isMarked: true },
  { what: 'the request never reached the service', isTaken: false, goneMs: 0, presses: 1, isMarked: false },
  {
    what: 'the user presses it again after the retries have ended',
    isTaken: true,
    goneMs: 90_000,
    presses: 2,
    isMarked: true,
  },
])('the favourite button shows the state on the service when $what', async ({ isTaken, goneMs, presses, isMarked }) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const lineBackAt = Date.now() + goneMs;
  const service = { isMarked: false, turns: 0 };
  const item = picture(goneMs + 10);
  // A request to switch the mark ends in a network error whether or not the service has obeyed, so
  // the caller can't tell the two apart. Reads fail in the same way until `lineBackAt`.
  ask.mockImplementation(({ call, body }) => {
    if (call === 'POST /user/favorite-media') {
      service.turns += 1;
      if (isTaken) service.isMarked = !service.isMarked;
    } else if (Date.now() >= lineBackAt) {
      // The item isn't among the newest favourites.
      return body.offset === 0 ? page(1) : { media: service.isMarked ? [item] : [], hasMore: false };
    }
    throw new TypeError('Failed to fetch');
  });
  galleryStore.setState({ items: [item] });
  const shown = () => galleryStore.getState().items[0] ?? item;
  for (let press = 0; press < presses; press += 1) {
    // Not awaited, because the polling inside needs the fake clock to advance. The 100 s outlast
    // the 90 s without a connection, so the second press can read the saved mark and sends no
    // further switch, which would undo the first. Hence `turns` stays at 1.
    changeFavorite(shown());
    await vi.advanceTimersByTimeAsync(100_000);
  }
  expect([Boolean(shown().isFavorite), service]).toEqual([isMarked, { isMarked, turns: 1 }]);
});

test('a favourite button that is pressed again before the service responds ends as it is shown', async () => {
  let answer = (_: object) => {};
  ask.mockReturnValueOnce(new Promise((resolve) => (answer = resolve))).mockResolvedValueOnce({});
  const shown = () => galleryStore.getState().items[0] ?? picture(3);
  const saving = changeFavorite(shown());
  // Returns at once, since the first call is still at work and this one only records the wanted
  // mark. After the answer, the first call finds true saved but false wanted, and sends the second
  // request.
  await changeFavorite(shown());
  expect([shown().isFavorite, ask.mock.calls.length]).toEqual([false, 1]);
  answer({});
  await saving;
  expect([shown().isFavorite, ask.mock.calls.length]).toEqual([false, 2]);
});

test.each([
  ['among favourites', { hasOnlyFavorites: true }],
  ['in another list', { filter: 'image' } as const],
])('a favourite that is being saved while a list loads is shown %s', async (_, query) => {
  let isMarked = false;
  let answer = (_: object) => {};
  ask.mockImplementation(({ call, body }) => {
    if (call !== 'POST /user/favorite-media') {
      return { media: body.isFavorite && !isMarked ? [] : [{ ...picture(3), isFavorite: isMarked }], hasMore: false };
    }
    return new Promise((resolve) => (answer = resolve));
  });
  const saving = changeFavorite(picture(3));
  await changeGalleryQuery(query);
  // Set before the answer, so that the refresh among favourites finds the item. The other list has
  // loaded the old mark, and `changeFavorite` writes the new one over it without another request.
  isMarked = true;
  answer({});
  await saving;
  // `changeFavorite` doesn't await its refresh, so the item may arrive after `saving` has
  // resolved.
  await vi.waitFor(() => expect(galleryStore.getState().items).toMatchObject([{ id: 3, isFavorite: true }]));
});
