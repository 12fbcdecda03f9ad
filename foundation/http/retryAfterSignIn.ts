// Keeps paid orders and awaited answers alive when the session ends: their requests wait until the user has signed in
// again, here or in another browser tab, and are then sent again.
import { create } from 'zustand';
import { sleep } from '~/foundation/format/sleep';
import { type HttpError, toHttpError } from './httpError';
import { currentSession } from './pageOwner';

/**
 * Holds the service's refusal while requests wait for the next sign-in. The chats, the gallery and the tabs for
 * pictures and films show this refusal with a button for signing in.
 */
export const sessionRefusalStore = create<{ refusal: HttpError | null }>(() => ({ refusal: null }));

const LOOK_MS = 1000;

/** Sends a request. If the session has ended, waits for the next sign-in and sends the request again. */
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
