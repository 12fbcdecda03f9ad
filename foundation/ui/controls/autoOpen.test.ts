// @vitest-environment jsdom
import { act, fireEvent, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useAutoOpen, useIsDialogInert } from './autoOpen';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test('what nobody asked for opens once its code is here, and some seconds after the last letter', async () => {
  const field = document.body.appendChild(document.createElement('textarea'));
  let arrive = () => {};
  const load = () => new Promise<void>((resolve) => (arrive = resolve));
  const offer = renderHook(() => useAutoOpen(true, { load })).result;

  await wait(60_000);
  expect(offer.current.isOpen).toBe(false);
  act(() => void fireEvent.input(field));
  arrive();
  await wait(3000);
  act(() => void fireEvent.input(field));
  await wait(3000);
  expect(offer.current.isOpen).toBe(false);
  await wait(3000);
  expect(offer.current.isOpen).toBe(true);
});

test('what nobody has seen yet gives way to whoever does something, and stays due', async () => {
  const onOpen = vi.fn();
  const offer = renderHook(() => useAutoOpen(true, { onSeen: onOpen })).result;
  expect(offer.current.isOpen).toBe(true);
  act(() => void fireEvent.keyDown(document.body, { key: 'a' }));
  expect(offer.current.isOpen).toBe(false);
  await wait(6000);
  expect(offer.current.isOpen).toBe(true);
  expect(onOpen).not.toHaveBeenCalled();
});

test('whoever presses what stands there has seen it, also where the page has no focus to give', async () => {
  const button = document.body.appendChild(document.createElement('button'));
  const onOpen = vi.fn();
  const offer = renderHook(() => {
    const { isOpen } = useAutoOpen(true, { onSeen: onOpen });
    useIsDialogInert(isOpen);
    return isOpen;
  }).result;
  await wait(1000);
  expect(onOpen).not.toHaveBeenCalled();
  act(() => void fireEvent.pointerDown(button));
  expect(offer.current).toBe(true);
  expect(onOpen).toHaveBeenCalledOnce();
});
