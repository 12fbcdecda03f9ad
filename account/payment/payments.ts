// Paying: one payment at a time. A refusal ends it. An answer that got lost doesn't say what the bank did, so the account
// is looked at before anybody pays again.

import type { PaymentCard } from '~/foundation/api/types';
import { randomUuid } from '~/foundation/format/randomUuid';
import type { TextKey } from '~/foundation/format/translate';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { keepGiftCode } from '~/plans/giftCode';
import { beginPayment } from '~/plans/notices';
import { accountInDoubt, sendUnlessPaid } from './doubts';
import type { Account } from './goods';
import { end, lookInto } from './paymentOutcome';
import {
  isCurrent,
  isDialogOpen,
  keep,
  type Payment,
  type PaymentRequest,
  payInTurn,
  paymentStore,
} from './paymentRecord';
import {
  isNewMethod,
  needsPaymentWindow,
  openBlankWindow,
  type PaymentAnswer,
  readPaymentAnswer,
  showPaymentPage,
} from './paymentWindow';

interface PaymentOrder extends PaymentRequest {
  card: PaymentCard;
  send: () => Promise<unknown>;
  /** For a refusal without words of its own. */
  failureText: TextKey;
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
  const buyer = accountInDoubt(goods) ?? accountNow();
  const payment: Payment = { id: randomUuid(), goods, text, dialog, payload, state: 'running', buyer };
  paymentStore.setState({ payment });
  beginPayment();
  // A card that nobody has entered yet can't be charged: other pages have nothing to look for.
  if (isNewMethod(card)) return carryOut(payment, order);
  return payInTurn(async () => {
    // Another window may have been quicker.
    if (!isCurrent(payment)) return undefined;
    keep(payment);
    return carryOut(payment, order);
  });
}

async function carryOut(payment: Payment, { card, send, failureText }: PaymentOrder): Promise<Outcome> {
  const blank = needsPaymentWindow(card) ? openBlankWindow() : null;
  const answer = await ask(() => sendUnlessPaid(payment.goods, send));
  if (answer.kind !== 'page') blank?.close();
  if (answer.kind === 'unclear' && !isNewMethod(card)) {
    await lookInto(payment);
    return undefined;
  }

  if (answer.kind === 'gift') await keepGiftCode(answer.code);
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
