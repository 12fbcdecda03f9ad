import { useEffect, useRef } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useLanguage } from '~/foundation/shell/language';

const TELEGRAM_SCRIPT = 'https://telegram.org/js/telegram-widget.js?22';

interface TelegramWidgetProps {
  className?: string;
  /** The path and query that Telegram sends the browser to, with the user's signed data added. */
  returnTo: string;
  radius: number;
}

/**
 * Makes Telegram's script give Telegram another address than the page's own, for a page with a secret in its address.
 * The script runs outside of the page, so its frame loads only after the address has been replaced.
 */
function replacePageAddress(script: HTMLScriptElement, place: HTMLElement, address: string): void {
  const outside = document.createElement('div');
  outside.append(script);
  script.onload = () => {
    const frame = outside.querySelector('iframe');
    if (!frame) return;
    const source = new URL(frame.src);
    source.searchParams.set('return_to', address);
    frame.src = source.href;
    place.replaceChildren(frame);
  };
}

/**
 * Telegram's own button, which signs the user in or links their account with Telegram. Telegram's script replaces its
 * `<script>` element with the button.
 */
export default function TelegramWidget({ className, returnTo, radius }: TelegramWidgetProps) {
  const { currentLang } = useLanguage();
  const { utmQuery } = useUtmParams();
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
    if (!place.current) return;
    // Starts to load the script.
    place.current.replaceChildren(script);
    // The address of a shared chat is its secret link.
    if (window.location.pathname.startsWith('/share'))
      replacePageAddress(script, place.current, `${appConfig.SITE_URL}/auth/sign-up${utmQuery}`);
  }, [currentLang, returnTo, radius, utmQuery]);

  return <div ref={place} className={className} />;
}
