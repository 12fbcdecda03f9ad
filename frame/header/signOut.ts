import { checkSignedOut, logout } from '~/foundation/api/userApi';
import { TOKEN_PARAM } from '~/foundation/config/queryKeys';
import { sleep } from '~/foundation/format/sleep';
import { HttpError } from '~/foundation/http/httpError';
import { isDeleting, waitForDeletions } from '~/foundation/http/openDeletions';
import { cleanUpAfterSignOut, reloadPage, runSignOut } from '~/foundation/http/pageOwner';
import { tokenStore } from '~/foundation/http/tokenStore';
import { removeSyncSource } from '~/foundation/shell/analytics/utmParams';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { endCountdowns } from '~/foundation/ui/toasts/undoCountdown';

/** Limits how long a sign-out waits for running deletions, because the service may never respond. */
const LONGEST_DELETION_MS = 5000;

async function endSession(): Promise<void> {
  // If the user closes the browser tab now, the session must end at once. Otherwise the next person at this computer
  // would still be signed in.
  const isClosed = new Promise((resolve) => window.addEventListener('pagehide', resolve, { once: true }));
  await Promise.race([waitForDeletions(), sleep(LONGEST_DELETION_MS), isClosed]);
  try {
    await logout();
  } catch (failure) {
    if (!(failure instanceof HttpError)) throw failure;
    // The session may have ended although the request has failed, for example when only the response was lost. If not,
    // the user sees nothing, and the failure is reported as an uncaught one.
    if (!(await checkSignedOut())) throw failure;
  }
}

/** Ends the session and reloads the page. If the service can't end the session, the user stays signed in. */
export async function signOut(): Promise<void> {
  // Starts the deletions that the user could still undo, because the service refuses deletions after the sign-out.
  endCountdowns();
  if (isDeleting()) toasts.loadingToast(translate('common:loading'));
  await runSignOut(endSession);
  const cleanUp = cleanUpAfterSignOut();
  await tokenStore.clearTokens();
  await cleanUp;
  const address = new URL(window.location.href);
  // A token left in the address would sign the user in again.
  address.searchParams.delete(TOKEN_PARAM);
  removeSyncSource(address.searchParams);
  window.history.replaceState(window.history.state, '', address);
  await reloadPage();
}
