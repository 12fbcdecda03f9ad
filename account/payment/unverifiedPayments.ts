// A payment that nobody could verify may have gone through all the same. The user may buy again, but for a day nothing is
// charged a second time before the account has been compared with what it was before the first.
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
const MAX_USER_FETCH_MS = 10_000;

const storageKeyPrefixOf = (kind: Goods['kind']) => `${storageKeys.UNFINISHED_PAYMENT}_${kind}_`;
/** Another package is something else. Of plans an account has one. */
const storageKeyOf = (goods: Goods) => storageKeyPrefixOf(goods.kind) + (goods.kind === 'requests' ? goods.price : '');

export function rememberUnverifiedPayment({ goods, buyer }: Payment): void {
  // No account tells of a gift.
  if (goods.kind !== 'gift') localStore.setItem(storageKeyOf(goods), JSON.stringify({ buyer, since: Date.now() }));
}

/** As it was before the first payment. */
export function findAccountBeforeUnverifiedPayment(goods: Goods): AccountSnapshot | undefined {
  const kept = localStore.readJson(storageKeyOf(goods)) as { buyer?: AccountSnapshot; since: number } | null;
  return kept?.buyer && Date.now() - kept.since < DAY_MS ? kept.buyer : undefined;
}

/** Something like it is paid, and the account shows that from now on. */
export function forgetUnverifiedPayments(kind: Goods['kind']): void {
  for (const key of localStore.keys()) if (key.startsWith(storageKeyPrefixOf(kind))) localStore.removeItem(key);
}

/** Nothing when the account can't be looked at. */
export const fetchUserBeforePayment = () =>
  Promise.race([pollUntilFound(() => getUser(), SHORT_POLL), sleep(MAX_USER_FETCH_MS)]);

/** Resolves with nothing, as for what is paid, when the same has been paid before. */
export async function sendUnlessPaid(goods: Goods, send: () => Promise<unknown>): Promise<unknown> {
  const before = findAccountBeforeUnverifiedPayment(goods);
  if (before) {
    const now = await fetchUserBeforePayment();
    if (!now) throw new HttpError(400, { message: translate('common:error_payment_verification') });
    if (isSameOrBetterBought(goods, before, now)) return undefined;
  }
  return send();
}
