import { getCookie } from '~/foundation/config/cookieStore';
import { tokenStore } from '~/foundation/http/tokenStore';

/** Keeps the session of a sign-in where the phone application finds it. Without a token, renews the one of the cookie. */
export async function storeSessionToken(token?: string): Promise<boolean> {
  const value = token || getCookie('token');
  if (!value) return false;
  await tokenStore.setToken(value);
  return true;
}
