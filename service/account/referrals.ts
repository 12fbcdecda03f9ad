// The referral program. A referral link contains its owner's id as the campaign source of the sign-up.
import type { Account, ServiceState } from '../state';

const SOURCE_PREFIX = 'ref_';
const WELCOME_REQUESTS = 300;
const SHARE_OF_FRIENDS_PLAN = 0.25;

/** Returns the campaign source (`utm_source`) of the user's referral link. */
export function referralSource(account: Account): string {
  return `${SOURCE_PREFIX}${account.user.id}`;
}

/** Gives a new user extra requests and counts the sign-up for the referrer, if `utmSource` is from a referral link. */
export function creditReferral(state: ServiceState, friend: Account, utmSource: string): void {
  if (!utmSource.startsWith(SOURCE_PREFIX)) return;
  const referrer = state.accounts.get(Number(utmSource.slice(SOURCE_PREFIX.length)));
  if (!referrer) return;
  friend.referrerId = referrer.user.id;
  friend.user.extraRequestsCount += WELCOME_REQUESTS;
  referrer.referralsCount += 1;
}

/** Gives the buyer's referrer a share of the plan's requests. */
export function creditReferrerForPlan(state: ServiceState, buyer: Account, requests: number): void {
  const referrer = state.accounts.get(buyer.referrerId ?? 0);
  if (!referrer) return;
  const bonus = Math.round(requests * SHARE_OF_FRIENDS_PLAN);
  referrer.referralBonus += bonus;
  referrer.user.extraRequestsCount += bonus;
}
