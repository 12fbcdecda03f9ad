// The header of the free chat and of shared chats. It invites visitors to sign up.
import type { CSSProperties } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { appConfig } from '~/foundation/config/appConfig';
import { trackGtagEvent, ymReachGoal } from '~/foundation/shell/analytics/analytics';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { openDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { useIsNarrow } from '~/foundation/ui/screen';
import { AppHeader } from '~/frame/header/AppHeader';
import styles from './FreeChatSignUpHeader.module.css';

const SIGN_UP_PATH = '/auth/sign-up';

interface FreeChatSignUpHeaderProps {
  height: string;
  maxWidth: CSSProperties['maxWidth'];
  /** Replaces `maxWidth` on wide screens. */
  forceWidth?: CSSProperties['maxWidth'];
}

function reportRegistration() {
  ymReachGoal('register');
  trackGtagEvent('click', 'free_chat', 'register', 1);
}

/**
 * Shows a sign-up button. On wide screens, a second button opens the Telegram bot in a new browser tab, and the sign-up
 * page in this one.
 */
export function FreeChatSignUpHeader({ height, maxWidth, forceWidth }: FreeChatSignUpHeaderProps) {
  const { t } = useLanguage();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const { utmQuery } = useUtmParams();
  const isNarrow = useIsNarrow();

  function signUp() {
    if (pathname === SIGN_UP_PATH) {
      openDialog('signUp', { onRegister: reportRegistration });
      return;
    }
    trackGtagEvent('click', 'free_chat', 'go_to_register', 1);
    navigate(SIGN_UP_PATH + utmQuery);
  }

  return (
    <AppHeader height={height} maxWidth={(!isNarrow && forceWidth) || maxWidth}>
      <AppButton className={`${styles.button} pulse`} size="sm" fz={isNarrow ? 12 : undefined} onClick={signUp}>
        {t('sign_up:submit')}
      </AppButton>
      {!isNarrow && appConfig.TELEGRAM_BOT_URL && (
        <AppButton
          component="a"
          className={styles.button}
          size="sm"
          href={appConfig.TELEGRAM_BOT_URL + utmQuery}
          target="_blank"
          rel="noopener"
          onClick={signUp}
          rightSection={<img src="/telegram.svg" alt="logo" />}
        >
          {t('header:menu_item_chat_bot')}
        </AppButton>
      )}
    </AppHeader>
  );
}
