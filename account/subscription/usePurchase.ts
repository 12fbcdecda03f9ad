// The way from a chosen plan to the bill that the service writes for it.
import { useState } from 'react';
import type { PlanKey, UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { HttpError } from '~/foundation/http/httpError';
import { trackGtagEvent, useAnalytics } from '~/foundation/shell/analytics';
import { toastFailure } from '~/foundation/ui/toasts';
import { type PaymentDraft, type PromoCodeDiscount, useSubscriptionInit } from '~/plans/paymentApi';
import { type Order, type PurchaseStep, stepAfterDraft, stepBefore } from './purchaseRules';

export interface Bill {
  order: Order;
  /** Receives the receipt. */
  email: string;
  draft: PaymentDraft;
  /** The service remembers it with the draft. */
  discount?: PromoCodeDiscount;
}

const receiptEmailOf = (user: UserRecord): string => user.email ?? appConfig.SUPPORT_EMAIL;

export function usePurchase(user: UserRecord, isGift: boolean) {
  const { trackAnalytics } = useAnalytics();
  const { mutate: requestDraft, isLoading } = useSubscriptionInit();
  const [step, setStep] = useState<PurchaseStep>('plans');
  const [plan, setPlan] = useState<PlanKey>();
  const [bill, setBill] = useState<Bill>();

  /** Without a bill the step stays where it is. */
  async function startPayment(order: Order, email = receiptEmailOf(user)) {
    const nextStep = stepAfterDraft(user, step);
    trackGtagEvent('choose', 'payment_flow', `subscription_${order.plan}`, 1);
    trackAnalytics(user.id, 'Choose Subscription Period', {
      subscription_type: order.plan,
      subscription_period_type: order.period,
    });
    setPlan(order.plan);
    const draft = await requestDraft({
      email,
      subscriptionType: order.plan,
      subscriptionPeriodType: order.period,
      purchaseType: order.purchaseType,
      paymentType: appConfig.IS_INTERNATIONAL ? 'STRIPE_BANK_CARD' : 'TINKOFF_BANK_CARD',
      purpose: isGift ? 'SUBSCRIPTION_GIFT' : 'SUBSCRIPTION',
    });
    if (draft instanceof HttpError || !draft?.paymentDraftId) {
      toastFailure(draft, 'common:error_payment_repeat');
      return;
    }
    setBill({ order, email, draft });
    setStep(nextStep);
  }

  function askPeriod(chosen: PlanKey) {
    setPlan(chosen);
    setStep('period');
  }

  /** A new address needs a new bill, the same one doesn't. */
  function sendReceiptTo(email: string) {
    if (!bill) return;
    if (email === bill.email) setStep('payment');
    else startPayment(bill.order, email);
  }

  function addDiscount(draft: PaymentDraft, discount: PromoCodeDiscount) {
    setBill((current) => (current?.draft === draft ? { ...current, discount } : current));
  }

  return {
    step,
    plan,
    bill,
    isLoading,
    startPayment,
    askPeriod,
    sendReceiptTo,
    addDiscount,
    goBack: () => setStep(stepBefore(step, user, bill?.order)),
    askInvoice: () => setStep('invoice'),
  };
}
