import { getCookie } from '~/foundation/config/cookieStore';
import { tokenStore } from '~/foundation/http/tokenStore';

/** Stores the session's token where the phone app finds it. Without an argument, takes the token from the cookie. */
export async function storeSessionToken(token?: string): Promise<boolean> {
  const value = token || getCookie('token');
  if (!value) return false;
  await tokenStore.setToken(value);
  return true;
}
