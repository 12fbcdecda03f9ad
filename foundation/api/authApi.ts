// Sign-up, sign-in and sign-out, and the account's e-mail and password.
import { httpClient } from '~/foundation/http/httpClient';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import type { RegisterRequest, RegisterVerifyRequest } from './types';

interface Credentials {
  email: string;
  password: string;
}

/**
 * Carries the password too, because it extends `Credentials`.
 */
interface ChangeEmailRequest extends Credentials {
  isAdvertisingAccepted: boolean;
  /** The API's base address. */
  mainSiteUrl: string;
}

/**
 * Sends the form's object as it is, unlike `login`, which picks its fields. The reply is
 * `unknown`, so a caller must check its shape before reading from it.
 */
const register = (request: RegisterRequest) => httpClient.postData<unknown>('/register', request);
/**
 * The hooks here wrap functions from module level, so `useApiRequest` receives the same function
 * at every render.
 */
export const useRegister = () => useApiRequest(register);

/**
 * The token comes back as `jwtToken` here, but as `token` from both ways to sign in.
 */
const verifyRegistration = ({ email, token, connectBusiness, syncToken }: RegisterVerifyRequest) =>
  httpClient.postData<{ jwtToken: string }>('/register/verify', { email, token, connectBusiness, syncToken });
export const useRegisterVerify = () => useApiRequest(verifyRegistration);

// Forms hand over all their fields; only these two may travel.
const login = ({ email, password }: Credentials) =>
  httpClient.postData<{ token: string }>('/login', { email, password });
export const useLogin = () => useApiRequest(login);

/**
 * Takes the bare token and wraps it in an object for the body. The reply also contains the user's
 * id, which `login` doesn't declare.
 */
const loginWithGoogle = (idToken: string) =>
  httpClient.postData<{ token: string; user: { id: number } }>('/login/google-native', { idToken });
/** For the phone application, whose Google sheet answers with an ID token. */
export const useGoogleNativeLogin = () => useApiRequest(loginWithGoogle);

/**
 * A plain function rather than a hook, so code outside components can call it too. It sends no
 * body.
 */
export const logout = () => httpClient.postData<unknown>('/logout');

const changeEmail = (request: ChangeEmailRequest) => httpClient.postData<unknown>('/email', request);
export const useChangeEmail = () => useApiRequest(changeEmail);

/**
 * Unlike `verifyRegistration`, this declares no token in the reply.
 */
const verifyEmail = ({ email, token }: { email: string; token: string }) =>
  httpClient.postData<unknown>('/email/verify', { email, token });
export const useVerifyEmail = () => useApiRequest(verifyEmail);

/**
 * The body names the account by its e-mail, whereas `updatePassword` sends nothing but the
 * password.
 */
const setPassword = (request: Credentials) => httpClient.postData<unknown>('/password', request);
export const useSetPassword = () => useApiRequest(setPassword);

const updatePassword = (password: string) => httpClient.postData<unknown>('/password/update', { password });
export const useUpdatePassword = () => useApiRequest(updatePassword);

/**
 * Needs no password. The caller supplies `mainSiteUrl`, as for a change of e-mail.
 */
const restorePassword = ({ email, mainSiteUrl }: { email: string; mainSiteUrl: string }) =>
  httpClient.postData<unknown>('/restore', { email, mainSiteUrl });
export const useRestorePassword = () => useApiRequest(restorePassword);
