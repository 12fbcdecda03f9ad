// What the purchase of a plan asks next, and what it asks the service for.
import type { PeriodKey, PlanKey, PurchaseType, UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { getPurchaseType, isBusinessPlan, isProPlan, type PlanHolder, type SubscriptionType } from '~/plans/plans';
import { periodOrder } from '~/plans/planTables';

export type PurchaseStep = 'plans' | 'period' | 'receipt' | 'payment' | 'invoice';

/** Statistics know the steps by number. */
export const purchaseStepNumbers: Record<PurchaseStep, number> = {
  plans: 1,
  period: 2,
  receipt: 3,
  payment: 4,
  invoice: 5,
};

export interface Order {
  plan: PlanKey;
  period: PeriodKey;
  purchaseType: PurchaseType;
  /** For somebody else. */
  isGift: boolean;
}

/** The user's period when it is one that is sold: a trial is not. */
export const paidPeriodOf = (user: PlanHolder): PeriodKey | undefined =>
  periodOrder.find((period) => period === user?.subscription?.subscriptionPeriodType);

/** An upgrade keeps the period that is running. */
export const isPeriodLocked = (user: PlanHolder, isGift: boolean): boolean =>
  getPurchaseType(user, isGift) !== 'NEW' || isProPlan(user);

export const defaultPeriodOf = (user: PlanHolder): PeriodKey =>
  isProPlan(user) || isBusinessPlan(user) ? 'short' : (paidPeriodOf(user) ?? 'short');

/** Where one plan is shown at a time, the first is the next one up from the user's. */
export function defaultShownPlan(user: PlanHolder, columns: readonly SubscriptionType[]): SubscriptionType {
  if (!user?.subscription) return 'premium';
  const place = columns.indexOf(user.subscription.type);
  return (place >= 0 && columns[place + 1]) || columns.at(-1) || 'business';
}

/** The order that the choice of a plan makes; "period" when the user is still to choose one. */
export function orderOf(
  user: PlanHolder,
  isGift: boolean,
  plan: PlanKey,
  period: PeriodKey,
): Order | 'period' | undefined {
  const purchaseType = getPurchaseType(user, isGift);
  const current = paidPeriodOf(user);
  if (appConfig.IS_INTERNATIONAL) return { plan, period: 'short', purchaseType, isGift };
  // The one plan above Pro.
  if (isProPlan(user) && plan === 'business' && !isGift && current) {
    return { plan, period: current, purchaseType: 'UPGRADE', isGift };
  }
  if (purchaseType === 'NEW') return period === 'short' ? 'period' : { plan, period, purchaseType, isGift };
  return current && { plan, period: current, purchaseType, isGift };
}

type Buyer = Pick<UserRecord, 'email'>;

/** A user without an e-mail is asked where the receipt goes, once. */
export const stepAfterDraft = (user: Buyer, step: PurchaseStep): PurchaseStep =>
  user.email || step === 'receipt' ? 'payment' : 'receipt';

export function previousPurchaseStep(step: PurchaseStep, user: Buyer, order?: Order): PurchaseStep {
  if (step === 'invoice') return 'payment';
  if (step !== 'payment' || appConfig.IS_INTERNATIONAL) return 'plans';
  if (!user.email) return 'receipt';
  return order?.purchaseType === 'UPGRADE' ? 'plans' : 'period';
}
