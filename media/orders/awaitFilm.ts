// Polls the service until a film is finished. That can take more than an hour, while the user opens other pages.
import { sleep } from '~/foundation/format/sleep';
import { errorTypeOf, HttpError, isTransient, toHttpError } from '~/foundation/http/httpError';
import { retryAfterSignIn } from '~/foundation/http/retryAfterSignIn';
import { translate } from '~/foundation/shell/language';
import type { ProgressConfig } from '~/messages/progress/generationTimes';
import { getVideoStatus, type VideoStatus } from '../videoApi';

export const VIDEO_POLL_INTERVAL_MS = 60_000;
const VIDEO_POLL_MAX_ATTEMPTS = 20;

interface FinishedFilm extends VideoStatus {
  videoUrl: string;
}

/**
 * For films that take long, polling goes on for this many times the expected time, because about half of the films take
 * longer than expected.
 */
const MAX_DELAY_FACTOR = 1.5;

/** Returns how many times `awaitFilm` asks the service for a film before it gives up. */
export const maxPollAttemptsFor = ({ time }: ProgressConfig): number =>
  Math.max(VIDEO_POLL_MAX_ATTEMPTS, Math.ceil((time * MAX_DELAY_FACTOR) / VIDEO_POLL_INTERVAL_MS) + 1);

/** The type of the error if the polling has ended, but the film may still be finished later. */
const FILM_OVERDUE = 'film_overdue';

/** Tells whether `awaitFilm` has stopped polling for a film that may still be finished later. */
export const isFilmOverdue = (failure: unknown): boolean => errorTypeOf(failure) === FILM_OVERDUE;

const isFinished = (status: VideoStatus | undefined): status is FinishedFilm => Boolean(status?.videoUrl);

/**
 * Tells whether the status names a failure. With any other status, even an unknown one, the service may still finish the
 * film, and the user would pay for a second one.
 */
const hasFilmFailed = ({ status }: VideoStatus) => /fail|error|cancel|reject/i.test(status ?? '');

/**
 * Tells whether an error ends the polling. Some of the many polls meet a service that is busy or restarting. Its
 * response can have any 5xx status, with or without an error message, so polling goes on after each of them.
 */
const isFinalFailure = (failure: HttpError) => !isTransient(failure) && failure.statusCode < 500;

/**
 * Returns undefined after a temporary failure. Polling goes on then, because the user has paid for the film. Throws if
 * the service refuses the request.
 */
async function tryGetVideoStatus(id: number): Promise<VideoStatus | undefined> {
  try {
    return await retryAfterSignIn(() => getVideoStatus(id));
  } catch (failure) {
    if (isFinalFailure(toHttpError(failure))) throw failure;
    return undefined;
  }
}

async function pollForFilm(id: number, attempts: number): Promise<FinishedFilm> {
  for (let attempt = 1; ; attempt += 1) {
    const status = await tryGetVideoStatus(id);
    if (isFinished(status)) return status;
    if (status && hasFilmFailed(status)) throw new HttpError(500, status);
    if (attempt >= attempts) {
      throw new HttpError(500, { message: translate('common:media_remain_in_gallery'), type: FILM_OVERDUE });
    }
    await sleep(VIDEO_POLL_INTERVAL_MS);
  }
}

const runningPolls = new Map<number, Promise<FinishedFilm>>();

/**
 * Polls until the film is finished. Rejects if the film has failed, if the service refuses the request, or if the film
 * is long overdue. Screens that wait for the same film share one poll.
 */
export function awaitFilm(id: number, progress: ProgressConfig): Promise<FinishedFilm> {
  const running = runningPolls.get(id);
  if (running) return running;
  const film = pollForFilm(id, maxPollAttemptsFor(progress)).finally(() => runningPolls.delete(id));
  runningPolls.set(id, film);
  return film;
}
