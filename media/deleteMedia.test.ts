// @vitest-environment jsdom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fakeService } from '~/foundation/http/testing/fakeService';
import { countdownStore, undoDeletion } from '~/foundation/ui/toasts/undoCountdown';
import { deleteMedia, removeTogether } from './deleteMedia';

const deletedOnService: unknown[] = [];
/**
 * Stands for the page: a picture leaves it only when its removal function runs, not when the
 * service has deleted it.
 */
const shown = new Set<number>();

const press = (id: number) =>
  deleteMedia({ id, mediaType: 'image' }, { onDeleted: () => removeTogether(() => shown.delete(id)) });

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  fakeService(({ body }) => {
    deletedOnService.push(body.id);
    return {};
  });
});

test('deleted pictures leave the page together, and "Delete" ignores presses for half a second after that', async () => {
  for (const id of [1, 2, 3, 4]) shown.add(id);
  press(1);
  await vi.advanceTimersByTimeAsync(2000);
  press(2);
  press(3);
  await vi.advanceTimersByTimeAsync(3000);
  // After 5 seconds picture 1 is gone from the service, but all four are still shown, because 2
  // and 3 can still be undone.
  expect([deletedOnService, shown.size]).toEqual([[1], 4]);
  undoDeletion(countdownStore.getState().running.at(-1)?.id ?? '');
  await vi.advanceTimersByTimeAsync(2000);
  expect([deletedOnService, [...shown]]).toEqual([
    [1, 2],
    [3, 4],
  ]);
  // Pictures 1 and 2 have just left, so this press falls within the 500 ms limit and starts no
  // countdown. After 600 ms more, it counts.
  expect(press(4)).toBe(false);
  await vi.advanceTimersByTimeAsync(600);
  expect(press(4)).toBe(true);
});
