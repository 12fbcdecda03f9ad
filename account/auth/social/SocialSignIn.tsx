/*
 * Decides which ways to sign in a visitor sees and starts the chosen one. In a browser, the Google
 * and Yandex buttons leave the app for an address of the service, which takes over from there. In
 * the phone app, Google's button opens the native sheet instead, and the page stays. VK, Google's
 * prompt and Telegram each need two things: a visitor who may use the extra providers, and their
 * own setting in `appConfig`.
 */
import { type ReactNode, Suspense } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useLanguage } from '~/foundation/shell/language';
import { GoogleIcon } from '~/foundation/ui/icons/GoogleIcon';
import { VkIcon } from '~/foundation/ui/icons/VkIcon';
import { YandexIcon } from '~/foundation/ui/icons/YandexIcon';
import { lazyOverlay, lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { offerRetryOrToast } from '~/foundation/ui/lateParts/missingParts';
import styles from './SocialSignIn.module.css';
import {
  googleSignInPath,
  hasExtraProviders,
  hasYandexSignIn,
  socialSignInUrl,
  yandexSignInPath,
} from './socialProviders';
import { useNativeGoogleSignIn } from './useNativeGoogleSignIn';

// The code for Google's prompt and Telegram's button loads only if they are offered. The code for VK loads only when
// the user clicks its button.
const GoogleOneTap = lazyOverlay(() => import('./GoogleOneTap'));
const TelegramWidget = lazyPart(() => import('~/account/telegram/TelegramWidget'));
/**
 * The second argument of `then` handles only a failed import and passes on this same function as
 * the retry. An error thrown by the module's own `goToVk` doesn't end up there.
 */
const goToVk = (): Promise<void> =>
  import('./vkSignIn').then(
    (module) => module.goToVk(),
    (failure) => offerRetryOrToast(failure, goToVk),
  );

/** The buttons that sign in with an account of another site. */
export function SocialSignIn() {
  const { utmQuery, utmSource } = useUtmParams();
  const signInWithNativeGoogle = useNativeGoogleSignIn();
  const hasExtras = hasExtraProviders(utmSource);
  // Loads a new page instead of using the router, because the address belongs to the service. With
  // the query `?utm_source=feed`, Yandex's button leads to `API_BASE_URL` followed by
  // `/login/yandex?utm_source=feed`.
  const goTo = (path: string) => window.location.assign(socialSignInUrl(path, utmQuery));

  return (
    <div className={styles.providers}>
      <ProviderButton
        name="Google"
        icon={<GoogleIcon size="20px" />}
        onClick={() => (isNativePlatform() ? signInWithNativeGoogle() : goTo(googleSignInPath))}
      />
      {hasExtras && appConfig.VK_APP_ID && (
        <ProviderButton name="VK" icon={<VkIcon size="24px" color="var(--blue900)" />} onClick={goToVk} />
      )}
      {hasYandexSignIn() && (
        <ProviderButton name="Yandex" icon={<YandexIcon size="36px" />} onClick={() => goTo(yandexSignInPath)} />
      )}
      <Suspense fallback={null}>
        {hasExtras && appConfig.GOOGLE_CLIENT_ID && <GoogleOneTap utmSource={utmSource} />}
        {hasExtras && appConfig.TELEGRAM_LOGIN_BOT && (
          <TelegramWidget
            className={styles.telegram}
            returnTo={`/api/oauth2/redirect/telegram${utmQuery}`}
            radius={8}
          />
        )}
      </Suspense>
    </div>
  );
}

/**
 * `name` is both the text put into the translated label and the end of the test id: `VK` gives
 * `sign_in_VK`, which the tests compare exactly.
 */
function ProviderButton({ name, icon, onClick }: { name: string; icon: ReactNode; onClick: () => void }) {
  const { t } = useLanguage();
  return (
    <button
      type="button"
      className={styles.provider}
      onClick={onClick}
      aria-label={t('sign_up:sign_in_with', { value: name })}
      data-test-id={`sign_in_${name}`}
    >
      {icon}
    </button>
  );
}
