import { useState } from 'react';
import { useNavigate } from 'react-router';
import { PaymentMethodGrid } from '~/account/payment/PaymentMethodGrid';
import { needsPaymentWindow, openBlankWindow, settlePayment } from '~/account/payment/paymentWindow';
import type { PaymentCard } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { HttpError } from '~/foundation/http/httpError';
import { currentSearch } from '~/foundation/shell/address';
import { trackGtagEvent } from '~/foundation/shell/analytics';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts';
import { keepGiftCode } from '~/plans/giftCode';
import { type PaymentDraft, type PromoCodeDiscount, usePromoCode, useSubscriptionComplete } from '~/plans/paymentApi';
import { OfferText } from './OfferText';
import { PromoCodeInput } from './PromoCodeInput';
import type { Bill } from './usePurchase';

interface PaymentConfirmStepProps {
  bill: Bill;
  isGift: boolean;
  onDiscount: (draft: PaymentDraft, discount: PromoCodeDiscount) => void;
  onAskInvoice: () => void;
  onClose: () => void;
}

export function PaymentConfirmStep({ bill, isGift, onDiscount, onAskInvoice, onClose }: PaymentConfirmStepProps) {
  const { t } = useLanguage();
  const navigate = useNavigate();
  const promoCode = usePromoCode();
  const { mutate: complete } = useSubscriptionComplete();
  const [paidIndex, setPaidIndex] = useState<number | null>(null);
  const { draft, order, discount } = bill;
  const { paymentDraftId } = draft;

  async function applyPromoCode(promocode: string) {
    const answer = await promoCode.mutate({ paymentDraftId, promocode });
    if (answer instanceof HttpError) {
      toastFailure(answer);
      return;
    }
    toasts.successToast(t('common:promo_code_successfully_activated'));
    onDiscount(draft, answer);
  }

  async function pay(card: PaymentCard, index: number) {
    setPaidIndex(index);
    const isPaidElsewhere = needsPaymentWindow(card);
    const blank = isPaidElsewhere ? openBlankWindow() : null;
    if (!isPaidElsewhere) trackGtagEvent('pay_saved_card', 'payment_flow', `subscription_${order.plan}`, 1);

    const answer = await complete({ payload: card.payload, paymentDraftId });
    refetchUser();
    onClose();
    const payment = settlePayment(answer, blank, 'common:unknown_error_repeat');
    if (payment?.kind === 'gift') {
      await keepGiftCode(payment.code);
      navigate({ pathname: CHAT_ROUTE, search: currentSearch() });
    }
    if (payment?.kind === 'paid') {
      toasts.successToast(t('common:payment_successful'));
      navigate(CHAT_ROUTE);
    }
  }

  return (
    <>
      <OfferText bill={bill} isGift={isGift} />
      {!isGift && !appConfig.IS_INTERNATIONAL && (
        <PromoCodeInput
          onClick={applyPromoCode}
          isLoading={promoCode.isLoading}
          isDisabled={paidIndex !== null}
          discountPercent={discount?.discountPercent}
        />
      )}
      <PaymentMethodGrid
        cards={draft.cards}
        onCardClick={pay}
        loadingIndex={promoCode.isLoading || paidIndex}
        onAskInvoice={order.plan === 'business' ? onAskInvoice : undefined}
      />
    </>
  );
}
