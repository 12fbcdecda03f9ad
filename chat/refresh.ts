// Refreshes chats, lists, pictures and films in the background when the user returns after a while, because the same
// account can be open in other browser tabs and on other devices.
import { sleep } from '~/foundation/format/sleep';
import { isTransient, toHttpError } from '~/foundation/http/httpError';
import { retryUntilResponse } from '~/foundation/http/retryWithBackoff';

/**
 * Loaded data isn't refreshed within this time, so that a user who switches between browser tabs all day causes few
 * requests.
 */
const REFRESH_INTERVAL_MS = 60_000;
/**
 * If the page gets no input from the mouse, touch screen or keyboard for this long, the next input counts as the user's
 * return.
 */
const ABSENCE_MS = 60_000;
/**
 * The longest random pause before a refresh after an outage. Without these pauses, all users who are online again would
 * send their requests at the same moment.
 */
const RECONNECT_SPREAD_MS = 10_000;
const SECOND_REQUEST_DELAY_MS = 10_000;

/** The time of the last request, by the key of a chat or the name of a list. */
const askedAt = new Map<string, number>();
const runningRefreshes = new Set<string>();

/** Remembers that a chat or list was requested just now. */
export const noteRequestTime = (name: string): void => void askedAt.set(name, Date.now());

/** Returns whether the data may be stale. `Math.abs` is needed because the device's clock may have been set back. */
export const isRefreshDue = (name: string): boolean =>
  Math.abs(Date.now() - (askedAt.get(name) ?? 0)) >= REFRESH_INTERVAL_MS;

/**
 * Refreshes the data if it may be stale and the page is visible. If no response arrives, retries the request, because a
 * device that wakes up may need a moment to connect. If the service responds that it is busy or restarting, refreshes
 * the data about a minute later, because the user may stay on the page. The user sees no error messages.
 */
export async function refreshIfDue(name: string, ask: () => Promise<unknown>): Promise<void> {
  if (document.hidden || runningRefreshes.has(name) || !isRefreshDue(name)) return;
  runningRefreshes.add(name);
  noteRequestTime(name);
  const failure = await retryUntilResponse(ask).then(() => undefined, toHttpError);
  runningRefreshes.delete(name);
  if (!failure?.isAnswered) return;
  // After an error response, `REFRESH_INTERVAL_MS` counts from the response, not from the request, because a service in
  // trouble may take long to respond. Otherwise the user would cause more requests by switching between browser tabs.
  noteRequestTime(name);
  if (!isTransient(failure)) return;
  await sleep(REFRESH_INTERVAL_MS + Math.random() * RECONNECT_SPREAD_MS);
  await refreshIfDue(name, ask);
}

/**
 * Sends a request and returns its response. If the response is doubtful, sends the request once more after a pause, and
 * returns the second response. For example, a service in trouble may return an empty list for a moment.
 */
export async function fetchTwiceIfDoubtful<Answer>(
  ask: () => Promise<Answer>,
  isDoubtful: (answer: Answer) => boolean,
) {
  const answer = await ask();
  if (!isDoubtful(answer)) return answer;
  await sleep(SECOND_REQUEST_DELAY_MS);
  return ask();
}

/**
 * Calls `look` when the user returns to the page or the device, and when the connection is back. Returns a function
 * that stops this.
 */
export function onReturnOrReconnect(look: () => void): () => void {
  const end = new AbortController();
  let touchedAt = Date.now();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const touch = () => {
    const wasAtRest = Date.now() - touchedAt > ABSENCE_MS;
    touchedAt = Date.now();
    if (wasAtRest) look();
  };
  const listen = (types: string[], listener: () => void) => {
    for (const type of types) window.addEventListener(type, listener, { signal: end.signal });
  };
  // An iPhone may fire "focus" only at the next touch, so "visibilitychange" is needed, too.
  listen(['focus', 'visibilitychange'], look);
  listen(['pointermove', 'pointerdown', 'keydown'], touch);
  listen(['online'], () => {
    clearTimeout(timer);
    timer = setTimeout(look, Math.random() * RECONNECT_SPREAD_MS);
  });
  return () => {
    end.abort();
    clearTimeout(timer);
  };
}
