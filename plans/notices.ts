// Decides which users see the dialogs that the header opens automatically.
import type { UserRecord } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import type { AppType } from '~/foundation/shell/appType';

const REFERRAL_NOTICE_PREFIX = 'referral_modal_shown_';

/** Returns the storage key which records that this user has seen the notice about the referral bonus. */
export const referralNoticeKey = (user: UserRecord): string => REFERRAL_NOTICE_PREFIX + user.id;

/**
 * Tells whether dialogs about plans can open automatically: only for users without a plan and with an even id. Users
 * with an odd id see the onboarding questions instead.
 */
const isShownPlans = (user: UserRecord): boolean => user.id !== 0 && user.id % 2 === 0 && !user.subscription;

/** Tells whether the price list can open automatically for this user. */
export const isPriceListDue = (user: UserRecord, appType: AppType): boolean =>
  isShownPlans(user) && appType !== 'webapp';

let isPaymentBegun = false;

/**
 * Keeps the notice about the monthly free requests from opening until the page is loaded again. Called when a payment
 * begins, because the notice mentions a free plan and would look like the payment's result.
 */
export function suppressFreeLimitNotice(): void {
  isPaymentBegun = true;
}

/** Tells whether the notice about the monthly free requests can open automatically for this user. */
export const isFreeLimitNoticeDue = (user: UserRecord): boolean => isShownPlans(user) && !isPaymentBegun;

/**
 * Tells whether the user has signed up in the last day, and has extra requests but no active plan. New users get extra
 * requests if they have come through a friend's link.
 */
export function isNewReferralUser(user: UserRecord, now = new Date()): boolean {
  if (!user.createdAt || user.subscription?.isActive) return false;
  const aDayAgo = new Date(now);
  aDayAgo.setDate(aDayAgo.getDate() - 1);
  return new Date(user.createdAt) > aDayAgo && (user.extraRequestsCount ?? 0) > 0;
}

/** Stores a flag. Returns true only if it wasn't stored before. */
export function setFlagOnce(key: string, storage: Pick<Storage, 'getItem' | 'setItem'> = localStore): boolean {
  if (storage.getItem(key)) return false;
  storage.setItem(key, 'true');
  return true;
}

/**
 * Keeps the price list and the notice about free requests from opening automatically. Called when a user has left a
 * business plan: they have no plan then, but they aren't new.
 */
export function skipGreetings({ id }: UserRecord): void {
  setFlagOnce(storageKeys.IS_PRICE_LIST_OFFERED);
  setFlagOnce(storageKeys.FREE_LIMIT_NOTICE_PREFIX + id);
}
