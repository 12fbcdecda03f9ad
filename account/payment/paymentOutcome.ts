// What becomes of a payment. Every window hears it, and what a page has left undone another one looks into.
import { useEffect } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { closeDialog, type DialogName, openDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { lookAtAccount } from '~/foundation/shell/lookAtAccount';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { doubt, endDoubts } from './doubts';
import { isBought } from './goods';
import {
  type End,
  forget,
  isCurrent,
  isDialogOpen,
  isKept,
  isOver,
  keep,
  type Payment,
  payInTurn,
  paymentStore,
  paymentUnderWay,
  readKept,
  write,
} from './paymentRecord';
import { expectReturn } from './paymentWindow';

const SELLING = ['subscription', 'extraRequests'] as const;
const READING_MS = 3000;

export function usePayment(): Payment | null {
  useEffect(followPayments, []);
  return paymentStore(({ payment }) => payment);
}

/** Its dialog goes first: what fades away sells nothing more. */
export function end(payment: Payment, state: End): void {
  const ended = { ...payment, state };
  if (state === 'paid') endDoubts(payment.goods.kind);
  closeDialog(payment.dialog);
  // Another window may have begun a payment while this one asked for a payment page.
  if (!paymentUnderWay() || isKept(payment)) write(ended);
  hearEnd(ended);
}

/** In every window: none goes on selling what is paid. */
function hearEnd(payment: Payment): void {
  // Other goods may stand for sale as well, under a finger that is still pressing the button that was asleep.
  if (payment.state === 'paid') for (const dialog of SELLING) closeDialog(dialog);
  if (isCurrent(payment)) paymentStore.setState({ payment: null });
  refetchUser();
  tellEnd(payment);
}

function tellEnd(payment: Payment): void {
  if (payment.state !== 'ended') stopWatching();
  if (payment.state === 'onPage') watchAccount(payment);
  whenSeen(async () => {
    if (payment.state === 'paid') toasts.successToast(translate('common:payment_successful'));
    // A page that goes before anybody has read this leaves it to the next one.
    await sleep(READING_MS);
    forget(payment);
  });
}

let stopWatching = () => {};

/** Whoever comes back from the payment page to a dialog that sells the same learns there that it is paid. */
function watchAccount(payment: Payment): void {
  const { goods, buyer, dialog } = payment;
  expectReturn();
  stopWatching = userStore.subscribe(({ user }) => {
    if (!user || !buyer || !isBought(goods, buyer, user)) return;
    stopWatching();
    endDoubts(goods.kind);
    if (isDialogOpen(dialog)) hearEnd({ ...payment, state: 'paid' });
  });
}

/** Nobody reads what a hidden window says. */
function whenSeen(say: () => void): void {
  if (document.hidden) document.addEventListener('visibilitychange', say, { once: true });
  else say();
}

export const lookAgain = (payment: Payment): Promise<void> => payInTurn(() => lookInto(payment));

/** Looks at the account until it shows that the payment went through. */
export async function lookInto(payment: Payment): Promise<void> {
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
  if (payment.state !== 'unknown') payInTurn(() => takeOver(payment));
}

let isFollowing = false;

/** Goes on with the payment of an earlier page, and knows of those in other windows. */
export function followPayments(): void {
  if (isFollowing) return;
  isFollowing = true;
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === storageKeys.UNFINISHED_PAYMENT && newValue) hear(JSON.parse(newValue));
  });
  paymentStore.setState({ payment: paymentUnderWay() });
  const kept = readKept();
  if (kept && isOver(kept)) tellEnd(kept);
  else if (kept) hear(kept);
}

/**
 * For a page that begins: says at once what it knows of the payment that an earlier one has left. One that nobody could
 * verify it hands back, for a dialog whose code is here by then: a press elsewhere would turn it down on its way.
 */
export async function resumePayment(load: (dialog: DialogName) => Promise<unknown>): Promise<Payment | undefined> {
  followPayments();
  const { payment } = paymentStore.getState();
  if (payment?.state === 'unknown') {
    await load(payment.dialog).catch(() => {});
    return payment;
  }
  if (payment) toasts.attentionToast(translate('common:payment_pending'));
}

/** Another window may have let the user buy again. */
export function tellUnknown(payment: Payment): void {
  if (isCurrent(payment)) openDialog(payment.dialog);
}

/** Lets the user buy again. */
export function forgetPayment(payment: Payment): void {
  doubt(payment);
  end(payment, 'ended');
}
