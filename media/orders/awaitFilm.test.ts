/*
 * Drives the polling for a film with fake timers and a mocked status call, so that minutes of
 * waiting pass at once. Each test queues the service's answers, starts a poll, moves the clock and
 * then checks the outcome and how often the service was asked. Running polls are shared by film id
 * across the module, so each test uses an id of its own.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HttpError } from '~/foundation/http/httpError';
import { sessionRefusalStore } from '~/foundation/http/retryAfterSignIn';
import { expectedVideoTime } from '~/messages/progress/generationTimes';
import { getVideoStatus, type VideoStatus } from '../videoApi';
import { awaitFilm, maxPollAttemptsFor, VIDEO_POLL_INTERVAL_MS } from './awaitFilm';

vi.mock('../videoApi', () => ({ getVideoStatus: vi.fn() }));
const ask = vi.mocked(getVideoStatus);
const usual = expectedVideoTime('seedance-v1/lite', '5');

beforeEach(() => {
  vi.useFakeTimers();
  ask.mockReset();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Queues one answer per poll, in the order given; an HttpError becomes a rejection.
 */
const answers = (...given: (VideoStatus | HttpError)[]) => {
  for (const answer of given) {
    if (answer instanceof HttpError) ask.mockRejectedValueOnce(answer);
    else ask.mockResolvedValueOnce(answer);
  }
};

test('neither an empty address nor a busy service ends the polling', async () => {
  const film = { videoUrl: '/film', status: 'COMPLETED' } as const;
  answers(
    { videoUrl: null, status: 'IN_PROGRESS' },
    new HttpError(503, { message: 'Busy' }),
    { videoUrl: '', status: 'COMPLETED' },
    film,
  );
  const found = awaitFilm(1, usual);
  // Two screens that wait for the same film share one poll.
  expect(awaitFilm(1, usual)).toBe(found);
  // The first poll starts at once, so four answers need only three intervals.
  await vi.advanceTimersByTimeAsync(3 * VIDEO_POLL_INTERVAL_MS);
  expect(await found).toEqual(film);
  expect(ask).toHaveBeenCalledTimes(4);
});

test('when the session ends, polling waits until the user has signed in again', async () => {
  const film = { videoUrl: '/film', status: 'COMPLETED' } as const;
  answers(new HttpError(401, { message: 'Who are you?' }), film);
  const found = awaitFilm(4, usual);
  // Fifty intervals exceed the limit of 20 attempts, yet one call is counted: waiting for the
  // sign-in happens inside a single attempt.
  await vi.advanceTimersByTimeAsync(50 * VIDEO_POLL_INTERVAL_MS);
  expect([ask.mock.calls.length, sessionRefusalStore.getState().refusal?.statusCode]).toEqual([1, 401]);
  vi.stubGlobal('document', { cookie: 'token=new' });
  await vi.advanceTimersByTimeAsync(1000);
  expect(await found).toEqual(film);
  expect(sessionRefusalStore.getState().refusal).toBeNull();
});

test('a refusal ends the polling', async () => {
  const refusal = new HttpError(404, { message: 'No such film' });
  answers(refusal);
  await expect(awaitFilm(2, usual)).rejects.toBe(refusal);
  expect(ask).toHaveBeenCalledOnce();
});

test('polling ends, but lasts long enough for the slowest model', async () => {
  expect(maxPollAttemptsFor(usual)).toBe(20);
  const slow = expectedVideoTime('sora-2/pro', '12');
  // No wait follows the last attempt, so n attempts span n - 1 intervals.
  expect((maxPollAttemptsFor(slow) - 1) * VIDEO_POLL_INTERVAL_MS).toBeGreaterThan(slow.time);

  ask.mockResolvedValue({ videoUrl: null, status: 'IN_PROGRESS' });
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nothing handles it.
  const ended = expect(awaitFilm(3, usual)).rejects.toMatchObject({
    payload: { message: 'media_remain_in_gallery' },
  });
  await vi.advanceTimersByTimeAsync(20 * VIDEO_POLL_INTERVAL_MS);
  await ended;
  expect(ask).toHaveBeenCalledTimes(20);
});
