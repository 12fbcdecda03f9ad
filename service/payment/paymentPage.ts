// The demo payment page. It takes no money, and has a button that makes the bank refuse.
import type { Context } from 'hono';
import { html } from 'hono/html';
import { languageOf } from '../language';
import { showPage } from '../site/page';

/**
 * In each pair English comes first and Russian second, which `textsFor` relies on. `satisfies`
 * checks the pairs but keeps the exact keys, so a misspelt key fails to compile.
 */
const TEXTS = {
  title: ['Payment', 'Оплата'],
  practice: ['This is a practice payment: no money is taken.', 'Это учебная оплата: деньги не спишутся.'],
  card: ['Card number', 'Номер карты'],
  validity: ['Valid until', 'Срок действия'],
  code: ['Code', 'Код'],
  bank: ['Bank', 'Банк'],
  pay: ['Pay', 'Оплатить'],
  refuse: ['Play a refusal by the bank', 'Разыграть отказ банка'],
  refused: ['The bank refused the payment', 'Банк отклонил платёж'],
  nothingTaken: ['Nothing was taken from your account.', 'Деньги не списаны.'],
  again: ['Try again', 'Попробовать снова'],
  back: ['Back to Tavrin', 'Вернуться в Tavrin'],
  closed: ['This payment is closed', 'Этот платёж завершён'],
  closedWhy: ['It was paid before, or the service was started anew.', 'Он уже оплачен, или сервис был перезапущен.'],
} satisfies Record<string, [en: string, ru: string]>;

/**
 * Binds the request's language once, so that the pages need only pass a key. Languages other than
 * Russian get English.
 */
function textsFor(c: Context) {
  const place = languageOf(c) === 'ru' ? 1 : 0;
  return (key: keyof typeof TEXTS) => TEXTS[key][place];
}

/**
 * Made with `html` because Hono escapes plain strings that are inserted into a template, and the
 * tag would then appear as text.
 */
const STYLE = html`<style>
  .bill { margin-top: 24px; padding: 24px; border: 1px solid #8884; border-radius: 16px; }
  .bill h1 { margin: 0 0 4px; }
  .bill p { margin: 0 0 16px; opacity: 0.75; }
  .fields { display: grid; grid-template-columns: 1fr 1fr; gap: 12px; margin-bottom: 20px; }
  .fields label { display: grid; gap: 4px; font-size: 13px; }
  .fields label:first-child { grid-column: 1 / -1; }
  input { min-width: 0; padding: 10px 12px; border: 1px solid #8886; border-radius: 8px; background: #8881; color: inherit; font: inherit; font-size: 16px; }
  button { width: 100%; }
  button.quiet { margin-top: 8px; background: none; color: inherit; font-size: 14px; opacity: 0.75; }
</style>`;

/**
 * The input has no `name`, so the browser leaves it out of the submitted form. Only the clicked
 * button's `outcome` is sent.
 */
const field = (label: string, value: string) => html`<label>${label}<input value="${value}" readonly /></label>`;

/**
 * `price` is finished text with its currency sign, because the caller formats it for the language.
 */
interface Bill {
  price: string;
  /** The name of what the user pays for. */
  goods: string;
}

/** Shows the demo page on which the user pays. */
export function showPaymentForm(c: Context, { price, goods }: Bill) {
  const t = textsFor(c);
  // Any other method, or none, shows the card fields. The form has no `action`, so it posts to the
  // current address including this query, and the POST route reads the same method to decide what
  // to save.
  const isSbp = c.req.query('method') === 'sbp';
  return showPage(
    c,
    t('title'),
    html`${STYLE}
      <b>Tavrin</b>
      <form method="post" class="bill">
        <h1>${price}</h1>
        <p>${goods}</p>
        <div class="fields">
          ${
            isSbp
              ? field(t('bank'), 'Demo Bank')
              : [field(t('card'), '4242 4242 4242 4242'), field(t('validity'), '12 / 30'), field(t('code'), '•••')]
          }
        </div>
        <button name="outcome" value="paid">${t('pay')} ${price}</button>
        <button name="outcome" value="refused" class="quiet">${t('refuse')}</button>
      </form>
      <p><small>${t('practice')}</small></p>`,
  );
}

/** Shows that the bank has refused the payment. */
export function showRefusal(c: Context) {
  // The empty link of "Try again" opens the current address with GET, which shows the form again.
  // That works because a refusal leaves the payment unpaid.
  const t = textsFor(c);
  return showPage(
    c,
    t('refused'),
    html`<h1>${t('refused')}</h1>
      <p>${t('nothingTaken')}</p>
      <p><a href="">${t('again')}</a> · <a href="/chat">${t('back')}</a></p>`,
  );
}

/** Shows that this payment doesn't exist or is already paid. */
export function showClosedPayment(c: Context) {
  const t = textsFor(c);
  // Has to come before the page is built, since Hono applies the status to responses that the
  // context creates afterwards.
  c.status(404);
  return showPage(
    c,
    t('closed'),
    html`<h1>${t('closed')}</h1>
      <p>${t('closedWhy')}</p>
      <p><a href="/chat">${t('back')}</a></p>`,
  );
}
