// Plans, request packages and assistant tokens. Nobody is charged: the payment page belongs to the stand-in too.
import { randomUUID } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { html } from 'hono/html';
import { z } from 'zod';
import { ServiceFailure } from './failure';
import { languageOf, requestsText } from './language';
import { showPage } from './page';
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
import { creditReferrerForPlan } from './referrals';
import { originOf, readBody } from './request';
import { requireSession } from './sessions';
import type { Account, ServiceEnv, ServiceState } from './state';
import type { PaidPeriod, PlanKey } from './types';

/**
 * `kind` decides what `settle` does. A plan and a gift carry the same fields, but a plan goes to
 * the buyer at once, while a gift becomes a code that any signed-in account can redeem.
 */
type Goods =
  | { kind: 'plan'; plan: PlanKey; period: PaidPeriod }
  | { kind: 'gift'; plan: PlanKey; period: PaidPeriod }
  | { kind: 'requests'; count: number }
  | { kind: 'tokens'; count: number };

/**
 * A draft until `isPaid` is set, which happens once and is never undone. `price` is in whole units
 * of `currency` and can still fall while the draft is unpaid, when a promo code is applied.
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
 * `payload` is what the client sends back to choose this card. The prefix `new_` matters: `pay`
 * sends such a choice to the payment page and settles any other at once.
 */
interface Card {
  text: string;
  payload: string;
}

/**
 * The keys must be upper case, because the promo code route converts the input to upper case
 * before the lookup.
 */
const PROMO_CODES = new Map([
  ['TAVRIN10', 10],
  ['TAVRIN30', 30],
]);

/**
 * The client chooses a package by its price, so two packages must not have the same price.
 */
const PACKAGES = [
  { price: 149, requestsCount: 250 },
  { price: 290, requestsCount: 500 },
  { price: 490, requestsCount: 1000 },
  { price: 990, requestsCount: 2500 },
  { price: 1790, requestsCount: 5000 },
  { price: 3290, requestsCount: 10_000 },
];

const paymentType = z.enum(['TINKOFF_BANK_CARD', 'TINKOFF_SBP', 'CRYPTO', 'STRIPE_BANK_CARD']);

function currencyOf(type: z.infer<typeof paymentType>): Currency {
  return type === 'STRIPE_BANK_CARD' ? 'EUR' : 'RUB';
}

/**
 * A purchase starts as a draft from `open`, and `settle` completes it, either directly through
 * `pay` with a saved card or when the payment page is submitted. Drafts, gift codes and saved
 * cards live in the memory of this one call, so they are gone after a restart.
 */
export function paymentRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const payments = new Map<string, Payment>();
  const gifts = new Map<string, { plan: PlanKey; period: PaidPeriod }>();
  // The key is the account object itself, so a lookup works only with the same object, not with a
  // copy of it.
  const savedCards = new WeakMap<Account, Card>();
  const routes = new Hono<ServiceEnv>();

  function cardsOf(c: Context<ServiceEnv>): Card[] {
    const saved = savedCards.get(c.var.account);
    const newCard = languageOf(c) === 'ru' ? 'Банковская карта' : 'Bank card';
    return [...(saved ? [saved] : []), { text: newCard, payload: 'new_card' }, { text: 'SBP', payload: 'new_sbp' }];
  }

  function open(account: Account, goods: Goods, price: number, currency: Currency): Payment {
    const payment = { id: randomUUID(), account, goods, price, currency, hasPromoCode: false, isPaid: false };
    payments.set(payment.id, payment);
    return payment;
  }

  // An unknown payment, a paid one and one of another account all give the same 404. The payment
  // page passes no account, so there the id alone selects the payment.
  function findUnpaid(id: string, account?: Account): Payment {
    const payment = payments.get(id);
    if (!payment || payment.isPaid || (account && payment.account !== account)) {
      throw new ServiceFailure(404, 'payment_unknown');
    }
    return payment;
  }

  /** Hands over what was bought; a gift gives the code to pass on. */
  function settle(payment: Payment): string | undefined {
    const { account, goods } = payment;
    // Marked before the goods are handed over. Nothing between `findUnpaid` and this line awaits,
    // so two simultaneous requests can't both settle the same payment.
    payment.isPaid = true;
    if (goods.kind === 'requests') account.user.extraRequestsCount += goods.count;
    else if (goods.kind === 'tokens') account.user.assistantToken += goods.count;
    else if (goods.kind === 'plan') {
      givePlan(account.user, goods.plan, goods.period);
      // The referrer's credit is based on the plan's request count, whatever period was bought.
      creditReferrerForPlan(state, account, PLANS[goods.plan].requests);
    } else {
      const code = randomUUID();
      // The code stays valid until someone redeems it, and it is the only key to the gift.
      gifts.set(code, goods);
      return code;
    }
  }

  const payPage = (c: Context, { id }: Payment) => `${originOf(c)}/api/pay/${id}`;

  /** A saved card pays at once, a new one on the payment page, whose address is the answer. */
  function pay(c: Context<ServiceEnv>, payment: Payment, payload: string) {
    // Only a card that `cardsOf` offers this account is accepted, so the saved card's payload is
    // refused until the account has a saved card.
    if (!cardsOf(c).some((card) => card.payload === payload)) throw new ServiceFailure(400, 'bad_request');
    // Nothing is handed over here. The payment stays unpaid until the form on the page is
    // submitted.
    if (payload.startsWith('new_')) return c.text(payPage(c, payment));
    const giftCode = settle(payment);
    return c.json(giftCode ? { token: giftCode } : {});
  }

  routes.post('/payment/subscription/price', async (c) => {
    const currency = currencyOf((await readBody(c, z.object({ paymentType }))).paymentType);
    // These are full monthly prices, without the discount of a longer period.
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
    email: z.string(),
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
    // An upgrade to the same plan or a lower one is refused: from premium, only zezir and business
    // pass. Without a present plan there is nothing to compare, so the check is skipped.
    if (body.purchaseType === 'UPGRADE' && current && !isHigherPlan(plan, current)) {
      throw new ServiceFailure(409, 'not_higher_plan');
    }
    const currency = currencyOf(body.paymentType);
    const kind = body.purpose === 'SUBSCRIPTION_GIFT' ? 'gift' : 'plan';
    const payment = open(account, { kind, plan, period }, priceOfPeriod(plan, period, currency), currency);
    // The end date comes from a temporary subscription that begins now. The real one is created in
    // `givePlan` and begins at the moment of payment.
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
    // This check comes before the draft is marked, so a mistyped code doesn't use up the draft's
    // single promo code.
    if (!discountPercent) throw new ServiceFailure(404, 'promo_unknown');
    if (payment.hasPromoCode) throw new ServiceFailure(409, 'promo_used');
    payment.hasPromoCode = true;
    // Changes the draft itself, so the payment page shows the reduced price. For example, 9504
    // with 10 percent off is 8553.6, which is rounded to 8554.
    payment.price = Math.round(payment.price * (1 - discountPercent / 100));
    return c.json({ newPrice: payment.price, discountPercent });
  });

  routes.post('/payment/subscription/complete', signedIn, async (c) => {
    const { payload, paymentDraftId } = await readBody(
      c,
      z.object({ payload: z.string(), paymentDraftId: z.string() }),
    );
    return pay(c, findUnpaid(paymentDraftId, c.var.account), payload);
  });

  routes.post('/payment/subscription/gift', signedIn, async (c) => {
    const { token } = await readBody(c, z.object({ token: z.string().trim() }));
    const gift = gifts.get(token);
    if (!gift) throw new ServiceFailure(404, 'gift_unknown');
    // Deleted in the same step as the lookup, without an await between them, so a code works only
    // once.
    gifts.delete(token);
    givePlan(c.var.account.user, gift.plan, gift.period);
    return c.json({});
  });

  routes.get('/payment/extra-requests', signedIn, (c) => c.json({ extraRequests: PACKAGES, cards: cardsOf(c) }));

  routes.post('/payment/extra-requests/init', signedIn, async (c) => {
    const body = await readBody(c, z.object({ email: z.string(), price: z.number(), payload: z.string() }));
    // The price from the client only selects a package. The amount and the number of requests come
    // from the table, and a price that isn't in it is refused.
    const chosen = PACKAGES.find(({ price }) => price === body.price);
    if (!chosen) throw new ServiceFailure(400, 'bad_request');
    const payment = open(c.var.account, { kind: 'requests', count: chosen.requestsCount }, chosen.price, 'RUB');
    return pay(c, payment, body.payload);
  });

  routes.post('/payment/assistant-subscription/init', signedIn, async (c) => {
    // `amount` can also arrive as a numeric string, because the schema converts it before it
    // checks the range.
    const body = await readBody(
      c,
      z.object({ email: z.string(), amount: z.coerce.number().min(500).max(100_000), paymentType }),
    );
    const { account } = c.var;
    // The coefficient is stored per user. With a coefficient of 1.5, an amount of 501 gives 751.5,
    // which is rounded to 752 tokens.
    const count = Math.round(body.amount * account.user.assistantTokenCoefficient);
    // Tokens are always paid for on the payment page, even if the account has a saved card. Both
    // addresses in the answer lead to the same page.
    const address = payPage(c, open(account, { kind: 'tokens', count }, body.amount, currencyOf(body.paymentType)));
    return c.json({ paymentUrl: address, paymentUrlSbp: address });
  });

  // These routes open no payment. They only check that the account has a Telegram id.
  for (const path of ['/payment/offer', '/payment/offer/extra-request']) {
    routes.post(path, signedIn, (c) => {
      if (!c.var.account.user.telegramId) throw new ServiceFailure(409, 'no_telegram');
      return c.json({});
    });
  }

  routes.get('/pay/:id', (c) => {
    const payment = findUnpaid(c.req.param('id'));
    const language = languageOf(c);
    const isRussian = language === 'ru';
    const { goods } = payment;
    // Plans and gifts have a `plan` field and take their request count from the plan table, while
    // packages and tokens carry their own count.
    const count = 'plan' in goods ? PLANS[goods.plan].requests : goods.count;
    const price = new Intl.NumberFormat(language, { style: 'currency', currency: payment.currency }).format(
      payment.price,
    );
    const title = isRussian ? 'Оплата' : 'Payment';
    return showPage(
      c,
      title,
      html`<h1>${price}</h1>
        <p>${goods.kind === 'tokens' ? `${count} tokens` : requestsText(language, count)}</p>
        <p>${isRussian ? 'Это учебная оплата: деньги не спишутся.' : 'This is a practice payment: no money is taken.'}</p>
        <form method="post"><button>${isRussian ? 'Оплатить' : 'Pay'}</button></form>`,
    );
  });

  routes.post('/pay/:id', (c) => {
    const payment = findUnpaid(c.req.param('id'));
    // Saved for the account that opened the payment. From now on `cardsOf` lists this card first,
    // and choosing it makes `pay` settle without the page.
    savedCards.set(payment.account, { text: '•••• 4242', payload: 'card_4242' });
    const giftCode = settle(payment);
    // Only a gift yields a code. For other goods, status 303 makes the browser load the profile
    // with GET, so reloading it doesn't submit the payment again.
    if (!giftCode) return c.redirect('/profile?tab=subscribe', 303);
    const isRussian = languageOf(c) === 'ru';
    return showPage(
      c,
      isRussian ? 'Подарочный код' : 'Gift code',
      html`<h1>${isRussian ? 'Подарочный код' : 'Gift code'}</h1>
        <p><code>${giftCode}</code></p>
        <p><a href="/profile?tab=subscribe">${isRussian ? 'Вернуться в профиль' : 'Back to the profile'}</a></p>`,
    );
  });

  return routes;
}
