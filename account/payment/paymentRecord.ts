// The one payment that is under way, as all windows and the pages that follow know it.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { runExclusively } from '~/foundation/shell/browserTabs';
import { type DialogName, dialogStore } from '~/foundation/shell/dialogs';
import type { AccountSnapshot, Goods } from './goods';

export interface PaymentRequest {
  goods: Goods;
  /** What is bought and for how much, in words. */
  text: string;
  /** Sells these goods, and tells what became of the payment. */
  dialog: DialogName;
}

/** On a payment page everything is still open, and only that page will know. */
export type PaymentEndState = 'paid' | 'onPage' | 'ended';

export interface Payment extends PaymentRequest {
  id: string;
  /** Of the card that pays. */
  payload: string;
  /** "lost" while the account is looked at for want of an answer, "unknown" when it didn't tell either. */
  state: 'running' | 'lost' | 'unknown' | PaymentEndState;
  /** As the account was before. */
  buyer: AccountSnapshot | null;
}

const { UNFINISHED_PAYMENT } = storageKeys;

/** The last one to be written down, which may be over. */
export function readStoredPayment(): Payment | null {
  const kept = localStore.readJson(UNFINISHED_PAYMENT) as Partial<Payment> | null;
  return kept?.goods?.kind && kept.dialog && kept.state ? (kept as Payment) : null;
}

export const isPaymentStored = ({ id }: Payment): boolean => readStoredPayment()?.id === id;

export const isPaymentOver = ({ state }: Payment): boolean =>
  state === 'paid' || state === 'onPage' || state === 'ended';

export function readUnfinishedPayment(): Payment | null {
  const kept = readStoredPayment();
  return kept && isPaymentOver(kept) ? null : kept;
}

/** The one that is under way, in whichever window. */
export const paymentStore = create<{ payment: Payment | null }>(() => ({ payment: readUnfinishedPayment() }));

export const isCurrentPayment = ({ id }: Payment): boolean => paymentStore.getState().payment?.id === id;

/** Whoever has closed it is busy elsewhere. */
export const isDialogOpen = (name: DialogName): boolean => dialogStore.getState()[name] !== undefined;

/** Other windows hear it. */
export const storePayment = (payment: Payment): void => localStore.setItem(UNFINISHED_PAYMENT, JSON.stringify(payment));

export function setAndStorePayment(payment: Payment): void {
  paymentStore.setState({ payment });
  storePayment(payment);
}

export function removeStoredPayment(payment: Payment): void {
  if (isPaymentStored(payment)) localStore.removeItem(UNFINISHED_PAYMENT);
}

/** One page at a time deals with a payment. */
export const withPaymentLock = <Result>(work: () => Promise<Result>): Promise<Result> =>
  runExclusively(UNFINISHED_PAYMENT, work);
