import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { appConfig } from '~/foundation/config/appConfig';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toastFailure, useToasts } from '~/foundation/ui/toasts/toasts';
import { useGoogleOneTapLogin } from '../authApi';

const GOOGLE_SCRIPT = 'https://accounts.google.com/gsi/client';

interface GoogleIdentity {
  initialize(options: {
    client_id: string;
    callback: (answer: { credential?: string }) => void;
    auto_prompt: boolean;
    ux_mode: 'popup';
    context: 'signin';
    cancel_on_tap_outside: boolean;
  }): void;
  prompt(): void;
  /** Closes the prompt. */
  cancel(): void;
}

declare global {
  interface Window {
    google?: { accounts?: { id?: GoogleIdentity } };
  }
}

/**
 * Closes Google's prompt as soon as the user has signed in. Otherwise the prompt would stay open on the next pages, and
 * a click on it would switch to another account.
 */
function closeAfterSignIn(identity: GoogleIdentity): void {
  const stop = userStore.subscribe(({ user }) => {
    if (!user) return;
    stop();
    identity.cancel();
  });
}

/** Opens Google's prompt, which offers to sign in with the browser's Google account. Renders nothing itself. */
export default function GoogleOneTap({ utmSource = '' }: { utmSource?: string }) {
  const { t } = useLanguage();
  const navigate = useNavigate();
  const { errorToast } = useToasts();
  const login = useGoogleOneTapLogin();

  async function signIn({ credential }: { credential?: string }) {
    if (!credential) {
      errorToast(t('common:unknown_error_repeat'));
      return;
    }
    const answer = await login.mutate({ credential, utmSource });
    if (answer instanceof HttpError) toastFailure(answer);
    else navigate(answer.redirectPath, { replace: true });
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once, because a second prompt would only annoy.
  useEffect(() => {
    // Google's script stays loaded after this component has unmounted, so it must not load a second time.
    if (!appConfig.GOOGLE_CLIENT_ID || window.google) return;
    const script = document.createElement('script');
    script.src = GOOGLE_SCRIPT;
    script.async = true;
    script.onload = () => {
      const identity = window.google?.accounts?.id;
      if (!identity) return;
      identity.initialize({
        client_id: appConfig.GOOGLE_CLIENT_ID,
        callback: signIn,
        auto_prompt: true,
        ux_mode: 'popup',
        context: 'signin',
        cancel_on_tap_outside: false,
      });
      identity.prompt();
      closeAfterSignIn(identity);
    };
    document.body.append(script);
    return () => {
      // If the script is still loading, it runs even after its removal. Without this line, it would then open a prompt
      // although this component has unmounted.
      script.onload = null;
      script.remove();
    };
  }, []);

  return null;
}
