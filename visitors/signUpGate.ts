// What a visitor can't do without an account is still shown, and leads here.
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
 * Called when the free chat opens. The service has just refused a session that is still there: the client can't delete the
 * cookie of a session if the service has set it with a domain.
 */
export function ignoreRefusedSession(): void {
  refusedSession = currentSession();
}

/** Tells whether another browser tab has signed the visitor in. In another site's frame a user stays a visitor. */
export const hasSignedInMeanwhile = (): boolean =>
  ![null, refusedSession].includes(currentSession()) && !readUrlVariant().isIframe;

/**
 * Invites a visitor to sign up. Another site's frame has no room for the dialog and shows a toast. A visitor who has an account
 * by now gets its chat in another browser tab. Browsers allow that only during the press of a button.
 */
export function openSignUpGate(): void {
  if (readUrlVariant().isIframe) toasts.attentionToast(translate('free_chat:register_to_unlock_chat'));
  // The free chat's address leads users on to their own chat. Without "noopener" the new browser tab begins with a copy of the
  // session storage, where the visitor's words are. When the browser blocks it, the dialog has a link to that chat.
  else if (!hasSignedInMeanwhile() || !window.open(window.location.href))
    openDialog('signUp', { onRegister: reportRegistration, onClose: remindToRegister });
}

export function reportGoal(goal: string): void {
  ymReachGoal(goal);
  trackGtagEvent('open', 'free_chat', goal, 1);
}

export function refuseLockedAction(goal: string): void {
  reportGoal(goal);
  openSignUpGate();
}
