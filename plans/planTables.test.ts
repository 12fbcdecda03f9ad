/*
 * Checks which plans each market sells and how limits are written.
 */
import { afterEach, expect, test } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { formatLimit, getSoldPlans } from './planTables';

/**
 * `getSoldPlans` reads this shared flag on each call, so a test can switch the market midway.
 */
const market = appConfig as { IS_INTERNATIONAL: boolean };
afterEach(() => {
  market.IS_INTERNATIONAL = false;
});

test('the international market does not sell the standard plan', () => {
  market.IS_INTERNATIONAL = false;
  expect(getSoldPlans()).toEqual(['standard', 'premium', 'zezir', 'business']);
  market.IS_INTERNATIONAL = true;
  expect(getSoldPlans()).toEqual(['premium', 'zezir', 'business']);
});

test('the digits of limits are grouped with no-break spaces', () => {
  // The escape makes the no-break space visible. 450 is too short for a separator.
  expect([450, 20_000].map(formatLimit)).toEqual(['450', '20\u00a0000']);
});
