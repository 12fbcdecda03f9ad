import { HttpError, isTransient } from './httpError';

const FIRST_PAUSE_MS = 3000;
const LONGEST_PAUSE_MS = 15_000;
const LONGEST_MS = 60_000;
/** Within so long after the line's return all pages ask: somebody looks at the one, and nobody at the other. */
const BACK_ONLINE_SPREAD_MS = 1000;
const HIDDEN_BACK_ONLINE_SPREAD_MS = 10_000;

/** Resolves with what has ended the pause. The user's return to the browser tab ends it only if `endsOnReturn`. */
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
    // An iPhone may fire "focus" only at the next touch.
    for (const type of ['focus', 'visibilitychange']) window.addEventListener(type, onReturn, { signal: end.signal });
    setTimeout(() => {
      end.abort();
      resolve('time');
    }, milliseconds);
  });

/**
 * For what a page can't start without: a line that is gone for a moment is waited for, and so is a service that is
 * being restarted. It hears less of us from try to try, and not of all pages at once. Only for reading, which may be asked
 * for twice. Rejects with any other answer, or when neither comes back.
 */
export async function retryWithBackoff<Answer>(
  read: () => Promise<Answer>,
  isWorthWaiting = isTransient,
  longestMs = LONGEST_MS,
): Promise<Answer> {
  let waited = 0;
  let longest = FIRST_PAUSE_MS;
  /** What is left of a pause that the user's return has interrupted. */
  let rest = 0;
  for (;;) {
    try {
      return await read();
    } catch (failure) {
      if (!(failure instanceof HttpError && isWorthWaiting(failure)) || waited >= longestMs) throw failure;
      const pause = rest || longest * (0.75 + Math.random() / 4);
      const begunAt = performance.now();
      // A service that responds with errors gets no more requests because a user keeps switching between browser tabs.
      const ending = await pauseBeforeRetry(pause, !failure.isAnswered);
      rest = ending === 'return' ? Math.max(0, pause - (performance.now() - begunAt)) : 0;
      if (ending === 'return') continue;
      waited += pause;
      // A device says that it is online before anything gets through.
      longest = ending === 'online' ? FIRST_PAUSE_MS : Math.min(2 * longest, LONGEST_PAUSE_MS);
    }
  }
}

/** For what is renewed unseen: only a missing line is waited for. A service in trouble is left alone. */
export const retryUntilResponse = <Answer>(read: () => Promise<Answer>): Promise<Answer> =>
  retryWithBackoff(read, ({ isAnswered }) => !isAnswered);
