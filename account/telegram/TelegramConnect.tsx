import { useEffect } from 'react';
import { useConnectTelegramLink } from '~/account/profileApi';
import { appConfig } from '~/foundation/config/appConfig';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { safeHref } from '~/foundation/format/safeHref';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useLanguage } from '~/foundation/shell/language';
import { useRefetchUserOnReturn, useUserContext } from '~/foundation/shell/user';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import styles from './TelegramConnect.module.css';
import TelegramWidget from './TelegramWidget';

/**
 * Offers ways to connect the account with Telegram: a link to our bot and, outside of the phone app, Telegram's own
 * button.
 */
export function TelegramConnect() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { utmQuery } = useUtmParams();
  const botLink = useBotLink();

  return (
    <div className={styles.ways}>
      <AppButton
        component="a"
        href={botLink}
        aria-disabled={!botLink}
        target="_blank"
        rel="noopener"
        miw={234}
        h={44}
        fz={16}
        fw={400}
        radius={6}
        data-test-id="telegram_go_to_bot"
      >
        {t('common:go_to_bot')}
      </AppButton>
      {appConfig.TELEGRAM_LOGIN_BOT && !isNativePlatform() && (
        <TelegramWidget
          className={styles.widget}
          returnTo={`/api/user-sync/telegram${utmQuery}${utmQuery ? '&' : '?'}user_id=${user?.id}`}
          radius={6}
        />
      )}
    </div>
  );
}

/** Returns the user's personal link to the bot, or undefined until the service has sent it. */
function useBotLink(): string | undefined {
  const { mutate: getLink, data } = useConnectTelegramLink();

  useEffect(() => {
    getLink();
  }, [getLink]);
  // The user connects in another browser tab or in the Telegram app, so the account may have changed when they return.
  useRefetchUserOnReturn();

  return safeHref(data?.link);
}
