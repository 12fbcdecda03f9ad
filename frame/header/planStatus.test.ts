/*
 * Checks which text planStatusLabel chooses and which values it fills in, with a fixed current
 * time.
 */
import { expect, test } from 'vitest';
import { planStatusLabel } from './planStatus';

/**
 * Has no time zone, so it is read as local time, like the plan's end dates below.
 */
const NOW = new Date('2026-05-02T12:00:00');
const status = {
  hasSubscription: false,
  locale: 'ru-RU',
  // Returns the key together with its values, so one comparison covers both.
  t: (key: string, values = {}) => key + JSON.stringify(values),
  now: NOW,
};

test.each([
  [-10, 'common:will_update{"time":"0:00"}'],
  [5, 'common:will_update{"time":"0:05"}'],
  [90, 'common:will_update{"time":"1:30"}'],
  [24 * 60 - 1, 'common:will_update{"time":"23:59"}'],
  [24 * 60, 'header:subscription_date{"date":"03.05.2026, 12:00"}'],
])('if there are new free requests in %i minutes, the menu shows %s', (minutes, text) => {
  // At exactly 24 hours, the label changes from the remaining time to the date; one minute less
  // still gives 23:59.
  const endDate = new Date(NOW.getTime() + minutes * 60_000).toISOString();
  expect(planStatusLabel({ ...status, endDate })).toBe(text);
});

test('the menu shows when a plan ends, and nothing if there is no date', () => {
  const plan = { ...status, hasSubscription: true };
  expect(planStatusLabel({ ...plan, endDate: '2026-05-02T16:05:00' })).toBe(
    'header:subscription_date{"date":"02.05.2026, 16:05"}',
  );
  expect(planStatusLabel({ ...plan, endDate: '' })).toBe('');
  expect(planStatusLabel({ ...plan, endDate: null })).toBe('');
});
