// The referral program. A referral link contains its owner's id as the campaign source of the sign-up.
import type { Account, ServiceState } from '../state';

const SOURCE_PREFIX = 'ref_';
const WELCOME_REQUESTS = 300;
const SHARE_OF_FRIENDS_PLAN = 0.25;

export function referralSource(account: Account): string {
  return `${SOURCE_PREFIX}${account.user.id}`;
}

export function creditReferral(state: ServiceState, friend: Account, utmSource: string): void {
  if (!utmSource.startsWith(SOURCE_PREFIX)) return;
  const referrer = state.accounts.get(Number(utmSource.slice(SOURCE_PREFIX.length)));
  if (!referrer) return;
  friend.referrerId = referrer.user.id;
  friend.user.extraRequestsCount += WELCOME_REQUESTS;
  referrer.referralsCount += 1;
}

export function creditReferrerForPlan(state: ServiceState, buyer: Account, requests: number): void {
  const referrer = state.accounts.get(buyer.referrerId ?? 0);
  if (!referrer) return;
  const bonus = Math.round(requests * SHARE_OF_FRIENDS_PLAN);
  referrer.referralBonus += bonus;
  referrer.user.extraRequestsCount += bonus;
}
