// The payment page belongs to somebody else and opens in a window of its own. Browsers allow that only during the
// press of a button, when its address isn't known yet: so a blank window opens first and is sent there later.
import type { PaymentCard } from '~/foundation/api/types';
import { isNativeApp } from '~/foundation/config/platformInfo';
import { safeHref } from '~/foundation/format/safeHref';
import { translate } from '~/foundation/shell/language';
import { refetchUserOnReturn } from '~/foundation/shell/user';

/** New cards and banks are entered on the payment page, saved ones are charged at once as a rule. */
export const isNewPaymentMethod = ({ payload }: Pick<PaymentCard, 'payload'>): boolean =>
  payload === 'new_card' || payload === 'new_sbp';

export const needsPaymentWindow = (card: Pick<PaymentCard, 'payload'>): boolean =>
  !isNativeApp() && isNewPaymentMethod(card);

/** Nothing when the browser refuses. */
export function openBlankWindow(): Window | null {
  const blank = window.open('about:blank', '_blank');
  if (!blank) return null;
  // The payment page must not reach ours. "noopener" would cut us off from it too.
  blank.opener = null;
  blank.document.title = translate('common:loading');
  return blank;
}

export type PaymentResponse =
  { kind: 'page'; address: string } | { kind: 'gift'; code: string } | { kind: 'paid' } | { kind: 'unclear' };

/** A text is the address of the payment page, an object may hold the code of a gift; anything else means paid. */
export function parsePaymentResponse(answer: unknown): PaymentResponse {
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

let isRefetchOnReturnActive = false;

/** Whoever comes back from a payment page may have paid: from now on a return shows what the account has become. */
export function ensureUserRefetchOnReturn(): void {
  if (!isRefetchOnReturnActive) refetchUserOnReturn();
  isRefetchOnReturnActive = true;
}

/** False when the user has closed the window that the page was to open in: nobody is taken from this page then. */
export function showPaymentPage(address: string, blank: Window | null): boolean {
  if (blank?.closed) return false;
  ensureUserRefetchOnReturn();
  if (blank) blank.location.replace(address);
  // A phone hands it to its browser, and this page stays. A window that opens after a request would be blocked there.
  else window.location.assign(address);
  return true;
}
