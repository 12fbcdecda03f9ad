// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useWasPriceSeen } from './useWasPriceSeen';

// Uses fake timers, so that the half second that a price must stay visible can be stepped through
// exactly.
test('each price must be visible for a moment, and longer if the user goes on clicking', () => {
  vi.useFakeTimers();
  const { result, rerender } = renderHook(useWasPriceSeen, { initialProps: false });
  const wait = (milliseconds: number) => act(() => vi.advanceTimersByTime(milliseconds));
  // Each press comes 400 ms after the previous timer start and restarts the 500 ms wait, so after
  // 2000 ms the price still doesn't count as seen.
  for (let press = 0; press < 5; press++) {
    wait(400);
    window.dispatchEvent(new Event('pointerdown'));
  }
  expect(result.current).toBe(false);
  wait(1000);
  expect(result.current).toBe(true);

  // Loading sets the result back to false and starts no timer, so even 5000 ms change nothing.
  rerender(true);
  wait(5000);
  expect(result.current).toBe(false);
  rerender(false);
  expect(result.current).toBe(false);
  wait(1000);
  expect(result.current).toBe(true);
});
