import { sleep } from '~/foundation/format/sleep';
import { isRefusal, toHttpError } from './httpError';

const EVERY_MS = 5000;
const TIMES = 12;

interface PollOptions {
  times?: number;
  everyMs?: number;
  /**
   * The time at which the polling began. By default, this is now. It is earlier if the polling goes on after the page
   * was reloaded. Then fewer polls follow, but at least one.
   */
  since?: number;
}

/**
 * Calls `find` until it returns a result, by default for about a minute. Returns undefined if there is none. Mostly
 * used after a lost response, because the service may have carried out the order, or may still do so. If `find` fails,
 * that counts as no result.
 */
export async function pollUntilFound<Found>(
  find: () => Promise<Found | undefined>,
  { times = TIMES, everyMs = EVERY_MS, since = Date.now() }: PollOptions = {},
): Promise<Found | undefined> {
  for (let look = 1 + Math.floor((Date.now() - since) / everyMs); ; look += 1) {
    const found = await find().catch(() => undefined);
    if (found !== undefined || look >= times) return found;
    await sleep(everyMs);
  }
}

/** Two quick polls, for actions whose result the user is waiting to see. */
export const SHORT_POLL = { times: 2, everyMs: 1500 };

/**
 * Returns the response to a request that must not be sent twice. If the response was lost, returns what `find` finds,
 * because the service may have done what was requested. Rejects if `find` finds nothing.
 */
export async function recoverLostResponse<Answer>(
  sent: Promise<Answer>,
  find: () => Promise<Answer | undefined>,
  look: PollOptions = { times: 3 },
): Promise<Answer> {
  try {
    return await sent;
  } catch (failure) {
    const found = isRefusal(toHttpError(failure)) ? undefined : await pollUntilFound(find, look);
    if (found === undefined) throw failure;
    return found;
  }
}

/**
 * Sends a change again if its response was lost. Only for changes that do no harm when the service makes them twice.
 */
export const retryWhenResponseLost = <Answer>(change: () => Promise<Answer>): Promise<Answer> =>
  recoverLostResponse(change(), change, SHORT_POLL);
