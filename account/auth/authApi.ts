// The requests for signing up and in, joining a business, and changing the account's e-mail and password.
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
  /** Despite its name, this field tells the service the base URL of the API. */
  mainSiteUrl: string;
}

const register = (request: RegisterRequest) => httpClient.postData<unknown>('/register', request);
/** Returns a function that requests the e-mail with the code for a sign-up, and the state of its request. */
export const useRegister = () => useApiRequest(register);

// Sends only these two fields. The forms also pass other values, which must not be sent.
const login = ({ email, password }: Credentials) =>
  httpClient.postData<{ token: string }>('/login', { email, password });
/**
 * Returns a function that signs the user in with e-mail and password, and the state of its request. In the phone app,
 * the caller must also store the token from the response.
 */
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
/**
 * Returns a function that completes a sign-up with the code from the e-mail, and the state of its request. In the phone
 * app, the caller must also store the token from the response.
 */
export const useRegisterVerify = () => useApiRequest(verifyRegistration);

const loginWithGoogle = (idToken: string) =>
  httpClient.postData<{ token: string; user: { id: number } }>('/login/google-native', { idToken });
/**
 * Returns a function that signs the user in with the ID token from Google's sign-in sheet in the phone app, and the
 * state of its request. The caller must also store the token from the response.
 */
export const useGoogleNativeLogin = () => useApiRequest(loginWithGoogle);

const changeEmail = (request: ChangeEmailRequest) => httpClient.postData<unknown>('/email', request);
/**
 * Returns a function that lets the service send a code to the user's new e-mail address, and the state of its request.
 * `useVerifyEmail` confirms the change with this code.
 */
export const useChangeEmail = () => useApiRequest(changeEmail);

const verifyEmail = ({ email, token }: { email: string; token: string }) =>
  httpClient.postData<unknown>('/email/verify', { email, token });
/**
 * Returns a function that confirms the account's new e-mail address with the code that was sent to it, and the state of
 * its request.
 */
export const useVerifyEmail = () => useApiRequest(verifyEmail);

const updatePassword = (password: string) => httpClient.postData<unknown>('/password/update', { password });
/** Returns a function that sets a new password for the signed-in user, and the state of its request. */
export const useUpdatePassword = () => useApiRequest(updatePassword);

const restorePassword = ({ email, mainSiteUrl }: { email: string; mainSiteUrl: string }) =>
  httpClient.postData<unknown>('/restore', { email, mainSiteUrl });
/**
 * Returns a function that lets the service send an e-mail with a link to a user who has forgotten their password, and
 * the state of its request.
 */
export const useRestorePassword = () => useApiRequest(restorePassword);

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
/**
 * Returns a function that finishes a sign-in with VK, and the state of its request. The service exchanges the code from
 * VK for a session.
 */
export const useVkOAuthRedirect = () => useApiRequest(finishVkSignIn);

const loginWithOneTap = ({ credential, utmSource }: { credential: string; utmSource: string }) =>
  httpClient.postData<OAuthRedirectResult>('/oauth2/redirect/google-onetap', { credential, utmSource });
/**
 * Returns a function that signs the user in with the credential from Google's prompt in a browser, and the state of its
 * request.
 */
export const useGoogleOneTapLogin = () => useApiRequest(loginWithOneTap);

/**
 * Connects a new user with the business that has invited them, right after the sign-up. Retries for about a minute,
 * because a signed-in user can't use the invitation link again. Fails if another session has started meanwhile, because
 * that may be another user's. Doesn't use `httpClient`: if an earlier user was signed in on this page, `httpClient`
 * would reload the page and never send the request.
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
/**
 * Returns a function that connects a new user with the business that has invited them, and the state of its request.
 */
export const useConnectUserByToken = () => useApiRequest(acceptInvitation);
