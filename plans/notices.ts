// Which notices the header opens by itself, and for whom.
import type { UserRecord } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import type { AppType } from '~/foundation/shell/appType';

const REFERRAL_NOTICE_PREFIX = 'referral_modal_shown_';

export const referralNoticeKey = (user: UserRecord): string => REFERRAL_NOTICE_PREFIX + user.id;

/** Every second account is shown the plans on its own. */
const isShownPlans = (user: UserRecord): boolean => user.id !== 0 && user.id % 2 === 0 && !user.subscription;

export const isPriceListDue = (user: UserRecord, appType: AppType): boolean =>
  isShownPlans(user) && appType !== 'webapp';

let isPaymentBegun = false;

/** "Standard is yours for free" would read like the outcome of a payment: it waits for the next page. */
export function suppressFreeLimitNotice(): void {
  isPaymentBegun = true;
}

export const isFreeLimitNoticeDue = (user: UserRecord): boolean => isShownPlans(user) && !isPaymentBegun;

/** Came through a friend's link during the last day and still has the bonus. */
export function isNewReferralUser(user: UserRecord, now = new Date()): boolean {
  if (!user.createdAt || user.subscription?.isActive) return false;
  const aDayAgo = new Date(now);
  aDayAgo.setDate(aDayAgo.getDate() - 1);
  return new Date(user.createdAt) > aDayAgo && (user.extraRequestsCount ?? 0) > 0;
}

/** True once for a key in this browser. */
export function setFlagOnce(key: string, storage: Pick<Storage, 'getItem' | 'setItem'> = localStore): boolean {
  if (storage.getItem(key)) return false;
  storage.setItem(key, 'true');
  return true;
}

/** Whoever leaves somebody else's plan has none from then on, and is no newcomer for all that. */
export function skipGreetings({ id }: UserRecord): void {
  setFlagOnce(storageKeys.IS_PRICE_LIST_OFFERED);
  setFlagOnce(storageKeys.FREE_LIMIT_NOTICE_PREFIX + id);
}
