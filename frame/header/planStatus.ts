// Returns texts for the user menu: when the plan ends, or when the user can send free requests to the AI models again.
import { formatDay, formatTime } from '~/foundation/format/dates';
import { numberLocale } from '~/foundation/format/localeWords';
import type { Translate } from '~/foundation/format/translate';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

/** Returns the hours and minutes until `endDate`. */
function formatTimeLeft(endDate: Date, now: Date, locale: string): string {
  const left = endDate.getTime() - now.getTime();
  if (left <= 0) return '0:00';
  const hours = Math.floor(left / HOUR_MS);
  const minutes = Math.floor((left % HOUR_MS) / MINUTE_MS);
  const twoDigits = new Intl.NumberFormat(numberLocale(locale), { minimumIntegerDigits: 2 });
  return `${new Intl.NumberFormat(numberLocale(locale)).format(hours)}:${twoDigits.format(minutes)}`;
}

interface PlanStatus {
  hasSubscription: boolean;
  endDate: string | null;
  t: Translate;
  locale: string;
  now?: Date;
}

/**
 * Returns the end of the plan, or when there are new free requests: the date, or the time until then on the last day.
 * Returns an empty text without a valid date.
 */
export function planStatusLabel({ hasSubscription, endDate, t, locale, now = new Date() }: PlanStatus): string {
  const end = new Date(endDate ?? '');
  if (Number.isNaN(end.getTime())) return '';
  if (hasSubscription || end.getTime() - now.getTime() >= DAY_MS)
    return t('header:subscription_date', { date: `${formatDay(end, locale)}, ${formatTime(end, locale)}` });
  return t('common:will_update', { time: formatTimeLeft(end, now, locale) });
}
