import type { PeriodKey } from '~/foundation/api/types';
import { getPeriodMonths } from '~/foundation/format/dates';
import { numberLocale } from '~/foundation/format/localeWords';
import type { TextKey } from '~/foundation/format/translate';

/** The periods for which a plan can be bought. */
export const SubscriptionPeriodType = {
  SHORT: 'short',
  MEDIUM: 'medium',
  LONG: 'long',
  YEARLY: 'yearly',
} as const satisfies Record<string, PeriodKey>;
export type SubscriptionPeriodType = PeriodKey;

/** The discounts in percent for paying a whole period at once. */
export const periodDiscounts = { medium: 5, long: 10, yearly: 20 };

/** Returns the price of one month in each period, with the period's discount. */
export function getMonthlyPrices(monthlyPrice: number): Record<SubscriptionPeriodType, number> {
  const discounted = (period: keyof typeof periodDiscounts) => {
    const months = getPeriodMonths(period);
    return Math.round((monthlyPrice * months * (1 - periodDiscounts[period] / 100)) / months);
  };
  return {
    yearly: discounted('yearly'),
    long: discounted('long'),
    medium: discounted('medium'),
    short: monthlyPrice,
  };
}

const SMALLEST_SHOWN_COST = 0.3;
const LARGEST_REQUEST_COUNT = 100_000;

interface CostText {
  /** The key of the text, which has placeholders for `values`. */
  of: TextKey;
  values: Record<string, string>;
}

/**
 * Returns the key and the values of a text such as "1 request = 0,99 ₽", or "10 requests for 1 ₽" if a single request
 * costs almost nothing.
 */
export function formatCostPerRequest(
  totalPrice: number,
  requestCount: number,
  currency: string,
  locale: string,
): CostText | null {
  if (requestCount === 0) return null;
  const unitCost = totalPrice / requestCount;
  if (unitCost >= SMALLEST_SHOWN_COST) {
    const { value, sign } = formatAmount(unitCost, currency, locale);
    return { of: 'common:cost_per_request', values: { value, valuta: sign } };
  }

  let count = 10;
  while (unitCost * count < SMALLEST_SHOWN_COST && count < LARGEST_REQUEST_COUNT) count *= 10;
  const { value, sign } = formatAmount(unitCost * count, currency, locale);
  return {
    of: 'common:requests_per_unit',
    values: { count: count.toLocaleString(numberLocale(locale)), value, currencySymbol: sign },
  };
}

/** Returns the number and the currency's sign separately, because the texts have a placeholder for each. */
function formatAmount(amount: number, currency: string, locale: string): { value: string; sign: string } {
  const parts = new Intl.NumberFormat(numberLocale(locale), {
    style: 'currency',
    currency,
    currencyDisplay: 'narrowSymbol',
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
  }).formatToParts(amount);
  const value = parts
    .filter(({ type }) => type === 'integer' || type === 'decimal' || type === 'fraction')
    .map((part) => part.value)
    .join('');
  const sign = parts.find(({ type }) => type === 'currency')?.value ?? currency;
  return { value: currency === 'RUB' || currency === 'KZT' ? value.replace(/,00$/, '') : value, sign };
}
