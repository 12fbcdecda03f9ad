/*
 * Trades the token from the phone's Google sheet for a session, stores it and then leaves the
 * page. A failed request comes back as an `HttpError` value and is toasted in `signIn`, while a
 * rejected promise ends in the returned function's `catch`.
 */
import { useLocation, useNavigate } from 'react-router';
import { HttpError } from '~/foundation/http/httpError';
import { isClosedByUser } from '~/foundation/native/closedByUser';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { useLanguage } from '~/foundation/shell/language';
import { toastFailure, useToasts } from '~/foundation/ui/toasts/toasts';
import { useGoogleNativeLogin } from '../authApi';
import { storeSessionToken } from '../sessionToken';
import { reportSignUp } from '../signUpReport';

/**
 * Returns a function that opens the phone's Google sign-in sheet, and signs in with the token that the sheet returns.
 */
export function useNativeGoogleSignIn(): () => Promise<void> {
  const { t } = useLanguage();
  const navigate = useNavigate();
  const { state } = useLocation();
  const { errorToast } = useToasts();
  const login = useGoogleNativeLogin();

  async function signIn() {
    const { idToken } = await nativeBridge().googleSignIn.signIn();
    if (!idToken) return;
    const answer = await login.mutate(idToken);
    if (answer instanceof HttpError) {
      toastFailure(answer);
      return;
    }
    // Stored before the navigation, so that the next page opens with the session in place.
    await storeSessionToken(answer.token);
    await reportSignUp('google', answer.user.id);
    // Returns to the page that sent the user here, if the router's state names one.
    navigate(state?.cameFrom ?? '/chat');
  }

  return async () => {
    try {
      await signIn();
    } catch (error) {
      console.error('Google Native Login Error:', error);
      // A closed sheet is the user's own choice, so it is only logged.
      if (!isClosedByUser(error)) errorToast(t('common:unknown_error_repeat'));
    }
  };
}
