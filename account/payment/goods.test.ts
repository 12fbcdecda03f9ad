/*
 * Checks `isBought` with pairs of account states, before and after a possible payment. The helpers
 * build states that differ only in the fields a row names, so each result depends on that
 * difference.
 */
import { expect, test } from 'vitest';
import type { UserSubscription } from '~/foundation/api/types';
import { type Goods, isBought } from './goods';

const plan: Goods = { kind: 'plan', plan: 'premium' };
/**
 * Two calls with the same type give equal plan fingerprints unless a row overrides the date or the
 * days.
 */
const on = (subscription: Partial<UserSubscription>, extraRequestsCount = 10) => ({
  subscription: { createdAt: '2026-05-01', daysActive: 30, ...subscription } as UserSubscription,
  extraRequestsCount,
});
const free = { extraRequestsCount: 10 };
const premium = on({ type: 'premium', leftAnswersCount: 5 });

// Requests compare by count: 260 after 10 is a purchase, 10 after 10 isn't, and a missing count is
// taken as 0. A plan must have the bought type and a changed fingerprint, which `leftAnswersCount`
// isn't part of.
test.each([
  ['a first plan', plan, free, premium, true],
  ['a higher plan', plan, on({ type: 'standard' }), premium, true],
  ['the same plan once more', plan, premium, on({ type: 'premium', createdAt: '2026-05-09' }), true],
  ['the same plan for longer', plan, premium, on({ type: 'premium', daysActive: 60 }), true],
  ['a question asked meanwhile', plan, premium, on({ type: 'premium', leftAnswersCount: 4 }), false],
  ['another plan, bought on another device', plan, premium, on({ type: 'business', createdAt: '2026-05-09' }), false],
  ['no plan yet', plan, free, free, false],
  ['a package', { kind: 'requests' }, premium, on({ type: 'premium' }, 260), true],
  ['a first package, when the user had no request count before', { kind: 'requests' }, {}, free, true],
  ['no package yet', { kind: 'requests' }, free, free, false],
  ["a gift, while the buyer's own plan changes", { kind: 'gift' }, free, premium, false],
] as const)('whether the goods count as paid after %s', (_, goods, before, now, isPaid) => {
  expect(isBought(goods, before, now)).toBe(isPaid);
});
