// Payments are orders: one at a time, and each outlives the dialog, the screen and the page that began it. A refusal ends
// it. An answer that got lost doesn't say what the bank did, so the account is looked at before anybody pays again.
import { useEffect } from 'react';
import { create } from 'zustand';
import type { PaymentCard } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { localStore } from '~/foundation/native/storage';
import type { DialogName } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { lookAtAccount } from '~/foundation/shell/lookAtAccount';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { keepGiftCode } from '~/plans/giftCode';
import { type Account, type Goods, isBought } from './goods';
import {
  isNewMethod,
  needsPaymentWindow,
  openBlankWindow,
  type PaymentAnswer,
  readPaymentAnswer,
  showPaymentPage,
} from './paymentWindow';

interface PaymentRequest {
  goods: Goods;
  /** What is bought and for how much, in words. */
  text: string;
  /** Sells these goods, and tells what became of the payment. */
  dialog: DialogName;
}

export interface Payment extends PaymentRequest {
  /** "lost" while the account is looked at for want of an answer, "unknown" when it didn't tell either. */
  state: 'running' | 'lost' | 'unknown';
  /** As the account was before. */
  buyer: Account | null;
}

const { UNFINISHED_PAYMENT } = storageKeys;

function readKept(): Payment | null {
  const kept = localStore.readJson(UNFINISHED_PAYMENT) as Partial<Payment> | null;
  return kept?.goods?.kind && kept.dialog && kept.state ? (kept as Payment) : null;
}

export const paymentStore = create<{ payment: Payment | null }>(() => ({ payment: readKept() }));

export function usePayment(): Payment | null {
  useEffect(followPayments, []);
  return paymentStore(({ payment }) => payment);
}

/** For the pages that follow this one, too, and for other windows. */
function setPayment(payment: Payment | null): void {
  paymentStore.setState({ payment });
  if (payment) localStore.setItem(UNFINISHED_PAYMENT, JSON.stringify(payment));
  else localStore.removeItem(UNFINISHED_PAYMENT);
}

/** One page at a time deals with a payment. The browser lets the next one in also when a page has gone. */
async function inTurn(work: () => Promise<unknown>): Promise<void> {
  try {
    await navigator.locks.request(UNFINISHED_PAYMENT, work);
  } catch {
    // Where there are no turns.
    await work();
  }
}

/** What a page has left undone is looked into by another one. */
async function takeOver(): Promise<void> {
  // By the time of the answer the storage shows how the other page has ended.
  await refetchUser();
  const payment = readKept();
  paymentStore.setState({ payment });
  if (payment && payment.state !== 'unknown') await lookInto(payment);
}

function followKept(): void {
  const payment = readKept();
  paymentStore.setState({ payment });
  if (payment && payment.state !== 'unknown') inTurn(takeOver);
}

let isFollowing = false;

/** Goes on with the payment of an earlier page, and knows of those in other windows. */
export function followPayments(): void {
  if (isFollowing) return;
  isFollowing = true;
  window.addEventListener('storage', ({ key }) => key === UNFINISHED_PAYMENT && followKept());
  // One that has just begun here needs nobody else.
  if (readKept()) followKept();
}

/** Lets the user buy again. */
export const forgetPayment = (): void => setPayment(null);

interface PaymentOrder extends PaymentRequest {
  card: PaymentCard;
  send: () => Promise<unknown>;
  /** For a refusal without words of its own. */
  failureText: string;
}

type Outcome = 'paid' | 'gift' | 'ended' | undefined;

function accountNow(): Account | null {
  const { user } = userStore.getState();
  return user && { subscription: user.subscription, extraRequestsCount: user.extraRequestsCount };
}

/**
 * Resolves with what the dialog is to do next: "ended" when nothing is paid, or not on this page. With nothing while
 * another payment runs, and when the answer got lost: what became of that one the user is told without the caller.
 */
export async function pay(order: PaymentOrder): Promise<Outcome> {
  if (paymentStore.getState().payment) return undefined;
  const outcome = carryOut(order);
  inTurn(() => {
    // Not before this page's turn: another window would take the payment for one that was left.
    const { payment } = paymentStore.getState();
    // A card that nobody has entered yet can't be charged: the next page has nothing to look for.
    if (payment && !isNewMethod(order.card)) setPayment(payment);
    return outcome;
  });
  return outcome;
}

async function carryOut({ card, send, failureText, ...request }: PaymentOrder): Promise<Outcome> {
  const payment: Payment = { ...request, state: 'running', buyer: accountNow() };
  paymentStore.setState({ payment });
  const blank = needsPaymentWindow(card) ? openBlankWindow() : null;

  const answer = await ask(send);
  if (answer.kind !== 'page') blank?.close();
  if (answer.kind === 'unclear' && !isNewMethod(card)) {
    await lookInto(payment);
    return undefined;
  }

  if (answer.kind === 'gift') await keepGiftCode(answer.code);
  setPayment(null);
  refetchUser();
  if (answer.kind === 'paid' || answer.kind === 'gift') {
    toasts.successToast(translate('common:payment_successful'));
    return answer.kind;
  }
  if (answer.kind === 'refused') toastFailure(answer.failure, failureText);
  else if (answer.kind === 'unclear' || !showPaymentPage(answer.address, blank)) {
    toasts.errorToast(translate('common:error_payment_repeat'));
  }
  return 'ended';
}

async function ask(send: () => Promise<unknown>): Promise<PaymentAnswer | { kind: 'refused'; failure: HttpError }> {
  try {
    return readPaymentAnswer(await send());
  } catch (reason) {
    const failure = toHttpError(reason);
    return isRefusal(failure) ? { kind: 'refused', failure } : { kind: 'unclear' };
  }
}

export const lookAgain = (payment: Payment): Promise<void> => inTurn(() => lookInto(payment));

/** Looks at the account until it shows that the payment went through. */
async function lookInto(payment: Payment): Promise<void> {
  const { goods, buyer } = payment;
  setPayment({ ...payment, state: 'lost' });
  const canTell = goods.kind !== 'gift' && buyer !== null;
  const isPaid = canTell && (await lookAtAccount((user) => isBought(goods, buyer, user)));
  if (isPaid) {
    setPayment(null);
    toasts.successToast(translate('common:payment_successful'));
  } else {
    setPayment({ ...payment, state: 'unknown' });
    toasts.errorToast(translate('common:error_payment_verification'));
  }
}
