// Payments are orders: one at a time, and each outlives the dialog, the screen and the page that began it. A refusal ends
// it. An answer that got lost doesn't say what the bank did, so the account is looked at before anybody pays again.
import { useEffect } from 'react';
import { create } from 'zustand';
import type { PaymentCard } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { randomUuid } from '~/foundation/format/randomUuid';
import { sleep } from '~/foundation/format/sleep';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { localStore } from '~/foundation/native/storage';
import { closeDialog, type DialogName, isDialogOpen, openDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { lookAtAccount } from '~/foundation/shell/lookAtAccount';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { keepGiftCode } from '~/plans/giftCode';
import { type Account, type Goods, isBought } from './goods';
import {
  expectReturn,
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

/** On a payment page everything is still open, and only that page will know. */
type End = 'paid' | 'onPage' | 'ended';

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

const READING_MS = 3000;

function readKept(): Payment | null {
  const kept = localStore.readJson(UNFINISHED_PAYMENT) as Partial<Payment> | null;
  return kept?.goods?.kind && kept.dialog && kept.state ? (kept as Payment) : null;
}

const isKept = ({ id }: Payment): boolean => readKept()?.id === id;

const isOver = ({ state }: Payment): boolean => state === 'paid' || state === 'onPage' || state === 'ended';

function paymentUnderWay(): Payment | null {
  const kept = readKept();
  return kept && isOver(kept) ? null : kept;
}

/** The one that is under way, in whichever window. */
export const paymentStore = create<{ payment: Payment | null }>(() => ({ payment: paymentUnderWay() }));

const isCurrent = ({ id }: Payment): boolean => paymentStore.getState().payment?.id === id;

export function usePayment(): Payment | null {
  useEffect(followPayments, []);
  return paymentStore(({ payment }) => payment);
}

/** For the pages that follow this one, too, and for other windows. */
function keep(payment: Payment): void {
  paymentStore.setState({ payment });
  localStore.setItem(UNFINISHED_PAYMENT, JSON.stringify(payment));
}

/** Its dialog goes first: what fades away sells nothing more. */
function end(payment: Payment, state: End): void {
  const ended = { ...payment, state };
  closeDialog(payment.dialog);
  // Another window may have begun a payment while this one asked for a payment page.
  if (!paymentUnderWay() || isKept(payment)) localStore.setItem(UNFINISHED_PAYMENT, JSON.stringify(ended));
  hearEnd(ended);
}

/** In every window: none goes on selling what is paid, and each may be the one that the user looks at. */
function hearEnd(payment: Payment): void {
  if (isCurrent(payment)) paymentStore.setState({ payment: null });
  if (payment.state === 'onPage') watchAccount(payment);
  if (payment.state === 'paid') {
    stopWatching();
    closeDialog(payment.dialog);
  }
  refetchUser();
  whenSeen(async () => {
    if (payment.state === 'paid') toasts.successToast(translate('common:payment_successful'));
    // A page that goes before anybody has read this leaves it to the next one.
    await sleep(READING_MS);
    if (isKept(payment)) localStore.removeItem(UNFINISHED_PAYMENT);
  });
}

let stopWatching = () => {};

/** Whoever comes back from the payment page to a dialog that sells the same learns there that it is paid. */
function watchAccount(payment: Payment): void {
  const { goods, buyer, dialog } = payment;
  stopWatching();
  expectReturn();
  stopWatching = userStore.subscribe(({ user }) => {
    if (!user || !buyer || !isBought(goods, buyer, user)) return;
    stopWatching();
    if (isDialogOpen(dialog)) hearEnd({ ...payment, state: 'paid' });
  });
}

/** Nobody reads what a hidden window says. */
function whenSeen(say: () => void): void {
  if (document.hidden) document.addEventListener('visibilitychange', say, { once: true });
  else say();
}

/** One page at a time deals with a payment. The browser lets the next one in also when a page has gone. */
async function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  let running: Promise<Result> | undefined;
  const begin = () => {
    running ??= work();
    return running;
  };
  // Where there are no turns, the work begins all the same, and never twice.
  await navigator.locks?.request(UNFINISHED_PAYMENT, begin).catch(() => {});
  return begin();
}

/** What a page has left undone is looked into by another one. */
async function takeOver(left: Payment): Promise<void> {
  if (!isCurrent(left)) return;
  // By the time of the answer the storage shows how the other page has ended.
  await refetchUser();
  const payment = paymentUnderWay();
  if (payment?.id === left.id && payment.state !== 'unknown') await lookInto(payment);
  else if (isCurrent(left)) paymentStore.setState({ payment });
}

function hear(payment: Payment): void {
  if (isOver(payment)) {
    hearEnd(payment);
    return;
  }
  paymentStore.setState({ payment });
  if (payment.state !== 'unknown') inTurn(() => takeOver(payment));
}

let isFollowing = false;

/** Goes on with the payment of an earlier page, and knows of those in other windows. */
export function followPayments(): void {
  if (isFollowing) return;
  isFollowing = true;
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === UNFINISHED_PAYMENT && newValue) hear(JSON.parse(newValue));
  });
  const kept = readKept();
  if (kept) hear(kept);
  else paymentStore.setState({ payment: null });
}

/** For a page that begins: says at once what it knows of the payment that an earlier one has left. */
export function resumePayment(): void {
  followPayments();
  const { payment } = paymentStore.getState();
  if (payment?.state === 'unknown') openDialog(payment.dialog);
  else if (payment) toasts.attentionToast(translate('common:payment_pending'));
}

/** Lets the user buy again. */
export const forgetPayment = (payment: Payment): void => end(payment, 'ended');

interface PaymentOrder extends PaymentRequest {
  card: PaymentCard;
  send: () => Promise<unknown>;
  /** For a refusal without words of its own. */
  failureText: string;
}

type Outcome = 'paid' | 'gift' | undefined;

function accountNow(): Account | null {
  const { user } = userStore.getState();
  return user && { subscription: user.subscription, extraRequestsCount: user.extraRequestsCount };
}

/**
 * Closes the dialog and tells the user how it ended. Resolves with what was paid while the user waited for it in the
 * dialog; with nothing when another payment runs, or when this one didn't end well or not on this page.
 */
export async function pay(order: PaymentOrder): Promise<Outcome> {
  const { goods, text, dialog, card } = order;
  if (paymentStore.getState().payment || !isDialogOpen(dialog)) return undefined;
  const { payload } = card;
  const payment: Payment = { id: randomUuid(), goods, text, dialog, payload, state: 'running', buyer: accountNow() };
  paymentStore.setState({ payment });
  // A card that nobody has entered yet can't be charged: other pages have nothing to look for.
  if (isNewMethod(card)) return carryOut(payment, order);
  return inTurn(async () => {
    // Another window may have been quicker.
    if (!isCurrent(payment)) return undefined;
    keep(payment);
    return carryOut(payment, order);
  });
}

async function carryOut(payment: Payment, { card, send, failureText }: PaymentOrder): Promise<Outcome> {
  const blank = needsPaymentWindow(card) ? openBlankWindow() : null;
  const answer = await ask(send);
  if (answer.kind !== 'page') blank?.close();
  if (answer.kind === 'unclear' && !isNewMethod(card)) {
    await lookInto(payment);
    return undefined;
  }

  if (answer.kind === 'gift') await keepGiftCode(answer.code);
  // Whoever has closed the dialog meanwhile is busy elsewhere.
  const isAwaited = isDialogOpen(payment.dialog);
  if (answer.kind === 'paid' || answer.kind === 'gift') {
    end(payment, 'paid');
    return isAwaited ? answer.kind : undefined;
  }
  end(payment, answer.kind === 'page' ? 'onPage' : 'ended');
  if (answer.kind === 'refused') toastFailure(answer.failure, failureText);
  else if (answer.kind === 'unclear' || !showPaymentPage(answer.address, blank)) {
    toasts.errorToast(translate('common:error_payment_repeat'));
  }
  return undefined;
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
  keep({ ...payment, state: 'lost' });
  const canTell = goods.kind !== 'gift' && buyer !== null;
  if (canTell && (await lookAtAccount((user) => isBought(goods, buyer, user)))) {
    end(payment, 'paid');
  } else {
    keep({ ...payment, state: 'unknown' });
    toasts.errorToast(translate('common:error_payment_verification'));
  }
}
