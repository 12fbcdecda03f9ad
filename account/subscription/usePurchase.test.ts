// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { fakeService } from '~/foundation/http/testing/fakeService';
import type { Order } from './purchaseRules';
import { usePurchase } from './usePurchase';

test('a late new bill never replaces the bill of a plan that the user has chosen since', async () => {
  let bills = 0;
  // Numbers the bills in the order of the requests, so the draft's id tells which request a shown
  // bill came from.
  fakeService({ 'POST /payment/subscription/init': () => ({ paymentDraftId: ++bills, cards: [] }) });
  const { result } = renderHook(() => usePurchase({ id: 1, email: 'ann@example.org' } as UserRecord));
  const order = (period: Order['period']): Order => ({ plan: 'premium', period, purchaseType: 'NEW', isGift: false });
  await act(() => result.current.startPayment(order('yearly')));
  const { replaceBill } = result.current;
  // Asks for a second bill for the same order, which is why the id becomes 2 while the order stays
  // "yearly".
  await act(replaceBill);
  expect(result.current.bill).toMatchObject({ order: order('yearly'), draft: { paymentDraftId: 2 } });

  // Keeps the callback from the render that showed the yearly bill. It is called only after
  // another order has started, like a renewal that comes too late.
  const renewLate = result.current.replaceBill;
  await act(() => result.current.startPayment(order('short')));
  await act(renewLate);
  expect(result.current.bill?.order.period).toBe('short');
});

test('"Back" is disabled while a promo code is checked, so that nobody pays another price than the bill shows', async () => {
  // This promise never settles, so the check of the code stays under way for the rest of the test.
  fakeService({ 'POST /payment/subscription/promocode': () => new Promise(() => {}) });
  const { result } = renderHook(() => usePurchase({ id: 1 } as UserRecord));
  expect(result.current.isLoading).toBe(false);
  // `void` drops the promise of the call. If `act` waited for it, the test would hang.
  await act(async () => void result.current.applyCode({ paymentDraftId: 1, promocode: 'TAVRIN10' }));
  expect(result.current.isLoading).toBe(true);
});

test('a typed promo code is kept until the user has bought a plan', () => {
  // Each call mounts the hook anew, so a code that appears in a later call must have been kept
  // outside the component.
  const typedCodeOf = (user: object) => renderHook(() => usePurchase(user as UserRecord)).result;
  const buyer = { id: 1 };
  const { current } = typedCodeOf(buyer);
  act(() => current.setTypedCode('TAVRIN10'));
  expect(typedCodeOf(buyer).current.typedCode).toBe('TAVRIN10');
  // The same user id, now with a plan: the code typed before the purchase is no longer offered.
  expect(typedCodeOf({ ...buyer, subscription: { type: 'premium' } }).current.typedCode).toBe('');
});
