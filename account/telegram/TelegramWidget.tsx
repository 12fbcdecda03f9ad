import { useEffect, useRef } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';

const TELEGRAM_SCRIPT = 'https://telegram.org/js/telegram-widget.js?22';

interface TelegramWidgetProps {
  className?: string;
  /** The path and query that Telegram sends the browser to, with the user's signed data added. */
  returnTo: string;
  radius: number;
}

/**
 * Telegram's own button, which signs the user in or links their account with Telegram. Telegram's script replaces its
 * `<script>` element with the button.
 */
export default function TelegramWidget({ className, returnTo, radius }: TelegramWidgetProps) {
  const { currentLang } = useLanguage();
  const place = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const script = document.createElement('script');
    script.src = TELEGRAM_SCRIPT;
    script.async = true;
    Object.assign(script.dataset, {
      telegramLogin: appConfig.TELEGRAM_LOGIN_BOT,
      size: 'large',
      radius: String(radius),
      userpic: 'true',
      requestAccess: 'write',
      lang: currentLang,
      authUrl: appConfig.SITE_URL + returnTo,
    });
    place.current?.replaceChildren(script);
  }, [currentLang, returnTo, radius]);

  return <div ref={place} className={className} />;
}
