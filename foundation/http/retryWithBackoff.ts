import { HttpError, isTransient } from './httpError';

const FIRST_PAUSE_MS = 3000;
const LONGEST_PAUSE_MS = 15_000;
const LONGEST_MS = 60_000;
/**
 * Once the device is online again, each open browser tab waits for a random time up to this limit, so that not all of
 * them send their requests at once. Hidden browser tabs wait for up to `HIDDEN_BACK_ONLINE_SPREAD_MS`, because nobody
 * is looking at them.
 */
const BACK_ONLINE_SPREAD_MS = 1000;
const HIDDEN_BACK_ONLINE_SPREAD_MS = 10_000;

/**
 * Waits before the next retry. The wait ends early when the device is online again and, if `endsOnReturn` is true, when
 * the user returns to the browser tab. Resolves with what has ended the wait.
 */
const pauseBeforeRetry = (milliseconds: number, endsOnReturn: boolean): Promise<'time' | 'online' | 'return'> =>
  new Promise((resolve) => {
    const end = new AbortController();
    let isOnline = false;
    const onOnline = () => {
      isOnline = true;
      setTimeout(
        resolve,
        Math.random() * (document.hidden ? HIDDEN_BACK_ONLINE_SPREAD_MS : BACK_ONLINE_SPREAD_MS),
        'online',
      );
    };
    const onReturn = () => {
      if (endsOnReturn && !document.hidden) resolve(isOnline ? 'online' : 'return');
    };
    window.addEventListener('online', onOnline, { signal: end.signal });
    // An iPhone may fire "focus" only at the next touch, so 'visibilitychange' is needed, too.
    for (const type of ['focus', 'visibilitychange']) window.addEventListener(type, onReturn, { signal: end.signal });
    setTimeout(() => {
      end.abort();
      resolve('time');
    }, milliseconds);
  });

/**
 * Sends a request and returns its response. Retries while the device is offline or the service restarts. Only for
 * requests that the service may receive twice, such as those that read data. The pauses grow and are partly random, so
 * that a service in trouble gets fewer requests, and not from all clients at once. Rejects if `isWorthWaiting` returns
 * false for the failure, or once the pauses add up to `longestMs`.
 */
export async function retryWithBackoff<Answer>(
  read: () => Promise<Answer>,
  isWorthWaiting = isTransient,
  longestMs = LONGEST_MS,
): Promise<Answer> {
  let waited = 0;
  let longest = FIRST_PAUSE_MS;
  /** The rest of a pause that the user's return has interrupted. */
  let rest = 0;
  for (;;) {
    try {
      return await read();
    } catch (failure) {
      if (!(failure instanceof HttpError && isWorthWaiting(failure)) || waited >= longestMs) throw failure;
      const pause = rest || longest * (0.75 + Math.random() / 4);
      const begunAt = performance.now();
      // If the service responds with errors, switching between browser tabs must not send it more requests.
      const ending = await pauseBeforeRetry(pause, !failure.isAnswered);
      rest = ending === 'return' ? Math.max(0, pause - (performance.now() - begunAt)) : 0;
      if (ending === 'return') continue;
      waited += pause;
      // A device reports that it is online before requests get through, so the next pause is short again.
      longest = ending === 'online' ? FIRST_PAUSE_MS : Math.min(2 * longest, LONGEST_PAUSE_MS);
    }
  }
}

/**
 * Sends a request that refreshes data in the background, and retries it only while no response arrives. After an error
 * response it stops, because the service may be in trouble.
 */
export const retryUntilResponse = <Answer>(read: () => Promise<Answer>): Promise<Answer> =>
  retryWithBackoff(read, ({ isAnswered }) => !isAnswered);
