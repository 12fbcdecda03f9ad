// The plans and periods, their prices, and what an account gets for them.
import type { PaidPeriod, PlanKey, Subscription, UserRecord } from '../types';

export type Currency = 'RUB' | 'EUR';

interface Plan {
  monthlyPrice: Record<Currency, number>;
  requests: number;
  messageLength: number;
}

/** The paid plans, from the lowest to the highest, because the order decides what an upgrade is. */
export const PLANS: Record<PlanKey, Plan> = {
  standard: { monthlyPrice: { RUB: 490, EUR: 6 }, requests: 1000, messageLength: 20_000 },
  premium: { monthlyPrice: { RUB: 990, EUR: 12 }, requests: 2500, messageLength: 100_000 },
  zezir: { monthlyPrice: { RUB: 1990, EUR: 24 }, requests: 7000, messageLength: 2_000_000 },
  business: { monthlyPrice: { RUB: 4990, EUR: 59 }, requests: 20_000, messageLength: 2_000_000 },
};

/** The keys of the paid plans, from the lowest plan to the highest. */
export const PLAN_KEYS = Object.keys(PLANS) as [PlanKey, ...PlanKey[]];

/** What an account gets without a paid plan. */
export const FREE_PLAN = { requests: 450, messageLength: 2500 };

interface Period {
  months: number;
  days: number;
  factor: number;
  /** The key of the period's name in the product's texts. */
  label: string;
}

/** The periods for which a user can buy a plan. */
export const PERIODS: Record<PaidPeriod, Period> = {
  short: { months: 1, days: 30, factor: 1, label: 'month_no_discount' },
  medium: { months: 3, days: 90, factor: 0.95, label: 'three_month_discount' },
  long: { months: 6, days: 180, factor: 0.9, label: 'six_month_discount' },
  yearly: { months: 12, days: 365, factor: 0.8, label: 'one_year_discount' },
};

export const PERIOD_KEYS = Object.keys(PERIODS) as [PaidPeriod, ...PaidPeriod[]];

export function isHigherPlan(plan: PlanKey, than: PlanKey): boolean {
  return PLAN_KEYS.indexOf(plan) > PLAN_KEYS.indexOf(than);
}

/**
 * Returns the price of a whole period. Calculates it from the rounded monthly price, because the client shows that
 * monthly price.
 */
export function priceOfPeriod(plan: PlanKey, period: PaidPeriod, currency: Currency): number {
  const { months, factor } = PERIODS[period];
  return Math.round((PLANS[plan].monthlyPrice[currency] * months * factor) / months) * months;
}

/** Returns a new subscription to a plan, which begins now. */
export function createSubscription(plan: PlanKey, period: PaidPeriod, userId: number): Subscription {
  return {
    type: plan,
    nextSubscriptionType: plan,
    subscriptionPeriodType: period,
    leftAnswersCount: PLANS[plan].requests,
    daysActive: PERIODS[period].days,
    createdAt: new Date().toISOString(),
    autoRenewal: true,
    isActive: true,
    isDependentUser: false,
    userId,
  };
}

/** Gives the user a plan that begins now, in place of the present plan. */
export function givePlan(user: UserRecord, plan: PlanKey, period: PaidPeriod): void {
  user.subscription = createSubscription(plan, period, user.id);
  user.maxMessageContextLengthBySubscription = PLANS[plan].messageLength;
}

/** Returns the date on which a subscription ends. */
export function endOfSubscription({ createdAt, daysActive }: Subscription): Date {
  const end = new Date(createdAt);
  end.setUTCDate(end.getUTCDate() + daysActive);
  return end;
}
