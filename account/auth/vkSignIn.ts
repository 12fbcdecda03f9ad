// Signing in with VK: the browser goes there and comes back to the sign-up page with a code for the service.
import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import type { VkAuthData } from '~/foundation/api/types';
import { getVkOAuthData, useVkOAuthRedirect } from '~/foundation/api/userApi';
import { appConfig } from '~/foundation/config/appConfig';
import { HttpError } from '~/foundation/http/httpError';
import { trackSignUpCompleted } from '~/foundation/shell/mobileAnalytics';
import { useUtmParams } from '~/foundation/shell/utmParams';
import { useToasts } from '~/foundation/ui/toasts';
import { refusalText } from './refusalText';
import { hasExtraProviders } from './socialProviders';

const VK_SIGN_IN_URL = 'https://id.vk.com/authorize';

export function vkSignInUrl({ appId, state, code_challenge }: VkAuthData): string {
  const query = new URLSearchParams({
    response_type: 'code',
    client_id: appId,
    redirect_uri: `${appConfig.SITE_URL}/auth/sign-up`,
    scope: 'email phone',
    state,
    code_challenge,
    code_challenge_method: 'S256',
  });
  return `${VK_SIGN_IN_URL}?${query}`;
}

/** What VK puts into the address when it sends the browser back; null unless all of it is there. */
export function readVkReturn(search: string) {
  const query = new URLSearchParams(search);
  const code = query.get('code');
  const device_id = query.get('device_id');
  const state = query.get('state');
  return code && device_id && state ? { code, device_id, state } : null;
}

/**
 * Finishes a sign-in that comes back from VK, else gets the data that a new one starts with. Asking for new data makes
 * the service forget the old, so the two never run together.
 */
export function useVkSignIn(): VkAuthData | undefined {
  const navigate = useNavigate();
  const { errorToast } = useToasts();
  const { utmSource } = useUtmParams();
  const { mutate: finishSignIn } = useVkOAuthRedirect();
  const [vkAuthData, setVkAuthData] = useState<VkAuthData>();

  async function start() {
    const returned = readVkReturn(window.location.search);
    if (returned) {
      const answer = await finishSignIn({ ...returned, utmSource });
      if (!(answer instanceof HttpError)) {
        await trackSignUpCompleted('vk');
        navigate(answer.redirectPath);
        return;
      }
      errorToast(refusalText(answer));
    }
    if (appConfig.VK_APP_ID) setVkAuthData(await getVkOAuthData());
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once a visit; the code from VK works only once.
  useEffect(() => {
    if (!hasExtraProviders(utmSource)) return;
    start().catch((error) => console.error('VK sign-in is not available:', error));
  }, []);

  return vkAuthData;
}
