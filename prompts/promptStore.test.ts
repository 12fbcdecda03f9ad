/*
 * Runs the real store with a mocked service. The tests share this one store and depend on their
 * order: the first needs it before any list has loaded, and the last deletes prompt 5, which the
 * second leaves behind.
 */
import { expect, test, vi } from 'vitest';
import { HttpError } from '~/foundation/http/httpError';
import * as service from './promptApi';
import { createPrompt, deletePrompt, loadPrompts, promptStore } from './promptStore';

vi.mock('./promptApi');

const texts = () => promptStore.getState().prompts.map(({ text }) => text);

test('a new prompt is added to the list, even if the list loads after it', async () => {
  // The first load fails, so "three" is created without a list. The next load returns it as well,
  // and it must not appear twice.
  vi.mocked(service.getPrompts).mockRejectedValueOnce(new Error('offline'));
  vi.mocked(service.createPromptRequest).mockResolvedValueOnce({ id: 3 }).mockResolvedValueOnce({ id: 4 });
  await loadPrompts();
  await createPrompt('three');
  vi.mocked(service.getPrompts).mockResolvedValue(
    [1, 2, 3].map((id) => ({ id, text: ['one', 'two', 'three'][id - 1] ?? '' })),
  );
  await loadPrompts();
  await createPrompt('four');
  expect(texts()).toEqual(['one', 'two', 'three', 'four']);
});

test('a refresh shows changes from other browser tabs, and keeps changes made here during the request', async () => {
  const [one, two, three, five] = [
    { id: 1, text: 'one' },
    { id: 2, text: 'two' },
    { id: 3, text: 'three' },
    { id: 5, text: 'five' },
  ] as const;
  promptStore.setState({ prompts: [one, two, three], hasLoaded: true });
  // Both changes finish before the mocked answer arrives, so the answer is out of date: it still
  // contains 2 and lacks 9. It also lacks 1 and adds 5, as if another tab had changed them. The
  // merged list is therefore 3, 5, 9.
  vi.mocked(service.getPrompts).mockImplementationOnce(async () => {
    vi.mocked(service.deletePromptRequest).mockResolvedValueOnce(true);
    vi.mocked(service.createPromptRequest).mockResolvedValueOnce({ id: 9 });
    await Promise.all([deletePrompt(2), createPrompt('four')]);
    return [two, three, five];
  });
  // Must come before the load, which starts the timer that ends the block.
  vi.useFakeTimers();
  await loadPrompts();
  expect(texts()).toEqual(['three', 'five', 'four']);
  // The refresh has moved the prompts on the screen. A user who is just about to delete one of them would hit another
  // one.
  expect(promptStore.getState().isDeletionBlocked).toBe(true);
  vi.advanceTimersByTime(500);
  expect(promptStore.getState().isDeletionBlocked).toBe(false);
  vi.useRealTimers();

  // A 404 means that the prompt is already gone, so it counts as deleted.
  vi.mocked(service.deletePromptRequest).mockRejectedValueOnce(new HttpError(404, null));
  expect(await deletePrompt(3)).toBe(true);
  expect(texts()).toEqual(['five', 'four']);
});

test('a double tap deletes only one prompt', async () => {
  vi.useFakeTimers();
  vi.mocked(service.deletePromptRequest).mockResolvedValueOnce(true);
  await deletePrompt(5);
  // The request is over, but the id stays for 500 ms to catch the second tap.
  expect(promptStore.getState().deletingId).toBe(5);
  vi.advanceTimersByTime(500);
  expect(promptStore.getState().deletingId).toBeNull();
  vi.useRealTimers();
});
