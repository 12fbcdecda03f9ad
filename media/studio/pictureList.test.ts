// @vitest-environment jsdom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fakeService } from '~/foundation/http/testing/fakeService';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { countdownStore, endCountdowns, undoDeletion } from '~/foundation/ui/toasts/undoCountdown';
import { deleteMedia } from '../deleteMedia';
import type { GalleryItem } from '../types';
import { addPicture, loadMorePictures, pictureStore, refreshPictures } from './pictureList';

const picture = (id: number): GalleryItem => ({ id, mediaType: 'image', imageUrl: `/p/${id}` });
const offsets: number[] = [];
let answer: () => Promise<Response> | Response;

const page = (ids: number[], hasMore = true) => Response.json({ media: ids.map(picture), hasMore });
const shown = () => pictureStore.getState().items.map(({ id }) => id);

beforeEach(() => {
  offsets.length = 0;
  pictureStore.setState(pictureStore.getInitialState(), true);
  toastStore.setState({ shown: [] });
  fakeService(({ call, body }) => {
    if (call === 'DELETE /image') return {};
    offsets.push(Number(body.offset));
    return answer();
  });
});
afterEach(() => vi.unstubAllGlobals());

test('pages follow each other without a gap, whatever is made and deleted meanwhile', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  answer = () => page([19, 18, 17]);
  await refreshPictures();
  addPicture(picture(20));
  deleteMedia(picture(18));
  endCountdowns();
  // Picture 18 stays on the page while the user can undo this other deletion.
  deleteMedia(picture(1));
  await vi.waitFor(() => expect(pictureStore.getState().offset).toBe(3));
  answer = () => page([17, 16]);
  await loadMorePictures();
  answer = () => page([], true);
  await loadMorePictures();
  expect(offsets).toEqual([0, 3, 5]);
  expect(shown()).toEqual([20, 19, 18, 17, 16]);
  undoDeletion(countdownStore.getState().running[0]?.id ?? '');
  expect(shown()).toEqual([20, 19, 17, 16]);
  // A page without pictures is the end, even if the service claims to have more.
  expect(await loadMorePictures()).toBe(false);
  expect(offsets).toHaveLength(3);
});

test('a picture that is finished while the first page loads stays in the list', async () => {
  answer = () => page([5, 4]);
  await refreshPictures();
  let arrive = (_: Response) => {};
  answer = () => new Promise((resolve) => (arrive = resolve));
  const loading = refreshPictures();
  addPicture(picture(6));
  await vi.waitFor(() => expect(offsets).toHaveLength(2));
  // Meanwhile, picture 4 was deleted in another browser tab.
  arrive(page([5], false));
  await loading;
  expect(shown()).toEqual([6, 5]);
});

test('the pictures further down stay when new ones appear at the top', async () => {
  answer = () => page([9, 8, 7]);
  await refreshPictures();
  answer = () => page([6, 5]);
  await loadMorePictures();
  // Picture 8 was deleted in another browser tab.
  answer = () => page([10, 9, 7]);
  await refreshPictures();
  expect(shown()).toEqual([10, 9, 7, 6, 5]);
  answer = () => page([4], false);
  await loadMorePictures();
  expect(offsets).toEqual([0, 3, 0, 5]);
  // The old list begins with picture 10, and the service may have others between 18 and 10. To avoid a gap, the old
  // pictures are removed from the list.
  answer = () => page([20, 19, 18]);
  await refreshPictures();
  expect(shown()).toEqual([20, 19, 18]);
});

test('a user who comes back sees the present list, and can load everything after it', async () => {
  answer = () => page([9, 8, 7]);
  await refreshPictures();
  answer = () => page([6, 5, 4]);
  await loadMorePictures();
  answer = () => page([9, 8, 7]);
  // The second refresh, for example for a picture from another browser tab, begins before the first one has its
  // response. Only the response to the second refresh is used.
  await Promise.all([refreshPictures(() => true), refreshPictures()]);
  // Pictures 6 and 5 were deleted on another device, so picture 4 now comes directly after picture 7.
  answer = () => page([4, 3, 2]);
  await loadMorePictures();
  expect(offsets).toEqual([0, 3, 0, 0, 3]);
  expect(shown()).toEqual([9, 8, 7, 4, 3, 2]);
});

test('a failed page shows one message and leaves the list as it is', async () => {
  answer = () => page([3]);
  await refreshPictures();
  answer = () => Response.json({ message: 'Busy' }, { status: 503 });
  expect(await loadMorePictures()).toBe(false);
  expect(shown()).toEqual([3]);
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(['Busy']);
  expect(pictureStore.getState()).toMatchObject({ hasMore: true, isLoading: false });
});

test('a failed first page is loaded later, even if a picture was made since or the list was empty', async () => {
  answer = () => page([], false);
  await refreshPictures();
  answer = () => Response.json({}, { status: 503 });
  await refreshPictures();
  addPicture(picture(9));
  answer = () => page([9, 8]);
  await loadMorePictures();
  expect(offsets).toEqual([0, 0, 0]);
  expect(shown()).toEqual([9, 8]);
});
