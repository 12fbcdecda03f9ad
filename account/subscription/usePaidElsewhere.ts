// The same account is open on a phone: what has been bought there is not sold here a second time.
import { useEffect } from 'react';
import { endDoubts, lookBeforePayment } from '~/account/payment/doubts';
import { isCovered } from '~/account/payment/goods';
import { isDialogOpen } from '~/account/payment/paymentRecord';
import type { UserRecord } from '~/foundation/api/types';
import { closeDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import type { Bill } from './bill';

const isPaidElsewhere = ({ order, buyer }: Bill, now: UserRecord): boolean =>
  !order.isGift && isCovered({ kind: 'plan', plan: order.plan }, buyer, now);

/** Right before the payment. An account that can't be looked at keeps nobody from it. */
export async function askIfPaidElsewhere(bill: Bill): Promise<boolean> {
  if (bill.order.isGift) return false;
  const now = await lookBeforePayment();
  return now ? isPaidElsewhere(bill, now) : false;
}

/** A payment that is under way here tells by itself how it ends. */
export function usePaidElsewhere(bill: Bill, isPaying: boolean): void {
  const { user } = useUserContext();
  const isPaid = !isPaying && !!user && isPaidElsewhere(bill, user);

  useEffect(() => {
    if (!isPaid || !isDialogOpen('subscription')) return;
    closeDialog('subscription');
    endDoubts('plan');
    toasts.successToast(translate('common:payment_successful'));
  }, [isPaid]);
}
