// For what is paid for: a session that ends meanwhile ends no order. It waits until its user has signed in again, here or
// in another window, and then goes on.
import { create } from 'zustand';
import { sleep } from '~/foundation/format/sleep';
import { type HttpError, toHttpError } from './httpError';
import { currentSession } from './pageOwner';

/** What the service says to those who wait. Whoever shows them shows the way in, too. */
export const sessionRefusalStore = create<{ refusal: HttpError | null }>(() => ({ refusal: null }));

const LOOK_MS = 1000;

export async function retryAfterSignIn<Answer>(request: () => Promise<Answer>): Promise<Answer> {
  for (;;) {
    const session = currentSession();
    try {
      return await request();
    } catch (failure) {
      const refusal = toHttpError(failure);
      if (refusal.statusCode !== 401) throw failure;
      sessionRefusalStore.setState({ refusal });
    }
    while (currentSession() === session) await sleep(LOOK_MS);
    sessionRefusalStore.setState({ refusal: null });
  }
}
