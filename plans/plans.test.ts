/*
 * Checks the rules that follow from a user's plan, and the names and price texts shown for plans.
 * Most cases pass a user, a name or a number straight to a function and compare the result. The
 * exception is the market: it is a flag in the shared `appConfig`, so it is set to false around
 * each test, and single tests switch it on.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import type { UserSubscription } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { formatPlanNames, getPurchaseType, isBusinessOwner, normalizePlanName, type PlanHolder } from './plans';
import { formatCostPerRequest, getMonthlyPrices } from './prices';
import { formatMonthlyPrice } from './usePrice';

const userWith = (subscription: Partial<UserSubscription>) => ({ subscription }) as PlanHolder;
/**
 * Formatted amounts can contain no-break spaces. `\s` matches these too, so the expected texts can
 * use plain spaces. Null becomes undefined here, which the caller has to turn back.
 */
const plain = (text: string | null) => text?.replace(/\s/g, ' ');

const market = appConfig as { IS_INTERNATIONAL: boolean };
beforeEach(() => {
  market.IS_INTERNATIONAL = false;
});
afterEach(() => {
  market.IS_INTERNATIONAL = false;
});

describe('a purchase', () => {
  // The last three users have 10 requests left, so the plan or the trial makes their purchase new,
  // not the count.
  test.each<[string, PlanHolder, string]>([
    ['without a plan', {}, 'NEW'],
    ['with requests left', userWith({ type: 'premium', leftAnswersCount: 10 }), 'UPGRADE'],
    ['with an unknown count', userWith({ type: 'premium' }), 'UPGRADE'],
    ['with no requests left', userWith({ type: 'premium', leftAnswersCount: 0 }), 'NEW'],
    ['with a count of null', userWith({ type: 'premium', leftAnswersCount: null }), 'NEW'],
    ['on the highest personal plan', userWith({ type: 'zezir', leftAnswersCount: 10 }), 'NEW'],
    ['on a business plan', userWith({ type: 'business', leftAnswersCount: 10 }), 'NEW'],
    ['on a trial', userWith({ type: 'premium', leftAnswersCount: 10, subscriptionPeriodType: 'trial' }), 'NEW'],
  ])('%s has the right type', (_name, user, purchaseType) => {
    expect(getPurchaseType(user)).toBe(purchaseType);
  });

  // This user gets UPGRADE in the test above, so each NEW here comes from the one condition that
  // changed. The gift is checked while the flag is still false.
  test('is always new for gifts and in the international market', () => {
    const user = userWith({ type: 'premium', leftAnswersCount: 10 });
    expect(getPurchaseType(user, true)).toBe('NEW');
    market.IS_INTERNATIONAL = true;
    expect(getPurchaseType(user)).toBe('NEW');
  });
});

test('a member of a business plan does not own it', () => {
  expect(isBusinessOwner(userWith({ type: 'business' }))).toBe(true);
  expect(isBusinessOwner(userWith({ type: 'business', isDependentUser: true }))).toBe(false);
});

// "Pro Premium" contains two plan names, and premium wins because it is looked for first. "Tavrin
// PRO" matches because the name is put in lower case before.
test.each([
  ['Tavrin PRO', 'zezir'],
  ['Pro Premium', 'premium'],
  ['zezir', 'zezir'],
  ['Business, 1 month', 'business'],
  ['something else', 'standard'],
])('the product name %j means the plan %s', (name, plan) => {
  expect(normalizePlanName(name)).toBe(plan);
});

test('unknown plans are left out of the list of names', () => {
  // Unknown plans give empty names, which are removed before joining, so no stray separators
  // remain.
  expect(formatPlanNames(['zezir', 'free', 'constructor', 'business'], true)).toBe('Pro 🚀, Business 💼');
});

test('a longer period costs less a month, with halves rounded up', () => {
  // For `medium`, 990 less 5% is 940.5, which becomes 941.
  expect(getMonthlyPrices(990)).toEqual({ short: 990, medium: 941, long: 891, yearly: 792 });
});

describe('a monthly price', () => {
  const webPrices = { premium: { price: 1490 } };

  test.each([
    ['Premium', 'long', '1 341 ₽'],
    ['premium', 'trial', null],
    ['premium', 'constructor', null],
    ['business', 'long', null],
  ])('of %s, %s, is %j', (plan, period, price) => {
    expect(plain(formatMonthlyPrice(webPrices, plan, period)) ?? null).toBe(price);
  });

  test('is in euros in the international market, and unknown until the prices are loaded', () => {
    market.IS_INTERNATIONAL = true;
    expect(formatMonthlyPrice(webPrices, 'premium', 'short')).toBe('1490 €');
    expect(formatMonthlyPrice(null, 'premium', 'short')).toBeNull();
  });
});

describe('the cost of a request', () => {
  // 990 / 1000 = 0.99 is at least 0.3, so the cost of one request is shown. 3 / 1000 = 0.003 is
  // not, so the count grows from 10 to 100, where the cost is 0.30. A price of 0 never gets there,
  // and the count stops at 100,000. Whole amounts in roubles lose their ",00", while euros keep
  // the decimals.
  test.each([
    [990, 1000, 'RUB', 'ru', 'common:cost_per_request', { value: '0,99', valuta: '₽' }],
    [5_000_000, 1000, 'RUB', 'ru', 'common:cost_per_request', { value: '5000', valuta: '₽' }],
    [100, 1000, 'RUB', 'ru', 'common:requests_per_unit', { count: '10', value: '1', currencySymbol: '₽' }],
    [3, 1000, 'EUR', 'en', 'common:requests_per_unit', { count: '100', value: '0.30', currencySymbol: '€' }],
    [0, 1000, 'EUR', 'en', 'common:requests_per_unit', { count: '100,000', value: '0.00', currencySymbol: '€' }],
  ])('for %d in %d requests', (price, count, currency, locale, key, values) => {
    expect(formatCostPerRequest(price, count, currency, locale)).toEqual({ of: key, values });
  });

  test('is unknown without requests', () => {
    expect(formatCostPerRequest(100, 0, 'RUB', 'ru')).toBeNull();
  });
});
