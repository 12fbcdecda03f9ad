// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeService, refuse, type SentRequest } from '~/foundation/http/fakeService';
import type { GalleryItem } from '../types';
import { changeQuery, galleryStore, loadMore, removeItem } from './galleryStore';
import { useShownItem } from './useShownItem';

const picture = (id: number): GalleryItem => ({ id, mediaType: 'image' });
const page = (...ids: number[]) => ({ media: ids.map(picture), hasMore: true });
const ask = vi.fn<(request: SentRequest) => unknown>();
const offsets = () => ask.mock.calls.map(([{ body }]) => body.offset);

beforeEach(() => {
  ask.mockReset();
  fakeService(ask);
  galleryStore.setState({ ...galleryStore.getInitialState(), items: [picture(3), picture(2)], offset: 2 }, true);
});

test('after a failed question more of its answer begins at the beginning', async () => {
  ask.mockResolvedValueOnce(refuse(503));
  await changeQuery({ filter: 'image' });
  removeItem(picture(3));
  ask.mockResolvedValueOnce(page(2, 1));
  await loadMore();
  expect(offsets()).toEqual([0, 0]);
  expect(galleryStore.getState()).toMatchObject({ items: [{ id: 2 }, { id: 1 }], offset: 2 });
});

test.each([
  ['the next page leads on to its first picture', false, 1],
  ['a viewer that was closed while the next page was loading stays closed', true, undefined],
])('%s', async (_, isClosed, shownId) => {
  const { result } = renderHook(() => useShownItem(galleryStore(({ items }) => items)));
  act(() => result.current.show(picture(2)));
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
