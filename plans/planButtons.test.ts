import { expect, test } from 'vitest';
import type { UserSubscription } from '~/foundation/api/types';
import { getNextSubscriptionButtons, getPlanButtons } from './planButtons';
import type { PlanHolder } from './plans';
import { findChosenPlan } from './planTables';

const on = (subscription: Partial<UserSubscription>) => ({ subscription }) as PlanHolder;
const premium = on({ type: 'premium', leftAnswersCount: 5 });

test('an upgrade leads upwards only, a gift anywhere', () => {
  const open = (isGift: boolean) =>
    getPlanButtons(premium, isGift)
      .filter(({ isDisabled }) => !isDisabled)
      .map(({ type }) => type);
  expect(open(false)).toEqual(['zezir', 'business']);
  expect(open(true)).toEqual(['standard', 'premium', 'zezir', 'business']);
});

test.each([
  [on({ nextSubscriptionType: 'business' }), 'zezir premium standard'],
  [on({ nextSubscriptionType: 'standard' }), ''],
  [{}, 'zezir premium standard'],
])('below %j lie %j', (user, plans) => {
  const buttons = getNextSubscriptionButtons(user);
  expect(buttons.map(({ type }) => type).join(' ')).toBe(plans);
});

test.each([
  ['pro', 'long', { plan: 'zezir', period: 'long' }],
  ['premium', 'trial', undefined],
  ['constructor', 'short', undefined],
])('a link that says %s for %s', (tariff, period, choice) => {
  expect(findChosenPlan({ tariff, period })).toEqual(choice);
});
