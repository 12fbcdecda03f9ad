// The payment that is under way. Local storage shares it with other browser tabs, and keeps it when the page reloads.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { isStorageOwnedByPage } from '~/foundation/http/pageOwner';
import { localStore } from '~/foundation/native/storage';
import { runExclusively } from '~/foundation/shell/browserTabs';
import { type DialogName, dialogStore } from '~/foundation/shell/dialogs';
import type { AccountSnapshot, Goods } from './goods';

/** What the user pays for. Stored as a part of `Payment`, so its fields must keep their names. */
export interface PaymentRequest {
  goods: Goods;
  /** The goods and their price in words, as the user reads them. */
  text: string;
  /** The dialog that sells these goods. If the response to the payment is lost, this dialog shows a notice about it. */
  dialog: DialogName;
}

/**
 * The states in which our work on a payment is over. "onPage": the payment continues on the payment page, which doesn't
 * tell the client how it ends. "ended": the payment failed, or the user has dismissed it because it couldn't be
 * verified. Stored as `state` of `Payment`, so the values must stay.
 */
export type PaymentEndState = 'paid' | 'onPage' | 'ended';

/**
 * A payment and its state. Stored in local storage under `UNFINISHED_PAYMENT`, so its fields and values must keep their
 * names.
 */
export interface Payment extends PaymentRequest {
  id: string;
  /** The `payload` of the chosen `PaymentCard`, which identifies the payment method. */
  payload: string;
  /**
   * "lost": the response was lost, and the account is being checked. "unknown": the account doesn't show the payment,
   * so nobody knows whether it succeeded.
   */
  state: 'running' | 'lost' | 'unknown' | PaymentEndState;
  /**
   * The account as it was before the payment. The client later compares the account with this copy, to find out whether
   * the goods are paid. After an earlier payment that couldn't be verified, this is the account before that payment,
   * because the goods may already be paid. Null if the account wasn't loaded.
   */
  buyer: AccountSnapshot | null;
}

const { UNFINISHED_PAYMENT } = storageKeys;

/** Returns the payment that was stored last. It may be over. */
export function readStoredPayment(): Payment | null {
  const kept = localStore.readJson(UNFINISHED_PAYMENT) as Partial<Payment> | null;
  return kept?.goods?.kind && kept.dialog && kept.state ? (kept as Payment) : null;
}

/** Tells whether local storage holds this payment, and not another one. */
export const isPaymentStored = ({ id }: Payment): boolean => readStoredPayment()?.id === id;

/** Tells whether our work on a payment is over. The user may still be paying on the payment page. */
export const isPaymentOver = ({ state }: Payment): boolean =>
  state === 'paid' || state === 'onPage' || state === 'ended';

/** Returns the payment from local storage, or null if it is over. */
export function readUnfinishedPayment(): Payment | null {
  const kept = readStoredPayment();
  return kept && isPaymentOver(kept) ? null : kept;
}

/** The payment that is under way in any browser tab, or that couldn't be verified and isn't dismissed yet. */
export const paymentStore = create<{ payment: Payment | null }>(() => ({ payment: readUnfinishedPayment() }));

/** Tells whether `paymentStore` holds this payment, and not another one. */
export const isCurrentPayment = ({ id }: Payment): boolean => paymentStore.getState().payment?.id === id;

export const isDialogOpen = (name: DialogName): boolean => dialogStore.getState()[name] !== undefined;

/**
 * Stores a payment. Other browser tabs learn of it from the `storage` event. Stores nothing if another user has signed
 * in in another browser tab, because the payment would then count as that user's.
 */
export function storePayment(payment: Payment): void {
  if (isStorageOwnedByPage()) localStore.setItem(UNFINISHED_PAYMENT, JSON.stringify(payment));
}

/** Makes this payment the current one here, and stores it for the other browser tabs. */
export function setAndStorePayment(payment: Payment): void {
  paymentStore.setState({ payment });
  storePayment(payment);
}

/** Removes this payment from local storage, unless another payment has replaced it. */
export function removeStoredPayment(payment: Payment): void {
  if (isPaymentStored(payment)) localStore.removeItem(UNFINISHED_PAYMENT);
}

/** Waits until no other browser tab is working on a payment. Then runs `work`. */
export const withPaymentLock = <Result>(work: () => Promise<Result>): Promise<Result> =>
  runExclusively(UNFINISHED_PAYMENT, work);
