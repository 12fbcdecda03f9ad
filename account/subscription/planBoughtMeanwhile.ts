// Stops the purchase of a plan if the user has just bought this plan or a higher one on another device or in another
// browser tab.
import { useEffect } from 'react';
import { isSameOrBetterBought } from '~/account/payment/goods';
import { isDialogOpen } from '~/account/payment/paymentRecord';
import { fetchUserBeforePayment, forgetUnverifiedPayments } from '~/account/payment/unverifiedPayments';
import type { UserRecord } from '~/foundation/api/types';
import { closeDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { periodOrder } from '~/plans/planTables';
import type { Bill } from './bill';
import { paidPeriodOf } from './purchaseRules';

/**
 * Tells whether the user has bought the ordered plan or a higher one since the dialog opened. The same plan for a
 * shorter period doesn't count: a monthly plan may have renewed itself while the user was ordering a year.
 */
export const isPlanBoughtMeanwhile = ({ order, buyer }: Pick<Bill, 'order' | 'buyer'>, now: UserRecord): boolean =>
  !order.isGift &&
  isSameOrBetterBought({ kind: 'plan', plan: order.plan }, buyer, now) &&
  (now.subscription?.type !== order.plan ||
    periodOrder.slice(periodOrder.indexOf(order.period)).some((period) => period === paidPeriodOf(now)));

/**
 * Loads the account right before the user pays for a plan. Resolves with true if the user has meanwhile bought this
 * plan or a higher one elsewhere. Resolves with false if the account can't be loaded, so that the user can pay.
 */
export async function checkPlanBoughtMeanwhile(bill: Bill): Promise<boolean> {
  if (bill.order.isGift) return false;
  const now = await fetchUserBeforePayment();
  return now ? isPlanBoughtMeanwhile(bill, now) : false;
}

/**
 * Closes the price list and shows a toast when the account shows that this plan or a higher one was bought elsewhere.
 * Does nothing during a payment, because the payment reports its own end.
 */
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
