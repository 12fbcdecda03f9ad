// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { takeWork } from './windowWork';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

/** Another window at the same work; returns how to end it. */
function openOther(): () => void {
  // Writes the same key as `holdByPulse`, which stands in where the browser has no locks.
  const beat = () => localStorage.setItem('film_pulse', String(Date.now()));
  beat();
  const timer = setInterval(beat, 5000);
  return () => {
    clearInterval(timer);
    localStorage.removeItem('film_pulse');
  };
}

test('another window’s work is left alone while that lives, also when it loads anew', async () => {
  const onTaken = vi.fn();
  const leave = openOther();
  takeWork('film', 'another window').then(onTaken);
  await pass(600);
  leave();
  // A look comes every 10 seconds, so this gap holds at most two. Three free looks in a row are
  // needed, and the new pulse sets the count back to 0.
  await pass(15);
  const leaveForGood = openOther();
  await pass(600);
  expect(onTaken).not.toHaveBeenCalled();
  leaveForGood();
  await pass(60);
  expect(onTaken).toHaveBeenCalledOnce();
});
