import { sleep } from '~/foundation/format/sleep';
import { isRefusal, toHttpError } from './httpError';

const EVERY_MS = 5000;
const TIMES = 12;

interface PollOptions {
  times?: number;
  everyMs?: number;
  /** When the order left, where that was earlier: looks whose time has passed are left out, but for the last. */
  since?: number;
}

/**
 * Looks for what became of an order whose answer got lost: the service may have carried it out, or be about to. Asks
 * until `find` resolves with something, for about a minute. A look that fails is one look of many.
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

/** While somebody watches what he has just done. */
export const SHORT_POLL = { times: 2, everyMs: 1500 };

/**
 * For an order that must not be given twice: the answer to it, or what `find` makes out when the answer got lost. The
 * service may have done what was asked.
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

/** For a change that does no harm when it is made twice: it is made again when its answer got lost. */
export const retryWhenResponseLost = <Answer>(change: () => Promise<Answer>): Promise<Answer> =>
  recoverLostResponse(change(), change, SHORT_POLL);
