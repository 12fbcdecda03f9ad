/*
 * Checks which account changes count as the purchase of an ordered plan, by comparing the account
 * from before the order with a later one.
 */
import { expect, test } from 'vitest';
import type { PeriodKey, PlanKey, UserRecord } from '~/foundation/api/types';
import { isPlanBoughtMeanwhile } from './planBoughtMeanwhile';

const on = (type: PlanKey, subscriptionPeriodType: PeriodKey, createdAt: string) =>
  ({ subscription: { type, subscriptionPeriodType, createdAt, daysActive: 30 } }) as UserRecord;

test.each<[string, PlanKey, PeriodKey, boolean]>([
  ['a monthly plan that has renewed itself', 'zezir', 'short', false],
  ['the same plan for a year', 'zezir', 'yearly', true],
  ['a higher plan for a month', 'business', 'short', true],
])('while the user orders a year of Pro, whether %s counts as the ordered plan', (_, plan, period, isBought) => {
  const order = { plan: 'zezir', period: 'yearly', purchaseType: 'NEW', isGift: false } as const;
  // The buyer already has a month of the ordered plan. A renewal changes only `createdAt`, and
  // "short" isn't among the periods from "yearly" on, so the first case gives false. For Business
  // the plan differs, so its period isn't compared.
  const buyer = on('zezir', 'short', '2026-05-01');
  expect(isPlanBoughtMeanwhile({ order, buyer }, on(plan, period, '2026-06-01'))).toBe(isBought);
});
