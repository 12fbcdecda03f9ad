// The same account is open on a phone: what has been bought there is not sold here a second time.
import { useEffect } from 'react';
import { hasNewTerm } from '~/account/payment/goods';
import { isDialogOpen } from '~/account/payment/paymentRecord';
import type { UserRecord } from '~/foundation/api/types';
import { getUser } from '~/foundation/api/userApi';
import { sleep } from '~/foundation/format/sleep';
import { lookFor, SHORT_LOOK } from '~/foundation/http/lookFor';
import { closeDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { planOrder } from '~/plans/planTables';
import type { Bill } from './bill';

/** A higher plan counts, too: the one on the bill would take its place. A trial is no purchase. */
const isPaidElsewhere = ({ order, buyer }: Bill, now: UserRecord): boolean =>
  !order.isGift &&
  hasNewTerm(buyer, now) &&
  now.subscription?.subscriptionPeriodType !== 'trial' &&
  planOrder.slice(planOrder.indexOf(order.plan)).some((plan) => plan === now.subscription?.type);

const LONGEST_LOOK_MS = 10_000;

/** Right before the payment. An account that can't be looked at keeps nobody from it. */
export async function askIfPaidElsewhere(bill: Bill): Promise<boolean> {
  if (bill.order.isGift) return false;
  const now = await Promise.race([lookFor(() => getUser(), SHORT_LOOK), sleep(LONGEST_LOOK_MS)]);
  return now ? isPaidElsewhere(bill, now) : false;
}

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
