/*
 * Checks which plans a user may pick for a purchase, for the next renewal and through a link.
 */
import { expect, test } from 'vitest';
import type { UserSubscription } from '~/foundation/api/types';
import { getNextSubscriptionButtons, getPlanButtons } from './planButtons';
import type { PlanHolder } from './plans';
import { findChosenPlan } from './planTables';

const on = (subscription: Partial<UserSubscription>) => ({ subscription }) as PlanHolder;
const premium = on({ type: 'premium', leftAnswersCount: 5 });

test('an upgrade offers only higher plans, a gift offers all', () => {
  const open = (isGift: boolean) =>
    getPlanButtons(premium, isGift)
      .filter(({ isDisabled }) => !isDisabled)
      .map(({ type }) => type);
  // Premium has index 1 among the sold plans, so the places 0 and 1 are disabled. A gift is no
  // upgrade, so nothing is.
  expect(open(false)).toEqual(['zezir', 'business']);
  expect(open(true)).toEqual(['standard', 'premium', 'zezir', 'business']);
});

// Without a next plan the slice ends at -1, which drops only business. "standard" has index 0, so
// nothing lies below it.
test.each([
  [on({ nextSubscriptionType: 'business' }), 'zezir premium standard'],
  [on({ nextSubscriptionType: 'standard' }), ''],
  [{}, 'zezir premium standard'],
])('the user %j can change to the lower plans %j', (user, plans) => {
  const buttons = getNextSubscriptionButtons(user);
  expect(buttons.map(({ type }) => type).join(' ')).toBe(plans);
});

// The names are compared with list entries, not looked up as keys, so "constructor" can't match an
// inherited property.
test.each([
  ['pro', 'long', { plan: 'zezir', period: 'long' }],
  ['premium', 'trial', undefined],
  ['constructor', 'short', undefined],
])('a link that names the plan %s and the period %s', (tariff, period, choice) => {
  expect(findChosenPlan({ tariff, period })).toEqual(choice);
});
