// Estimates the progress of pictures and films that are being made. The start times are kept until the page is reloaded
// or closed, so that a progress ring that is shown again continues at the right place.
import { useCallback, useEffect, useState } from 'react';
import type { ProgressConfig } from './generationTimes';

/**
 * The highest progress, in percent. It is reached when the expected time has passed, even if the picture or film isn't
 * finished yet.
 */
export const PROGRESS_MAX = 100;

interface ProgressEntry {
  startTime: number;
  /** True once the progress has reached `PROGRESS_MAX`. */
  isCompleted: boolean;
}

const progressEntries = new Map<string, ProgressEntry>();

/**
 * Returns how much of the expected time has passed, from 0 to 100 percent. The service's clock may be ahead, so
 * `startTime` can be in the future.
 */
export function elapsedPercent(startTime: number, time: number): number {
  const share = (Date.now() - startTime) / time;
  return Math.floor(PROGRESS_MAX * Math.min(Math.max(share, 0), 1));
}

/** Forgets the progress of a picture or film. `id` is its key, with or without the beginning "image-" or "video-". */
export function clearProgressEntries(id: string): void {
  for (const key of [id, `image-${id}`, `video-${id}`]) progressEntries.delete(key);
}

function initialProgress(key: string, config?: ProgressConfig): number {
  const entry = progressEntries.get(key);
  if (entry?.isCompleted) return PROGRESS_MAX;
  return entry && config ? elapsedPercent(entry.startTime, config.time) : 0;
}

function findOrCreateEntry(key: string, createdAt?: Date | string): ProgressEntry {
  const known = progressEntries.get(key);
  if (known) return known;
  const created = createdAt ? new Date(createdAt).getTime() : Number.NaN;
  const entry = { startTime: Number.isNaN(created) ? Date.now() : created, isCompleted: false };
  progressEntries.set(key, entry);
  return entry;
}

interface GenerationProgressOptions {
  key: string;
  config?: ProgressConfig;
  /** When the generation began, if the service has reported that. */
  videoCreatedAt?: Date | string;
}

/**
 * Returns the estimated progress of a picture or film in percent, and `resetProgress`. To start the progress again,
 * call `clearProgressEntries` and then `resetProgress`.
 */
export function useGenerationProgress({ key, config, videoCreatedAt }: GenerationProgressOptions) {
  const [progress, setProgress] = useState(() => initialProgress(key, config));
  const [runs, setRuns] = useState(0);
  const startedAt = videoCreatedAt instanceof Date ? videoCreatedAt.toISOString() : videoCreatedAt;
  const { time, step } = config ?? {};

  // biome-ignore lint/correctness/useExhaustiveDependencies: `resetProgress` changes `runs` so that this effect runs again
  useEffect(() => {
    if (!time || !step) {
      progressEntries.delete(key);
      setProgress(0);
      return;
    }
    const entry = findOrCreateEntry(key, startedAt);
    // Read the clock each time, because browsers slow down the timers of a page in the background.
    const update = () => {
      const next = entry.isCompleted ? PROGRESS_MAX : elapsedPercent(entry.startTime, time);
      setProgress(next);
      if (next < PROGRESS_MAX) return;
      entry.isCompleted = true;
      clearInterval(timer);
    };
    const timer = setInterval(update, (time * step) / PROGRESS_MAX);
    update();
    return () => clearInterval(timer);
  }, [key, time, step, startedAt, runs]);

  const resetProgress = useCallback(() => setRuns((count) => count + 1), []);
  return { progress, resetProgress };
}
