// The HTTP requests of the profile page.
import type { PlanKey, UserRecord } from '~/foundation/api/types';
import { getUser } from '~/foundation/api/userApi';
import { appConfig } from '~/foundation/config/appConfig';
import { httpClient } from '~/foundation/http/httpClient';
import { recoverLostResponse, retryWhenResponseLost } from '~/foundation/http/lostResponse';
import { useApiRequest } from '~/foundation/http/useApiRequest';

const isInternational = appConfig.IS_INTERNATIONAL;

// Name and picture

const changeName = (firstnameWeb: string) =>
  retryWhenResponseLost(() => httpClient.postData<unknown>('/user/change-name', { firstnameWeb }));
/** Returns a function that changes the user's display name, and the state of its request. */
export const useChangeName = () => useApiRequest(changeName);

function uploadAvatar({ file, lang }: { file: File; lang: string }) {
  const form = new FormData();
  form.append('avatar', file);
  form.append('lang', lang);
  form.append('from', '1');
  return httpClient.postData<unknown>('/avatar', form);
}
export const useUploadAvatar = () => useApiRequest(uploadAvatar);

const deleteAvatar = (userId: number) => httpClient.deleteData('/avatar', { userId });
export const useDeleteAvatar = () => useApiRequest(deleteAvatar);

// The plan

/** What the service needs to stop or restore the automatic renewal of the plan. */
export interface UnsubscribeRequest {
  isAutoRenew: boolean;
  unsubscribeReason?: string;
  unsubscribeReasonComment?: string;
  unsubscribeFrom?: 'web' | 'telegram';
}

/** Stops or restores the automatic renewal of the plan. */
export const setAutoRenew = (request: UnsubscribeRequest) => {
  const { unsubscribeReason, unsubscribeReasonComment, isAutoRenew, unsubscribeFrom } = request;
  const body = { unsubscribeReason, unsubscribeReasonComment, isAutoRenew, unsubscribeFrom };
  return httpClient.postData<unknown>('/user/auto-renew', body);
};

/** Sets the plan for the next period: a lower plan, or the current plan if the user wants to keep it. */
export const setNextPlan = (nextSubscriptionType: PlanKey) =>
  httpClient.postData<unknown>('/user/lower', { nextSubscriptionType });

// Linked accounts of other sites

const unlinkAccount = (type: 'tg' | 'vk') =>
  recoverLostResponse<unknown>(httpClient.postData('/user/unlink', { type, isInternational }), async () => {
    const { telegramId, vkId } = await getUser();
    return !(type === 'tg' ? telegramId : vkId) || undefined;
  });
/** Returns a function that unlinks the user's Telegram or VK account, and the state of its request. */
export const useUnlinkAccount = () => useApiRequest(unlinkAccount);

const getTelegramLink = () =>
  httpClient.getData<{ link: string }>(`/connect-telegram/link?isInternational=${isInternational}`);
/**
 * Returns a function that loads the link with which the user connects their account to our Telegram bot, and the state
 * of its request.
 */
export const useConnectTelegramLink = () => useApiRequest(getTelegramLink);

// Business members

/** Invites a member. `identifier` is an e-mail address or a Telegram user name. */
const connectUser = (identifier: string) =>
  httpClient.postData<unknown>('/user/connect-user', { identifier, isInternational });
/** Returns a function that invites a member to the owner's business plan, and the state of its request. */
export const useConnectUser = () => useApiRequest(connectUser);

const disconnectUser = (userId: number) => httpClient.postData<unknown>('/user/disconnect-user', { userId });
/** Returns a function that removes a member from the owner's business plan, and the state of its request. */
export const useDisconnectUser = () => useApiRequest(disconnectUser);

/** Sets how many requests a member can use. Null removes the limit. */
const setMemberLimit = ({ userId, limitAnswersCount }: { userId: number; limitAnswersCount: number | null }) =>
  retryWhenResponseLost(() => httpClient.postData<unknown>('/user/business-limit', { userId, limitAnswersCount }));
/**
 * Returns a function that limits how many requests to AI models a member of a business plan can use, and the state of
 * its request.
 */
export const useBusinessLimit = () => useApiRequest(setMemberLimit);

/** Tells whether the user is a member of another user's business plan, also if that plan has ended. */
export const isBusinessMember = ({ subscription, isManagedByBusiness }: UserRecord): boolean =>
  Boolean(subscription?.isDependentUser || isManagedByBusiness);

const leaveBusiness = () =>
  recoverLostResponse<unknown>(
    httpClient.getData('/user/leave-user'),
    async () => !isBusinessMember(await getUser()) || undefined,
  );
/** Returns a function that ends the user's own membership in a business plan, and the state of its request. */
export const useLeaveBusiness = () => useApiRequest(leaveBusiness);

// Referrals

/** The user's referral link, the number of friends who signed up through it, and the extra requests that it earned. */
export interface ReferralInfo {
  referrerLink: string;
  totalBonus: number;
  referralsCount: number;
}

const getReferrerInfo = () => httpClient.getData<ReferralInfo>(`/user/referrer?isInternational=${isInternational}`);
/** Returns a function that loads the user's referral link and its results, and the state of its request. */
export const useReferrerInfo = () => useApiRequest(getReferrerInfo);

// The history of the user's requests to AI models

/** One entry of the history: for what and when the service deducted requests from the user's account. */
export interface RequestHistoryEntry {
  createdAt: string;
  type: 'text' | 'photo' | 'video' | 'realtime';
  /** How many of the user's requests were deducted. */
  count: number;
  source: 'SUB_REQUESTS' | 'EXTRA_REQUESTS';
}

/** One response with entries of the history. `hasMore` tells whether more entries follow. */
export interface RequestHistoryPage {
  data: RequestHistoryEntry[];
  hasMore: boolean;
}

interface RequestHistoryQuery {
  /** How many days the entries go back. */
  period?: number;
  offset?: number;
  limit?: number;
}

/** Fetches the first page of the history, for the service's default period. */
export const getRequestHistory = (options?: RequestInit) =>
  httpClient.getData<RequestHistoryPage>('/user/requests-count', options);

const queryRequestHistory = ({ period, offset, limit }: RequestHistoryQuery) =>
  httpClient.postData<RequestHistoryPage>('/user/requests-count', { period, offset, limit });
/** Returns a function that loads entries of the history for a period, and the state of its request. */
export const useRequestHistory = () => useApiRequest(queryRequestHistory);
