/*
 * Loads Telegram's login widget into an empty `div` that React renders but whose content it
 * doesn't manage.
 */
import { useEffect, useRef } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import styles from './SocialSignIn.module.css';

const TELEGRAM_SCRIPT = 'https://telegram.org/js/telegram-widget.js?22';

/** Telegram's own button: its script puts it in the script's place. */
export function TelegramSignIn({ utmQuery }: { utmQuery: string }) {
  const { currentLang } = useLanguage();
  const place = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const script = document.createElement('script');
    script.src = TELEGRAM_SCRIPT;
    script.async = true;
    // The widget reads its settings from these attributes when it runs, so they must be set before
    // the script is inserted. `telegramLogin` becomes `data-telegram-login`.
    Object.assign(script.dataset, {
      telegramLogin: appConfig.TELEGRAM_LOGIN_BOT,
      size: 'large',
      radius: '8',
      userpic: 'true',
      requestAccess: 'write',
      lang: currentLang,
      authUrl: `${appConfig.SITE_URL}/api/oauth2/redirect/telegram${utmQuery}`,
    });
    // Replaces the earlier content, so a change of language doesn't leave two buttons.
    place.current?.replaceChildren(script);
  }, [currentLang, utmQuery]);

  return <div ref={place} className={styles.telegram} />;
}
