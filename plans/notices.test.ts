/*
 * Checks with tables of users who gets the automatic dialogs, and checks that a flag is stored
 * once. Each row overrides a few fields of a default user.
 */
import { expect, test } from 'vitest';
import type { UserRecord, UserSubscription } from '~/foundation/api/types';
import { isNewReferralUser, isPriceListDue, setFlagOnce } from './notices';

const NOW = new Date('2026-05-02T12:00:00');
const hoursAgo = (hours: number) => new Date(NOW.getTime() - hours * 3_600_000).toISOString();
const plan = (isActive: boolean) => ({ type: 'premium', isActive }) as UserSubscription;
/**
 * By default the id is even and the user signed up at 13:00 the day before `NOW`, an hour inside
 * the one-day limit. With 25 hours it is 11:00, which is too early.
 */
const userOf = (fields: Partial<UserRecord>) => ({ id: 2, createdAt: hoursAgo(23), ...fields }) as UserRecord;

test.each([
  [{ id: 2 }, 'web', true],
  [{ id: 3 }, 'web', false],
  [{ id: 0 }, 'web', false],
  [{ id: 2, subscription: plan(false) }, 'web', false],
  [{ id: 2 }, 'webapp', false],
] as const)('the price list opens by itself for %j in %s: %s', (fields, appType, isDue) => {
  expect(isPriceListDue(userOf(fields), appType)).toBe(isDue);
});

// Unlike for the price list, an inactive plan doesn't rule the user out here.
test.each([
  [{ extraRequestsCount: 10 }, true],
  [{ extraRequestsCount: 0 }, false],
  [{ extraRequestsCount: 10, createdAt: hoursAgo(25) }, false],
  [{ extraRequestsCount: 10, subscription: plan(true) }, false],
  [{ extraRequestsCount: 10, subscription: plan(false) }, true],
])('the notice about the bonus opens for %j: %s', (fields, isGreeted) => {
  expect(isNewReferralUser(userOf(fields), NOW)).toBe(isGreeted);
});

test('a flag is only set once', () => {
  const stored = new Map<string, string>();
  // `set` is bound because a `Map` method fails when called on another object.
  const storage = { getItem: (key: string) => stored.get(key) ?? null, setItem: stored.set.bind(stored) };
  expect([setFlagOnce('a', storage), setFlagOnce('a', storage), setFlagOnce('b', storage)]).toEqual([
    true,
    false,
    true,
  ]);
});
