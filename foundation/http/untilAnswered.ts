import { sleep } from '~/foundation/format/sleep';
import { HttpError, isPassing } from './httpError';

const EVERY_MS = 3000;
const LONGEST_MS = 60_000;

/**
 * For what a page can't start without: a line that is gone for a moment is waited for, and so is a service that is
 * being restarted. Only for reading, which may be asked for twice. Rejects with any other answer, or when neither comes
 * back.
 */
export async function untilAnswered<Answer>(read: () => Promise<Answer>): Promise<Answer> {
  for (let waited = 0; ; waited += EVERY_MS) {
    try {
      return await read();
    } catch (failure) {
      const isWorthWaiting = failure instanceof HttpError && isPassing(failure);
      if (!isWorthWaiting || waited >= LONGEST_MS) throw failure;
    }
    await sleep(EVERY_MS);
  }
}
