import { getCookie } from '~/foundation/config/cookieStore';
import { tokenStore } from '~/foundation/http/tokenStore';

/**
 * Stores the session's token in a cookie, and in a copy that survives when a phone clears its cookies. Without an
 * argument, takes the token from the cookie. Resolves with false if there is no token.
 */
export async function storeSessionToken(token?: string): Promise<boolean> {
  const value = token || getCookie('token');
  if (!value) return false;
  await tokenStore.setToken(value);
  return true;
}
