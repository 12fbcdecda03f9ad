// Finds out how a payment has ended, and tells all browser tabs. If the page is closed or reloaded during a payment,
// another browser tab or the next page load verifies the payment.
import { useEffect } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { closeDialog, type DialogName, openDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { pollAccountUntil } from '~/foundation/shell/pollAccountUntil';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { isBought } from './goods';
import {
  isCurrentPayment,
  isDialogOpen,
  isPaymentOver,
  isPaymentStored,
  type Payment,
  type PaymentEndState,
  paymentStore,
  readStoredPayment,
  readUnfinishedPayment,
  removeStoredPayment,
  setAndStorePayment,
  storePayment,
  withPaymentLock,
} from './paymentRecord';
import { ensureUserRefetchOnReturn } from './paymentWindow';
import { forgetUnverifiedPayments, rememberUnverifiedPayment } from './unverifiedPayments';

const SELLING_DIALOGS = ['subscription', 'extraRequests'] as const;
/** The time that a user needs to read the toast about a payment's end. */
const READING_MS = 3000;

/** The id of the last payment whose payment page this browser tab has opened. */
let idOnPage: string | undefined;

/** Returns the payment that is under way in any browser tab, or that couldn't be verified. Otherwise returns null. */
export function usePayment(): Payment | null {
  useEffect(syncPayments, []);
  return paymentStore(({ payment }) => payment);
}

/**
 * Closes the selling dialog, and tells all browser tabs that the client's work on a payment is over. With the state
 * 'onPage', the user continues the payment on the payment page. Shows a toast if the payment was successful, unless the
 * user sees the code of a paid gift instead.
 */
export function endPayment(payment: Payment, state: PaymentEndState, isGiftCodeShown = false): void {
  const ended = { ...payment, state };
  if (state === 'paid') forgetUnverifiedPayments(payment.goods.kind);
  // The dialog closes before its buttons become enabled, so that nothing can be bought while the dialog fades out.
  closeDialog(payment.dialog);
  if (state === 'onPage') {
    idOnPage = payment.id;
    // The packages of requests open above the price list. The user doesn't need it after paying for requests.
    closeDialog('subscription');
  }
  // While this browser tab requested a payment page, another browser tab may have started a payment and stored it. That
  // stored payment must not be overwritten.
  const isShared = !readUnfinishedPayment() || isPaymentStored(payment);
  if (isShared) storePayment(ended);
  // Other browser tabs still learn of the payment's end, but none shows a toast for a payment that is no longer stored.
  if (isGiftCodeShown) removeStoredPayment(ended);
  handlePaymentEnd(ended, isShared);
}

/**
 * Loads the account again after a payment has ended, or when the user continues it on the payment page. If the payment
 * was successful, also closes all selling dialogs and shows a toast. Runs in every browser tab, so that none goes on
 * selling goods that are already paid. `isShared` means that the payment's end was stored for the other browser tabs.
 */
function handlePaymentEnd(payment: Payment, isShared: boolean): void {
  // All selling dialogs close, because their buttons become enabled now, and a user may still be pressing one of them.
  if (payment.state === 'paid') closeSellingDialogs();
  if (isCurrentPayment(payment)) paymentStore.setState({ payment: null });
  refreshAccount(payment);
  toastIfPaidAndCleanUp(payment, isShared);
}

const closeSellingDialogs = () => SELLING_DIALOGS.forEach(closeDialog);

/**
 * Loads the account again. After a successful payment, loads it up to three times, until it shows the goods: a request
 * can fail, and the service may add the goods a moment later. One response is enough for a gift, which the account
 * never shows, and if `buyer` is unknown.
 */
function refreshAccount({ goods, buyer, state }: Payment): void {
  // Checks the record that the page shows. The loaded one isn't shown if a newer request has begun, and that can fail.
  const isShown = (loaded: UserRecord) =>
    !buyer || goods.kind === 'gift' || isBought(goods, buyer, userStore.getState().user ?? loaded);
  pollAccountUntil(isShown, state === 'paid' ? 3 : 1);
}

function toastIfPaidAndCleanUp(payment: Payment, isShared: boolean): void {
  if (payment.state !== 'ended') stopWatching();
  if (payment.state === 'onPage') watchAccount(payment);
  whenPageVisible(async () => {
    // Once the user has read the toast in one browser tab, the payment is no longer stored. A tab to which the user
    // returns later must not repeat the toast.
    const isRead = isShared && !isPaymentStored(payment);
    if (payment.state === 'paid' && !isRead) toasts.successToast(translate('common:payment_successful'));
    // If the page is closed or reloaded before the user has read the toast, the next page load repeats the toast.
    await sleep(READING_MS);
    removeStoredPayment(payment);
  });
}

let stopWatching = () => {};

/**
 * Waits until the account shows a payment that the user makes on the payment page. If the selling dialog is open again
 * by then, it closes, and a toast says that the payment was successful. For requests, the toast tells their new number
 * instead, because a friend's sign-up adds requests, too. This toast also appears without the dialog, but only in the
 * browser tab that has opened the payment page.
 */
function watchAccount(payment: Payment): void {
  const { goods, buyer, dialog } = payment;
  ensureUserRefetchOnReturn();
  stopWatching = userStore.subscribe(({ user }, { user: shown }) => {
    if (!user || !buyer || !isBought(goods, buyer, user)) return;
    stopWatching();
    forgetUnverifiedPayments(goods.kind);
    // If the page has already shown the goods, the user has opened the dialog to buy something else.
    const isNew = !shown || !isBought(goods, buyer, shown);
    const isOffered = isDialogOpen(dialog);
    if (!isNew || (!isOffered && payment.id !== idOnPage)) return;
    if (goods.kind === 'requests') {
      if (isOffered) closeSellingDialogs();
      const count = user.extraRequestsCount?.toLocaleString('ru-RU');
      whenPageVisible(() => toasts.successToast(`${translate('common:menu_additional_requests')}: ${count}`));
    } else if (isOffered) handlePaymentEnd({ ...payment, state: 'paid' }, false);
  });
}

/** Runs the callback as soon as this browser tab is visible, because nobody reads a toast in a hidden one. */
function whenPageVisible(callback: () => void): void {
  if (document.hidden) document.addEventListener('visibilitychange', callback, { once: true });
  else callback();
}

/** Checks again whether the account shows this payment, as soon as no other browser tab is working on a payment. */
export const retryPaymentVerification = (payment: Payment): Promise<void> =>
  withPaymentLock(() => verifyPayment(payment));

/**
 * Polls the account until it shows the payment, but at most `times` times, by default for about a minute. Resolves with
 * false at once for a gift, because the buyer's account never shows it.
 */
export const findPaymentInAccount = async ({ goods, buyer }: Payment, times?: number): Promise<boolean> =>
  goods.kind !== 'gift' && buyer !== null && pollAccountUntil((user) => isBought(goods, buyer, user), times);

/**
 * Polls the account until it shows the payment. If that takes too long, or for a gift, a toast says that the payment
 * couldn't be verified.
 */
export async function verifyPayment(payment: Payment): Promise<void> {
  setAndStorePayment({ ...payment, state: 'lost' });
  if (await findPaymentInAccount(payment)) {
    endPayment(payment, 'paid');
  } else {
    setAndStorePayment({ ...payment, state: 'unknown' });
    toasts.errorToast(translate('common:error_payment_verification'));
  }
}

/**
 * Verifies a payment that was unfinished when its browser tab was closed or reloaded. Runs in another open browser tab
 * or after the reload.
 */
async function takeOverPayment(unfinished: Payment): Promise<void> {
  if (!isCurrentPayment(unfinished)) return;
  // Just before it was closed, the browser tab that started the payment may have stored how the payment ended. Such a
  // change reaches other browser tabs with a delay, so local storage is read only after this request.
  await refetchUser();
  const payment = readUnfinishedPayment();
  if (payment?.id === unfinished.id && payment.state !== 'unknown') await verifyPayment(payment);
  else if (isCurrentPayment(unfinished)) paymentStore.setState({ payment });
}

function handleStoredPayment(payment: Payment): void {
  if (isPaymentOver(payment)) {
    handlePaymentEnd(payment, true);
    return;
  }
  paymentStore.setState({ payment });
  if (payment.state !== 'unknown') withPaymentLock(() => takeOverPayment(payment));
}

let isSyncing = false;

/**
 * If the page was closed or reloaded during a payment, the first call finds out whether that payment has succeeded. The
 * first call also starts to listen for payments in other browser tabs. Later calls do nothing.
 */
export function syncPayments(): void {
  if (isSyncing) return;
  isSyncing = true;
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === storageKeys.UNFINISHED_PAYMENT && newValue) handleStoredPayment(JSON.parse(newValue));
  });
  paymentStore.setState({ payment: readUnfinishedPayment() });
  const kept = readStoredPayment();
  if (kept && isPaymentOver(kept)) {
    refreshAccount(kept);
    toastIfPaidAndCleanUp(kept, true);
  } else if (kept) handleStoredPayment(kept);
}

/**
 * Calls `syncPayments`, and shows a toast if a payment is still being processed. If an earlier check couldn't verify
 * the payment, returns the payment instead, so that the caller can open the dialog about it.
 */
export async function verifyInterruptedPayment(
  load: (dialog: DialogName) => Promise<unknown>,
): Promise<Payment | undefined> {
  syncPayments();
  const { payment } = paymentStore.getState();
  if (payment?.state === 'unknown') {
    // While the code of an opened dialog is still loading, any click cancels the dialog. So the code is loaded before
    // the caller opens the dialog.
    await load(payment.dialog).catch(() => {});
    return payment;
  }
  if (payment) toasts.attentionToast(translate('common:payment_pending'));
}

/** Opens the dialog that tells of this payment, unless the user has dismissed the payment in another browser tab. */
export function showUnverifiedPayment(payment: Payment): void {
  if (isCurrentPayment(payment)) openDialog(payment.dialog);
}

/**
 * Ends a payment that couldn't be verified, so that the user can buy again. Before a similar purchase, the client
 * checks whether this payment has succeeded after all. For gifts, such a check isn't possible.
 */
export function dismissUnverifiedPayment(payment: Payment): void {
  rememberUnverifiedPayment(payment);
  endPayment(payment, 'ended');
}
