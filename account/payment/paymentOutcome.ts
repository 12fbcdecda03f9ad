// What becomes of a payment. Every window hears it, and what a page has left undone another one looks into.
import { useEffect } from 'react';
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
const READING_MS = 3000;

export function usePayment(): Payment | null {
  useEffect(syncPayments, []);
  return paymentStore(({ payment }) => payment);
}

/** Its dialog goes first: what fades away sells nothing more. */
export function endPayment(payment: Payment, state: PaymentEndState): void {
  const ended = { ...payment, state };
  if (state === 'paid') forgetUnverifiedPayments(payment.goods.kind);
  closeDialog(payment.dialog);
  // Another window may have begun a payment while this one asked for a payment page.
  if (!readUnfinishedPayment() || isPaymentStored(payment)) storePayment(ended);
  handlePaymentEnd(ended);
}

/** In every window: none goes on selling what is paid. */
function handlePaymentEnd(payment: Payment): void {
  // Other goods may stand for sale as well, under a finger that is still pressing the button that was asleep.
  if (payment.state === 'paid') for (const dialog of SELLING_DIALOGS) closeDialog(dialog);
  if (isCurrentPayment(payment)) paymentStore.setState({ payment: null });
  refetchUser();
  toastIfPaidAndCleanUp(payment);
}

function toastIfPaidAndCleanUp(payment: Payment): void {
  if (payment.state !== 'ended') stopWatching();
  if (payment.state === 'onPage') watchAccount(payment);
  whenPageVisible(async () => {
    if (payment.state === 'paid') toasts.successToast(translate('common:payment_successful'));
    // A page that goes before anybody has read this leaves it to the next one.
    await sleep(READING_MS);
    removeStoredPayment(payment);
  });
}

let stopWatching = () => {};

/** Whoever comes back from the payment page to a dialog that sells the same learns there that it is paid. */
function watchAccount(payment: Payment): void {
  const { goods, buyer, dialog } = payment;
  ensureUserRefetchOnReturn();
  stopWatching = userStore.subscribe(({ user }) => {
    if (!user || !buyer || !isBought(goods, buyer, user)) return;
    stopWatching();
    forgetUnverifiedPayments(goods.kind);
    if (isDialogOpen(dialog)) handlePaymentEnd({ ...payment, state: 'paid' });
  });
}

/** Nobody reads what a hidden window says. */
function whenPageVisible(callback: () => void): void {
  if (document.hidden) document.addEventListener('visibilitychange', callback, { once: true });
  else callback();
}

export const retryPaymentVerification = (payment: Payment): Promise<void> =>
  withPaymentLock(() => verifyPayment(payment));

/** Looks at the account until it shows that the payment went through. */
export async function verifyPayment(payment: Payment): Promise<void> {
  const { goods, buyer } = payment;
  setAndStorePayment({ ...payment, state: 'lost' });
  const canTell = goods.kind !== 'gift' && buyer !== null;
  if (canTell && (await pollAccountUntil((user) => isBought(goods, buyer, user)))) {
    endPayment(payment, 'paid');
  } else {
    setAndStorePayment({ ...payment, state: 'unknown' });
    toasts.errorToast(translate('common:error_payment_verification'));
  }
}

/** What a page has left undone is looked into by another one. */
async function takeOverPayment(left: Payment): Promise<void> {
  if (!isCurrentPayment(left)) return;
  // By the time of the answer the storage shows how the other page has ended.
  await refetchUser();
  const payment = readUnfinishedPayment();
  if (payment?.id === left.id && payment.state !== 'unknown') await verifyPayment(payment);
  else if (isCurrentPayment(left)) paymentStore.setState({ payment });
}

function handleStoredPayment(payment: Payment): void {
  if (isPaymentOver(payment)) {
    handlePaymentEnd(payment);
    return;
  }
  paymentStore.setState({ payment });
  if (payment.state !== 'unknown') withPaymentLock(() => takeOverPayment(payment));
}

let isSyncing = false;

/** Goes on with the payment of an earlier page, and knows of those in other windows. */
export function syncPayments(): void {
  if (isSyncing) return;
  isSyncing = true;
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === storageKeys.UNFINISHED_PAYMENT && newValue) handleStoredPayment(JSON.parse(newValue));
  });
  paymentStore.setState({ payment: readUnfinishedPayment() });
  const kept = readStoredPayment();
  if (kept && isPaymentOver(kept)) toastIfPaidAndCleanUp(kept);
  else if (kept) handleStoredPayment(kept);
}

/**
 * For a page that begins: says at once what it knows of the payment that an earlier one has left. One that nobody could
 * verify it hands back, for a dialog whose code is here by then: a press elsewhere would turn it down on its way.
 */
export async function resumePayment(load: (dialog: DialogName) => Promise<unknown>): Promise<Payment | undefined> {
  syncPayments();
  const { payment } = paymentStore.getState();
  if (payment?.state === 'unknown') {
    await load(payment.dialog).catch(() => {});
    return payment;
  }
  if (payment) toasts.attentionToast(translate('common:payment_pending'));
}

/** Another window may have let the user buy again. */
export function showUnverifiedPayment(payment: Payment): void {
  if (isCurrentPayment(payment)) openDialog(payment.dialog);
}

/** Lets the user buy again. */
export function dismissUnverifiedPayment(payment: Payment): void {
  rememberUnverifiedPayment(payment);
  endPayment(payment, 'ended');
}
