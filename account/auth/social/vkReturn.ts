// Finishes a sign-in with VK. VK sends the browser back to the sign-up page with a code, which the service exchanges
// for a session.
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

/** Reads the parameters that VK adds to the address. Returns null if one is missing. */
function readVkReturn(search: string) {
  const query = new URLSearchParams(search);
  const code = query.get('code');
  const device_id = query.get('device_id');
  const state = query.get('state');
  return code && device_id && state ? { code, device_id, state } : null;
}

/**
 * Removes the code from the address, because the code works only once: after a reload, the service would refuse it.
 * Also removes the stored `state`.
 */
function forgetVkReturn(): void {
  localStore.removeItem(storageKeys.VK_STATE);
  setQueryParams({ code: null, device_id: null, state: null });
}

/**
 * Finishes the sign-in if VK has sent the browser here. The address then has the `state` that was stored when the
 * sign-in started. If the address has another `state`, the sign-in started in another browser and may be another
 * person's, so the user must start again. The `state` is in local storage, because on phones, VK's app can open this
 * page in another browser tab.
 */
export function useFinishVkSignIn(): void {
  const navigate = useNavigate();
  const { utmSource } = useUtmParams();
  const { mutate: finishSignIn } = useVkOAuthRedirect();

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once, because the code from VK works only once.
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
        // If the response was lost, the code stays in the address. The service may not have used the code yet, and then
        // a reload finishes the sign-in.
        if (isRefusal(answer)) forgetVkReturn();
        return;
      }
      localStore.removeItem(storageKeys.VK_STATE);
      await reportSignUp('vk');
      navigate(answer.redirectPath);
    });
  }, []);
}
