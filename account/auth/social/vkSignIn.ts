// Starts a sign-in with VK: the browser opens VK's page with data that the service has created for this sign-in.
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

/** Opens VK's sign-in page in this browser tab. */
export async function goToVk(): Promise<void> {
  try {
    // If the user clicks twice, both clicks open the same URL. A new URL would make the first one invalid, and the
    // browser may already be opening the first one.
    address ??= requestVkSignInAddress();
    window.location.assign(await address);
  } catch (error) {
    address = undefined;
    console.error('VK sign-in is not available:', error);
    toastFailure(error);
  }
}
