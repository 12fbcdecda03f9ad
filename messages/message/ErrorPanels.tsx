// What went wrong, and what the user can do about it.
import type { ReactNode } from 'react';
import { Link, type LinkProps, useLocation } from 'react-router';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { errorMessageOf, HttpError } from '~/foundation/http/httpError';
import { openDialog } from '~/foundation/shell/dialogs';
import { failureText } from '~/foundation/shell/failureText';
import { useLanguage } from '~/foundation/shell/language';
import { useRefetchUserOnReturn, useUserContext } from '~/foundation/shell/user';
import { AppLogo } from '~/foundation/ui/icons/AppLogo';
import { WarningTriangleIcon } from '~/foundation/ui/icons/WarningTriangleIcon';
import { canBumpSubscription } from '~/plans/plans';
import { useOpenPriceList } from '~/plans/useOpenPriceList';
import { Spinner } from '../Spinner';
import styles from './ErrorPanels.module.css';
import { actionsOf, type ErrorAction, type ErrorActionConditions, hasPurchaseAction } from './errorActions';
import headerStyles from './MessageHeader.module.css';

interface ErrorActionsProps {
  actions: ErrorAction[];
  onRepeat?: () => void;
}

function ErrorActions({ actions, onRepeat }: ErrorActionsProps) {
  const { t } = useLanguage();
  const buttons: Record<ErrorAction, ReactNode> = {
    plan: <PlanButton key="plan" />,
    register: (
      // A window that has an opener begins with its words.
      <AuthLink
        key="register"
        to="/auth/sign-up"
        rel="opener"
        className={styles.register}
        data-test-id="error_register"
      >
        {t('common:register')}
      </AuthLink>
    ),
    tokens: (
      <button key="tokens" type="button" data-test-id="error_tokens" onClick={() => openDialog('assistantTokens')}>
        {t('common:add_tokens')}
      </button>
    ),
    login: (
      <AuthLink key="login" to="/auth/sign-in" data-test-id="error_login">
        {t('common:login')}
      </AuthLink>
    ),
    repeat: onRepeat && (
      <button key="repeat" type="button" data-once data-test-id="error_repeat" onClick={onRepeat}>
        {t('common:repeat')}
      </button>
    ),
  };
  return <div className={styles.ways}>{actions.map((action) => buttons[action])}</div>;
}

/** The question stays in sight. A phone's application has no second window: there a sign-in leads back to it. */
function AuthLink(props: LinkProps) {
  const { pathname, search } = useLocation();
  const target = isNativePlatform() ? undefined : '_blank';
  return <Link rel="noopener" {...props} state={{ cameFrom: pathname + search }} target={target} />;
}

function PlanButton() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { isOpening, open } = useOpenPriceList();
  // The plan of the business would go before one that a member buys.
  if (!canBumpSubscription(user)) return null;
  return (
    <button
      type="button"
      className={`${styles.plan} pulse`}
      data-test-id="bump_subscription"
      disabled={isOpening}
      onClick={() => open()}
    >
      {isOpening && <Spinner />}
      {t(isOpening ? 'common:loading' : 'common:bump_subscription')}
    </button>
  );
}

interface ChatErrorBoxProps extends ErrorActionConditions {
  error?: HttpError | null;
  onRepeat?: () => void;
}

/** Under the messages: the chat's last request failed. */
export function ChatErrorBox({ error, onRepeat, ...conditions }: ChatErrorBoxProps) {
  const { t } = useLanguage();
  const actions = error instanceof HttpError ? actionsOf(error, conditions) : [];
  // More may be bought in another window.
  useRefetchUserOnReturn(hasPurchaseAction(actions));
  if (!(error instanceof HttpError)) return null;
  const isUnauthorized = error.statusCode === 401;
  return (
    <div role="alert" className={`${styles.box} ${styles.alone}`} data-test-id="chat_error">
      <b>{t('common:error')}</b>
      <p>{isUnauthorized ? t('common:unauthorized') : failureText(error)}</p>
      <ErrorActions actions={actions} onRepeat={onRepeat} />
    </div>
  );
}

interface MessageErrorPanelProps {
  text: string;
  error?: HttpError;
  isSignedIn: boolean;
  onRepeat?: () => void;
}

/** In place of an answer: the request for it failed. */
export function MessageErrorPanel({ text, error, isSignedIn, onRepeat }: MessageErrorPanelProps) {
  const { t } = useLanguage();
  return (
    <div className={styles.box}>
      <b>{t('common:error')}</b>
      <p>{text || errorMessageOf(error) || t('common:unknown_error_repeat')}</p>
      {error && <ErrorActions actions={actionsOf(error, { isSignedIn, hasRequestsLeft: false })} onRepeat={onRepeat} />}
    </div>
  );
}

interface MediaErrorPanelProps {
  error?: HttpError;
  label?: string;
  modelName?: string;
  isSignedIn: boolean;
  /** What can be done about it. */
  children?: ReactNode;
}

/** In place of a picture or a video. */
export function MediaErrorPanel({ error, label, modelName, isSignedIn, children }: MediaErrorPanelProps) {
  const { t } = useLanguage();
  const actions = error ? actionsOf(error, { isSignedIn, hasRequestsLeft: false }) : [];
  return (
    <div className={styles.media}>
      <header className={headerStyles.header}>
        <AppLogo size={27} color="var(--brand500)" />
        <b>{label || t('common:error')}</b>
        {modelName && <span className={headerStyles.model}>{modelName}</span>}
      </header>
      <div className={styles.mediaBody}>
        <WarningTriangleIcon size="42px" color="currentColor" />
        <p>{failureText(error)}</p>
        <ErrorActions actions={actions.filter((action) => action === 'plan')} />
        {children}
      </div>
    </div>
  );
}
