// Applies a typed promo code to the bill. If the user hasn't done this yet, the first click on a payment method applies
// the code and doesn't pay, because a user who types a code wants its discount.
import { useState } from 'react';
import { toAsciiDigits } from '~/foundation/format/asciiDigits';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import type { PaymentDraft, PromoCodeDiscount, usePromoCode } from '~/plans/paymentApi';

/** Returns the state of the typed promo code, and a function that applies the code to the bill. */
export function useTypedPromoCode(
  typed: string,
  draft: PaymentDraft,
  apply: ReturnType<typeof usePromoCode>['mutate'],
  onDiscount: (draft: PaymentDraft, discount: PromoCodeDiscount) => void,
  onUnclearPrice: () => void,
) {
  const { t } = useLanguage();
  const [refused, setRefused] = useState('');
  const [unanswered, setUnanswered] = useState('');
  const promocode = toAsciiDigits(typed.trim());

  async function tryCode() {
    const answer = await apply({ paymentDraftId: draft.paymentDraftId, promocode });
    if (answer instanceof HttpError) {
      toastFailure(answer);
      // If the response to the same promo code is lost twice, the code counts as refused. Otherwise the user could
      // never pay.
      if (isRefusal(answer) || promocode === unanswered) setRefused(promocode);
      if (isRefusal(answer)) return;
      setUnanswered(promocode);
      onUnclearPrice();
      return;
    }
    toasts.successToast(t('common:promo_code_successfully_activated'));
    onDiscount(draft, answer);
  }

  const isRefused = promocode !== '' && promocode === refused;
  const hasUnrefusedCode = promocode !== '' && !isRefused;
  return { hasUnrefusedCode, isRefused, tryCode };
}
