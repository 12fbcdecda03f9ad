import { isSignedOut, logout } from '~/foundation/api/userApi';
import { TOKEN_PARAM } from '~/foundation/config/queryKeys';
import { HttpError } from '~/foundation/http/httpError';
import { tokenStore } from '~/foundation/http/tokenStore';
import { endCountdowns } from '~/foundation/ui/toasts/undoCountdown';

/** Ends the session and starts the page anew. When the service can't end it, everything stays as it is. */
export async function signOut(): Promise<void> {
  // Afterwards the service would refuse what is still to be deleted.
  endCountdowns();
  try {
    await logout();
  } catch (failure) {
    if (!(failure instanceof HttpError)) throw failure;
    // The answer may have got lost, or the session had ended before.
    if (!(await isSignedOut())) return;
  }
  await tokenStore.clearTokens();
  const address = new URL(window.location.href);
  if (!address.searchParams.has(TOKEN_PARAM)) {
    window.location.reload();
    return;
  }
  // A token left in the address would sign the user in again.
  address.searchParams.delete(TOKEN_PARAM);
  window.location.replace(address);
}
