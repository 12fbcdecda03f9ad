// The way from a chosen plan to the bill that the service writes for it.
import { useState } from 'react';
import { hasNewOrExtendedPlan } from '~/account/payment/goods';
import { receiptEmailOf } from '~/account/payment/receiptEmail';
import type { PlanKey, UserRecord } from '~/foundation/api/types';
import { HttpError } from '~/foundation/http/httpError';
import { trackGtagEvent, useAnalytics } from '~/foundation/shell/analytics/analytics';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { type PaymentDraft, type PromoCodeDiscount, usePromoCode, useSubscriptionInit } from '~/plans/paymentApi';
import { type Bill, billRequestOf } from './bill';
import { type Order, type PurchaseStep, previousPurchaseStep, stepAfterDraft } from './purchaseRules';

/** The last one to be typed: it isn't lost with the dialog when a payment fails. Whoever gets a plan is done with it. */
let lastTypedCode: { typed: string; buyer: UserRecord } | undefined;

export function usePurchase(user: UserRecord) {
  const { trackAnalytics } = useAnalytics();
  const { mutate: requestDraft, isLoading: isWriting } = useSubscriptionInit();
  const { mutate: applyCode, isLoading: isTryingCode } = usePromoCode();
  const [step, setStep] = useState<PurchaseStep>('plans');
  /** With the account as it was then. */
  const [chosen, setChosen] = useState<{ plan: PlanKey; buyer: UserRecord }>();
  const [bill, setBill] = useState<Bill>();
  /** Both as they were typed, for whatever plan is chosen next. */
  const [receiptEmail, setReceiptEmail] = useState<string>();
  const [typedCode, setTypedCode] = useState(() =>
    lastTypedCode && !hasNewOrExtendedPlan(lastTypedCode.buyer, user) ? lastTypedCode.typed : '',
  );

  /** Without a bill the step stays where it is. */
  async function startPayment(order: Order, email = receiptEmail ?? receiptEmailOf(user)) {
    const buyer = (step !== 'plans' && chosen?.buyer) || user;
    const nextStep = stepAfterDraft(user, step);
    trackGtagEvent('choose', 'payment_flow', `subscription_${order.plan}`, 1);
    trackAnalytics(user.id, 'Choose Subscription Period', {
      subscription_type: order.plan,
      subscription_period_type: order.period,
    });
    setChosen({ plan: order.plan, buyer });
    const draft = await requestDraft(billRequestOf(order, email));
    if (draft instanceof HttpError || !draft?.paymentDraftId) {
      toastFailure(draft, 'common:error_payment_repeat');
      return;
    }
    setBill({ order, buyer, email, draft });
    setStep(nextStep);
  }

  function showPeriodStep(plan: PlanKey) {
    setChosen({ plan, buyer: user });
    setStep('period');
  }

  /** A new address needs a new bill, the same one doesn't. */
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

  /** For want of an answer nobody knows what the bill has come to: another one says what is paid. */
  async function replaceBill() {
    if (!bill) return;
    const draft = await requestDraft(billRequestOf(bill.order, bill.email));
    if (draft instanceof HttpError || !draft?.paymentDraftId) setStep('plans');
    // The answer may have been lost so late that another plan stands there by now.
    else setBill((current) => (current === bill ? { ...bill, draft, discount: undefined } : current));
  }

  return {
    step,
    plan: chosen?.plan,
    bill,
    /** Nobody goes back from a price that is about to change: he would meet it again as it was. */
    isLoading: isWriting || isTryingCode,
    applyCode,
    typedCode,
    setTypedCode: rememberTypedCode,
    startPayment,
    showPeriodStep: showPeriodStep,
    continueWithEmail: continueWithEmail,
    addDiscount,
    replaceBill: replaceBill,
    goBack: () => setStep(previousPurchaseStep(step, user, bill?.order)),
    showInvoiceStep: () => setStep('invoice'),
  };
}
