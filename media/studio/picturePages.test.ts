// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeService } from '~/foundation/http/fakeService';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import type { GalleryItem } from '../types';
import { loadFirstPage, loadNextPage } from './picturePages';
import { addCards, removePicture, settleCard, studioStore } from './studioStore';

const picture = (id: number): GalleryItem => ({ id, mediaType: 'image', imageUrl: `/p/${id}` });
/**
 * Holds the offsets in the order in which the requests arrive, so its length also counts the
 * requests. It is emptied in place before each test.
 */
const offsets: number[] = [];
/**
 * Read when a request arrives, not when the fake service is set up, so a test can change the
 * answer between two loads.
 */
let answer: () => Promise<Response> | Response;

const page = (ids: number[], hasMore = true) => Response.json({ media: ids.map(picture), hasMore });
const shown = () => studioStore.getState().pictures.map(({ id }) => id);

beforeEach(() => {
  offsets.length = 0;
  // With `true` the state is replaced instead of merged, so nothing that an earlier test has put
  // there survives.
  studioStore.setState(studioStore.getInitialState(), true);
  toastStore.setState({ shown: [] });
  fakeService(({ body }) => {
    offsets.push(Number(body.offset));
    return answer();
  });
});
afterEach(() => vi.unstubAllGlobals());

test('pages follow each other without a gap, whatever is made and deleted meanwhile', async () => {
  answer = () => page([9, 8, 7]);
  await loadFirstPage();
  addCards([{ id: 'a', isProcessing: true, modelName: '' }]);
  settleCard('a', picture(10));
  removePicture(8);
  answer = () => page([7, 6]);
  await loadNextPage();
  answer = () => page([], true);
  await loadNextPage();
  // The offset grows by the size of the answer, not by what is new in it. After three pictures,
  // one more and one fewer leave it at 3. The answer 7, 6 then moves it to 5, although 7 was there
  // already and the list has just four pictures.
  expect(offsets).toEqual([0, 3, 5]);
  expect(shown()).toEqual([10, 9, 7, 6]);
  // A page without pictures is the end, whatever it claims.
  expect(await loadNextPage()).toBe(false);
  // Still three requests: the last call returned false without asking the service.
  expect(offsets).toHaveLength(3);
});

test('a picture that is finished while the first page is on its way stays', async () => {
  answer = () => page([5, 4]);
  await loadFirstPage();
  let arrive = (_: Response) => {};
  answer = () => new Promise((resolve) => (arrive = resolve));
  const loading = loadFirstPage();
  settleCard('', picture(6));
  // `arrive` gets its real value when the second request calls `answer`. Without this wait, the
  // call below could reach the empty function, and `loading` would stay pending.
  await vi.waitFor(() => expect(offsets).toHaveLength(2));
  // Deleted on another page meanwhile: 4.
  arrive(page([5]));
  await loading;
  // 6 isn't in the answer but came during the load, so it stays. 4 was there before the load and
  // is missing from the answer, so it goes.
  expect(shown()).toEqual([6, 5]);
});

test('a failed page says so once and leaves what is there', async () => {
  answer = () => page([3]);
  await loadFirstPage();
  answer = () => Response.json({ message: 'Busy' }, { status: 503 });
  expect(await loadNextPage()).toBe(false);
  expect(shown()).toEqual([3]);
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(['Busy']);
  // `hasMore` must survive the failure, or the page couldn't be requested again. The loading mark
  // must be gone for the same reason.
  expect(studioStore.getState()).toMatchObject({ hasMore: true, isLoadingPage: false });
});

test('a first page that failed is not skipped, though a picture has been made since, or there were none', async () => {
  answer = () => page([], false);
  await loadFirstPage();
  answer = () => Response.json({}, { status: 503 });
  await loadFirstPage();
  settleCard('', picture(9));
  answer = () => page([9, 8]);
  await loadNextPage();
  // The third offset is 0, not 1: picture 9 doesn't count as a loaded page, and the earlier empty
  // answer doesn't count as the end.
  expect(offsets).toEqual([0, 0, 0]);
  expect(shown()).toEqual([9, 8]);
});
