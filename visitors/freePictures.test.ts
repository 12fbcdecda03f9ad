// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storageKeys } from '~/foundation/config/storageKeys';
import { closeToast, toastStore } from '~/foundation/ui/toasts/toasts';
import { freePictureStore, makeFreePictures, resetFreePictures } from './freePictures';
import { generateFreePicture } from './visitorApi';

// Hoisted above the imports by Vitest, so `freePictures.ts` also gets the mock and no picture is
// really ordered.
vi.mock('./visitorApi', () => ({ generateFreePicture: vi.fn() }));

const generate = vi.mocked(generateFreePicture);
/**
 * A missing entry reads as null, which `Number` turns into 0, so this also works before the first
 * order.
 */
const countMade = () => Number(localStorage.getItem(storageKeys.FREE_IMAGE_GENERATIONS));

// The count lives in the browser's storage and would use up the allowance of the next test.
// `mockReset` also drops the recorded calls and the behaviour set by an earlier test, so the
// default result has to be set again.
beforeEach(() => {
  localStorage.clear();
  generate.mockReset().mockResolvedValue('/picture');
});

// The pictures and toasts are in stores that all tests of this module share, so leftovers would
// distort the later counts.
afterEach(() => {
  resetFreePictures();
  for (const { id } of toastStore.getState().shown) closeToast(id);
});

// The limit is 3 and applies to the whole order: 0 + 3 is just allowed, while 2 + 2 = 4 is refused
// completely, not cut down to one picture. The last case stays within the limit and is refused for
// its model alone.
test.each([
  { made: 0, quantity: 3, isAllowed: true },
  { made: 2, quantity: 2, isAllowed: false },
  { made: 3, quantity: 1, isAllowed: false },
  { made: 0, quantity: 1, model: 'GPT_IMAGE', isAllowed: false },
])('after $made, $quantity more with $model: $isAllowed', ({ made, quantity, model = 'FLUX-schnell', isAllowed }) => {
  localStorage.setItem(storageKeys.FREE_IMAGE_GENERATIONS, String(made));
  expect(makeFreePictures({ prompt: 'A fox', model, quantity, onMade: () => {}, onFailed: () => {} })).toBe(isAllowed);
  // Needs no waiting, because `makeFreePictures` sends its requests before it returns.
  expect(generate).toHaveBeenCalledTimes(isAllowed ? quantity : 0);
  expect(countMade()).toBe(isAllowed ? made + quantity : made);
});

test('a picture that fails disappears with a toast, and the others are finished', async () => {
  // Applies only to the first of the three requests. The other two get the default `/picture` from
  // `beforeEach`.
  generate.mockRejectedValueOnce(new Error('No'));
  const onMade = vi.fn();
  const onFailed = vi.fn();
  makeFreePictures({ prompt: 'A fox', model: 'FLUX-schnell', quantity: 3, onMade, onFailed });
  expect(freePictureStore.getState().pictures).toHaveLength(3);
  await vi.waitFor(() => expect(onMade).toHaveBeenCalledTimes(2));
  expect(freePictureStore.getState().pictures.map(({ address }) => address)).toEqual(['/picture', '/picture']);
  expect(toastStore.getState().shown).toHaveLength(1);
  // The count rises when the pictures are ordered and isn't lowered for the failed one, so it is 3
  // although only two were made.
  expect(countMade()).toBe(3);
  expect(onFailed).not.toHaveBeenCalled();
});

test('pictures in progress come first, then the finished ones, with the newest first', async () => {
  // Holds a function for each prompt that finishes its picture, so the test decides the order in
  // which the pictures are completed.
  const finish: Record<string, () => void> = {};
  generate.mockImplementation((prompt) => new Promise((resolve) => (finish[prompt] = () => resolve(prompt))));
  for (const prompt of ['A fox', 'An owl', 'A hare'])
    makeFreePictures({ prompt, model: 'FLUX-schnell', quantity: 1, onMade: () => {}, onFailed: () => {} });
  const shownPrompts = () => freePictureStore.getState().pictures.map(({ prompt }) => prompt);
  expect(shownPrompts()).toEqual(['A fox', 'An owl', 'A hare']);
  finish['An owl']?.();
  await vi.waitFor(() => expect(shownPrompts()).toEqual(['A fox', 'A hare', 'An owl']));
  finish['A fox']?.();
  // The fox was ordered first but finished last, so it stands before the owl. The hare is still in
  // progress and leads the list.
  await vi.waitFor(() => expect(shownPrompts()).toEqual(['A hare', 'A fox', 'An owl']));
});

test('if all pictures fail, the text returns to the composer', async () => {
  generate.mockRejectedValue(new Error('No'));
  const onFailed = vi.fn();
  makeFreePictures({ prompt: 'A fox', model: 'FLUX-schnell', quantity: 2, onMade: () => {}, onFailed });
  // Two pictures fail, but the text must return only once, because the outcome is judged after
  // both requests have ended.
  await vi.waitFor(() => expect(onFailed).toHaveBeenCalledTimes(1));
});
