// A payment that nobody could verify may have gone through all the same. The user may buy again, but for a day nothing is
// charged a second time before the account has been compared with what it was before the first.
import { getUser } from '~/foundation/api/userApi';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { HttpError } from '~/foundation/http/httpError';
import { lookFor, SHORT_LOOK } from '~/foundation/http/lookFor';
import { localStore } from '~/foundation/native/storage';
import { translate } from '~/foundation/shell/language';
import { type Account, type Goods, isCovered } from './goods';
import type { Payment } from './paymentRecord';

const DAY_MS = 24 * 60 * 60 * 1000;
const LONGEST_LOOK_MS = 10_000;

const prefixOf = (kind: Goods['kind']) => `${storageKeys.UNFINISHED_PAYMENT}_${kind}_`;
/** Another package is something else. Of plans an account has one. */
const keyOf = (goods: Goods) => prefixOf(goods.kind) + (goods.kind === 'requests' ? goods.price : '');

export function doubt({ goods, buyer }: Payment): void {
  // No account tells of a gift.
  if (goods.kind !== 'gift') localStore.setItem(keyOf(goods), JSON.stringify({ buyer, since: Date.now() }));
}

/** As it was before the first payment. */
export function accountInDoubt(goods: Goods): Account | undefined {
  const kept = localStore.readJson(keyOf(goods)) as { buyer?: Account; since: number } | null;
  return kept?.buyer && Date.now() - kept.since < DAY_MS ? kept.buyer : undefined;
}

/** Something like it is paid, and the account shows that from now on. */
export function endDoubts(kind: Goods['kind']): void {
  for (const key of localStore.keys()) if (key.startsWith(prefixOf(kind))) localStore.removeItem(key);
}

/** Nothing when the account can't be looked at. */
export const lookBeforePayment = () => Promise.race([lookFor(() => getUser(), SHORT_LOOK), sleep(LONGEST_LOOK_MS)]);

/** Resolves with nothing, as for what is paid, when the same has been paid before. */
export async function sendUnlessPaid(goods: Goods, send: () => Promise<unknown>): Promise<unknown> {
  const before = accountInDoubt(goods);
  if (before) {
    const now = await lookBeforePayment();
    if (!now) throw new HttpError(400, { message: translate('common:error_payment_verification') });
    if (isCovered(goods, before, now)) return undefined;
  }
  return send();
}
