// Asks the service for a film until it is there. That can take most of an hour, whatever page is open meanwhile.
import { sleep } from '~/foundation/format/sleep';
import { errorTypeOf, HttpError, isTransient, toHttpError } from '~/foundation/http/httpError';
import { retryAfterSignIn } from '~/foundation/http/retryAfterSignIn';
import { translate } from '~/foundation/shell/language';
import type { ProgressConfig } from '~/messages/progress/generationTimes';
import { getVideoStatus, type VideoStatus } from './videoApi';

export const VIDEO_POLL_INTERVAL_MS = 60_000;
const VIDEO_POLL_MAX_ATTEMPTS = 20;

interface FinishedFilm extends VideoStatus {
  videoUrl: string;
}

/** Models are slower than expected as often as they are faster. */
const MAX_DELAY_FACTOR = 1.5;

export const maxPollAttemptsFor = ({ time }: ProgressConfig): number =>
  Math.max(VIDEO_POLL_MAX_ATTEMPTS, Math.ceil((time * MAX_DELAY_FACTOR) / VIDEO_POLL_INTERVAL_MS) + 1);

/** Said of a film that may still come. */
const FILM_OVERDUE = 'film_overdue';

export const isFilmOverdue = (failure: unknown): boolean => errorTypeOf(failure) === FILM_OVERDUE;

const isFinished = (status: VideoStatus | undefined): status is FinishedFilm => Boolean(status?.videoUrl);

/** The service says something else than that it works or is done. */
const hasFilmFailed = ({ status }: VideoStatus) => status !== undefined && !/^(?:IN_PROGRESS|COMPLETED)$/.test(status);

/** Whoever asks so often meets a service that is busy or being restarted, and it says so in words, too. */
const isFinalFailure = (failure: HttpError) => !isTransient(failure) && failure.statusCode < 500;

/** Nothing when no usable answer came: a film that is paid for isn't given up for that. */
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

/** Rejects when the service refuses, or when the film is long overdue. However many screens wait, one asks. */
export function awaitFilm(id: number, progress: ProgressConfig): Promise<FinishedFilm> {
  const running = runningPolls.get(id);
  if (running) return running;
  const film = pollForFilm(id, maxPollAttemptsFor(progress)).finally(() => runningPolls.delete(id));
  runningPolls.set(id, film);
  return film;
}
