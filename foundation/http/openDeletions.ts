// Deletions that have begun. The service refuses them once the session has ended, and what was deleted would be back.
import { sleep } from '~/foundation/format/sleep';

const runningDeletions = new Set<Promise<unknown>>();

/** For all that belongs to one deletion. */
export async function registerDeletion<Answer>(deletion: Promise<Answer>): Promise<Answer> {
  runningDeletions.add(deletion);
  try {
    return await deletion;
  } finally {
    runningDeletions.delete(deletion);
  }
}

export const isDeleting = (): boolean => runningDeletions.size > 0;

/** Also of those that are begun meanwhile, as is the next try when an answer got lost. */
export async function waitForDeletions(): Promise<void> {
  while (isDeleting()) {
    await Promise.allSettled(runningDeletions);
    // Whoever waits for them goes first.
    await sleep(0);
  }
}
