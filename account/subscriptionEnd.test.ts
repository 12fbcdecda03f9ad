import { expect, test } from 'vitest';
import type { UserSubscription } from '~/foundation/api/types';
import { subscriptionEndText } from './subscriptionEnd';

test.each([
  ['2026-01-01T20:00:00Z', 30, '31.01.2026'],
  // At this time it is already the next day in Moscow.
  ['2026-01-01T22:00:00Z', 30, '01.02.2026'],
  ['2026-01-01T20:00:00Z', 0, 'no_limit'],
  ['2026-01-01T20:00:00Z', undefined, 'no_limit'],
  ['', 30, 'no_limit'],
])('a plan from %j for %s days ends %s', (createdAt, daysActive, text) => {
  expect(subscriptionEndText({ createdAt, daysActive } as UserSubscription)).toBe(text);
});
