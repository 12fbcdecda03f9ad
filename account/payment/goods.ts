// What is sold, and how the buyer's account shows that it is paid.
import type { PlanKey, UserRecord, UserSubscription } from '~/foundation/api/types';
import { planOrder } from '~/plans/planTables';

export type Goods =
  | { kind: 'plan'; plan: PlanKey }
  /** A plan for somebody else: its code comes with the answer and by letter, the buyer's account never tells of it. */
  | { kind: 'gift' }
  | { kind: 'requests'; price?: number };

/** What shows that something was paid. */
export type AccountSnapshot = Pick<UserRecord, 'subscription' | 'extraRequestsCount'>;

/** What every payment for a plan changes, and no question to a model does. */
const planFingerprintOf = (plan: UserSubscription | undefined): string =>
  [plan?.type, plan?.subscriptionPeriodType, plan?.createdAt, plan?.daysActive].join();

export const hasNewOrExtendedPlan = (before: AccountSnapshot, now: AccountSnapshot): boolean =>
  now.subscription !== undefined && planFingerprintOf(now.subscription) !== planFingerprintOf(before.subscription);

export function isBought(goods: Goods, before: AccountSnapshot, now: AccountSnapshot): boolean {
  if (goods.kind === 'requests') return (now.extraRequestsCount ?? 0) > (before.extraRequestsCount ?? 0);
  return goods.kind === 'plan' && now.subscription?.type === goods.plan && hasNewOrExtendedPlan(before, now);
}

/** Nobody needs to pay for it any more. A higher plan counts, too: this one would take its place. A trial is no purchase. */
export const isSameOrBetterBought = (goods: Goods, before: AccountSnapshot, now: AccountSnapshot): boolean =>
  goods.kind === 'plan'
    ? hasNewOrExtendedPlan(before, now) &&
      now.subscription?.subscriptionPeriodType !== 'trial' &&
      planOrder.slice(planOrder.indexOf(goods.plan)).some((plan) => plan === now.subscription?.type)
    : isBought(goods, before, now);
