// Requests about the signed-in account.
import { httpClient } from '~/foundation/http/httpClient';
import { isSignedOutError } from '~/foundation/http/httpError';
import { claimPage, currentSession, requireUser } from '~/foundation/http/pageOwner';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import type { AnswersCount, UserRecord } from './types';

// The user's record

/**
 * Loads the user's record. Rejects with status 401 if nobody is signed in. If another user has signed in since the page
 * was loaded, the page reloads, and the promise never resolves.
 */
export async function getUser(options?: RequestInit): Promise<UserRecord> {
  const session = currentSession();
  const user = await requireUser(httpClient.getData<UserRecord>('/user', options));
  await claimPage(user.id, session);
  return user;
}

/** Asks the service whether the session has ended. Resolves with false if the response is lost. */
export const checkSignedOut = (): Promise<boolean> => getUser().then(() => false, isSignedOutError);

/** Sends only the changed fields, even a single setting. The service merges them into the record. */
export const saveUser = (changes: Partial<UserRecord>) => httpClient.postData<unknown>('/user/update', changes);

/** Loads how many requests to the AI models the user has left, and when the current period ends. */
export const getAnswersCount = (options?: RequestInit) =>
  httpClient.getData<AnswersCount>('/user/answers-count/v2', options);
const countAnswers = () => getAnswersCount();
/**
 * Returns a function that loads how many requests to the AI models are left. Also returns the loaded number, and
 * whether the function is running or has failed.
 */
export const useAnswersCount = () => useApiRequest(countAnswers);

// Business accounts

/** A user who shares the plan of a business account. */
export interface BusinessMember {
  secondUserId?: number;
  email?: string | null;
  telegramUsername?: string | null;
  requestCount?: number;
  /** How many requests of the plan this member can use. Null means that there is no limit. */
  limitRequest: number | null;
}

/** A business account's members, who share one plan. */
export interface BusinessAccount {
  secondUsers?: BusinessMember[];
  mainUserEmail?: string;
}

const getBusinessAccount = async (ownerId: number): Promise<BusinessAccount> => {
  const account = await retryWithBackoff(() =>
    httpClient.getData<BusinessAccount | null | ''>(`/user/business/${ownerId}`),
  );
  // The service responds with null or an empty body if the plan has no members.
  return account || { secondUsers: [] };
};
/** Returns a function that loads a business account with its members, and the state of its request. */
export const useBusinessAccount = () => useApiRequest(getBusinessAccount);

/** Ends the session, even if the user closes the page at once. */
export const logout = () => httpClient.postData<unknown>('/logout', undefined, { keepalive: true });
