import { type DateInput, parseDate } from './days';
import { hasDateWords, numberLocale } from './localeWords';
import { lookUp } from './lookUp';
import type { Translate } from './translate';

const DAY_MS = 86_400_000;
const PERIOD_MONTHS: Record<string, number> = { yearly: 12, long: 6, medium: 3, short: 1 };

/** Returns how many months a plan's period has. */
export function getPeriodMonths(period: string): number {
  return lookUp(PERIOD_MONTHS, period) ?? 1;
}

/** Returns the date in Moscow at the given time, for example "05.12.2026". */
export function formatMoscowDate(date: DateInput): string {
  return parseDate(date)?.toLocaleDateString('ru-RU', { timeZone: 'Europe/Moscow' }) ?? '';
}

/** Returns for example "05.12.2026", in every language. */
export function formatDateDmy(date: DateInput): string {
  const day = parseDate(date);
  if (!day) return '';
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return `${twoDigits(day.getDate())}.${twoDigits(day.getMonth() + 1)}.${String(day.getFullYear()).padStart(4, '0')}`;
}

/**
 * Returns the date in digits, for example "05.12.2026" in German. The order of day, month and year depends on the
 * language. In English, the month is a word: British and American readers would take "05/12/2026" for different days.
 */
export function formatDay(date: DateInput, locale: string): string {
  // Browsers put a Kyrgyz day between year and month, where everybody would take it for the month.
  if (locale.startsWith('ky')) return formatDateDmy(date);
  if (locale.startsWith('en')) return writeDay(date, locale, { day: 'numeric', month: 'short', year: 'numeric' });
  return writeDay(date, locale, { day: '2-digit', month: '2-digit', year: 'numeric' });
}

/** Returns for example "5 December 2026", or "05.12.2026" if the browser lacks the language's words for dates. */
export const formatLongDay = (date: DateInput, locale: string): string =>
  writeDay(date, locale, { day: 'numeric', month: 'long', year: 'numeric' });

function writeDay(date: DateInput, locale: string, parts: Intl.DateTimeFormatOptions): string {
  if (!hasDateWords(locale)) return formatDateDmy(date);
  // Browsers add right-to-left marks to Arabic dates. In a left-to-right line, these marks change the order of the
  // date's parts.
  return parseDate(date)?.toLocaleDateString(numberLocale(locale), parts).replaceAll('\u200f', '') ?? '';
}

/** Returns the hour and minute, without the day. */
export function formatTime(date: DateInput, locale: string): string {
  return parseDate(date)?.toLocaleTimeString(numberLocale(locale), { hour: '2-digit', minute: '2-digit' }) ?? '';
}

/**
 * Returns for example "Today", "Yesterday" or "3 days ago". Rounds the time to spans of 24 hours instead of counting
 * calendar days: "Yesterday" is 12 to 36 hours ago. If the browser lacks the language's words for dates, returns for
 * example "05.12.2026" instead of "3 days ago".
 */
export function formatRelativeDate(date: DateInput, t: Translate, locale: string): string {
  const moment = parseDate(date);
  if (!moment) return '';
  const days = Math.round((moment.getTime() - Date.now()) / DAY_MS);
  if (days === 0) return t('chat:today');
  if (days === -1) return t('chat:yesterday');
  if (days === -2) return t('chat:day_before_yesterday');

  if (!hasDateWords(locale)) return formatDateDmy(date);
  const relative = new Intl.RelativeTimeFormat(numberLocale(locale), { numeric: 'auto' });
  const distance = Math.abs(days);
  if (distance < 7) return relative.format(days, 'day');
  if (distance < 30) return relative.format(Math.round(days / 7), 'week');
  if (distance < 365) return relative.format(Math.round(days / 30), 'month');
  return relative.format(Math.round(days / 365), 'year');
}
