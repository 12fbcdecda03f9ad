// What the service wants for a plan, and what it was asked for: the payment shows this, whatever was pressed since.
import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { formatPlanPrice } from '~/foundation/format/money';
import type { PaymentDraft, PromoCodeDiscount, SubscriptionInitRequest } from '~/plans/paymentApi';
import type { Order } from './purchaseRules';

export interface Bill {
  order: Order;
  /** As the account was when the plan was chosen: what comes after that, such as a new bill, keeps it. */
  buyer: UserRecord;
  /** Receives the receipt. */
  email: string;
  draft: PaymentDraft;
  /** The service remembers it with the draft. */
  discount?: PromoCodeDiscount;
}

export const billRequestOf = (
  { plan, period, purchaseType, isGift }: Order,
  email: string,
): SubscriptionInitRequest => ({
  email,
  subscriptionType: plan,
  subscriptionPeriodType: period,
  purchaseType,
  paymentType: appConfig.IS_INTERNATIONAL ? 'STRIPE_BANK_CARD' : 'TINKOFF_BANK_CARD',
  purpose: isGift ? 'SUBSCRIPTION_GIFT' : 'SUBSCRIPTION',
});

export const formatBillPrice = ({ price, currency }: PaymentDraft, amount = price): string =>
  formatPlanPrice(amount, currency ?? (appConfig.IS_INTERNATIONAL ? 'EUR' : 'RUB'));
