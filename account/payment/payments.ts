// Payments are orders: one at a time, and each outlives the dialog and the screen that began it. A refusal ends it. An
// answer that got lost doesn't say what the bank did, so the account is looked at before anybody pays again.
import { create } from 'zustand';
import type { PaymentCard, UserRecord } from '~/foundation/api/types';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { lookFor } from '~/foundation/http/lookFor';
import type { DialogName } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts';
import { keepGiftCode } from '~/plans/giftCode';
import { type Goods, isBought } from './goods';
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
  buyer: UserRecord | null;
}

export const paymentStore = create<{ payment: Payment | null }>(() => ({ payment: null }));

export const usePayment = (): Payment | null => paymentStore(({ payment }) => payment);

const setPayment = (payment: Payment | null) => paymentStore.setState({ payment });

/** Lets the user buy again. */
export const forgetPayment = (): void => setPayment(null);

interface PaymentOrder extends PaymentRequest {
  card: PaymentCard;
  send: () => Promise<unknown>;
  /** For a refusal without words of its own. */
  failureText: string;
}

/**
 * Resolves with what the dialog is to do next: "ended" when nothing is paid, or not on this page. With nothing while
 * another payment runs, and when the answer got lost: what became of that one the user is told without the caller.
 */
export async function pay({
  card,
  send,
  failureText,
  ...request
}: PaymentOrder): Promise<'paid' | 'gift' | 'ended' | undefined> {
  if (paymentStore.getState().payment) return undefined;
  const payment: Payment = { ...request, state: 'running', buyer: userStore.getState().user };
  setPayment(payment);
  const blank = needsPaymentWindow(card) ? openBlankWindow() : null;

  const answer = await ask(send);
  if (answer.kind !== 'page') blank?.close();
  // A card that nobody has entered yet can't have been charged.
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

/** Looks at the account until it shows that the payment went through. */
export async function lookInto(payment: Payment): Promise<void> {
  const { goods, buyer } = payment;
  setPayment({ ...payment, state: 'lost' });
  const canTell = goods.kind !== 'gift' && buyer !== null;
  const isPaid =
    canTell &&
    (await lookFor(async () => {
      await refetchUser();
      const { user } = userStore.getState();
      return (user && isBought(goods, buyer, user)) || undefined;
    }));
  if (isPaid) {
    setPayment(null);
    toasts.successToast(translate('common:payment_successful'));
  } else {
    setPayment({ ...payment, state: 'unknown' });
    toasts.errorToast(translate('common:error_payment_verification'));
  }
}
