// Knows which deletions are running. A sign-out waits for them, because the service refuses deletions after the session
// has ended, and the deleted items would come back.
import { sleep } from '~/foundation/format/sleep';

const runningDeletions = new Set<Promise<unknown>>();

/** Counts a deletion as running until its promise settles. One deletion can consist of several requests. */
export async function registerDeletion<Answer>(deletion: Promise<Answer>): Promise<Answer> {
  runningDeletions.add(deletion);
  try {
    return await deletion;
  } finally {
    runningDeletions.delete(deletion);
  }
}

export const isDeleting = (): boolean => runningDeletions.size > 0;

/**
 * Resolves once no deletion is running. Also waits for deletions that start meanwhile, such as a retry after a lost
 * response.
 */
export async function waitForDeletions(): Promise<void> {
  while (isDeleting()) {
    await Promise.allSettled(runningDeletions);
    // Gives code that awaits a finished deletion the time to start the next one.
    await sleep(0);
  }
}
