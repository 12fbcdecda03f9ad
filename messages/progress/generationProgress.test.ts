// @vitest-environment jsdom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { clearProgressEntries, useGenerationProgress } from './generationProgress';
import { imageGenerationTimes } from './generationTimes';

beforeEach(() => vi.useFakeTimers());
// Unmounts while the fake timers are still in place, so that the hook clears its interval on the
// clock that created it.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const show = (key: string, videoCreatedAt?: string) =>
  renderHook(() => useGenerationProgress({ key, config: imageGenerationTimes.GPT_IMAGE, videoCreatedAt })).result;
const pass = (seconds: number) => act(() => vi.advanceTimersByTime(seconds * 1000));

// No interval runs during the 30 seconds, so 66 must come from the stored start time. It implies
// about 45 seconds in all, which 30 + 16 exceeds.
it('continues at the elapsed time when it is shown again', () => {
  show('image-12');
  cleanup();
  pass(30);
  const ring = show('image-12');
  expect(ring.current.progress).toBe(66);
  pass(16);
  expect(ring.current.progress).toBe(100);
});

// Entries outlive a test, so these keys matter to later tests too.
it('forgets only the given generation', () => {
  show('image-12');
  show('image-123');
  cleanup();
  pass(30);
  clearProgressEntries('12');
  expect(show('image-12').current.progress).toBe(0);
  expect(show('image-123').current.progress).toBe(66);
});

it('is full at once when the generation began long ago', () => {
  expect(show('video-7', new Date(Date.now() - 3_600_000).toISOString()).current.progress).toBe(100);
});
