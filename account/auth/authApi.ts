// The requests for signing up and in, and for changing the account's e-mail and password.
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
  /** Despite its name, this field contains the base address of the API. */
  mainSiteUrl: string;
}

const register = (request: RegisterRequest) => httpClient.postData<unknown>('/register', request);
/** Starts a sign-up: the service sends a code to the e-mail address. */
export const useRegister = () => useApiRequest(register);

// Sends only these two fields. The forms also pass other values, which must not be sent.
const login = ({ email, password }: Credentials) =>
  httpClient.postData<{ token: string }>('/login', { email, password });
/** Signs in with e-mail and password. */
export const useLogin = () => useApiRequest(login);

/**
 * Confirms a sign-up with the code from the e-mail. A correct code works only once, so this request can't be repeated
 * if its response is lost. Instead, the client signs the user in with their password. After a reload the client no
 * longer knows the password, so it checks whether the service has already signed the user in.
 */
const verifyRegistration = ({ password, ...request }: RegisterVerifyRequest & Credentials) =>
  recoverLostResponse(httpClient.postData<{ jwtToken: string }>('/register/verify', request), async () => {
    if (password) return { jwtToken: (await login({ email: request.email, password })).token };
    const { email } = await httpClientWithoutOwnerCheck.getData<UserRecord>('/user');
    return email?.toLowerCase() === request.email.trim().toLowerCase() ? { jwtToken: '' } : undefined;
  });
/** Completes a sign-up with the code from the e-mail. */
export const useRegisterVerify = () => useApiRequest(verifyRegistration);

const loginWithGoogle = (idToken: string) =>
  httpClient.postData<{ token: string; user: { id: number } }>('/login/google-native', { idToken });
/** Signs in with the ID token that Google's sign-in sheet returns in the phone app. */
export const useGoogleNativeLogin = () => useApiRequest(loginWithGoogle);

const changeEmail = (request: ChangeEmailRequest) => httpClient.postData<unknown>('/email', request);
/** Asks the service to send a code to the new e-mail address. `useVerifyEmail` confirms the change with this code. */
export const useChangeEmail = () => useApiRequest(changeEmail);

const verifyEmail = ({ email, token }: { email: string; token: string }) =>
  httpClient.postData<unknown>('/email/verify', { email, token });
/** Confirms the account's new e-mail address with the code that was sent to it. */
export const useVerifyEmail = () => useApiRequest(verifyEmail);

const updatePassword = (password: string) => httpClient.postData<unknown>('/password/update', { password });
/** Sets a new password for the signed-in user. */
export const useUpdatePassword = () => useApiRequest(updatePassword);

const restorePassword = ({ email, mainSiteUrl }: { email: string; mainSiteUrl: string }) =>
  httpClient.postData<unknown>('/restore', { email, mainSiteUrl });
/** Asks the service to send an e-mail with a link to a user who has forgotten their password. */
export const useRestorePassword = () => useApiRequest(restorePassword);

// Sign-in with an account of another site

/** Fetches the values that the page must send to VK when a sign-in begins. Each sign-in needs new values. */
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
/** Finishes a sign-in with VK: the service exchanges the code from VK for a session. */
export const useVkOAuthRedirect = () => useApiRequest(finishVkSignIn);

const loginWithOneTap = ({ credential, utmSource }: { credential: string; utmSource: string }) =>
  httpClient.postData<OAuthRedirectResult>('/oauth2/redirect/google-onetap', { credential, utmSource });
/** Signs in with the credential that Google's prompt returns in a browser. */
export const useGoogleOneTapLogin = () => useApiRequest(loginWithOneTap);

/**
 * Connects a new user with the business that has invited them, right after the sign-up. Doesn't check whether the page
 * belongs to the signed-in user, because it may still belong to the previous one. Retries, because a signed-in user
 * can't use the invitation link again. Stops if another session has started, because that may be another user's.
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
    // If an earlier response was lost, the token is used up, but the account shows the connection.
    const user = await httpClientWithoutOwnerCheck.getData<UserRecord>('/user').catch(() => undefined);
    if (!user?.subscription?.isDependentUser) throw failure;
    return undefined;
  }
}
/** Connects a new user with the business that has invited them. */
export const useConnectUserByToken = () => useApiRequest(acceptInvitation);
