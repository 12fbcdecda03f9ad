// The service's keys of the plans, and the rules that depend on a user's plan. Users know the plan "zezir" as Pro.
import type { PlanKey, PurchaseType, UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';

/** The plans, as the service calls them. "free" is never the type of a subscription: a user without a plan has none. */
export const SubscriptionType = {
  Free: 'free',
  Standard: 'standard',
  Premium: 'premium',
  Zezir: 'zezir',
  Business: 'business',
} as const;
export type SubscriptionType = (typeof SubscriptionType)[keyof typeof SubscriptionType];

/** The part of a user's record that contains the user's plan. Null or undefined if there is no user. */
export type PlanHolder = Pick<UserRecord, 'subscription'> | null | undefined;

const PLAN_NAMES = new Map<string, { name: string; icon: string }>([
  [SubscriptionType.Standard, { name: 'Standard', icon: '⭐' }],
  [SubscriptionType.Premium, { name: 'Premium', icon: '💎' }],
  [SubscriptionType.Zezir, { name: 'Pro', icon: '🚀' }],
  [SubscriptionType.Business, { name: 'Business', icon: '💼' }],
]);

/** Returns the name of a plan as users know it, or an empty text for an unknown plan. */
export function getPlanDisplayName(plan: string | null | undefined, withIcon = false): string {
  const names = PLAN_NAMES.get(plan ?? '');
  if (!names) return '';
  return withIcon ? `${names.name} ${names.icon}` : names.name;
}

/** Returns the names of several plans as one text. */
export function formatPlanNames(plans: readonly string[], withIcon = false, separator = ', '): string {
  return plans
    .map((plan) => getPlanDisplayName(plan, withIcon))
    .filter(Boolean)
    .join(separator);
}

/**
 * Returns the `purchaseType` of an order for a plan: an upgrade or a new plan. Gifts count as new plans, so callers
 * set `isForcedNew` for them.
 */
export function getPurchaseType(user: PlanHolder, isForcedNew = false): PurchaseType {
  const subscription = user?.subscription;
  if (appConfig.IS_INTERNATIONAL || isForcedNew || !subscription) return 'NEW';
  if (subscription.subscriptionPeriodType === 'trial') return 'NEW';
  if (isBusinessPlan(user) || isProPlan(user)) return 'NEW';
  return hasRequestsLeft(subscription.leftAnswersCount) ? 'UPGRADE' : 'NEW';
}

/** A missing count is unknown and counts as requests left. Null, zero and negative numbers mean that none are left. */
const hasRequestsLeft = (count: number | null | undefined): boolean =>
  count === undefined || (count !== null && count > 0);

/** Tells whether plans can be offered to the user. Only members of another user's business plan get no such offers. */
export const canBumpSubscription = (user: PlanHolder): boolean => !user?.subscription?.isDependentUser;

/** Tells whether the user has the plan Pro. */
export const isProPlan = (user: PlanHolder): boolean => user?.subscription?.type === SubscriptionType.Zezir;

/** Tells whether the user has a business plan, their own or another user's. */
export const isBusinessPlan = (user: PlanHolder): boolean => user?.subscription?.type === SubscriptionType.Business;

/** Tells whether the user has a business plan of their own, which other accounts can share. */
export const isBusinessOwner = (user: PlanHolder): boolean =>
  isBusinessPlan(user) && !user?.subscription?.isDependentUser;

/** Returns the plan that a product's name contains, or Standard if the name contains none. */
export function normalizePlanName(name: string): PlanKey {
  const words = name.toLowerCase();
  if (words.includes('premium')) return SubscriptionType.Premium;
  if (words.includes('standard')) return SubscriptionType.Standard;
  if (words.includes('zezir') || words.includes('pro')) return SubscriptionType.Zezir;
  if (words.includes('business')) return SubscriptionType.Business;
  return SubscriptionType.Standard;
}
