// The rules for buying a plan: which step comes next, and which plan, period and purchase type the request contains.
import type { PeriodKey, PlanKey, PurchaseType, UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { getPurchaseType, isBusinessPlan, isProPlan, type PlanHolder, type SubscriptionType } from '~/plans/plans';
import { periodOrder } from '~/plans/planTables';

/** The steps in which a user buys a plan. */
export type PurchaseStep = 'plans' | 'period' | 'receipt' | 'payment' | 'invoice';

/** The numbers of the steps in our analytics. */
export const purchaseStepNumbers: Record<PurchaseStep, number> = {
  plans: 1,
  period: 2,
  receipt: 3,
  payment: 4,
  invoice: 5,
};

/** What the user wants to buy: a plan for a period. */
export interface Order {
  plan: PlanKey;
  period: PeriodKey;
  purchaseType: PurchaseType;
  /** True if the plan is for another person. */
  isGift: boolean;
}

/** Returns the period for which the user has bought their plan, or undefined without a plan and during a trial. */
export const paidPeriodOf = (user: PlanHolder): PeriodKey | undefined =>
  periodOrder.find((period) => period === user?.subscription?.subscriptionPeriodType);

/**
 * Returns true if the plan table doesn't let the user choose a period: for an upgrade, which keeps the period of the
 * current plan, and always for a user with Pro.
 */
export const isPeriodLocked = (user: PlanHolder, isGift: boolean): boolean =>
  // If a user with Pro buys anything but an upgrade, such as a gift, the next step asks for the period.
  getPurchaseType(user, isGift) !== 'NEW' || isProPlan(user);

/** Returns the period that is selected until the user chooses another one. */
export const defaultPeriodOf = (user: PlanHolder): PeriodKey =>
  isProPlan(user) || isBusinessPlan(user) ? 'short' : (paidPeriodOf(user) ?? 'short');

/**
 * Returns the plan that a narrow plan table shows first: Premium for a user without a plan, otherwise the next plan
 * above the user's, or the highest plan.
 */
export function defaultShownPlan(user: PlanHolder, columns: readonly SubscriptionType[]): SubscriptionType {
  if (!user?.subscription) return 'premium';
  const place = columns.indexOf(user.subscription.type);
  return (place >= 0 && columns[place + 1]) || columns.at(-1) || 'business';
}

/**
 * Returns the order for the chosen plan, with its period and purchase type. Returns "period" instead if one month of a
 * new plan is selected, because the next step then offers longer periods.
 */
export function orderOf(
  user: PlanHolder,
  isGift: boolean,
  plan: PlanKey,
  period: PeriodKey,
): Order | 'period' | undefined {
  const purchaseType = getPurchaseType(user, isGift);
  const current = paidPeriodOf(user);
  if (appConfig.IS_INTERNATIONAL) return { plan, period: 'short', purchaseType, isGift };
  // `getPurchaseType` returns "NEW" for all purchases of a Pro user. But Business is above Pro, so this is an upgrade.
  if (isProPlan(user) && plan === 'business' && !isGift && current) {
    return { plan, period: current, purchaseType: 'UPGRADE', isGift };
  }
  if (purchaseType === 'NEW') return period === 'short' ? 'period' : { plan, period, purchaseType, isGift };
  return current && { plan, period: current, purchaseType, isGift };
}

type Buyer = Pick<UserRecord, 'email'>;

/**
 * Returns the step to show after the service has created a bill. A user without an e-mail first enters an address for
 * the receipt.
 */
export const purchaseStepAfterBill = (user: Buyer, step: PurchaseStep): PurchaseStep =>
  user.email || step === 'receipt' ? 'payment' : 'receipt';

/** Returns the step that the "Back" button opens. */
export function previousPurchaseStep(step: PurchaseStep, user: Buyer, order?: Order): PurchaseStep {
  if (step === 'invoice') return 'payment';
  if (step !== 'payment' || appConfig.IS_INTERNATIONAL) return 'plans';
  if (!user.email) return 'receipt';
  return order?.purchaseType === 'UPGRADE' ? 'plans' : 'period';
}
