// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { HttpError } from './httpError';
import { useApiRequest } from './useApiRequest';

const refusal = new HttpError(400, { message: 'No' });
/**
 * Defined outside the hook's callback, so that it is the same function on every render. Otherwise
 * `mutate` would change with each render.
 */
const double = async (value: number) => {
  if (value < 0) throw refusal;
  return value * 2;
};

test('a failure resolves with the error, keeps the earlier data, and disappears after a reset', async () => {
  const { result } = renderHook(() => useApiRequest(double));
  // Both functions come from the first render and are still used after later ones. This works
  // because `mutate` derives each state from the current one, not from the render that created it.
  const { mutate, reset } = result.current;

  expect(await act(() => mutate(2))).toBe(4);
  expect(result.current).toMatchObject({ data: 4, isLoading: false, isCalled: true, isError: false });

  // Compares by identity: an error that already is an HttpError must come back as the same object.
  expect(await act(() => mutate(-1))).toBe(refusal);
  expect(result.current).toMatchObject({ data: 4, isLoading: false, isError: true, error: refusal });
  expect(result.current.mutate).toBe(mutate);

  act(reset);
  expect(result.current).toMatchObject({ data: null, isCalled: false, isError: false });
});

test('isLoading is true while the call runs', async () => {
  // Replaced as soon as `mutate` calls `slowCall`, because a promise runs its executor at once.
  let finish = (_answer: string) => {};
  const { result } = renderHook(() => useApiRequest(slowCall));
  function slowCall() {
    return new Promise<string>((resolve) => {
      finish = resolve;
    });
  }
  let running: Promise<unknown> | undefined;
  // The callback returns nothing, so `act` doesn't wait for the call, which can't end before
  // `finish` runs.
  act(() => {
    running = result.current.mutate();
  });
  expect(result.current).toMatchObject({ isLoading: true, isCalled: true, data: null });
  await act(async () => {
    finish('done');
    // Waits inside `act`, so that the last state update is rendered before the check.
    await running;
  });
  expect(result.current).toMatchObject({ isLoading: false, data: 'done' });
});

test('an exception while reading the response resolves with an HttpError', async () => {
  // Reading a field of null throws a TypeError, which `mutate` has to convert.
  const readMissingField = async () => (JSON.parse('null') as { providers: string[] }).providers;
  const { result } = renderHook(() => useApiRequest(readMissingField));
  expect(await act(() => result.current.mutate())).toBeInstanceOf(HttpError);
});
