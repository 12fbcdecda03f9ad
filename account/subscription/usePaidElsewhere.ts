// The same account is open on a phone: what has been bought there is not sold here a second time.
import { useEffect } from 'react';
import { hasNewTerm } from '~/account/payment/goods';
import { isDialogOpen } from '~/account/payment/paymentRecord';
import type { UserRecord } from '~/foundation/api/types';
import { closeDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { planOrder } from '~/plans/planTables';
import type { Bill } from './bill';

/** A higher plan counts, too: the one on the bill would take its place. */
export const isPaidElsewhere = ({ order, buyer }: Bill, now: UserRecord): boolean =>
  !order.isGift &&
  hasNewTerm(buyer, now) &&
  planOrder.slice(planOrder.indexOf(order.plan)).some((plan) => plan === now.subscription?.type);

/** A payment that is under way here tells by itself how it ends. */
export function usePaidElsewhere(bill: Bill, isPaying: boolean): void {
  const { user } = useUserContext();
  const isPaid = !isPaying && !!user && isPaidElsewhere(bill, user);

  useEffect(() => {
    if (!isPaid || !isDialogOpen('subscription')) return;
    closeDialog('subscription');
    toasts.successToast(translate('common:payment_successful'));
  }, [isPaid]);
}
