// The same account is open on a phone: what has been bought there is not sold here a second time.
import { useEffect } from 'react';
import { isSameOrBetterBought } from '~/account/payment/goods';
import { isDialogOpen } from '~/account/payment/paymentRecord';
import { fetchUserBeforePayment, forgetUnverifiedPayments } from '~/account/payment/unverifiedPayments';
import type { UserRecord } from '~/foundation/api/types';
import { closeDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import type { Bill } from './bill';

const isPlanBoughtMeanwhile = ({ order, buyer }: Bill, now: UserRecord): boolean =>
  !order.isGift && isSameOrBetterBought({ kind: 'plan', plan: order.plan }, buyer, now);

/** Right before the payment. An account that can't be looked at keeps nobody from it. */
export async function checkPlanBoughtMeanwhile(bill: Bill): Promise<boolean> {
  if (bill.order.isGift) return false;
  const now = await fetchUserBeforePayment();
  return now ? isPlanBoughtMeanwhile(bill, now) : false;
}

/** A payment that is under way here tells by itself how it ends. */
export function useCloseWhenPlanBought(bill: Bill, isPaying: boolean): void {
  const { user } = useUserContext();
  const isPaid = !isPaying && !!user && isPlanBoughtMeanwhile(bill, user);

  useEffect(() => {
    if (!isPaid || !isDialogOpen('subscription')) return;
    closeDialog('subscription');
    forgetUnverifiedPayments('plan');
    toasts.successToast(translate('common:payment_successful'));
  }, [isPaid]);
}
