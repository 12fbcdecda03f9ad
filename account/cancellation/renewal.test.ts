// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { userStore } from '~/foundation/shell/user';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { stopRenewal } from './renewal';

// Returns the text's key in place of a translation, so the tests can compare toast titles with
// keys.
vi.mock('~/foundation/shell/language', () => ({ translate: (key: string) => key }));

const renewing = (autoRenewal: boolean) => ({ id: 1, subscription: { type: 'premium', autoRenewal } }) as UserRecord;

beforeEach(() => {
  // `finish` moves this clock, so the waits between polls of the account take no real time.
  vi.useFakeTimers();
  userStore.setState({ user: renewing(true) });
  toastStore.setState({ shown: [] });
});
afterEach(() => vi.useRealTimers());

/** Advances the fake clock until the promise is settled. */
async function finish<Result>(work: Promise<Result>): Promise<Result> {
  let isOver = false;
  void work.finally(() => {
    isOver = true;
  });
  // The async variant also runs promise callbacks between timers. Without it, `isOver` would never
  // change inside this loop.
  while (!isOver) await vi.advanceTimersByTimeAsync(500);
  return work;
}

// The third value is the `autoRenewal` that the account shows afterwards. The two 504 rows send
// the same response, so this value alone decides between them: `false` means that the change
// arrived, and `true` means that it didn't.
test.each([
  ['granted', 200, false, 'profile:unsubscribe_confirm'],
  ['refused', 403, true, 'profile:unsubscribe_error'],
  ['carried out, but whose response is lost,', 504, false, 'profile:unsubscribe_confirm'],
  ['lost before it reaches the service', 504, true, 'profile:unsubscribe_error'],
])('a cancellation that is %s shows the matching toast', async (_, status, autoRenewal, text) => {
  fakeService({
    'GET /user': renewing(autoRenewal),
    'POST /user/auto-renew': status === 200 ? {} : errorResponse(status),
  });
  expect(await finish(stopRenewal('expensive', ''))).toBe(text === 'profile:unsubscribe_confirm');
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual([text]);
});
