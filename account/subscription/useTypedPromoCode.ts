// Whoever types a promo code wants its discount, whether or not he presses "Apply": it is tried before anything is paid.
import { useState } from 'react';
import { toAsciiDigits } from '~/foundation/format/asciiDigits';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import type { PaymentDraft, PromoCodeDiscount, usePromoCode } from '~/plans/paymentApi';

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
      // Where no answer comes to the second try either, it must not keep anybody from paying.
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
  return { hasUnrefusedCode: hasUnrefusedCode, isRefused, tryCode };
}
