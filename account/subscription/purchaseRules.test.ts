/*
 * Checks the purchase rules as tables of cases: an account and a choice go in, and an order, a
 * period, a plan or a step comes out. The accounts are bare objects with just the fields that the
 * rules read. The market is a flag on the shared `appConfig`, which the rules read at each call,
 * so a test can switch it and the hook after each test switches it back.
 */
import { afterEach, describe, expect, test } from 'vitest';
import type { UserSubscription } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import type { PlanHolder } from '~/plans/plans';
import {
  defaultPeriodOf,
  defaultShownPlan,
  isPeriodLocked,
  type Order,
  orderOf,
  previousPurchaseStep,
  stepAfterDraft,
} from './purchaseRules';

/**
 * The same object as `appConfig`, not a copy, so that a change made here reaches the rules.
 */
const market = appConfig as { IS_INTERNATIONAL: boolean };
afterEach(() => {
  market.IS_INTERNATIONAL = false;
});

const free: PlanHolder = {};
/**
 * By default 10 answers are left, so the plan is still in use. The cases pass null or 0 for a plan
 * that is used up, whose next purchase is "NEW" instead of "UPGRADE".
 */
const on = (type: string, period: string, leftAnswersCount: number | null = 10) =>
  ({ subscription: { type, subscriptionPeriodType: period, leftAnswersCount } as UserSubscription }) as PlanHolder;

describe('what is bought when the user chooses a plan', () => {
  // The fifth column is the period selected in the table, which an upgrade ignores: from Pro for
  // "long" to Business with "short" selected gives "business long UPGRADE". During a trial
  // `paidPeriodOf` finds no period, so the same choice counts as a new plan, and "short" leads to
  // the step "period".
  test.each([
    ['a first plan, by the month', free, false, 'premium', 'short', 'period'],
    ['a first plan, by the year', free, false, 'premium', 'yearly', 'premium yearly NEW'],
    ['an upgrade keeps its period', on('premium', 'medium'), false, 'zezir', 'medium', 'zezir medium UPGRADE'],
    ['a plan that is used up', on('premium', 'medium', null), false, 'zezir', 'long', 'zezir long NEW'],
    ['from Pro to Business', on('zezir', 'long'), false, 'business', 'short', 'business long UPGRADE'],
    ['from a trial of Pro to Business', on('zezir', 'trial'), false, 'business', 'short', 'period'],
    ['Business as a gift from a Pro user', on('zezir', 'long'), true, 'business', 'short', 'period'],
    ['a gift for a year', on('premium', 'medium'), true, 'premium', 'yearly', 'premium yearly NEW gift'],
  ] as const)('%s', (_, user, isGift, plan, period, expected) => {
    const order = orderOf(user, isGift, plan, period);
    const inWords = ({ plan, period, purchaseType, isGift }: Order) =>
      `${plan} ${period} ${purchaseType}${isGift ? ' gift' : ''}`;
    // An order is compared as words. The result "period" is compared as it is, and undefined would
    // fail the case.
    expect(typeof order === 'object' ? inWords(order) : order).toBe(expected);
  });

  test('in the international market each purchase is a new plan for a month', () => {
    market.IS_INTERNATIONAL = true;
    // The selected "long" becomes "short", and Pro to Business isn't an upgrade here, because
    // `orderOf` returns the international order before it gets to that rule.
    expect(orderOf(on('zezir', 'long'), false, 'business', 'long')).toEqual({
      plan: 'business',
      period: 'short',
      purchaseType: 'NEW',
      isGift: false,
    });
  });
});

// Locking and the default period are separate rules. Pro is locked although its default is "short"
// and not its own "yearly", while a plan that is used up keeps its period "medium" but can be
// changed.
test.each([
  ['a user without a plan', free, 'short', false],
  ['an upgrade', on('premium', 'medium'), 'medium', true],
  ['a plan that is used up', on('premium', 'medium', 0), 'medium', false],
  ['a trial', on('premium', 'trial'), 'short', false],
  ['Pro', on('zezir', 'yearly'), 'short', true],
  ['Business', on('business', 'yearly'), 'short', false],
])('the default period, and whether it is locked, for %s', (_, user, period, isLocked) => {
  expect([defaultPeriodOf(user), isPeriodLocked(user, false)]).toEqual([period, isLocked]);
});

// The plan shown is the next column after the user's: "standard" is at index 1, so index 2 gives
// "premium". Business is the last column with nothing after it, so the fallback is the last column
// itself.
test.each([
  [free, 'premium'],
  [on('standard', 'short'), 'premium'],
  [on('business', 'short'), 'business'],
])('on a narrow screen the user %j first sees the plan %s', (user, plan) => {
  expect(defaultShownPlan(user, ['free', 'standard', 'premium', 'zezir', 'business'])).toBe(plan);
});

describe('the steps of a purchase', () => {
  const withEmail = { email: 'a@b.example' };
  const withoutEmail = { email: null };
  const order = (purchaseType: 'NEW' | 'UPGRADE') =>
    ({ plan: 'zezir', period: 'short', purchaseType, isGift: false }) as const;

  test('only a user without an e-mail is asked for one, and only once', () => {
    expect(stepAfterDraft(withEmail, 'period')).toBe('payment');
    expect(stepAfterDraft(withoutEmail, 'period')).toBe('receipt');
    expect(stepAfterDraft(withoutEmail, 'receipt')).toBe('payment');
  });

  // From the payment, a missing e-mail is checked before the purchase type, so even an upgrade
  // goes back to "receipt". With an e-mail, an upgrade returns to "plans", because its period is
  // fixed and it never had the step "period".
  test.each([
    ['period', withEmail, undefined, 'plans'],
    ['receipt', withoutEmail, order('NEW'), 'plans'],
    ['payment', withoutEmail, order('UPGRADE'), 'receipt'],
    ['payment', withEmail, order('NEW'), 'period'],
    ['payment', withEmail, order('UPGRADE'), 'plans'],
    ['invoice', withEmail, order('NEW'), 'payment'],
  ] as const)('"Back" in the step %s (%j, %j) leads to %s', (step, user, ordered, before) => {
    expect(previousPurchaseStep(step, user, ordered)).toBe(before);
  });
});
