// Keeps the session token: in a cookie for the service, and in a copy that survives when a phone clears its cookies.
import { appConfig } from '~/foundation/config/appConfig';
import { cookieExpiryDate, deleteCookie, getCookie, setCookie } from '~/foundation/config/cookieStore';
import { nativeBridge } from '~/foundation/native/nativeBridge';

const TOKEN = 'token';

/**
 * Sets the session cookie. On phones, the pages have another host than the service, so the cookie must also be set for
 * the service's host.
 */
async function setSession(token: string): Promise<void> {
  setCookie(TOKEN, token);
  const { isNative, cookies } = nativeBridge();
  if (isNative) await cookies.set(appConfig.SITE_URL, { name: TOKEN, value: token, expires: cookieExpiryDate() });
}

export const tokenStore = {
  async setToken(token: string): Promise<void> {
    await setSession(token);
    await nativeBridge().preferences.set(TOKEN, token);
  },

  async getToken(): Promise<string | null> {
    const token = getCookie(TOKEN);
    if (token) return token;

    const kept = await nativeBridge().preferences.get(TOKEN);
    if (!kept) return null;
    await setSession(kept);
    return kept;
  },

  /**
   * Removes the session. `refused` is the token that the service has refused, or null if the refused request had none.
   * Then only the session with this token is removed, because the user may have signed in meanwhile in another browser
   * tab.
   */
  async clearTokens(refused?: string | null): Promise<void> {
    if (refused === null || (refused && getCookie(TOKEN) && getCookie(TOKEN) !== refused)) return;
    deleteCookie(TOKEN);
    const { isNative, cookies, preferences } = nativeBridge();
    if (isNative) await cookies.remove(appConfig.SITE_URL, TOKEN);
    // Other browser tabs notice the sign-out by a storage event. Removing an entry that doesn't exist causes no such
    // event, so an empty entry is written before the removal.
    await preferences.set(TOKEN, '');
    await preferences.remove(TOKEN);
  },
};
