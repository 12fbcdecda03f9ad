/*
 * Holds the state of the whole sign-in flow and renders one of three steps. All steps share one
 * form object, so the address typed or taken from the link follows the user from signing in to
 * resetting the password. Each submit goes through `handleSubmit`, then through a request that
 * returns an `HttpError` as a value, and finally leads to a toast, another step or another page.
 * The countdown lives here too, because the function that sends the e-mail has to start it.
 */
import { useEffect, useState } from 'react';
import { useForm } from 'react-hook-form';
import { useLocation, useNavigate, useSearchParams } from 'react-router';
import { appConfig } from '~/foundation/config/appConfig';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { toastFailure, useToasts } from '~/foundation/ui/toasts/toasts';
import { useLogin, useRestorePassword } from '../authApi';
import { useResendCountdown } from '../resendCountdown';
import { storeSessionToken } from '../sessionToken';
import type { SignInValues } from '../types';
import { ForgotPasswordStep } from './ForgotPasswordStep';
import { LetterSentStep } from './LetterSentStep';
import { SignInCredentialsStep } from './SignInCredentialsStep';

type SignInStep = 'credentials' | 'forgotPassword' | 'letterSent';

/** Shows the steps of the sign-in page, also those for a forgotten password. */
export function SignInForm() {
  const { t } = useLanguage();
  const navigate = useNavigate();
  const { state } = useLocation();
  const { successToast } = useToasts();
  const login = useLogin();
  const restoration = useRestorePassword();
  const countdown = useResendCountdown();
  const [step, setStep] = useState<SignInStep>('credentials');
  // Kept apart from the request's own state, because after the answer there may still be a token
  // to store before the page changes.
  const [isSigningIn, setIsSigningIn] = useState(false);
  const form = useForm<SignInValues>({ defaultValues: { email: '', password: '' } });
  const { setValue } = form;

  const [query] = useSearchParams();
  const emailFromLink = query.get('email');
  // An effect copies the address, so a link with a different one also updates a form that is
  // already open. A missing or empty parameter leaves the typed address alone.
  useEffect(() => {
    if (emailFromLink) setValue('email', emailFromLink, { shouldDirty: true, shouldTouch: true });
  }, [emailFromLink, setValue]);

  function showForgotPasswordStep() {
    // The step for a forgotten password uses the same form. So this clears the error messages of the sign-in step, and
    // keeps the typed values.
    form.reset(form.getValues());
    setStep('forgotPassword');
  }

  async function signIn({ email, password }: SignInValues) {
    setIsSigningIn(true);
    const answer = await login.mutate({ email, password });
    // A failed request arrives as a return value, so this check must come before `answer.token` is
    // read. On success the loading state stays on until the page changes, which prevents a second
    // submit.
    if (answer instanceof HttpError) {
      setIsSigningIn(false);
      toastFailure(answer);
      return;
    }
    // The wait matters: the token has to be stored before the next page opens. If the answer has
    // no token, `storeSessionToken` takes it from the cookie.
    if (isNativePlatform()) await storeSessionToken(answer.token);
    // The page that led here can name the place to return to in the location's state.
    navigate(state?.cameFrom ?? '/chat');
  }

  async function sendResetEmail({ email }: SignInValues) {
    const answer = await restoration.mutate({ email, mainSiteUrl: appConfig.API_BASE_URL });
    if (answer instanceof HttpError) {
      toastFailure(answer);
      return;
    }
    // `step` is still the step that was submitted. The first e-mail is sent from `forgotPassword`
    // and starts no countdown, so it can be repeated at once; a repeat from `letterSent` starts
    // the 30 seconds.
    if (step === 'letterSent') countdown.start();
    setStep('letterSent');
    successToast(t('common:restore_message', { email }));
  }

  if (step === 'credentials') {
    return (
      <SignInCredentialsStep
        isEmailPrefilled={Boolean(emailFromLink)}
        form={form}
        isSigningIn={isSigningIn}
        onSubmit={form.handleSubmit(signIn)}
        onForgotPassword={showForgotPasswordStep}
      />
    );
  }
  if (step === 'forgotPassword') {
    return (
      <ForgotPasswordStep
        form={form}
        isSending={restoration.isLoading}
        onSubmit={form.handleSubmit(sendResetEmail)}
        onBack={() => setStep('credentials')}
      />
    );
  }
  // This step has no e-mail field, but react-hook-form by default keeps the values of unmounted
  // fields, so both the text and the repeated request still get the address.
  return (
    <LetterSentStep
      email={form.getValues('email')}
      isSending={restoration.isLoading}
      secondsLeft={countdown.secondsLeft}
      onSubmit={form.handleSubmit(sendResetEmail)}
      onBack={() => setStep('forgotPassword')}
    />
  );
}
