// Opens the payment page, which belongs to another company, in a new browser tab. Browsers allow a new tab only during
// a click, but the page's address is only known later. So the click opens a blank tab, and the payment page loads there
// later.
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

/**
 * Tells whether a payment needs a new browser tab for the payment page. Only a new card or bank needs one, and not in
 * the phone app, which opens the payment page in the phone's browser.
 */
export const needsPaymentWindow = (card: Pick<PaymentCard, 'payload'>): boolean =>
  !isNativeApp() && isNewPaymentMethod(card);

/** Opens a browser tab that only says that it is loading. Returns null if the browser blocks it. */
export function openBlankWindow(): Window | null {
  const blank = window.open('about:blank', '_blank');
  if (!blank) return null;
  // The payment page must have no access to our page. With "noopener" we would have no access to the new tab either.
  blank.opener = null;
  const { head, body } = blank.document;
  head.innerHTML = '<meta name="viewport" content="width=device-width">';
  body.style.cssText = 'margin: 40vh 16px; font: 18px sans-serif; text-align: center';
  body.textContent = translate('common:loading');
  blank.document.title = translate('common:loading');
  return blank;
}

/** The result of a payment request. "unclear" means that nobody knows whether the user has paid. */
export type PaymentResponse =
  { kind: 'page'; address: string } | { kind: 'gift'; code: string } | { kind: 'paid' } | { kind: 'unclear' };

/**
 * Reads the service's response to a payment. A text is the payment page's address, and `token` is a gift's code. An
 * empty text or any other object means paid.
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

/**
 * Refetches the user's record each time they return to this browser tab from now on, because they may have paid on the
 * payment page.
 */
export function ensureUserRefetchOnReturn(): void {
  if (!isRefetchOnReturnActive) refetchUserOnReturn();
  isRefetchOnReturnActive = true;
}

/**
 * Shows the payment page. Returns false if the user has already closed `blank`, the browser tab that was opened for the
 * payment page.
 */
export function showPaymentPage(address: string, blank: Window | null): boolean {
  if (blank?.closed) return false;
  ensureUserRefetchOnReturn();
  if (blank) blank.location.replace(address);
  // Without a blank tab, the payment page replaces our page. Only the phone app keeps our page, and opens the address
  // in the phone's browser. A new tab would be blocked here, because the click is over.
  else window.location.assign(address);
  return true;
}
