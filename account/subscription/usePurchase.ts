// The steps of a purchase, from the choice of a plan to the bill that the service creates for this plan.
import { useState } from 'react';
import { hasNewOrExtendedPlan } from '~/account/payment/goods';
import { receiptEmailOf } from '~/account/payment/receiptEmail';
import type { PlanKey, UserRecord } from '~/foundation/api/types';
import { HttpError } from '~/foundation/http/httpError';
import { trackGtagEvent, useAnalytics } from '~/foundation/shell/analytics/analytics';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { type PaymentDraft, type PromoCodeDiscount, usePromoCode, useSubscriptionInit } from '~/plans/paymentApi';
import { type Bill, billRequestOf } from './bill';
import { type Order, type PurchaseStep, previousPurchaseStep, purchaseStepAfterBill } from './purchaseRules';

/**
 * The promo code that the user typed last. Stored outside of the dialog, because a failed payment closes the dialog.
 * Not used again once the user has bought or extended a plan.
 */
let lastTypedCode: { typed: string; buyer: UserRecord } | undefined;

/** Holds the state of a purchase: the current step, the chosen plan, the promo code and the bill. */
export function usePurchase(user: UserRecord) {
  const { trackAnalytics } = useAnalytics();
  const { mutate: requestDraft, isLoading: isRequestingBill } = useSubscriptionInit();
  const { mutate: applyCode, isLoading: isTryingCode } = usePromoCode();
  const [step, setStep] = useState<PurchaseStep>('plans');
  const [chosenPlan, setChosenPlan] = useState<PlanKey>();
  /**
   * The account from before the dialog opened. The dialog loads the account again, so `user` may already have a plan
   * that was just bought on another device. That plan must not be sold again. A plan that has renewed itself since the
   * page last loaded the account can't be told apart from such a purchase of the same period. The dialog then closes
   * once, and the user can open it again.
   */
  const [userAtOpening] = useState(user);
  const [bill, setBill] = useState<Bill>();
  /** The typed e-mail address and the typed promo code are kept when the user chooses another plan. */
  const [receiptEmail, setReceiptEmail] = useState<string>();
  const [typedCode, setTypedCode] = useState(() =>
    lastTypedCode && !hasNewOrExtendedPlan(lastTypedCode.buyer, user) ? lastTypedCode.typed : '',
  );

  /** Requests a bill and shows the next step. If the request fails, the step doesn't change. */
  async function startPayment(order: Order, email = receiptEmail ?? receiptEmailOf(user)) {
    const nextStep = purchaseStepAfterBill(user, step);
    trackGtagEvent('choose', 'payment_flow', `subscription_${order.plan}`, 1);
    trackAnalytics(user.id, 'Choose Subscription Period', {
      subscription_type: order.plan,
      subscription_period_type: order.period,
    });
    setChosenPlan(order.plan);
    const draft = await requestDraft(billRequestOf(order, email));
    if (draft instanceof HttpError || !draft?.paymentDraftId) {
      toastFailure(draft, 'common:error_payment_repeat');
      return;
    }
    setBill({ order, buyer: userAtOpening, email, draft });
    setStep(nextStep);
  }

  function showPeriodStep(plan: PlanKey) {
    setChosenPlan(plan);
    setStep('period');
  }

  /** Goes on to the payment. Requests a new bill only if the e-mail has changed. */
  function continueWithEmail(email: string) {
    if (!bill) return;
    setReceiptEmail(email);
    if (email === bill.email) setStep('payment');
    else startPayment(bill.order, email);
  }

  function rememberTypedCode(typed: string) {
    lastTypedCode = { typed, buyer: user };
    setTypedCode(typed);
  }

  function addDiscount(draft: PaymentDraft, discount: PromoCodeDiscount) {
    setBill((current) => (current?.draft === draft ? { ...current, discount } : current));
  }

  /**
   * Requests a new bill when the response to a promo code was lost, because the old bill may have the discount or not.
   */
  async function replaceBill() {
    if (!bill) return;
    const draft = await requestDraft(billRequestOf(bill.order, bill.email));
    if (draft instanceof HttpError || !draft?.paymentDraftId) setStep('plans');
    // If the user has chosen another plan in the meantime, the bill of that plan stays.
    else setBill((current) => (current === bill ? { ...bill, draft, discount: undefined } : current));
  }

  return {
    step,
    plan: chosenPlan,
    bill,
    isRequestingBill,
    /**
     * True while a bill is being requested or a promo code is being checked, because the price can change then. "Back"
     * is disabled meanwhile, so that the user can't return to a bill with the old price.
     */
    isLoading: isRequestingBill || isTryingCode,
    applyCode,
    typedCode,
    setTypedCode: rememberTypedCode,
    startPayment,
    showPeriodStep,
    continueWithEmail,
    addDiscount,
    replaceBill,
    goBack: () => setStep(previousPurchaseStep(step, user, bill?.order)),
    showInvoiceStep: () => setStep('invoice'),
  };
}
