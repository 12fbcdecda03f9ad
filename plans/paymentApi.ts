// The requests for the prices and payments of plans, packages of requests and assistant tokens.
import type {
  ExtraRequestsOffer,
  PaymentCard,
  PeriodKey,
  PlanKey,
  PurchaseType,
  Tariff,
  WebPrices,
} from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { httpClient } from '~/foundation/http/httpClient';
import { useApiRequest } from '~/foundation/http/useApiRequest';

const isInternational = appConfig.IS_INTERNATIONAL;

/** The currencies of payments. */
export const Currency = { RUB: 'RUB', EUR: 'EUR', BTC: 'BTC' } as const;
export type Currency = keyof typeof Currency;

/** The ways to pay: by bank card, bank transfer or cryptocurrency. */
export const PaymentType = {
  TINKOFF_BANK_CARD: 'TINKOFF_BANK_CARD',
  TINKOFF_SBP: 'TINKOFF_SBP',
  CRYPTO: 'CRYPTO',
  STRIPE_BANK_CARD: 'STRIPE_BANK_CARD',
} as const;
export type PaymentType = keyof typeof PaymentType;

// Prices

/** Loads the monthly prices of all plans. */
export const getSubscriptionPrice = (request: { paymentType: PaymentType }) =>
  httpClient.postData<WebPrices>('/payment/subscription/price', request);

/**
 * Loads the service's list of tariffs. No screen uses this list: the plans are shown with the prices of
 * `getSubscriptionPrice`. `origin` is 1 for the international market, and 0 for the domestic one.
 */
export const getSubscriptionTariff = ({ origin }: { origin: 0 | 1 }) =>
  httpClient.getData<Tariff[]>(`/payment/subscription/tariff?origin=${origin}`);

// Buying a plan: first a draft of the payment, then a promo code if the user has one, then the payment

export interface SubscriptionInitRequest {
  /** The e-mail address to which the receipt is sent. */
  email: string;
  subscriptionType: PlanKey;
  subscriptionPeriodType: PeriodKey;
  purchaseType: PurchaseType;
  paymentType: PaymentType;
  purpose: 'SUBSCRIPTION' | 'SUBSCRIPTION_GIFT';
}

/** A payment for a plan that the service has prepared, but the user hasn't made yet. */
export interface PaymentDraft {
  paymentDraftId: string | number;
  price: number;
  currency: Currency;
  subscriptionEndsDate?: string;
  /** Days between recurring charges. */
  period?: number;
  limitMessagesCount: number;
  cards: PaymentCard[];
}

const initSubscription = (request: SubscriptionInitRequest) =>
  httpClient.postData<PaymentDraft>('/payment/subscription/init', request);
/** Returns a function that prepares the payment for a plan, and the state of its request. */
export const useSubscriptionInit = () => useApiRequest(initSubscription);

/** The price of a plan after a promo code was applied. */
export interface PromoCodeDiscount {
  newPrice: number;
  discountPercent: number;
}

const applyPromoCode = (request: { paymentDraftId: PaymentDraft['paymentDraftId']; promocode: string }) =>
  httpClient.postData<PromoCodeDiscount>('/payment/subscription/promocode', request);
/** Returns a function that applies a promo code to a prepared payment, and the state of its request. */
export const usePromoCode = () => useApiRequest(applyPromoCode);

/**
 * The response when the user pays for a plan. A string is the URL of the payment page, and nothing is paid yet. An
 * object with `token` means that a gift is paid, and `token` is the code that activates it. Any other response means
 * that the plan is paid.
 */
export type PaymentCompleteResult = string | { token?: string } | null;

/** Starts the payment for a plan. The response tells whether the plan is paid, or where the user must still pay. */
export const completeSubscription = (request: { payload: string; paymentDraftId: PaymentDraft['paymentDraftId'] }) =>
  httpClient.postData<PaymentCompleteResult>('/payment/subscription/complete', request);

const activateGift = (token: string) => httpClient.postData<unknown>('/payment/subscription/gift', { token });
/** Returns a function that activates a plan with the code of a gift, and the state of its request. */
export const useGiftActivation = () => useApiRequest(activateGift);

// Assistant tokens

/** The URLs of two payment pages. On the first, the user pays by card, and on the second by bank transfer (SBP). */
export interface AssistantTokenPayment {
  paymentUrl: string;
  paymentUrlSbp: string;
}

/** Prepares the payment for assistant tokens. Resolves with the addresses of the pages on which the user can pay. */
export const initAssistantTokens = (request: { email: string; amount: number; paymentType: PaymentType }) =>
  httpClient.postData<AssistantTokenPayment>('/payment/assistant-subscription/init', request);

// Packages of requests

const getExtraRequestsOffer = () => httpClient.getData<ExtraRequestsOffer>('/payment/extra-requests');
/**
 * Returns a function that loads the packages of requests on sale and the user's saved cards, and the state of its
 * request.
 */
export const useExtraRequestsOffer = () => useApiRequest(getExtraRequestsOffer);

/**
 * Buys a package of requests. If the result is a string, it is the address of the page on which the user must pay. Any
 * other result means that the package is paid.
 */
export const initExtraRequests = ({ email, price, payload }: { email: string; price: number; payload: string }) =>
  httpClient.postData<unknown>('/payment/extra-requests/init', { email, price, payload });

// Offers that the Telegram bot sends to the user's chat

/** Lets the bot offer a plan, for the user or as a gift. */
export const sendPaymentOffer = (isGift?: boolean) =>
  httpClient.postData<unknown>('/payment/offer', { isGift, isInternational });

/** Lets the bot offer a package of requests. */
export const sendExtraRequestOffer = () =>
  httpClient.postData<unknown>('/payment/offer/extra-request', { isInternational });

// Statistics

const reportStatEvent = ({ event = 'subscription.web.view' }: { event?: string } = {}) =>
  httpClient.postData<unknown>('/stat-event', { event });
/**
 * Returns a function that reports an event to our own service, and the state of its request. Without an event, the
 * function reports that the price list was opened.
 */
export const useStatEvent = () => useApiRequest(reportStatEvent);
