// What a visitor can't do without an account is still shown, and leads here.
import { currentSession, loadAnew } from '~/foundation/http/pageOwner';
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

/** He has signed up in another window. In another site's frame he goes on as a visitor. */
export const hasAccount = (): boolean => currentSession() !== null && !readUrlVariant().isIframe;

/**
 * Invites to sign up. Another site's frame has no room for that, so there it stays a word. Whoever has an account by now is
 * led there, with his words.
 */
export function openSignUpGate(): void {
  if (readUrlVariant().isIframe) toasts.attentionToast(translate('free_chat:register_to_unlock_chat'));
  else if (hasAccount()) void loadAnew();
  else openDialog('signUp', { onRegister: reportRegistration, onClose: remindToRegister });
}

export function reachGoal(goal: string): void {
  ymReachGoal(goal);
  trackGtagEvent('open', 'free_chat', goal, 1);
}

export function tryLockedAction(goal: string): void {
  reachGoal(goal);
  openSignUpGate();
}
