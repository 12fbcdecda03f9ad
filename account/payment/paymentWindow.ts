// The payment page belongs to somebody else and opens in a window of its own. Browsers allow that only during the
// press of a button, when its address isn't known yet: so a blank window opens first and is sent there later.
import type { PaymentCard } from '~/foundation/api/types';
import { isNativeApp } from '~/foundation/config/platformInfo';
import { safeHref } from '~/foundation/format/safeHref';
import { HttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts';

/** New cards and banks are entered on the payment page, saved ones are charged at once as a rule. */
export const needsPaymentWindow = ({ payload }: Pick<PaymentCard, 'payload'>): boolean =>
  !isNativeApp() && (payload === 'new_card' || payload === 'new_sbp');

/** Nothing when the browser refuses. */
export function openBlankWindow(): Window | null {
  const blank = window.open('about:blank', '_blank');
  if (!blank) return null;
  // The payment page must not reach ours. "noopener" would cut us off from it too.
  blank.opener = null;
  blank.document.title = translate('common:loading');
  return blank;
}

export type PaymentAnswer =
  { kind: 'page'; address: string } | { kind: 'gift'; code: string } | { kind: 'paid' } | { kind: 'unclear' };

/** A text is the address of the payment page, an object may hold the code of a gift; anything else means paid. */
export function readPaymentAnswer(answer: unknown): PaymentAnswer {
  if (typeof answer === 'string') {
    const address = answer.trim();
    if (!address) return { kind: 'paid' };
    // A payment page is never one of ours.
    const isPage = !address.startsWith('/') && safeHref(address) !== undefined;
    return isPage ? { kind: 'page', address } : { kind: 'unclear' };
  }
  const token = (answer as { token?: unknown } | null)?.token;
  return typeof token === 'string' && token ? { kind: 'gift', code: token } : { kind: 'paid' };
}

/** Shows the payment page or the refusal. What is left to the caller is a payment that went through. */
export function settlePayment(
  answer: unknown,
  blank: Window | null,
  failureText: string,
): Exclude<PaymentAnswer, { kind: 'page' | 'unclear' }> | undefined {
  const settled = answer instanceof HttpError ? undefined : readPaymentAnswer(answer);
  if (settled?.kind === 'page') {
    showPaymentPage(settled.address, blank);
    return undefined;
  }
  blank?.close();
  if (!settled) toastFailure(answer, failureText);
  else if (settled.kind === 'unclear') toasts.errorToast(translate('common:error_payment_repeat'));
  else return settled;
}

/** Whoever comes back from a payment page may have paid: from now on a return shows what the account has become. */
export const expectReturn = (): void => window.addEventListener('focus', refetchUser);

function showPaymentPage(address: string, blank: Window | null): void {
  expectReturn();
  if (isNativeApp()) window.open(address, '_blank', 'noopener');
  // A blocker of pop-ups may have closed it.
  else if (blank && !blank.closed) blank.location.replace(address);
  else window.location.assign(address);
}
