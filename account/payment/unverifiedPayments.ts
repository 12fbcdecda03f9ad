// Prevents double payments. A payment whose result is unknown may have succeeded. If the user begins a similar payment
// within a day, the client first checks the account. If the earlier payment has succeeded, the new one isn't sent.
// Payments for gifts can't be checked, because a gift never shows in the buyer's account.
import { getUser } from '~/foundation/api/userApi';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { HttpError } from '~/foundation/http/httpError';
import { pollUntilFound, SHORT_POLL } from '~/foundation/http/lostResponse';
import { localStore } from '~/foundation/native/storage';
import { translate } from '~/foundation/shell/language';
import { type AccountSnapshot, type Goods, isSameOrBetterBought } from './goods';
import type { Payment } from './paymentRecord';

const DAY_MS = 24 * 60 * 60 * 1000;
/** Limits how long a payment waits for the user's record. */
const MAX_USER_FETCH_MS = 10_000;

const storageKeyPrefixOf = (kind: Goods['kind']) => `${storageKeys.UNFINISHED_PAYMENT}_${kind}_`;
/**
 * Each package of requests has its own key, because the packages are different goods. All plans share one key, because
 * an account has only one plan.
 */
const storageKeyOf = (goods: Goods) => storageKeyPrefixOf(goods.kind) + (goods.kind === 'requests' ? goods.price : '');

/**
 * Stores the account as it was before a payment whose result is unknown, to find out later whether the payment
 * succeeded. Stores nothing for a gift.
 */
export function rememberUnverifiedPayment({ goods, buyer }: Payment): void {
  // A gift never shows in the buyer's account, so comparing the account before and after the payment would tell
  // nothing. The fields of this entry must keep their names, because browsers store them.
  if (goods.kind !== 'gift') localStore.setItem(storageKeyOf(goods), JSON.stringify({ buyer, since: Date.now() }));
}

/**
 * Looks for an unverified payment of the last day: for the same package of requests, or for any plan if `goods` is a
 * plan. Returns the account as it was before that payment, so that the caller can check whether it has changed since.
 */
export function findAccountBeforeUnverifiedPayment(goods: Goods): AccountSnapshot | undefined {
  const kept = localStore.readJson(storageKeyOf(goods)) as { buyer?: AccountSnapshot; since: number } | null;
  return kept?.buyer && Date.now() - kept.since < DAY_MS ? kept.buyer : undefined;
}

/**
 * Forgets the unverified payments for this kind of goods. Called after a payment has succeeded. Otherwise
 * `sendUnlessPaid` would find the goods of this payment in the account, and would not send the user's next payment.
 */
export function forgetUnverifiedPayments(kind: Goods['kind']): void {
  for (const key of localStore.keys()) if (key.startsWith(storageKeyPrefixOf(kind))) localStore.removeItem(key);
}

/**
 * Fetches the user's record, to check before a payment whether the goods are already paid. Resolves with undefined if
 * that fails or takes too long.
 */
export const fetchUserBeforePayment = () =>
  Promise.race([pollUntilFound(() => getUser(), SHORT_POLL), sleep(MAX_USER_FETCH_MS)]);

/**
 * Sends a payment, unless the account shows that an earlier, unverified payment has paid for the goods. In that case,
 * resolves with undefined, which means paid. Rejects without sending if the account must be checked, but can't be
 * loaded.
 */
export async function sendUnlessPaid(goods: Goods, send: () => Promise<unknown>): Promise<unknown> {
  const before = findAccountBeforeUnverifiedPayment(goods);
  if (before) {
    const now = await fetchUserBeforePayment();
    if (!now) throw new HttpError(400, { message: translate('common:error_payment_verification') });
    if (isSameOrBetterBought(goods, before, now)) return undefined;
  }
  return send();
}
