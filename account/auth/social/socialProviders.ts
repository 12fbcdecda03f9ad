// Tells which other sites' accounts a visitor can sign in with, and where the buttons lead.
import { appConfig } from '~/foundation/config/appConfig';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { SYNC_UTM_PREFIX } from '~/foundation/config/queryKeys';

/** The service starts a sign-in with Google at this path. */
export const googleSignInPath = appConfig.IS_INTERNATIONAL ? '/login/google-international' : '/login/google';
/** The service starts a sign-in with Yandex at this path. */
export const yandexSignInPath = '/login/yandex';

/**
 * Returns the address where the service starts the other site's sign-in. After the sign-in, the browser returns with a
 * session.
 */
export const socialSignInUrl = (path: string, utmQuery: string): string => appConfig.API_BASE_URL + path + utmQuery;

/** Tells whether the sign-in with Yandex is offered. The international site and the phone app don't have it. */
export const hasYandexSignIn = (): boolean => !appConfig.IS_INTERNATIONAL && !isNativePlatform();

/**
 * Tells whether a visitor can also sign in with VK, with Telegram, or in the small window that Google opens by itself
 * ("One Tap"). Returns false on the international site, in the phone app, and for a user who came to link another
 * account.
 */
export const hasExtraProviders = (utmSource: string): boolean =>
  !appConfig.IS_INTERNATIONAL && !isNativePlatform() && !utmSource.startsWith(SYNC_UTM_PREFIX);
