// The goods that users can buy, and how the buyer's account shows that they are paid.
import type { PlanKey, UserRecord, UserSubscription } from '~/foundation/api/types';
import { planOrder } from '~/plans/planTables';

/**
 * What a payment buys. Stored in local storage as a part of `Payment`, so its fields and values must keep their names.
 * The values of `kind` are also part of the storage keys in `unverifiedPayments.ts`.
 */
export type Goods =
  | { kind: 'plan'; plan: PlanKey }
  /**
   * A plan for another person. The buyer gets the gift's code in the response and by e-mail. The buyer's account never
   * shows the gift.
   */
  | { kind: 'gift' }
  | { kind: 'requests'; price?: number };

/** The parts of an account that a payment changes. Stored in local storage, so its fields must keep their names. */
export type AccountSnapshot = Pick<UserRecord, 'subscription' | 'extraRequestsCount'>;

/** Returns a text that changes with each payment for a plan, but not with a question to a model. */
const planFingerprintOf = (plan: UserSubscription | undefined): string =>
  [plan?.type, plan?.subscriptionPeriodType, plan?.createdAt, plan?.daysActive].join();

/** Tells whether the account has got a new plan since `before`, or more time for its plan. */
export const hasNewOrExtendedPlan = (before: AccountSnapshot, now: AccountSnapshot): boolean =>
  now.subscription !== undefined && planFingerprintOf(now.subscription) !== planFingerprintOf(before.subscription);

/**
 * Tells whether the account has got these goods since `before`. Always false for a gift, because the buyer's account
 * never shows it.
 */
export function isBought(goods: Goods, before: AccountSnapshot, now: AccountSnapshot): boolean {
  if (goods.kind === 'requests') return (now.extraRequestsCount ?? 0) > (before.extraRequestsCount ?? 0);
  return goods.kind === 'plan' && now.subscription?.type === goods.plan && hasNewOrExtendedPlan(before, now);
}

/**
 * Tells whether the account has got these goods or a higher plan since `before`. If so, the user must not pay for the
 * goods: they would pay twice for the same, or a lower plan would replace the higher one. A trial doesn't count,
 * because nobody has bought it.
 */
export const isSameOrBetterBought = (goods: Goods, before: AccountSnapshot, now: AccountSnapshot): boolean =>
  goods.kind === 'plan'
    ? hasNewOrExtendedPlan(before, now) &&
      now.subscription?.subscriptionPeriodType !== 'trial' &&
      planOrder.slice(planOrder.indexOf(goods.plan)).some((plan) => plan === now.subscription?.type)
    : isBought(goods, before, now);
