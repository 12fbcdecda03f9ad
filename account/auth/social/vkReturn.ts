// VK sends the browser back to the sign-up page with a code for the service.
import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { storageKeys } from '~/foundation/config/storageKeys';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import { localStore } from '~/foundation/native/storage';
import { setQueryParams } from '~/foundation/shell/address/address';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { useVkOAuthRedirect } from '../authApi';
import { reportSignUp } from '../signUpReport';
import { hasExtraProviders } from './socialProviders';

/** What VK puts into the address when it sends the browser back; null unless all of it is there. */
function readVkReturn(search: string) {
  const query = new URLSearchParams(search);
  const code = query.get('code');
  const device_id = query.get('device_id');
  const state = query.get('state');
  return code && device_id && state ? { code, device_id, state } : null;
}

/** A code works once: after a reload it would only be refused. */
function forgetVkReturn(): void {
  localStore.removeItem(storageKeys.VK_STATE);
  setQueryParams({ code: null, device_id: null, state: null });
}

/**
 * Finishes a sign-in that comes back from VK, on phones in another tab than it left from. One that didn't begin in this
 * browser may be somebody else's, and has to begin anew.
 */
export function useFinishVkSignIn(): void {
  const navigate = useNavigate();
  const { utmSource } = useUtmParams();
  const { mutate: finishSignIn } = useVkOAuthRedirect();

  // biome-ignore lint/correctness/useExhaustiveDependencies: once a visit; the code from VK works only once.
  useEffect(() => {
    const returned = hasExtraProviders(utmSource) && readVkReturn(window.location.search);
    if (!returned) return;
    if (returned.state !== localStore.getItem(storageKeys.VK_STATE)) {
      forgetVkReturn();
      toasts.errorToast(translate('common:unknown_error_repeat'));
      return;
    }
    void finishSignIn({ ...returned, utmSource }).then(async (answer) => {
      if (answer instanceof HttpError) {
        toastFailure(answer);
        // After a lost answer a reload may still finish it.
        if (isRefusal(answer)) forgetVkReturn();
        return;
      }
      localStore.removeItem(storageKeys.VK_STATE);
      await reportSignUp('vk');
      navigate(answer.redirectPath);
    });
  }, []);
}
