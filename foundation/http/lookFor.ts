import { sleep } from '~/foundation/format/sleep';

const EVERY_MS = 5000;
const TIMES = 12;

/**
 * Looks for what became of an order whose answer got lost: the service may have carried it out, or be about to. Asks
 * until `find` resolves with something, for about a minute. A look that fails is one look of many.
 */
export async function lookFor<Found>(
  find: () => Promise<Found | undefined>,
  { times = TIMES, everyMs = EVERY_MS }: { times?: number; everyMs?: number } = {},
): Promise<Found | undefined> {
  for (let look = 1; ; look += 1) {
    const found = await find().catch(() => undefined);
    if (found !== undefined || look >= times) return found;
    await sleep(everyMs);
  }
}
