import { isSignedOut, logout } from '~/foundation/api/userApi';
import { TOKEN_PARAM } from '~/foundation/config/queryKeys';
import { sleep } from '~/foundation/format/sleep';
import { HttpError } from '~/foundation/http/httpError';
import { isDeleting, waitForDeletions } from '~/foundation/http/openDeletions';
import { cleanUpAfterSignOut } from '~/foundation/http/pageOwner';
import { tokenStore } from '~/foundation/http/tokenStore';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { endCountdowns } from '~/foundation/ui/toasts/undoCountdown';

/** Nobody is kept in by a service that doesn't answer. */
const LONGEST_DELETION_MS = 5000;

/** Ends the session and starts the page anew. When the service can't end it, everything stays as it is. */
export async function signOut(): Promise<void> {
  // Afterwards the service would refuse what is still to be deleted.
  endCountdowns();
  if (isDeleting()) toasts.loadingToast(translate('common:loading'));
  await Promise.race([waitForDeletions(), sleep(LONGEST_DELETION_MS)]);
  try {
    await logout();
  } catch (failure) {
    if (!(failure instanceof HttpError)) throw failure;
    // The answer may have got lost, or the session had ended before.
    if (!(await isSignedOut())) return;
  }
  const cleanUp = cleanUpAfterSignOut();
  await tokenStore.clearTokens();
  await cleanUp;
  const address = new URL(window.location.href);
  if (!address.searchParams.has(TOKEN_PARAM)) {
    window.location.reload();
    return;
  }
  // A token left in the address would sign the user in again.
  address.searchParams.delete(TOKEN_PARAM);
  window.location.replace(address);
}
