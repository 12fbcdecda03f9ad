import { numberLocale } from './localeWords';

const CURRENCIES_WITHOUT_DECIMALS = new Set(['RUB', 'KZT', 'BYN', 'UZS', 'JPY', 'KRW']);

/** Formats a plan's price: roubles as in Russia, euros as in Germany. Other currencies get no currency sign. */
export function formatPlanPrice(amount: number, currency: string): string {
  if (currency === 'RUB') {
    return amount.toLocaleString('ru-RU', { style: 'currency', currency, maximumFractionDigits: 0 });
  }
  if (currency === 'EUR') {
    return amount.toLocaleString('de-DE', {
      style: 'currency',
      currency,
      minimumFractionDigits: 0,
      maximumFractionDigits: 1,
    });
  }
  return String(amount);
}

/** Returns an amount of money with the sign of its currency. */
export function formatCurrency(amount: number, currency: string, locale = 'ru-RU'): string {
  try {
    return amount.toLocaleString([numberLocale(locale), 'en-US'], {
      style: 'currency',
      currency,
      currencyDisplay: 'narrowSymbol',
      maximumFractionDigits: CURRENCIES_WITHOUT_DECIMALS.has(currency) ? 0 : 2,
      trailingZeroDisplay: 'stripIfInteger',
    });
  } catch {
    return `${amount.toLocaleString('en-US')} ${currency}`;
  }
}
