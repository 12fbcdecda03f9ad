// Error messages, with buttons for what the user can do next.
import type { ReactNode } from 'react';
import { Link, type LinkProps, useLocation } from 'react-router';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { errorMessageOf, HttpError } from '~/foundation/http/httpError';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { openDialog } from '~/foundation/shell/dialogs';
import { failureText } from '~/foundation/shell/failureText';
import { useLanguage } from '~/foundation/shell/language';
import { useRefetchUserOnReturn, useUserContext } from '~/foundation/shell/user';
import { AppLogo } from '~/foundation/ui/icons/AppLogo';
import { WarningTriangleIcon } from '~/foundation/ui/icons/WarningTriangleIcon';
import { BumpSubscriptionButton } from '~/frame/header/BumpSubscriptionButton';
import { canBumpSubscription } from '~/plans/plans';
import { useOpenPriceList } from '~/plans/useOpenPriceList';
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
      // `rel="opener"` gives the new browser tab a copy of this tab's session storage, which contains the visitor's
      // question.
      <AuthLink
        key="register"
        to="/auth/sign-up"
        rel="opener"
        className={`${styles.action} ${styles.register}`}
        data-test-id="error_register"
      >
        {t('common:register')}
      </AuthLink>
    ),
    tokens: (
      <button
        key="tokens"
        type="button"
        className={styles.action}
        data-test-id="error_tokens"
        onClick={() => openDialog('assistantTokens')}
      >
        {t('common:add_tokens')}
      </button>
    ),
    login: (
      <AuthLink key="login" to="/auth/sign-in" className={styles.action} data-test-id="error_login">
        {t('common:login')}
      </AuthLink>
    ),
    repeat: onRepeat && (
      <button
        key="repeat"
        type="button"
        className={styles.action}
        data-once
        data-test-id="error_repeat"
        onClick={onRepeat}
      >
        {t('common:repeat')}
      </button>
    ),
  };
  return <div className={styles.actions}>{actions.map((action) => buttons[action])}</div>;
}

/**
 * Opens the sign-in or sign-up in a new browser tab, so that the question stays visible here. The phone app has no
 * browser tabs: there the sign-in leads back to this page.
 */
function AuthLink({ to, ...props }: LinkProps & { to: string }) {
  const { pathname, search } = useLocation();
  const { utmQuery } = useUtmParams();
  const target = isNativePlatform() ? undefined : '_blank';
  return <Link rel="noopener" {...props} to={to + utmQuery} state={{ cameFrom: pathname + search }} target={target} />;
}

function PlanButton() {
  const { user } = useUserContext();
  const { isOpening, open } = useOpenPriceList();
  // Members of a business get no button, because the plan of the business would take precedence over their own.
  if (!canBumpSubscription(user)) return null;
  return <BumpSubscriptionButton miw={175} isLoadingPrice={isOpening} onClick={() => open()} />;
}

interface ChatErrorBoxProps extends ErrorActionConditions {
  error?: HttpError | null;
  onRepeat?: () => void;
}

/**
 * Shows why a request has failed, with buttons for what the user can do next: below a chat's messages, in the gallery
 * and in the studio.
 */
export function ChatErrorBox({ error, onRepeat, ...conditions }: ChatErrorBoxProps) {
  const { t } = useLanguage();
  const actions = error instanceof HttpError ? actionsOf(error, conditions) : [];
  // The user may buy requests or tokens in another browser tab, so load their account again when they come back.
  useRefetchUserOnReturn(hasPurchaseAction(actions));
  if (!(error instanceof HttpError)) return null;
  const isUnauthorized = error.statusCode === 401;
  return (
    <div role="alert" className={styles.box} data-test-id="chat_error">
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

/** Shown instead of an answer, because the request for it failed. */
export function MessageErrorPanel({ text, error, isSignedIn, onRepeat }: MessageErrorPanelProps) {
  const { t } = useLanguage();
  return (
    <div className={styles.box}>
      <b>{t('common:error')}</b>
      <div className={styles.row}>
        <p>{text || errorMessageOf(error) || t('common:unknown_error_repeat')}</p>
        {error && (
          <ErrorActions actions={actionsOf(error, { isSignedIn, hasRequestsLeft: false })} onRepeat={onRepeat} />
        )}
      </div>
    </div>
  );
}

interface MediaErrorPanelProps {
  error?: HttpError;
  label?: string;
  modelName?: string;
  isSignedIn: boolean;
  /** Buttons for what the user can do next. */
  children?: ReactNode;
}

/** Shown instead of a picture or film that couldn't be made. */
export function MediaErrorPanel({ error, label, modelName, isSignedIn, children }: MediaErrorPanelProps) {
  const { t } = useLanguage();
  const actions = error ? actionsOf(error, { isSignedIn, hasRequestsLeft: false }) : [];
  return (
    <div className={styles.media}>
      <header className={headerStyles.header}>
        <AppLogo size={27} color="var(--brand500)" />
        <h2>{label || t('common:error')}</h2>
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
