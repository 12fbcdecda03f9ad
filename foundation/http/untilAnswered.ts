import { sleep } from '~/foundation/format/sleep';
import { HttpError } from './httpError';

const EVERY_MS = 3000;
const LONGEST_MS = 60_000;

/**
 * For what a page can't start without: a line that is gone for a moment is waited for. Only for reading, which may be
 * asked for twice. Rejects when the service answers with a refusal, or when the line stays away.
 */
export async function untilAnswered<Answer>(read: () => Promise<Answer>): Promise<Answer> {
  for (let waited = 0; ; waited += EVERY_MS) {
    try {
      return await read();
    } catch (failure) {
      const isLost = failure instanceof HttpError && !failure.isAnswered;
      if (!isLost || waited >= LONGEST_MS) throw failure;
    }
    await sleep(EVERY_MS);
  }
}
