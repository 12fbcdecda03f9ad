// Takes a plan and a period from a link (?tariff=…&period=…), and keeps them for the price list.
import { useEffect } from 'react';
import { useSearchParams } from 'react-router';
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import { setQueryParams } from './address/address';
import { userStore } from './user';

/**
 * The plan and the payment period that a link to our site names. Stored as a part of `KeptSelection`, so the fields must
 * keep their names.
 */
export interface SelectedSubscription {
  tariff: string | null;
  period: string | null;
}

/** Stored in session storage (`chosen_plan`), so the fields must keep their names. */
interface KeptSelection extends SelectedSubscription {
  /** Undefined while a visitor hasn't signed in yet. */
  userId?: number;
}

/** The plan and the period that a link names, until the price list opens with them. */
export const selectedSubscriptionStore = create<KeptSelection>(() => ({ tariff: null, period: null }));

const setSelectedSubscription = (selection: KeptSelection) => selectedSubscriptionStore.setState(selection);

/**
 * Keeps the choice of a plan only for the user who has made it. A choice from before the sign-in now counts for the
 * user who has signed in. The choice of another user is removed. Runs before a page is shown.
 */
export function claimSelectedSubscription(userId: number): void {
  const { tariff, period, userId: chooser = userId } = selectedSubscriptionStore.getState();
  setSelectedSubscription(chooser === userId ? { tariff, period, userId } : { tariff: null, period: null, userId });
}

/** Moves the plan and the period from the address into the store. Mounted once, at the root. */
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
