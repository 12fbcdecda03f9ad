// Signing in with VK begins there: the browser leaves with data that the service has made for this one time.
import { appConfig } from '~/foundation/config/appConfig';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { getVkOAuthData } from '../authApi';

const VK_SIGN_IN_URL = 'https://id.vk.ru/authorize';

let address: Promise<string> | undefined;

async function requestVkSignInAddress(): Promise<string> {
  const { appId, state, code_challenge } = await getVkOAuthData();
  localStore.setItem(storageKeys.VK_STATE, state);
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

export async function goToVk(): Promise<void> {
  try {
    // An impatient second press joins the first: asking again makes the service forget what it gave out before.
    address ??= requestVkSignInAddress();
    window.location.assign(await address);
  } catch (error) {
    address = undefined;
    console.error('VK sign-in is not available:', error);
    toastFailure(error);
  }
}
