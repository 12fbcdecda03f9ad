// Gives the prices of plans to the screens that sell them.
import { useMemo } from 'react';
import type { WebPrices } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { fetchPrices, priceStore } from './priceStore';
import { getMonthlyPrices } from './prices';

/**
 * Returns the monthly price of a plan as text, or null if the price isn't known. The price is lower if the user pays
 * for a longer period.
 */
export function formatMonthlyPrice(webPrices: WebPrices | null, plan: string, period: string): string | null {
  const basePrice = new Map(Object.entries(webPrices ?? {})).get(plan.toLowerCase())?.price;
  if (!basePrice) return null;
  const price = new Map(Object.entries(getMonthlyPrices(basePrice))).get(period);
  if (!price) return null;
  return appConfig.IS_INTERNATIONAL ? `${price} €` : `${price.toLocaleString('ru-RU')} ₽`;
}

/** The currency depends only on the market, not on the plan and the period. */
const getCurrencyCode = (_plan?: string, _period?: string): 'EUR' | 'RUB' =>
  appConfig.IS_INTERNATIONAL ? 'EUR' : 'RUB';

/** Returns the loaded prices of the plans, and functions that load and format them. */
export function usePrice() {
  const state = priceStore();
  return useMemo(
    () => ({
      ...state,
      fetchPrices,
      getPrice: (plan: string, period: string) => formatMonthlyPrice(state.webPrices, plan, period),
      getCurrencyCode,
    }),
    [state],
  );
}
