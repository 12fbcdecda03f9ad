// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { type PaymentDraft, usePromoCode } from '~/plans/paymentApi';
import { useTypedPromoCode } from './useTypedPromoCode';

// A 400 counts as a refusal, so one press marks the code as refused. After a 502 the first press
// only stores the code as unanswered, and the second press with the same code marks it as refused.
test.each([
  ['that is refused', 400, 1],
  ['without a response', 502, 2],
])('a promo code %s does not prevent the payment', async (_, status, tries) => {
  fakeService({ 'POST /payment/subscription/promocode': () => errorResponse(status) });
  const draft = { paymentDraftId: 1 } as PaymentDraft;
  const renewBill = vi.fn();
  const { result } = renderHook(() => useTypedPromoCode('TAVRIN10', draft, usePromoCode().mutate, vi.fn(), renewBill));
  for (let press = 0; press < tries; press++) {
    expect(result.current.hasUnrefusedCode).toBe(true);
    // Reads `tryCode` anew on each press, because the function from the first render still
    // compares with an empty unanswered code.
    await act(result.current.tryCode);
  }
  expect(result.current).toMatchObject({ hasUnrefusedCode: false, isRefused: true });
  // A refusal returns before the bill is renewed, whereas each lost response renews it, including
  // the second.
  expect(renewBill).toHaveBeenCalledTimes(status === 502 ? 2 : 0);
});
