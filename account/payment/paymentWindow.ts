// Opens the payment page, which belongs to another company, in a new browser tab. Browsers allow a new tab only during
// a click, when the page's address isn't known yet. So a blank tab opens first, and the payment page loads there later.
import type { PaymentCard } from '~/foundation/api/types';
import { isNativeApp } from '~/foundation/config/platformInfo';
import { safeHref } from '~/foundation/format/safeHref';
import { translate } from '~/foundation/shell/language';
import { refetchUserOnReturn } from '~/foundation/shell/user';

/**
 * Tells whether the user enters a new card or bank on the payment page. A saved card or bank is usually charged at
 * once.
 */
export const isNewPaymentMethod = ({ payload }: Pick<PaymentCard, 'payload'>): boolean =>
  payload === 'new_card' || payload === 'new_sbp';

/** Tells whether the payment page needs a new browser tab. The phone app opens the page without one. */
export const needsPaymentWindow = (card: Pick<PaymentCard, 'payload'>): boolean =>
  !isNativeApp() && isNewPaymentMethod(card);

/** Opens a blank browser tab. Returns null if the browser blocks it. */
export function openBlankWindow(): Window | null {
  const blank = window.open('about:blank', '_blank');
  if (!blank) return null;
  // The payment page must have no access to our page. With "noopener" we would have no access to the new tab either.
  blank.opener = null;
  blank.document.title = translate('common:loading');
  return blank;
}

/** The result of a payment request. "unclear" means that nobody knows whether the user has paid. */
export type PaymentResponse =
  { kind: 'page'; address: string } | { kind: 'gift'; code: string } | { kind: 'paid' } | { kind: 'unclear' };

/**
 * Reads the response to a payment: a text is the payment page's address, `token` is a gift's code, all else means paid.
 */
export function parsePaymentResponse(answer: unknown): PaymentResponse {
  if (typeof answer === 'string') {
    const address = answer.trim();
    if (!address) return { kind: 'paid' };
    // A relative address can't be the payment page, because that page is on another site.
    const isPage = !address.startsWith('/') && safeHref(address) !== undefined;
    return isPage ? { kind: 'page', address } : { kind: 'unclear' };
  }
  const token = (answer as { token?: unknown } | null)?.token;
  return typeof token === 'string' && token ? { kind: 'gift', code: token } : { kind: 'paid' };
}

let isRefetchOnReturnActive = false;

/** Refetches the user whenever they return to this browser tab, because they may have paid on the payment page. */
export function ensureUserRefetchOnReturn(): void {
  if (!isRefetchOnReturnActive) refetchUserOnReturn();
  isRefetchOnReturnActive = true;
}

/**
 * Shows the payment page. Returns false if the user has already closed the browser tab that was opened for this page.
 */
export function showPaymentPage(address: string, blank: Window | null): boolean {
  if (blank?.closed) return false;
  ensureUserRefetchOnReturn();
  if (blank) blank.location.replace(address);
  // The phone app opens the address in the phone's browser and keeps this page. A new window would be blocked there,
  // because it would open after a request and not during a click.
  else window.location.assign(address);
  return true;
}
