/*
 * Checks the formatting helpers against exact results, and the random ones by their properties.
 * The date tests share a clock that is frozen before each of them and released afterwards, so
 * relative dates have fixed answers. The money results are computed while the table is built,
 * outside that clock.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { formatDateDmy, formatDay, formatMoscowDate, formatRelativeDate } from './dates';
import { addDaysIso } from './days';
import { formatCurrency, formatPlanPrice } from './money';
import { randomUuid } from './randomUuid';
import { shuffleArray } from './shuffle';
import { escapeHtml, formatRequestsLeft } from './text';

/** Replaces the no-break spaces of several kinds that number formats contain. */
const plain = (text: string | undefined) => text?.replace(/\s/g, ' ');

// A plan price of 8.25 euros rounds to one decimal, while dollars go through `String` unchanged.
// "no code" is no valid currency code, so `toLocaleString` throws and the fallback joins number
// and text. The sum 1000 + 50 appears only while `IS_INTERNATIONAL` is falsy.
test.each([
  [formatPlanPrice(1490.4, 'RUB'), '1 490 ₽'],
  [formatPlanPrice(8, 'EUR'), '8 €'],
  [formatPlanPrice(8.25, 'EUR'), '8,3 €'],
  [formatPlanPrice(8.25, 'USD'), '8.25'],
  [formatCurrency(1234.5, 'JPY', 'en-US'), '¥1,235'],
  [formatCurrency(1234.5, 'USD', 'en-US'), '$1,234.50'],
  [formatCurrency(1234, 'USD', 'en-US'), '$1,234'],
  [formatCurrency(990, 'RUB'), '990 ₽'],
  [formatCurrency(5, 'no code'), '5 no code'],
  [formatRequestsLeft(1000, 50), '1 050'],
  [formatRequestsLeft(100), '100'],
  [formatRequestsLeft(undefined, 50), undefined],
])('%j equals %j', (formatted, expected) => {
  expect(plain(formatted)).toBe(expected);
});

test('escapes markup, and also the ampersands of entities', () => {
  const text = `<a title="x" id='y'>&lt;</a>`;
  // The replacement runs in one pass, so `&lt;` becomes `&amp;lt;` and the ampersands it inserts
  // aren't escaped again.
  expect(escapeHtml(text)).toBe('&lt;a title=&quot;x&quot; id=&#039;y&#039;&gt;&amp;lt;&lt;/a&gt;');
});

describe('dates', () => {
  const now = new Date('2026-03-10T12:00:00Z');
  beforeEach(() => {
    vi.useFakeTimers({ now });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  // In UTC, 11 hours before noon is 01:00 on the same day, and 13 hours before is 23:00 on the
  // previous one. The translator returns its key, so these rows expect keys.
  test.each([
    [-11, 'chat:today'],
    [-13, 'chat:yesterday'],
    [-48, 'chat:day_before_yesterday'],
    [24, 'tomorrow'],
    [-6 * 24, '6 days ago'],
    [-7 * 24, 'last week'],
    [-60 * 24, '2 months ago'],
    [-800 * 24, '2 years ago'],
  ])('a date %i hours from now is shown as %j', (hours, expected) => {
    expect(formatRelativeDate(now.getTime() + hours * 3_600_000, (key) => key, 'en')).toBe(expected);
  });

  test('a Moscow date can be one day ahead of UTC', () => {
    // Moscow is three hours ahead of UTC, so 22:30 becomes 01:30 on the 10th.
    expect(formatMoscowDate('2026-03-09T22:30:00Z')).toBe('10.03.2026');
    expect(formatDateDmy(new Date(2026, 0, 5))).toBe('05.01.2026');
  });

  test('the day comes first in Kyrgyz dates, too, and English dates have the month as a word', () => {
    expect(formatDay(new Date(2026, 11, 5), 'ky-KY')).toBe('05.12.2026');
    expect(formatDay(new Date(2026, 11, 5), 'en-EN')).toBe('Dec 5, 2026');
  });

  test('adds days to a date, and returns null without days or without a valid date', () => {
    // `setDate` receives 33 and rolls over into February.
    expect(addDaysIso('2026-01-30T10:00:00.000Z', 3)).toBe('2026-02-02T10:00:00.000Z');
    for (const [date, days] of [
      ['2026-01-30', 0],
      [null, 3],
      ['soon', 3],
    ] as const) {
      expect(addDaysIso(date, days)).toBeNull();
    }
  });

  test('an unreadable date is shown as an empty text', () => {
    expect([formatMoscowDate('soon'), formatDateDmy('soon'), formatRelativeDate('soon', String, 'en')]).toEqual([
      '',
      '',
      '',
    ]);
  });
});

test('shuffling can produce every order, and changes the list in place', () => {
  const orders = new Set<string>();
  // With six equally likely orders, the chance that 500 rounds miss one is negligible.
  for (let round = 0; round < 500; round++) {
    const list = [1, 2, 3];
    expect(shuffleArray(list)).toBe(list);
    orders.add(list.join(''));
  }
  expect([...orders].sort()).toEqual(['123', '132', '213', '231', '312', '321']);
});

test('a page without TLS gets valid UUIDs, too', () => {
  // Without `randomUUID`, the function must build the UUID from random bytes. `bind` is needed
  // because the native method rejects a foreign `this`.
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) });
  const [one, other] = [randomUuid(), randomUuid()];
  expect(one).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  expect(one).not.toBe(other);
});
