// Sells plans, packages of requests and assistant tokens. No money is taken, because the payment page is only a demo.
import { randomUUID } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { z } from 'zod';
import { creditReferrerForPlan } from '../account/referrals';
import { requireSession } from '../account/sessions';
import { ServiceFailure } from '../failure';
import { languageOf, productText, requestsText } from '../language';
import { originOf, readBody } from '../request';
import type { Account, ServiceEnv, ServiceState } from '../state';
import type { PaidPeriod, PlanKey } from '../types';
import { bankCardNameIn } from './bankCard';
import { showClosedPayment, showPaymentForm, showRefusal } from './paymentPage';
import {
  type Currency,
  createSubscription,
  endOfSubscription,
  givePlan,
  isHigherPlan,
  PERIOD_KEYS,
  PERIODS,
  PLAN_KEYS,
  PLANS,
  priceOfPeriod,
} from './plans';

/**
 * `plan` and `gift` hold the same fields but end differently in `completePayment`: a plan goes to
 * the buyer's account, a gift becomes a code.
 */
type Goods =
  | { kind: 'plan'; plan: PlanKey; period: PaidPeriod }
  | { kind: 'gift'; plan: PlanKey; period: PaidPeriod }
  | { kind: 'requests'; count: number }
  | { kind: 'tokens'; count: number };

/**
 * `price` is what the buyer owes now, so a promo code lowers it. `account` is the live account
 * object, which `completePayment` changes and `findUnpaid` compares by identity.
 */
interface Payment {
  id: string;
  account: Account;
  goods: Goods;
  price: number;
  currency: Currency;
  hasPromoCode: boolean;
  isPaid: boolean;
}

/**
 * The client shows `text` and sends `payload` back. A payload that starts with `new_` leads to the
 * payment page, and others pay at once.
 */
interface Card {
  text: string;
  payload: string;
}

/**
 * Maps each code to its discount in percent. The keys must be in capitals, because the route
 * converts the input to capitals before the lookup.
 */
const PROMO_CODES = new Map([
  ['TAVRIN10', 10],
  ['TAVRIN30', 30],
]);

/** After a payment by card or SBP, the service saves this card or SBP account, and offers it for the next payments. */
const SAVED_CARDS: Record<'card' | 'sbp', Card> = {
  card: { text: '•••• 4242', payload: 'card_4242' },
  sbp: { text: 'SBP · Demo Bank', payload: 'sbp_demo_bank' },
};

/**
 * The client orders a package by its price, so no two packages may have the same price. The prices
 * are in roubles.
 */
const PACKAGES = [
  { price: 149, requestsCount: 250 },
  { price: 290, requestsCount: 500 },
  { price: 490, requestsCount: 1000 },
  { price: 990, requestsCount: 2500 },
  { price: 1790, requestsCount: 5000 },
  { price: 3290, requestsCount: 10_000 },
];

/** Required, because each payment needs a receipt. */
const receiptEmail = z.string().min(1);

const paymentType = z.enum(['TINKOFF_BANK_CARD', 'TINKOFF_SBP', 'CRYPTO', 'STRIPE_BANK_CARD']);

function currencyOf(type: z.infer<typeof paymentType>): Currency {
  return type === 'STRIPE_BANK_CARD' ? 'EUR' : 'RUB';
}

/** Returns the routes that sell plans, extra requests and assistant tokens. */
export function paymentRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  // Paid payments stay in the map, so `isPaid` tells whether a payment is closed.
  const payments = new Map<string, Payment>();
  // Holds the gifts that nobody has redeemed yet, by code. Redeeming one removes it, so each code
  // works once.
  const gifts = new Map<string, { plan: PlanKey; period: PaidPeriod }>();
  // Keyed by the account object, and weak, so that this map alone doesn't keep an account in
  // memory.
  const savedCards = new WeakMap<Account, Set<Card>>();
  const routes = new Hono<ServiceEnv>();

  // Saved cards come first, then the two ways to pay anew. `pay` accepts exactly the payloads of
  // this list, so a new kind of card must be added here to be usable. Needs the account that
  // `signedIn` provides.
  function cardsOf(c: Context<ServiceEnv>): Card[] {
    const saved = savedCards.get(c.var.account) ?? [];
    const newCard = bankCardNameIn(languageOf(c));
    return [...saved, { text: newCard, payload: 'new_card' }, { text: 'SBP', payload: 'new_sbp' }];
  }

  function createPayment(account: Account, goods: Goods, price: number, currency: Currency): Payment {
    const payment = { id: randomUUID(), account, goods, price, currency, hasPromoCode: false, isPaid: false };
    payments.set(payment.id, payment);
    return payment;
  }

  // An unknown id, a paid payment and another account's payment all give the same 404, so the
  // response doesn't reveal which case it was.
  function findUnpaid(id: string, account: Account): Payment {
    const payment = payments.get(id);
    if (!payment || payment.isPaid || payment.account !== account) {
      throw new ServiceFailure(404, 'payment_unknown');
    }
    return payment;
  }

  /** Adds the goods to the account. For a gift, returns the code that the buyer gives to another person. */
  function completePayment(payment: Payment): string | undefined {
    const { account, goods } = payment;
    // From here on, `findUnpaid` and the payment page treat the payment as closed. Callers must
    // check `isPaid` first, because this function adds the goods each time it runs.
    payment.isPaid = true;
    if (goods.kind === 'requests') account.user.extraRequestsCount += goods.count;
    else if (goods.kind === 'tokens') account.user.assistantToken += goods.count;
    else if (goods.kind === 'plan') {
      givePlan(account.user, goods.plan, goods.period);
      // Only a plan bought for oneself credits the referrer. Neither buying nor redeeming a gift
      // does.
      creditReferrerForPlan(state, account, PLANS[goods.plan].requests);
    } else {
      // The buyer's own account stays unchanged. The plan starts when someone sends this code to
      // the gift route.
      const code = randomUUID();
      gifts.set(code, goods);
      return code;
    }
  }

  // The page reads `method` twice: to choose the fields it shows, and after payment to choose
  // which card is saved.
  const paymentPageAddress = (c: Context, { id }: Payment, method: 'card' | 'sbp') =>
    `${originOf(c)}/api/pay/${id}?method=${method}`;

  /** Pays at once with a saved card or SBP account. For a new one, responds with the address of the payment page. */
  function pay(c: Context<ServiceEnv>, payment: Payment, payload: string) {
    // Rejects payloads that this account wasn't offered. For example, `card_4242` gives 400 until
    // the account has paid by card on the payment page.
    if (!cardsOf(c).some((card) => card.payload === payload)) throw new ServiceFailure(400, 'bad_request');
    // The payment stays unpaid here, and the page completes it later. The response is the bare
    // address as text, whereas a saved card gets JSON.
    if (payload.startsWith('new_')) {
      return c.text(paymentPageAddress(c, payment, payload === 'new_sbp' ? 'sbp' : 'card'));
    }
    const giftCode = completePayment(payment);
    return c.json(giftCode ? { token: giftCode } : {});
  }

  routes.post('/payment/subscription/price', async (c) => {
    const currency = currencyOf((await readBody(c, z.object({ paymentType }))).paymentType);
    const prices = PLAN_KEYS.map((plan) => [plan, { price: PLANS[plan].monthlyPrice[currency] }]);
    return c.json(Object.fromEntries(prices));
  });

  routes.get('/payment/subscription/tariff', (c) => {
    const currency: Currency = c.req.query('origin') === '1' ? 'EUR' : 'RUB';
    return c.json(
      PLAN_KEYS.map((plan) => ({
        type: plan,
        price: PLANS[plan].monthlyPrice[currency],
        currency,
        requestsCount: PLANS[plan].requests,
        contextLength: PLANS[plan].messageLength,
      })),
    );
  });

  const draftBody = z.object({
    email: receiptEmail,
    subscriptionType: z.enum(PLAN_KEYS),
    subscriptionPeriodType: z.enum(PERIOD_KEYS),
    purchaseType: z.enum(['NEW', 'UPGRADE']),
    paymentType,
    purpose: z.enum(['SUBSCRIPTION', 'SUBSCRIPTION_GIFT']),
  });

  routes.post('/payment/subscription/init', signedIn, async (c) => {
    const body = await readBody(c, draftBody);
    const { account } = c.var;
    const { subscriptionType: plan, subscriptionPeriodType: period } = body;
    const current = account.user.subscription?.type;
    // An upgrade must lead to a higher plan than the current one. Without a subscription there is
    // nothing to compare, so the order goes through.
    if (body.purchaseType === 'UPGRADE' && current && !isHigherPlan(plan, current)) {
      throw new ServiceFailure(409, 'not_higher_plan');
    }
    const currency = currencyOf(body.paymentType);
    const kind = body.purpose === 'SUBSCRIPTION_GIFT' ? 'gift' : 'plan';
    // The price comes from the plan tables, never from the request. The promo code route may lower
    // it before the payment is completed.
    const payment = createPayment(account, { kind, plan, period }, priceOfPeriod(plan, period, currency), currency);
    // The subscription created here serves only to compute the end date for display. The account
    // gets its plan in `completePayment`.
    return c.json({
      paymentDraftId: payment.id,
      price: payment.price,
      currency,
      subscriptionEndsDate: endOfSubscription(createSubscription(plan, period, account.user.id)).toISOString(),
      period: PERIODS[period].days,
      limitMessagesCount: PLANS[plan].requests,
      cards: cardsOf(c),
    });
  });

  routes.post('/payment/subscription/promocode', signedIn, async (c) => {
    const body = await readBody(
      c,
      z.object({ paymentDraftId: z.string(), promocode: z.string().trim().toUpperCase() }),
    );
    const payment = findUnpaid(body.paymentDraftId, c.var.account);
    const discountPercent = PROMO_CODES.get(body.promocode);
    // A wrong code is refused before `hasPromoCode` is set, so a typing error doesn't use up the
    // payment's one discount.
    if (!discountPercent) throw new ServiceFailure(404, 'promo_unknown');
    if (payment.hasPromoCode) throw new ServiceFailure(409, 'promo_used');
    payment.hasPromoCode = true;
    // Rounds to a whole currency unit: 999 with 30 percent off is 699.3, which becomes 699.
    payment.price = Math.round(payment.price * (1 - discountPercent / 100));
    return c.json({ newPrice: payment.price, discountPercent });
  });

  routes.post('/payment/subscription/complete', signedIn, async (c) => {
    const { payload, paymentDraftId } = await readBody(
      c,
      z.object({ payload: z.string(), paymentDraftId: z.string() }),
    );
    // The payment is looked up after the body has been read, and `pay` runs without waiting, so no
    // other request can complete the payment in between.
    return pay(c, findUnpaid(paymentDraftId, c.var.account), payload);
  });

  routes.post('/payment/subscription/gift', signedIn, async (c) => {
    const { token } = await readBody(c, z.object({ token: z.string().trim() }));
    const gift = gifts.get(token);
    if (!gift) throw new ServiceFailure(404, 'gift_unknown');
    // Nothing is awaited between the lookup and this removal, so of two simultaneous requests with
    // the same code only one gets the plan.
    gifts.delete(token);
    givePlan(c.var.account.user, gift.plan, gift.period);
    return c.json({});
  });

  routes.get('/payment/extra-requests', signedIn, (c) => c.json({ extraRequests: PACKAGES, cards: cardsOf(c) }));

  routes.post('/payment/extra-requests/init', signedIn, async (c) => {
    const body = await readBody(c, z.object({ email: receiptEmail, price: z.number(), payload: z.string() }));
    // The price serves as the package's key and must match exactly: 149 buys 250 requests, while
    // 200 matches nothing and gives 400. The count comes from the table.
    const chosen = PACKAGES.find(({ price }) => price === body.price);
    if (!chosen) throw new ServiceFailure(400, 'bad_request');
    const payment = createPayment(
      c.var.account,
      { kind: 'requests', count: chosen.requestsCount },
      chosen.price,
      'RUB',
    );
    return pay(c, payment, body.payload);
  });

  routes.post('/payment/assistant-subscription/init', signedIn, async (c) => {
    // `coerce` also accepts the amount as text, such as "500". Both limits are themselves allowed.
    const body = await readBody(
      c,
      z.object({ email: receiptEmail, amount: z.coerce.number().min(500).max(100_000), paymentType }),
    );
    const { account } = c.var;
    // The amount paid is converted to tokens and rounded to a whole number. With a coefficient of
    // 1.5, an amount of 501 would give 751.5, so 752 tokens.
    const count = Math.round(body.amount * account.user.assistantTokenCoefficient);
    const payment = createPayment(account, { kind: 'tokens', count }, body.amount, currencyOf(body.paymentType));
    // Both addresses belong to the same payment, so paying at one also closes the other.
    return c.json({
      paymentUrl: paymentPageAddress(c, payment, 'card'),
      paymentUrlSbp: paymentPageAddress(c, payment, 'sbp'),
    });
  });

  for (const path of ['/payment/offer', '/payment/offer/extra-request']) {
    routes.post(path, signedIn, (c) => {
      if (!c.var.account.user.telegramId) throw new ServiceFailure(409, 'no_telegram');
      return c.json({});
    });
  }

  // Rounds only the displayed text, and the payment keeps its exact price. `as const` keeps the
  // literal types that the options of `Intl.NumberFormat` require.
  function formatPrice(language: string, price: number, currency: Currency): string {
    const style = { style: 'currency', currency, currencyDisplay: 'narrowSymbol', maximumFractionDigits: 0 } as const;
    return new Intl.NumberFormat(language, style).format(price);
  }

  function goodsText(language: string, goods: Goods): string {
    if (goods.kind === 'tokens') return `${goods.count} tokens`;
    if (goods.kind === 'requests') return requestsText(language, goods.count);
    // The product's texts name this plan under the key `pro`, so only the lookup changes, not the
    // plan itself.
    const plan = goods.plan === 'zezir' ? 'pro' : goods.plan;
    return `${productText(language, 'common', plan)} · ${productText(language, 'common', PERIODS[goods.period].label)}`;
  }

  routes.get('/pay/:id', (c) => {
    const payment = payments.get(c.req.param('id'));
    if (!payment || payment.isPaid) return showClosedPayment(c);
    const language = languageOf(c);
    const { price, currency, goods } = payment;
    return showPaymentForm(c, {
      price: formatPrice(language, price, currency),
      goods: goodsText(language, goods),
    });
  });

  routes.post('/pay/:id', async (c) => {
    const payment = payments.get(c.req.param('id'));
    if (!payment || payment.isPaid) return showClosedPayment(c);
    // Returns before anything is saved or marked, so after a refusal the buyer can open the same
    // payment again.
    if ((await c.req.parseBody()).outcome === 'refused') return showRefusal(c);
    // The account comes from the payment, because this route runs without `signedIn` and has no
    // account in its context.
    const saved = savedCards.get(payment.account) ?? new Set();
    // The set receives the shared objects of `SAVED_CARDS`, so paying twice by card still leaves
    // one saved card.
    savedCards.set(payment.account, saved.add(SAVED_CARDS[c.req.query('method') === 'sbp' ? 'sbp' : 'card']));
    // The redirect below uses status 303, which makes the browser continue with GET, so reloading
    // the next page doesn't post the payment again.
    const giftCode = completePayment(payment);
    // The chat page shows the gift's code to the buyer.
    return c.redirect(giftCode ? `/chat?promocode=${giftCode}` : '/profile?tab=subscribe', 303);
  });

  return routes;
}
