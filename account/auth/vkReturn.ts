// VK sends the browser back to the sign-up page with a code for the service.
import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { HttpError } from '~/foundation/http/httpError';
import { failureText } from '~/foundation/shell/failureText';
import { useUtmParams } from '~/foundation/shell/utmParams';
import { useToasts } from '~/foundation/ui/toasts';
import { useVkOAuthRedirect } from './authApi';
import { reportSignUp } from './signUpReport';
import { hasExtraProviders } from './socialProviders';

/** What VK puts into the address when it sends the browser back; null unless all of it is there. */
function readVkReturn(search: string) {
  const query = new URLSearchParams(search);
  const code = query.get('code');
  const device_id = query.get('device_id');
  const state = query.get('state');
  return code && device_id && state ? { code, device_id, state } : null;
}

/** Finishes a sign-in that comes back from VK. */
export function useVkReturn(): void {
  const navigate = useNavigate();
  const { errorToast } = useToasts();
  const { utmSource } = useUtmParams();
  const { mutate: finishSignIn } = useVkOAuthRedirect();

  // biome-ignore lint/correctness/useExhaustiveDependencies: once a visit; the code from VK works only once.
  useEffect(() => {
    const returned = hasExtraProviders(utmSource) && readVkReturn(window.location.search);
    if (!returned) return;
    void finishSignIn({ ...returned, utmSource }).then(async (answer) => {
      if (answer instanceof HttpError) {
        errorToast(failureText(answer));
        return;
      }
      await reportSignUp('vk');
      navigate(answer.redirectPath);
    });
  }, []);
}
