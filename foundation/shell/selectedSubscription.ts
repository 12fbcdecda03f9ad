// A plan and period chosen by a link (?tariff=…&period=…), taken once for the price list.
import { useEffect } from 'react';
import { useSearchParams } from 'react-router';
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import { setQueryParams } from './address/address';
import { userStore } from './user';

export interface SelectedSubscription {
  tariff: string | null;
  period: string | null;
}

interface KeptSelection extends SelectedSubscription {
  /** Nobody's while a visitor hasn't signed in yet. */
  userId?: number;
}

export const selectedSubscriptionStore = create<KeptSelection>(() => ({ tariff: null, period: null }));

const setSelectedSubscription = (selection: KeptSelection) => selectedSubscriptionStore.setState(selection);

/** Before a page is shown to a user: a visitor's choice becomes his, and what another user has left is forgotten. */
export function claimSelectedSubscription(userId: number): void {
  const { tariff, period, userId: chooser = userId } = selectedSubscriptionStore.getState();
  setSelectedSubscription(chooser === userId ? { tariff, period, userId } : { tariff: null, period: null, userId });
}

/** Moves the choice from the address into the store. Mounted once, at the root. */
export function SelectedSubscriptionReader(): null {
  const [query] = useSearchParams();

  useEffect(() => {
    const kept = sessionStore.readJson(storageKeys.CHOSEN_PLAN) as KeptSelection | null;
    if (kept?.tariff && kept.period) setSelectedSubscription(kept);
    return selectedSubscriptionStore.subscribe((selection) => {
      sessionStore.setItem(storageKeys.CHOSEN_PLAN, JSON.stringify(selection));
    });
  }, []);

  useEffect(() => {
    const tariffs = query.getAll('tariff');
    const periods = query.getAll('period');
    if (tariffs.length + periods.length === 0) return;
    if (tariffs.length === 1 && periods.length === 1) {
      const userId = userStore.getState().user?.id;
      setSelectedSubscription({ tariff: tariffs[0] ?? null, period: periods[0] ?? null, userId });
    }
    setQueryParams({ tariff: null, period: null });
  }, [query]);

  return null;
}
