// Invites visitors to sign up when they use a feature that needs an account.
import { currentSession } from '~/foundation/http/pageOwner';
import { readUrlVariant } from '~/foundation/shell/address/urlVariant';
import { trackGtagEvent, ymReachGoal } from '~/foundation/shell/analytics/analytics';
import { openDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { remindToRegister } from './freeUsage';

function reportRegistration(): void {
  ymReachGoal('register');
  trackGtagEvent('click', 'free_chat', 'register', 1);
}

let refusedSession: string | null = null;

/**
 * Treats the user as a visitor although the browser still has a session. Called when the free chat opens, right after
 * the service has refused this session. The client can't delete the session's cookie if the service has set the cookie
 * with a domain.
 */
export function ignoreRefusedSession(): void {
  refusedSession = currentSession();
}

/**
 * Tells whether another browser tab has signed the visitor in. Returns false in another site's frame, because users
 * stay visitors there.
 */
export const hasSignedInMeanwhile = (): boolean =>
  ![null, refusedSession].includes(currentSession()) && !readUrlVariant().isIframe;

/**
 * Invites a visitor to sign up. In another site's frame, shows a toast, because the frame has no room for the dialog.
 * If the visitor has signed in meanwhile, opens their own chat in a new browser tab instead of the dialog. Browsers
 * allow a new tab only during a click.
 */
export function openSignUpGate(): void {
  if (readUrlVariant().isIframe) toasts.attentionToast(translate('free_chat:register_to_unlock_chat'));
  // The new browser tab opens the free chat's URL, which leads signed-in users to their own chat. The tab needs a copy
  // of the session storage, because the visitor's drafts are there. With "noopener", it would get no copy. If the
  // browser blocks the new tab, the dialog opens. Its link to the sign-in page also leads to the user's chat.
  else if (!hasSignedInMeanwhile() || !window.open(window.location.href))
    openDialog('signUp', { onRegister: reportRegistration, onClose: remindToRegister });
}

/** Reports a visitor's action to the analytics. */
export function reportGoal(goal: string): void {
  ymReachGoal(goal);
  trackGtagEvent('open', 'free_chat', goal, 1);
}

/** Invites visitors to sign up when they try to use a locked feature, and reports the attempt to the analytics. */
export function refuseLockedAction(goal: string): void {
  reportGoal(goal);
  openSignUpGate();
}
