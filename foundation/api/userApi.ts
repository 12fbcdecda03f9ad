// Everything about the signed-in account.
import { appConfig } from '~/foundation/config/appConfig';
import { httpClient } from '~/foundation/http/httpClient';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import type { AnswersCount, OAuthRedirectResult, PlanKey, UserRecord, VkAuthData } from './types';

const isInternational = appConfig.IS_INTERNATIONAL;

// The record

/** Rejects with status 401 when nobody is signed in. */
export const getUser = (options?: RequestInit) => httpClient.getData<UserRecord>('/user', options);

/** Sends the changed fields alone, one setting too; the service merges them into the record. */
export const saveUser = (changes: Partial<UserRecord>) => httpClient.postData<unknown>('/user/update', changes);
export const useUpdateUser = () => useApiRequest(saveUser);

const changeName = (firstnameWeb: string) => httpClient.postData<unknown>('/user/change-name', { firstnameWeb });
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

export const getAnswersCount = (options?: RequestInit) =>
  httpClient.getData<AnswersCount>('/user/answers-count/v2', options);
const countAnswers = () => getAnswersCount();
export const useAnswersCount = () => useApiRequest(countAnswers);

// The plan

export interface UnsubscribeRequest {
  isAutoRenew: boolean;
  unsubscribeReason?: string;
  unsubscribeReasonComment?: string;
  unsubscribeFrom?: 'web' | 'telegram';
}

const setAutoRenew = (request: UnsubscribeRequest) => {
  const { unsubscribeReason, unsubscribeReasonComment, isAutoRenew, unsubscribeFrom } = request;
  const body = { unsubscribeReason, unsubscribeReasonComment, isAutoRenew, unsubscribeFrom };
  return httpClient.postData<unknown>('/user/auto-renew', body);
};
export const useAutoRenew = () => useApiRequest(setAutoRenew);

const lowerSubscription = (nextSubscriptionType: PlanKey) =>
  httpClient.postData<unknown>('/user/lower', { nextSubscriptionType });
export const useLowerSubscription = () => useApiRequest(lowerSubscription);

// Accounts elsewhere

/** The start of one VK sign-in. */
export async function getVkOAuthData(): Promise<VkAuthData> {
  const start = await httpClient.getData<Omit<VkAuthData, 'appId'>>('/vk/oauth2');
  return { ...start, appId: appConfig.VK_APP_ID };
}

interface VkRedirect {
  code: string;
  device_id: string;
  state: string;
  utmSource: string;
}

const finishVkSignIn = ({ code, device_id, state, utmSource }: VkRedirect) => {
  const body = { code, device_id, state, mainSiteUrl: appConfig.SITE_URL, utmSource };
  return httpClient.postData<OAuthRedirectResult>('/vk/oauth2/redirect/', body);
};
export const useVkOAuthRedirect = () => useApiRequest(finishVkSignIn);

const loginWithOneTap = ({ credential, utmSource }: { credential: string; utmSource: string }) =>
  httpClient.postData<OAuthRedirectResult>('/oauth2/redirect/google-onetap', { credential, utmSource });
export const useGoogleOneTapLogin = () => useApiRequest(loginWithOneTap);

const unlinkAccount = (type: 'tg' | 'vk') => httpClient.postData<unknown>('/user/unlink', { type, isInternational });
export const useUnlinkAccount = () => useApiRequest(unlinkAccount);

const getTelegramLink = () =>
  httpClient.getData<{ link: string }>(`/connect-telegram/link?isInternational=${isInternational}`);
export const useConnectTelegramLink = () => useApiRequest(getTelegramLink);

// Business accounts

export interface BusinessMember {
  secondUserId?: number;
  email?: string | null;
  telegramUsername?: string | null;
  requestCount?: number;
  /** Null: no limit. */
  limitRequest: number | null;
}

export interface BusinessAccount {
  secondUsers?: BusinessMember[];
  mainUserEmail?: string;
}

const getBusinessAccount = (ownerId: number) => httpClient.getData<BusinessAccount>(`/user/business/${ownerId}`);
export const useBusinessAccount = () => useApiRequest(getBusinessAccount);

/** Invites by e-mail address or Telegram user name. */
const connectUser = (identifier: string) =>
  httpClient.postData<unknown>('/user/connect-user', { identifier, isInternational });
export const useConnectUser = () => useApiRequest(connectUser);

const acceptInvitation = (token: string) =>
  httpClient.getData<unknown>(`/user/connect-user?token=${encodeURIComponent(token)}`);
export const useConnectUserByToken = () => useApiRequest(acceptInvitation);

const disconnectUser = (userId: number) => httpClient.postData<unknown>('/user/disconnect-user', { userId });
export const useDisconnectUser = () => useApiRequest(disconnectUser);

/** Null lifts the member's limit. */
const limitUser = ({ userId, limitAnswersCount }: { userId: number; limitAnswersCount: number | null }) =>
  httpClient.postData<unknown>('/user/business-limit', { userId, limitAnswersCount });
export const useBusinessLimit = () => useApiRequest(limitUser);

const leaveBusiness = () => httpClient.getData<unknown>('/user/leave-user');
export const useLeaveBusiness = () => useApiRequest(leaveBusiness);

// Statistics and referrals

const reportStatEvent = ({ event = 'subscription.web.view' }: { event?: string } = {}) =>
  httpClient.postData<unknown>('/stat-event', { event });
export const useStatEvent = () => useApiRequest(reportStatEvent);

export interface ReferralInfo {
  referrerLink: string;
  totalBonus: number;
  referralsCount: number;
}

const getReferrerInfo = () => httpClient.getData<ReferralInfo>(`/user/referrer?isInternational=${isInternational}`);
export const useReferrerInfo = () => useApiRequest(getReferrerInfo);
