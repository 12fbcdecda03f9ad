import { useNavigate } from 'react-router';
import { PaymentMethodGrid } from '~/account/payment/PaymentMethodGrid';
import { usePayment } from '~/account/payment/paymentOutcome';
import { pay } from '~/account/payment/payments';
import { needsPaymentWindow } from '~/account/payment/paymentWindow';
import type { PaymentCard } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import { currentSearch } from '~/foundation/shell/address/address';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { useLanguage } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { completeSubscription, type PaymentDraft, type PromoCodeDiscount, usePromoCode } from '~/plans/paymentApi';
import { getPlanDisplayName } from '~/plans/plans';
import { type Bill, formatBillPrice } from './bill';
import { OfferText } from './OfferText';
import { PromoCodeInput } from './PromoCodeInput';

interface PaymentConfirmStepProps {
  bill: Bill;
  /** The bill is being written anew. */
  isBusy: boolean;
  onDiscount: (draft: PaymentDraft, discount: PromoCodeDiscount) => void;
  onUnclearPrice: () => void;
  onAskInvoice: () => void;
}

export function PaymentConfirmStep(props: PaymentConfirmStepProps) {
  const { bill, isBusy, onDiscount, onUnclearPrice, onAskInvoice } = props;
  const { t } = useLanguage();
  const navigate = useNavigate();
  const promoCode = usePromoCode();
  const isPaying = usePayment() !== null;
  const { draft, order, discount } = bill;
  const { paymentDraftId } = draft;
  const { isGift } = order;

  const isPricing = promoCode.isLoading || isBusy;

  async function applyPromoCode(promocode: string) {
    const answer = await promoCode.mutate({ paymentDraftId, promocode });
    if (answer instanceof HttpError) {
      toastFailure(answer);
      if (!isRefusal(answer)) onUnclearPrice();
      return;
    }
    toasts.successToast(t('common:promo_code_successfully_activated'));
    onDiscount(draft, answer);
  }

  async function payWith(card: PaymentCard) {
    if (!needsPaymentWindow(card)) trackGtagEvent('pay_saved_card', 'payment_flow', `subscription_${order.plan}`, 1);
    const outcome = await pay({
      goods: isGift ? { kind: 'gift' } : { kind: 'plan', plan: order.plan },
      text: `${getPlanDisplayName(order.plan, true)} · ${formatBillPrice(draft, discount?.newPrice)}`,
      dialog: 'subscription',
      card,
      send: () => completeSubscription({ payload: card.payload, paymentDraftId }),
      failureText: 'common:unknown_error_repeat',
    });
    // The chat page shows the code.
    if (outcome === 'gift') navigate({ pathname: CHAT_ROUTE, search: currentSearch() });
    if (outcome === 'paid') navigate(CHAT_ROUTE);
  }

  return (
    <>
      <OfferText bill={bill} />
      {!isGift && !appConfig.IS_INTERNATIONAL && (
        <PromoCodeInput
          onClick={applyPromoCode}
          isLoading={isPricing}
          isDisabled={isPaying}
          discountPercent={discount?.discountPercent}
        />
      )}
      <PaymentMethodGrid
        cards={draft.cards}
        onCardClick={payWith}
        isPricing={isPricing}
        onAskInvoice={order.plan === 'business' ? onAskInvoice : undefined}
      />
    </>
  );
}
