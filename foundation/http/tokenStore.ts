// The session token: a cookie for the service, and a copy that outlives the phone's clearing of cookies.
import { deleteCookie, getCookie, setCookie } from '~/foundation/config/cookieStore';
import { nativeBridge } from '~/foundation/native/nativeBridge';

const TOKEN = 'token';

export const tokenStore = {
  async setToken(token: string): Promise<void> {
    setCookie(TOKEN, token);
    await nativeBridge().preferences.set(TOKEN, token);
  },

  async getToken(): Promise<string | null> {
    const token = getCookie(TOKEN);
    if (token) return token;

    const kept = await nativeBridge().preferences.get(TOKEN);
    if (!kept) return null;
    setCookie(TOKEN, kept);
    return kept;
  },

  /** With a token, only while it is still the session: another tab may have signed in since. */
  async clearTokens(refused?: string | null): Promise<void> {
    if (refused && getCookie(TOKEN) && getCookie(TOKEN) !== refused) return;
    deleteCookie(TOKEN);
    const { preferences } = nativeBridge();
    // Other windows hear of a change only, and there may be no copy to remove.
    await preferences.set(TOKEN, '');
    await preferences.remove(TOKEN);
  },
};
