import { expect, test } from 'vitest';
import { formatTimeLeft, planStatusLabel } from './planStatus';

const NOW = new Date('2026-05-02T12:00:00');

test.each([
  [90, '1:30'],
  [5, '0:05'],
  [30 * 60, '23:59'],
  [24 * 60, '23:59'],
  [-10, '0:00'],
])('%i remaining minutes are shown as %s', (minutes, text) => {
  expect(formatTimeLeft(new Date(NOW.getTime() + minutes * 60_000), NOW, 'en-EN')).toBe(text);
});

test('the menu shows when a plan ends, and nothing if there is no date', () => {
  const status = {
    hasSubscription: true,
    locale: 'ru-RU',
    t: (key: string, values = {}) => key + JSON.stringify(values),
  };
  expect(planStatusLabel({ ...status, endDate: '2026-06-01T08:05:00' })).toBe(
    'header:subscription_date{"date":"01.06.2026, 08:05"}',
  );
  expect(planStatusLabel({ ...status, endDate: '' })).toBe('');
  expect(planStatusLabel({ ...status, endDate: null })).toBe('');
});
