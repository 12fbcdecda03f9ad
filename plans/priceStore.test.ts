/*
 * Checks that simultaneous calls share one load of the prices, and that a failed load can be
 * repeated. The store is reset before each test, but the running load is kept outside it, so a
 * test has to await its loads before it ends.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { HttpError } from '~/foundation/http/httpError';
import { getSubscriptionPrice, getSubscriptionTariff } from './paymentApi';
import { fetchPrices, priceStore } from './priceStore';

vi.mock('./paymentApi', () => ({ getSubscriptionPrice: vi.fn(), getSubscriptionTariff: vi.fn() }));

const prices = { premium: { price: 990 } };
const tariffs = [{ id: 1 }];

beforeEach(() => {
  priceStore.setState(priceStore.getInitialState(), true);
  vi.mocked(getSubscriptionPrice).mockReset().mockResolvedValue(prices);
  vi.mocked(getSubscriptionTariff).mockReset().mockResolvedValue(tariffs);
});

test('all calls during a load wait for the same load', async () => {
  const first = fetchPrices();
  expect(priceStore.getState().isLoading).toBe(true);
  // If the forced call didn't wait for the running load, the race would end early, with
  // `isLoading` still true.
  await Promise.race([fetchPrices(true), first]);
  expect(priceStore.getState()).toEqual({ webPrices: prices, webTariffs: tariffs, isLoading: false });

  await fetchPrices();
  expect(getSubscriptionPrice).toHaveBeenCalledTimes(1);
  await fetchPrices(true);
  expect(getSubscriptionPrice).toHaveBeenCalledTimes(2);
});

test('prices that fail to load are missing, the others stay, and the next call loads again', async () => {
  // Only the first request for prices fails. The tariffs have their own request and `catch`, so
  // they arrive anyway.
  vi.mocked(getSubscriptionPrice).mockRejectedValueOnce(new HttpError(503, null));
  await fetchPrices();
  expect(priceStore.getState()).toEqual({ webPrices: null, webTariffs: tariffs, isLoading: false });

  await fetchPrices();
  expect(priceStore.getState().webPrices).toEqual(prices);
});
