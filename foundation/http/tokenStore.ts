// The session token: a cookie for the service, and a copy that outlives the phone's clearing of cookies.
import { appConfig } from '~/foundation/config/appConfig';
import { cookieExpiryDate, deleteCookie, getCookie, setCookie } from '~/foundation/config/cookieStore';
import { nativeBridge } from '~/foundation/native/nativeBridge';

const TOKEN = 'token';

/** A phone's pages have another host than the service, which never hears of their cookies. */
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

  /** With a token, only while it is still the session: another tab may have signed in since. */
  async clearTokens(refused?: string | null): Promise<void> {
    if (refused && getCookie(TOKEN) && getCookie(TOKEN) !== refused) return;
    deleteCookie(TOKEN);
    const { isNative, cookies, preferences } = nativeBridge();
    if (isNative) await cookies.remove(appConfig.SITE_URL, TOKEN);
    // Other windows hear of a change only, and there may be no copy to remove.
    await preferences.set(TOKEN, '');
    await preferences.remove(TOKEN);
  },
};
