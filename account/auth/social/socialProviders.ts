// Which outside parties a visitor may sign in with, and where their buttons lead.
import { appConfig } from '~/foundation/config/appConfig';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { SYNC_UTM_PREFIX } from '~/foundation/config/queryKeys';

export const googleSignInPath = appConfig.IS_INTERNATIONAL ? '/login/google-international' : '/login/google';
export const yandexSignInPath = '/login/yandex';

/** The service runs the party's own sign-in there and sends the browser back with a session. */
export const socialSignInUrl = (path: string, utmQuery: string): string => appConfig.API_BASE_URL + path + utmQuery;

export const hasYandexSignIn = (): boolean => !appConfig.IS_INTERNATIONAL && !isNativePlatform();

/** VK, Google's prompt and Telegram; not for visits that come to bind an account. */
export const hasExtraProviders = (utmSource: string): boolean =>
  !appConfig.IS_INTERNATIONAL && !isNativePlatform() && !utmSource.startsWith(SYNC_UTM_PREFIX);
