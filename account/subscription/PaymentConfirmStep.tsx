import { matchPath, useNavigate } from 'react-router';
import { FocusedStep } from '~/account/payment/FocusedStep';
import { PaymentMethodGrid } from '~/account/payment/PaymentMethodGrid';
import { usePayment } from '~/account/payment/paymentOutcome';
import { pay } from '~/account/payment/payments';
import { needsPaymentWindow } from '~/account/payment/paymentWindow';
import type { PaymentCard } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { currentSearch } from '~/foundation/shell/address/address';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { completeSubscription, type PaymentDraft, type PromoCodeDiscount, type usePromoCode } from '~/plans/paymentApi';
import { getPlanDisplayName } from '~/plans/plans';
import { type Bill, formatBillPrice } from './bill';
import { PromoCodeInput } from './PromoCodeInput';
import { PurchaseTerms } from './PurchaseTerms';
import { checkPlanBoughtMeanwhile, useCloseWhenPlanBought } from './planBoughtMeanwhile';
import { useTypedPromoCode } from './useTypedPromoCode';

interface PaymentConfirmStepProps {
  bill: Bill;
  /** True while a new bill is requested or a promo code is checked. */
  isPriceLoading: boolean;
  typedCode: string;
  onTypeCode: (typed: string) => void;
  applyCode: ReturnType<typeof usePromoCode>['mutate'];
  onDiscount: (draft: PaymentDraft, discount: PromoCodeDiscount) => void;
  onUnclearPrice: () => void;
  onShowInvoiceStep: () => void;
}

/** The step in which the user pays for a plan: the price, a promo code and the ways to pay. */
export function PaymentConfirmStep(props: PaymentConfirmStepProps) {
  const { bill, isPriceLoading, typedCode, onTypeCode, applyCode, onDiscount, onUnclearPrice, onShowInvoiceStep } =
    props;
  const navigate = useNavigate();
  const isPaying = usePayment() !== null;
  const { draft, order, discount } = bill;
  const { paymentDraftId } = draft;
  const { isGift } = order;
  const takesCode = !isGift && !appConfig.IS_INTERNATIONAL;
  const promoCode = useTypedPromoCode(takesCode ? typedCode : '', draft, applyCode, onDiscount, onUnclearPrice);
  const price = formatBillPrice(draft, discount?.newPrice);
  useCloseWhenPlanBought(bill, isPaying);

  async function payWith(card: PaymentCard) {
    if (promoCode.hasUnrefusedCode && !discount) return promoCode.tryCode();
    if (!needsPaymentWindow(card)) trackGtagEvent('pay_saved_card', 'payment_flow', `subscription_${order.plan}`, 1);
    const outcome = await pay({
      goods: isGift ? { kind: 'gift' } : { kind: 'plan', plan: order.plan },
      text: `${getPlanDisplayName(order.plan, true)} · ${price}`,
      dialog: 'subscription',
      card,
      // This page learns of a purchase on another device only when the user returns to its browser tab. So the account
      // is loaded again here, and the user doesn't pay for the plan twice.
      isBoughtElsewhere: () => checkPlanBoughtMeanwhile(bill),
      send: () => completeSubscription({ payload: card.payload, paymentDraftId }),
      failureText: 'common:unknown_error_repeat',
    });
    // The chat page shows the gift's code. If the user has closed the dialog, they are busy with something else. Then
    // `outcome` is undefined, and no other page opens.
    if (outcome === 'gift') navigate({ pathname: CHAT_ROUTE, search: currentSearch() });
    // A user who has bought the plan during a chat stays in that chat.
    if (outcome === 'paid' && !matchPath(CHAT_ROUTE, window.location.pathname)) navigate(CHAT_ROUTE);
  }

  return (
    <FocusedStep name="payment" isBusy={isPriceLoading}>
      <PurchaseTerms bill={bill} />
      {takesCode && (
        <PromoCodeInput
          value={typedCode}
          onChange={onTypeCode}
          onApply={promoCode.tryCode}
          isRefused={promoCode.isRefused}
          isLoading={isPriceLoading}
          isDisabled={isPaying}
          discountPercent={discount?.discountPercent}
        />
      )}
      <PaymentMethodGrid
        cards={draft.cards}
        onCardClick={payWith}
        goodsText={price}
        isPriceLoading={isPriceLoading}
        onShowInvoiceStep={order.plan === 'business' ? onShowInvoiceStep : undefined}
      />
    </FocusedStep>
  );
}
