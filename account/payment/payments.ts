// Sends payments, one at a time. If the service's response to a payment is lost, the bank may still have charged the
// user's saved card. The client then checks whether the user's account shows the goods, so that nobody pays twice.

import type { PaymentCard } from '~/foundation/api/types';
import { randomUuid } from '~/foundation/format/randomUuid';
import type { TextKey } from '~/foundation/format/translate';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { dialogStore } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { keepGiftCode } from '~/plans/giftCode';
import { suppressFreeLimitNotice } from '~/plans/notices';
import type { AccountSnapshot } from './goods';
import { endPayment, findPaymentInAccount, verifyPayment } from './paymentOutcome';
import {
  isCurrentPayment,
  isDialogOpen,
  isPaymentStored,
  type Payment,
  type PaymentRequest,
  paymentStore,
  setAndStorePayment,
  withPaymentLock,
} from './paymentRecord';
import {
  isNewPaymentMethod,
  needsPaymentWindow,
  openBlankWindow,
  type PaymentResponse,
  parsePaymentResponse,
  showPaymentPage,
} from './paymentWindow';
import { findAccountBeforeUnverifiedPayment, rememberUnverifiedPayment, sendUnlessPaid } from './unverifiedPayments';

interface PaymentOrder extends PaymentRequest {
  card: PaymentCard;
  /** Checks right before the payment whether the user has bought these goods elsewhere. If so, nothing is sent. */
  isBoughtElsewhere?: () => Promise<boolean>;
  send: () => Promise<unknown>;
  /** The error message if the service refuses the payment without a message of its own. */
  failureText: TextKey;
}

type Outcome = 'paid' | 'gift' | undefined;

function takeAccountSnapshot(): AccountSnapshot | null {
  const { user } = userStore.getState();
  return user && { subscription: user.subscription, extraRequestsCount: user.extraRequestsCount };
}

/**
 * Sends a payment and tells the user the result. Resolves with "paid" or "gift" if the service reports a success while
 * the dialog is open, otherwise with undefined. Undefined doesn't mean that the payment failed: the user may continue
 * it on the payment page, or may have closed the dialog.
 */
export async function pay(order: PaymentOrder): Promise<Outcome> {
  const { goods, text, dialog, card } = order;
  if (paymentStore.getState().payment || !isDialogOpen(dialog)) return undefined;
  const { payload } = card;
  const buyer = findAccountBeforeUnverifiedPayment(goods) ?? takeAccountSnapshot();
  const payment: Payment = { id: randomUuid(), goods, text, dialog, payload, state: 'running', buyer };
  paymentStore.setState({ payment });
  suppressFreeLimitNotice();
  // A new card or bank can't be charged before the user enters it on the payment page, so other browser tabs needn't
  // know of this payment yet.
  if (isNewPaymentMethod(card)) return carryOutPayment(payment, order);
  const cancellation = cancelWhenDialogCloses(payment);
  return withPaymentLock(async () => {
    // While this payment waited for the lock, another browser tab may have started a payment, or the user may have
    // closed the dialog. Then this one isn't sent.
    if (!isCurrentPayment(payment)) {
      cancellation.stopWatching();
      return undefined;
    }
    setAndStorePayment(payment);
    return carryOutPayment(payment, order, cancellation);
  });
}

/**
 * Cancels a payment when the user closes its dialog, until the caller calls `stopWatching`. So a payment that waits for
 * another browser tab, or for a check of the account, isn't sent after its dialog was closed.
 */
function cancelWhenDialogCloses(payment: Payment) {
  const { dialog } = payment;
  // A dialog that is opened again has new props.
  const opening = dialogStore.getState()[dialog];
  const stopWatching = dialogStore.subscribe((open) => {
    if (open[dialog] === opening) return;
    stopWatching();
    cancellation.isCancelled = true;
    // Other browser tabs know of this payment only if it is stored.
    if (isPaymentStored(payment)) endPayment(payment, 'ended');
    else if (isCurrentPayment(payment)) paymentStore.setState({ payment: null });
  });
  const cancellation = { isCancelled: false, stopWatching };
  return cancellation;
}

async function carryOutPayment(
  payment: Payment,
  order: PaymentOrder,
  cancellation?: ReturnType<typeof cancelWhenDialogCloses>,
): Promise<Outcome> {
  const { card, isBoughtElsewhere, send, failureText } = order;
  const blank = needsPaymentWindow(card) ? openBlankWindow() : null;
  const answer = await sendPaymentRequest(() =>
    sendUnlessPaid(payment.goods, async () => {
      if (isBoughtElsewhere && (await isBoughtElsewhere())) return undefined;
      if (cancellation?.isCancelled) return undefined;
      cancellation?.stopWatching();
      return send();
    }),
  );
  cancellation?.stopWatching();
  if (cancellation?.isCancelled) return undefined;
  if (answer.kind !== 'page') blank?.close();
  // If the client can't tell whether the saved card was charged, `verifyPayment` looks for the payment in the user's
  // account. The dialog closes only if the payment is found there.
  if (answer.kind === 'unclear' && !isNewPaymentMethod(card)) {
    await verifyPayment(payment);
    return undefined;
  }
  // The service may have charged the saved card before its own fault. If the account doesn't show the goods yet, it is
  // checked again before the user's next payment for them.
  if (answer.kind === 'refused' && answer.failure.statusCode >= 500 && !isNewPaymentMethod(card)) {
    if (await findPaymentInAccount(payment, 1)) {
      endPayment(payment, 'paid');
      return undefined;
    }
    rememberUnverifiedPayment(payment);
  }

  if (answer.kind === 'gift') await keepGiftCode(answer.code);
  const isAwaited = isDialogOpen(payment.dialog);
  if (answer.kind === 'paid' || answer.kind === 'gift') {
    endPayment(payment, 'paid', answer.kind === 'gift' && isAwaited);
    return isAwaited ? answer.kind : undefined;
  }
  endPayment(payment, answer.kind === 'page' ? 'onPage' : 'ended');
  if (answer.kind === 'refused') toastFailure(answer.failure, failureText);
  else if (answer.kind === 'unclear' || !showPaymentPage(answer.address, blank)) {
    toasts.errorToast(translate('common:error_payment_repeat'));
  }
  return undefined;
}

async function sendPaymentRequest(
  send: () => Promise<unknown>,
): Promise<PaymentResponse | { kind: 'refused'; failure: HttpError }> {
  try {
    return parsePaymentResponse(await send());
  } catch (reason) {
    const failure = toHttpError(reason);
    return isRefusal(failure) ? { kind: 'refused', failure } : { kind: 'unclear' };
  }
}
