/*
 * Runs the countdown on fake timers, so that thirty seconds pass at once and each tick falls on an
 * exact millisecond. One test lets the countdown run out, and the other aborts it through its
 * signal.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startResendCountdown } from './resendCountdown';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('counts down each second from 30 to 0, then resolves', async () => {
  const seconds: number[] = [];
  const settled = vi.fn();
  void startResendCountdown((left) => seconds.push(left)).then(settled);
  expect(seconds).toEqual([30]);

  await vi.advanceTimersByTimeAsync(29_999);
  expect(settled).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  // One call comes at the start and one on each of the 30 ticks, which makes 31 values, from 30 -
  // 0 down to 30 - 30.
  expect(seconds).toEqual(Array.from({ length: 31 }, (_, passed) => 30 - passed));
  expect(settled).toHaveBeenCalledOnce();
  expect(vi.getTimerCount()).toBe(0);
});

test('a stopped countdown makes no further calls', async () => {
  const onTick = vi.fn();
  const stop = new AbortController();
  const countdown = startResendCountdown(onTick, stop.signal);
  await vi.advanceTimersByTimeAsync(2000);
  stop.abort();
  await countdown;
  await vi.advanceTimersByTimeAsync(5000);
  // The calls with 30, 29 and 28 came before the abort, and the next five seconds add none.
  expect(onTick).toHaveBeenCalledTimes(3);
});
