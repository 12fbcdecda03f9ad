// Deletions that have begun. The service refuses them once the session has ended, and what was deleted would be back.
import { sleep } from '~/foundation/format/sleep';

const open = new Set<Promise<unknown>>();

/** For all that belongs to one deletion. */
export async function followDeletion<Answer>(deletion: Promise<Answer>): Promise<Answer> {
  open.add(deletion);
  try {
    return await deletion;
  } finally {
    open.delete(deletion);
  }
}

export const isDeleting = (): boolean => open.size > 0;

/** Also of those that are begun meanwhile, as is the next try when an answer got lost. */
export async function untilDeleted(): Promise<void> {
  while (isDeleting()) {
    await Promise.allSettled(open);
    // Whoever waits for them goes first.
    await sleep(0);
  }
}
