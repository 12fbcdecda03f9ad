// The sign-up by e-mail: its requests, the lock after too many wrong codes, and the steps after a correct code.
import { useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { appConfig } from '~/foundation/config/appConfig';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { sleep } from '~/foundation/format/sleep';
import { errorTypeOf, HttpError, isRefusal } from '~/foundation/http/httpError';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { failureText } from '~/foundation/shell/failureText';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { type Credentials, useConnectUserByToken, useRegister, useRegisterVerify } from '../authApi';
import { buildAuthLink } from '../authLinks';
import { normalizeCode } from '../authRules';
import { useResendCountdown } from '../resendCountdown';
import { storeSessionToken } from '../sessionToken';
import type { NewAccount } from '../types';
import { removeStoredSignUp } from './storedSignUp';

/** The service needs a moment after a correct code before the new account can be used. */
const ACCOUNT_READY_MS = 1000;

const WRONG_CODE = 'validation_error:incorrect_code';

/**
 * Returns the functions that request a code by e-mail and complete the sign-up with it. `onRegister` runs each time the
 * service has e-mailed a code to the user. `onSignedUp` runs once the new account can be used.
 */
export function useRegistration(onRegister?: () => void, onSignedUp?: () => Promise<void>) {
  const navigate = useNavigate();
  const { utmQuery, utmSource, utmCampaign, connectBusiness } = useUtmParams();
  const registration = useRegister();
  const verification = useRegisterVerify();
  const invitation = useConnectUserByToken();
  const countdown = useResendCountdown();
  const [isCodeLocked, setIsCodeLocked] = useState(false);
  /** A code that was sent to the service, but the response was lost. The service may have accepted the code or not. */
  const unconfirmedCode = useRef<string>(undefined);
  /** True while a code is checked. Stays true after a correct code, because the code can't be sent a second time. */
  const [isConfirmingCode, setIsConfirmingCode] = useState(false);

  async function requestCode(account: NewAccount): Promise<boolean> {
    const answer = await registration.mutate({
      ...account,
      mainSiteUrl: appConfig.API_BASE_URL,
      utmSource,
      utmCampaign,
      connectBusiness,
    });
    if (answer instanceof HttpError) {
      toastFailure(answer);
      return false;
    }
    setIsCodeLocked(false);
    unconfirmedCode.current = undefined;
    onRegister?.();
    return true;
  }

  /**
   * Confirms the sign-up. Resolves with an error message if the code is wrong, and with undefined after a success or
   * another failure.
   */
  async function confirmCode({ email, password }: Credentials, typed: string): Promise<string | undefined> {
    const code = normalizeCode(typed);
    setIsConfirmingCode(true);
    const answer = await verification.mutate({ email, password, token: code, connectBusiness });
    if (answer instanceof HttpError) {
      setIsConfirmingCode(false);
      const isRefused = isRefusal(answer) && answer.statusCode < 500;
      const isUsedUp = errorTypeOf(answer) === 'TooManyAttemptsError';
      if (isRefused && !isUsedUp && unconfirmedCode.current === code) {
        // The same code was sent before, but that response was lost. The service has probably accepted the code then,
        // and refuses it now because a code works only once. So the account exists, and the user can sign in.
        toasts.attentionToast(translate('common:please_login'));
        navigate(buildAuthLink('/auth/sign-in', email, utmQuery));
        return;
      }
      if (!isRefusal(answer)) unconfirmedCode.current = code;
      toastFailure(answer);
      if (isUsedUp) {
        setIsCodeLocked(true);
        countdown.start();
        return failureText(answer, WRONG_CODE);
      }
      return isRefused ? translate(WRONG_CODE) : undefined;
    }
    removeStoredSignUp();
    await sleep(ACCOUNT_READY_MS);
    if (isNativePlatform()) await storeSessionToken(answer.jwtToken);
    const isInvited = await joinInvitingBusiness();
    await onSignedUp?.();
    navigate(isInvited ? '/profile?tab=subscribe' : '/verify');
  }

  async function joinInvitingBusiness(): Promise<boolean> {
    if (!connectBusiness) return false;
    const answer = await invitation.mutate(connectBusiness);
    if (!(answer instanceof HttpError)) return true;
    toastFailure(answer);
    return false;
  }

  return {
    requestCode,
    confirmCode,
    isRequestingCode: registration.isLoading,
    isConfirmingCode,
    isCodeLocked,
    countdown,
  };
}

/** What `useRegistration` returns: functions that request and confirm the code, and their state. */
export type Registration = ReturnType<typeof useRegistration>;
