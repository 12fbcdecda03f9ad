// The same account is open on a phone: what has been bought there is not sold here a second time.
import { useEffect } from 'react';
import { isBought } from '~/account/payment/goods';
import { isDialogOpen } from '~/account/payment/paymentRecord';
import { closeDialog } from '~/foundation/shell/dialogs';
import { translate } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import type { Bill } from './bill';

/** A payment that is under way here tells by itself how it ends. */
export function usePaidElsewhere({ order, buyer }: Bill, isPaying: boolean): void {
  const { user } = useUserContext();
  const { plan, isGift } = order;
  const isPaid = !isGift && !isPaying && !!user && isBought({ kind: 'plan', plan }, buyer, user);

  useEffect(() => {
    if (!isPaid || !isDialogOpen('subscription')) return;
    closeDialog('subscription');
    toasts.successToast(translate('common:payment_successful'));
  }, [isPaid]);
}
