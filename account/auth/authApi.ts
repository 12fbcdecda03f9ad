// Sign-up, sign-in and sign-out, and the account's e-mail and password.
import type {
  OAuthRedirectResult,
  RegisterRequest,
  RegisterVerifyRequest,
  UserRecord,
  VkAuthData,
} from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { httpClient, httpClientWithoutOwnerCheck } from '~/foundation/http/httpClient';
import { HttpError } from '~/foundation/http/httpError';
import { recoverLostResponse } from '~/foundation/http/lostResponse';
import { currentSession } from '~/foundation/http/pageOwner';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { useApiRequest } from '~/foundation/http/useApiRequest';

export interface Credentials {
  email: string;
  password: string;
}

interface ChangeEmailRequest extends Credentials {
  isAdvertisingAccepted: boolean;
  /** The API's base address. */
  mainSiteUrl: string;
}

const register = (request: RegisterRequest) => httpClient.postData<unknown>('/register', request);
export const useRegister = () => useApiRequest(register);

// Forms hand over all their fields; only these two may travel.
const login = ({ email, password }: Credentials) =>
  httpClient.postData<{ token: string }>('/login', { email, password });
export const useLogin = () => useApiRequest(login);

/**
 * A right code is spent. Where the answer to it got lost, the account can be used all the same: with its password or, on a
 * page that was loaded anew and knows none, with the session that may have come.
 */
const verifyRegistration = ({ password, ...request }: RegisterVerifyRequest & Credentials) =>
  recoverLostResponse(httpClient.postData<{ jwtToken: string }>('/register/verify', request), async () => {
    if (password) return { jwtToken: (await login({ email: request.email, password })).token };
    const { email } = await httpClientWithoutOwnerCheck.getData<UserRecord>('/user');
    return email?.toLowerCase() === request.email.trim().toLowerCase() ? { jwtToken: '' } : undefined;
  });
export const useRegisterVerify = () => useApiRequest(verifyRegistration);

const loginWithGoogle = (idToken: string) =>
  httpClient.postData<{ token: string; user: { id: number } }>('/login/google-native', { idToken });
/** For the phone application, whose Google sheet answers with an ID token. */
export const useGoogleNativeLogin = () => useApiRequest(loginWithGoogle);

const changeEmail = (request: ChangeEmailRequest) => httpClient.postData<unknown>('/email', request);
export const useChangeEmail = () => useApiRequest(changeEmail);

const verifyEmail = ({ email, token }: { email: string; token: string }) =>
  httpClient.postData<unknown>('/email/verify', { email, token });
export const useVerifyEmail = () => useApiRequest(verifyEmail);

const updatePassword = (password: string) => httpClient.postData<unknown>('/password/update', { password });
export const useUpdatePassword = () => useApiRequest(updatePassword);

const restorePassword = ({ email, mainSiteUrl }: { email: string; mainSiteUrl: string }) =>
  httpClient.postData<unknown>('/restore', { email, mainSiteUrl });
export const useRestorePassword = () => useApiRequest(restorePassword);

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

/**
 * Follows right after a sign-up, and in the newcomer's name: the page may still be somebody else's. Whoever is signed in
 * can't use the letter's link again, so this has to arrive, but for nobody who signs in meanwhile.
 */
async function acceptInvitation(token: string): Promise<unknown> {
  const signUpSession = currentSession();
  const accept = async () => {
    if (currentSession() !== signUpSession) throw new HttpError(401, {});
    return httpClientWithoutOwnerCheck.getData<unknown>(`/user/connect-user?token=${encodeURIComponent(token)}`);
  };
  try {
    return await retryWithBackoff(accept);
  } catch (failure) {
    if (currentSession() !== signUpSession) throw failure;
    // It is spent where an earlier answer got lost.
    const user = await httpClientWithoutOwnerCheck.getData<UserRecord>('/user').catch(() => undefined);
    if (!user?.subscription?.isDependentUser) throw failure;
    return undefined;
  }
}
export const useConnectUserByToken = () => useApiRequest(acceptInvitation);
