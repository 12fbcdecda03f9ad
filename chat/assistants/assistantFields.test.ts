/*
 * Checks how form values become settings that can be saved, and how Telegram users are split and
 * shown. Each test calls the pure functions directly, so no page or service is set up.
 */
import { expect, test } from 'vitest';
import {
  addTelegramUsers,
  fieldsOf,
  isBotToken,
  isCalendarComplete,
  settingsOf,
  telegramNameOf,
} from './assistantFields';

/**
 * Repeats five characters, one of each kind that a token may contain, up to 35 characters. A
 * longer key can't be made with it.
 */
const key = (length: number) => 'aB3_-'.repeat(7).slice(0, length);

test.each([
  [`12345678:${key(35)}`, true],
  [`1234567890:${key(35)}`, true],
  [`1234567:${key(35)}`, false],
  [`12345678:${key(34)}`, false],
  [` 12345678:${key(35)} `, true],
  [`12345678: ${key(35)}`, false],
])('bot token %s: %s', (token, isValid) => expect(isBotToken(token)).toBe(isValid));

test.each([
  ['abcdefghijklmnop', 'me@mail.example', true],
  ['abcdefghijklmnop', ' ', false],
  ['abcdefghijklmnoP', 'me@mail.example', false],
  ['abcdefghijklmno', 'me@mail.example', false],
])('calendar token %s with address "%s": %s', (calendarToken, calendarEmail, isComplete) => {
  expect(isCalendarComplete({ ...fieldsOf(), calendarToken, calendarEmail })).toBe(isComplete);
});

test('several pasted users become separate entries', () => {
  expect(addTelegramUsers(['12'], ' 12 34\n@ann ')).toEqual(['12', '34', '@ann']);
});

test.each([
  ['@ann', '@ann'],
  ['ann', '@ann'],
  ['https://t.me/ann', '@ann'],
  ['1234', '1234'],
])('%s is shown as %s', (user, shown) => expect(telegramNameOf(user)).toBe(shown));

test('an invalid number is replaced with the stored one, or with 30', () => {
  // NaN fails the check for a positive number, so the stored 5 is used. 31 is above the maximum,
  // and `stored` has no number of days, so 30 replaces it.
  const fields = { ...fieldsOf(), maxRequestCount: Number.NaN, threadTtlDays: 31, calendarEmail: ' ' };
  const stored = { id: 1, chatContextId: 2, name: 'A', model: 'gpt-4.1', maxRequestCount: 5 };
  expect(settingsOf(fields, 'gpt-4.1', 'UTC', stored)).toMatchObject({
    maxRequestCount: 5,
    threadTtlDays: 30,
    calendarEmail: null,
  });
});
