// The one payment that is under way, as all windows and the pages that follow know it.
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { type DialogName, dialogStore } from '~/foundation/shell/dialogs';
import { inTurn } from '~/foundation/shell/windows';
import type { Account, Goods } from './goods';

export interface PaymentRequest {
  goods: Goods;
  /** What is bought and for how much, in words. */
  text: string;
  /** Sells these goods, and tells what became of the payment. */
  dialog: DialogName;
}

/** On a payment page everything is still open, and only that page will know. */
export type End = 'paid' | 'onPage' | 'ended';

export interface Payment extends PaymentRequest {
  id: string;
  /** Of the card that pays. */
  payload: string;
  /** "lost" while the account is looked at for want of an answer, "unknown" when it didn't tell either. */
  state: 'running' | 'lost' | 'unknown' | End;
  /** As the account was before. */
  buyer: Account | null;
}

const { UNFINISHED_PAYMENT } = storageKeys;

/** The last one to be written down, which may be over. */
export function readKept(): Payment | null {
  const kept = localStore.readJson(UNFINISHED_PAYMENT) as Partial<Payment> | null;
  return kept?.goods?.kind && kept.dialog && kept.state ? (kept as Payment) : null;
}

export const isKept = ({ id }: Payment): boolean => readKept()?.id === id;

export const isOver = ({ state }: Payment): boolean => state === 'paid' || state === 'onPage' || state === 'ended';

export function paymentUnderWay(): Payment | null {
  const kept = readKept();
  return kept && isOver(kept) ? null : kept;
}

/** The one that is under way, in whichever window. */
export const paymentStore = create<{ payment: Payment | null }>(() => ({ payment: paymentUnderWay() }));

export const isCurrent = ({ id }: Payment): boolean => paymentStore.getState().payment?.id === id;

/** Whoever has closed it is busy elsewhere. */
export const isDialogOpen = (name: DialogName): boolean => dialogStore.getState()[name] !== undefined;

/** Other windows hear it. */
export const write = (payment: Payment): void => localStore.setItem(UNFINISHED_PAYMENT, JSON.stringify(payment));

export function keep(payment: Payment): void {
  paymentStore.setState({ payment });
  write(payment);
}

export function forget(payment: Payment): void {
  if (isKept(payment)) localStore.removeItem(UNFINISHED_PAYMENT);
}

/** One page at a time deals with a payment. */
export const payInTurn = <Result>(work: () => Promise<Result>): Promise<Result> => inTurn(UNFINISHED_PAYMENT, work);
