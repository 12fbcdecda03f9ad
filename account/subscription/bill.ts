// The service's bill for a plan, together with the user's choices. The payment step shows only this bill, so later
// clicks can't change what the user pays for.
import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { formatPlanPrice } from '~/foundation/format/money';
import type { PaymentDraft, PromoCodeDiscount, SubscriptionInitRequest } from '~/plans/paymentApi';
import type { Order } from './purchaseRules';

/** The service's bill for a plan, together with the user's choices. */
export interface Bill {
  order: Order;
  /** The account from before the dialog opened. Shows whether a plan was bought elsewhere since then. */
  buyer: UserRecord;
  /** The address that gets the receipt. */
  email: string;
  draft: PaymentDraft;
  /**
   * Set once the service has accepted a promo code. The user then pays `newPrice` instead of the full price. The
   * service stores the discount with the payment draft.
   */
  discount?: PromoCodeDiscount;
}

/** Returns the body of the HTTP request for a bill. */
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

/** Returns the price of a bill, or another amount in the same currency, as a text. */
export const formatBillPrice = ({ price, currency }: PaymentDraft, amount = price): string =>
  formatPlanPrice(amount, currency ?? (appConfig.IS_INTERNATIONAL ? 'EUR' : 'RUB'));
