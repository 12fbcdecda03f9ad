/*
 * Offers one button for each outside sign-in that applies here. The campaign source decides about
 * VK, Google One Tap and Telegram together, while Yandex has its own condition. Most buttons leave
 * the page for the provider's address, and the campaign query goes along to Google, Yandex and
 * Telegram.
 */
import type { ReactNode } from 'react';
import type { VkAuthData } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import { useUtmParams } from '~/foundation/shell/utmParams';
import { GoogleIcon } from '~/foundation/ui/icons/GoogleIcon';
import { VkIcon } from '~/foundation/ui/icons/VkIcon';
import { YandexIcon } from '~/foundation/ui/icons/YandexIcon';
import { GoogleOneTap } from './GoogleOneTap';
import styles from './SocialSignIn.module.css';
import { googleSignInPath, hasExtraProviders, hasYandex, providerUrl, yandexSignInPath } from './socialProviders';
import { TelegramSignIn } from './TelegramSignIn';
import { useNativeGoogleSignIn } from './useNativeGoogleSignIn';
import { vkSignInUrl } from './vkSignIn';

/** Signing in by way of an outside party. The VK button waits for its start data. */
export function SocialSignIn({ vkAuthData }: { vkAuthData?: VkAuthData }) {
  const { utmQuery, utmSource } = useUtmParams();
  // Hooks must run in the same order at each render, so this one is also called in a browser,
  // where the Google button navigates instead.
  const signInWithNativeGoogle = useNativeGoogleSignIn();
  const hasExtras = hasExtraProviders(utmSource);
  // `assign` adds a history entry, so the browser's Back button can return to this page.
  const goTo = (address: string) => window.location.assign(address);

  return (
    <div className={styles.providers}>
      <ProviderButton
        name="Google"
        icon={<GoogleIcon size="20px" />}
        onClick={() => (isNativePlatform() ? signInWithNativeGoogle() : goTo(providerUrl(googleSignInPath, utmQuery)))}
      />
      {hasExtras && (
        <ProviderButton
          name="VK"
          icon={<VkIcon size="24px" color="var(--blue900)" />}
          onClick={vkAuthData && (() => goTo(vkSignInUrl(vkAuthData)))}
        />
      )}
      {hasYandex() && (
        <ProviderButton
          name="Yandex"
          icon={<YandexIcon size="36px" />}
          onClick={() => goTo(providerUrl(yandexSignInPath, utmQuery))}
        />
      )}
      {hasExtras && (
        <>
          <GoogleOneTap utmSource={utmSource} />
          {appConfig.TELEGRAM_LOGIN_BOT && <TelegramSignIn utmQuery={utmQuery} />}
        </>
      )}
    </div>
  );
}

/**
 * A missing `onClick` disables the button, so the caller needs no separate flag: `vkAuthData &&
 * ...` gives undefined until the data is there. The `name` also forms the test id, for example
 * `sign_in_VK`.
 */
function ProviderButton({ name, icon, onClick }: { name: string; icon: ReactNode; onClick?: () => void }) {
  const { t } = useLanguage();
  return (
    <button
      type="button"
      className={styles.provider}
      onClick={onClick}
      disabled={!onClick}
      aria-label={t('sign_up:sign_in_with', { value: name })}
      data-test-id={`sign_in_${name}`}
    >
      {icon}
    </button>
  );
}
