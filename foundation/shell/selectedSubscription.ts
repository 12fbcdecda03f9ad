// A plan and period chosen by a link (?tariff=…&period=…), taken once for the price list.
import { useEffect } from 'react';
import { useSearchParams } from 'react-router';
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import { setQueryParams } from './address/address';

export interface SelectedSubscription {
  tariff: string | null;
  period: string | null;
}

export const selectedSubscriptionStore = create<SelectedSubscription>(() => ({ tariff: null, period: null }));

const setSelectedSubscription = (selection: SelectedSubscription) => selectedSubscriptionStore.setState(selection);

/** Moves the choice from the address into the store. Mounted once, at the root. */
export function SelectedSubscriptionReader(): null {
  const [query] = useSearchParams();

  useEffect(() => {
    const kept = sessionStore.readJson(storageKeys.CHOSEN_PLAN) as Partial<SelectedSubscription> | null;
    if (kept?.tariff && kept.period) setSelectedSubscription({ tariff: kept.tariff, period: kept.period });
    return selectedSubscriptionStore.subscribe((selection) => {
      sessionStore.setItem(storageKeys.CHOSEN_PLAN, JSON.stringify(selection));
    });
  }, []);

  useEffect(() => {
    const tariffs = query.getAll('tariff');
    const periods = query.getAll('period');
    if (tariffs.length + periods.length === 0) return;
    if (tariffs.length === 1 && periods.length === 1) {
      setSelectedSubscription({ tariff: tariffs[0] ?? null, period: periods[0] ?? null });
    }
    setQueryParams({ tariff: null, period: null });
  }, [query]);

  return null;
}
