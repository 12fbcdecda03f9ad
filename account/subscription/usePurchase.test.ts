// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { fakeService } from '~/foundation/http/testing/fakeService';
import type { Order } from './purchaseRules';
import { usePurchase } from './usePurchase';

test('a bill that was written anew never takes the place of the one that was chosen meanwhile', async () => {
  let bills = 0;
  fakeService({ 'POST /payment/subscription/init': () => ({ paymentDraftId: ++bills, cards: [] }) });
  const { result } = renderHook(() => usePurchase({ id: 1, email: 'ann@example.org' } as UserRecord));
  const order = (period: Order['period']): Order => ({ plan: 'premium', period, purchaseType: 'NEW', isGift: false });
  await act(() => result.current.startPayment(order('yearly')));
  const { replaceBill } = result.current;
  await act(replaceBill);
  expect(result.current.bill).toMatchObject({ order: order('yearly'), draft: { paymentDraftId: 2 } });

  const renewLate = result.current.replaceBill;
  await act(() => result.current.startPayment(order('short')));
  await act(renewLate);
  expect(result.current.bill?.order.period).toBe('short');
});

test('nobody goes back while his promo code is tried, to pay the same bill at another price than it says', async () => {
  fakeService({ 'POST /payment/subscription/promocode': () => new Promise(() => {}) });
  const { result } = renderHook(() => usePurchase({ id: 1 } as UserRecord));
  expect(result.current.isLoading).toBe(false);
  await act(async () => void result.current.applyCode({ paymentDraftId: 1, promocode: 'TAVRIN10' }));
  expect(result.current.isLoading).toBe(true);
});

test('a promo code that was typed stands there again until a plan is bought', () => {
  const typedCodeOf = (user: object) => renderHook(() => usePurchase(user as UserRecord)).result;
  const buyer = { id: 1 };
  const { current } = typedCodeOf(buyer);
  act(() => current.setTypedCode('TAVRIN10'));
  expect(typedCodeOf(buyer).current.typedCode).toBe('TAVRIN10');
  expect(typedCodeOf({ ...buyer, subscription: { type: 'premium' } }).current.typedCode).toBe('');
});
