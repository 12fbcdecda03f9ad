// @vitest-environment jsdom
import { act, fireEvent, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useAutoOpen, useIsDialogInert } from './autoOpen';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Also lets promises settle between timers, which `load().then(...)` needs before it can set
 * `isHere`.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test('a dialog opens by itself once its code has loaded and the user has not typed for some seconds', async () => {
  const field = document.body.appendChild(document.createElement('textarea'));
  let arrive = () => {};
  const load = () => new Promise<void>((resolve) => (arrive = resolve));
  const offer = renderHook(() => useAutoOpen(true, { load })).result;

  await wait(60_000);
  expect(offer.current.isOpen).toBe(false);
  // Starts the five busy seconds just before the code arrives. The input at 3000 ms moves their
  // end from 5000 to 8000, so the dialog is still closed at 6000 and open at 9000.
  act(() => void fireEvent.input(field));
  arrive();
  await wait(3000);
  act(() => void fireEvent.input(field));
  await wait(3000);
  expect(offer.current.isOpen).toBe(false);
  await wait(3000);
  expect(offer.current.isOpen).toBe(true);
});

test('a dialog that the user has not seen yet closes when they press a key, and opens again later', async () => {
  const onOpen = vi.fn();
  const offer = renderHook(() => useAutoOpen(true, { onSeen: onOpen })).result;
  expect(offer.current.isOpen).toBe(true);
  // `giveWay` closes the dialog and marks the user as busy for 5000 ms. `wasSeen` stays false, so
  // the effect opens it again within the next 6000 ms.
  act(() => void fireEvent.keyDown(document.body, { key: 'a' }));
  expect(offer.current.isOpen).toBe(false);
  await wait(6000);
  expect(offer.current.isOpen).toBe(true);
  expect(onOpen).not.toHaveBeenCalled();
});

test('a press on the open dialog means that the user has seen it, even if no focus event came before', async () => {
  const button = document.body.appendChild(document.createElement('button'));
  const onOpen = vi.fn();
  const offer = renderHook(() => {
    const { isOpen } = useAutoOpen(true, { onSeen: onOpen });
    useIsDialogInert(isOpen);
    return isOpen;
  }).result;
  // Outlasts one animation frame plus `COMING_MS` (600 ms), so `isStill` is true. Earlier, a press
  // on a button would close the dialog.
  await wait(1000);
  expect(onOpen).not.toHaveBeenCalled();
  act(() => void fireEvent.pointerDown(button));
  expect(offer.current).toBe(true);
  expect(onOpen).toHaveBeenCalledOnce();
});
