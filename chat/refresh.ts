// The same account is open elsewhere, too. Each chat and each list knows when it was last asked for, and is asked for again,
// unseen, when somebody comes back to it after a while.
import { sleep } from '~/foundation/format/sleep';
import { isTransient, toHttpError } from '~/foundation/http/httpError';
import { retryUntilResponse } from '~/foundation/http/retryWithBackoff';

/** Whoever changes windows all day costs the service nothing. */
const NEW_FOR_MS = 60_000;
/** Who hasn't touched the page for so long comes back to it with his next touch. */
const REST_MS = 60_000;
/** After a lost line everybody else's is back, too: nobody asks at the same moment. */
const LINE_SPREAD_MS = 10_000;
const SECOND_LOOK_MS = 10_000;

/** By the key of a chat or the name of a list. */
const askedAt = new Map<string, number>();
const underWay = new Set<string>();

export const noteRequestTime = (name: string): void => void askedAt.set(name, Date.now());

/** The device's clock may have been set back meanwhile. */
export const isRefreshDue = (name: string): boolean => Math.abs(Date.now() - (askedAt.get(name) ?? 0)) >= NEW_FOR_MS;

/**
 * Asks again for what is old, once, and for somebody who looks. The line of a device that wakes up may take its time. Nobody
 * is told of a failure: a service in trouble is asked again after a minute, for somebody who may stay at the page.
 */
export async function refreshIfDue(name: string, ask: () => Promise<unknown>): Promise<void> {
  if (document.hidden || underWay.has(name) || !isRefreshDue(name)) return;
  underWay.add(name);
  noteRequestTime(name);
  const failure = await retryUntilResponse(ask).then(() => undefined, toHttpError);
  underWay.delete(name);
  if (!failure?.isAnswered) return;
  // A service that is in trouble may take long to say so, and isn't asked with every change of windows.
  noteRequestTime(name);
  if (!isTransient(failure)) return;
  await sleep(NEW_FOR_MS + Math.random() * LINE_SPREAD_MS);
  await refreshIfDue(name, ask);
}

/** A service in trouble may hand out nothing for a moment: where something stands here, that is believed the second time. */
export async function fetchTwiceIfDoubtful<Answer>(
  ask: () => Promise<Answer>,
  isDoubtful: (answer: Answer) => boolean,
) {
  const answer = await ask();
  if (!isDoubtful(answer)) return answer;
  await sleep(SECOND_LOOK_MS);
  return ask();
}

/** Calls `look` whenever somebody comes back to the page, its device or its line. Returns how to stop. */
export function onReturnOrReconnect(look: () => void): () => void {
  const end = new AbortController();
  let touchedAt = Date.now();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const touch = () => {
    const wasAtRest = Date.now() - touchedAt > REST_MS;
    touchedAt = Date.now();
    if (wasAtRest) look();
  };
  const listen = (types: string[], listener: () => void) => {
    for (const type of types) window.addEventListener(type, listener, { signal: end.signal });
  };
  // An iPhone may tell of the focus only at the next touch.
  listen(['focus', 'visibilitychange'], look);
  listen(['pointermove', 'pointerdown', 'keydown'], touch);
  listen(['online'], () => {
    clearTimeout(timer);
    timer = setTimeout(look, Math.random() * LINE_SPREAD_MS);
  });
  return () => {
    end.abort();
    clearTimeout(timer);
  };
}
