// The prices for all screens that sell plans. pages/root.tsx loads them when the application starts. If that fails,
// they are loaded later.
import { create } from 'zustand';
import type { Tariff, WebPrices } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { getSubscriptionPrice, getSubscriptionTariff } from './paymentApi';

interface PriceState {
  webPrices: WebPrices | null;
  webTariffs: Tariff[] | null;
  isLoading: boolean;
}

/**
 * The monthly prices of the plans (`webPrices`), and the service's tariff list (`webTariffs`), which no screen uses.
 * Both are null until they are loaded.
 */
export const priceStore = create<PriceState>(() => ({ webPrices: null, webTariffs: null, isLoading: false }));

let runningLoad: Promise<void> | null = null;

/**
 * Loads the prices into `priceStore` if they are missing there or `isForced` is true. Never rejects: prices that
 * couldn't be loaded are null in the store.
 */
export function fetchPrices(isForced = false): Promise<void> {
  if (runningLoad) return runningLoad;
  const { webPrices, webTariffs } = priceStore.getState();
  if (webPrices && webTariffs?.length && !isForced) return Promise.resolve();

  runningLoad = loadPrices().finally(() => {
    runningLoad = null;
  });
  return runningLoad;
}

async function loadPrices(): Promise<void> {
  const isInternational = appConfig.IS_INTERNATIONAL;
  priceStore.setState({ isLoading: true });
  const [webPrices, webTariffs] = await Promise.all([
    getSubscriptionPrice({ paymentType: isInternational ? 'STRIPE_BANK_CARD' : 'TINKOFF_BANK_CARD' }).catch(() => null),
    getSubscriptionTariff({ origin: isInternational ? 1 : 0 }).catch(() => null),
  ]);
  priceStore.setState({ webPrices: webPrices || null, webTariffs: webTariffs || null, isLoading: false });
}
