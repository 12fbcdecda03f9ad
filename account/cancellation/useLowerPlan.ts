import { useLowerSubscription } from '~/account/profile/profileApi';
import type { PlanKey } from '~/foundation/api/types';
import { HttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts';
import { getPlanDisplayName } from '~/plans/plans';

/** Chooses the plan of the next period: a lower one, or the current one to stay with it. Tells whether it worked. */
export function useLowerPlan() {
  const { mutate, isLoading } = useLowerSubscription();

  const lowerPlan = async (plan: PlanKey): Promise<boolean> => {
    const answer = await mutate(plan);
    if (answer instanceof HttpError) {
      toasts.errorToast(translate('profile:unsubscribe_error'));
      return false;
    }
    refetchUser();
    const fromNextPeriod = translate('profile:next_subscription_answer', {
      next_subscription_type: getPlanDisplayName(plan, true),
    });
    toasts.successToast(`${translate('profile:unsubscribe_cancel')}. ${fromNextPeriod}`);
    return true;
  };

  return { lowerPlan, isLowering: isLoading };
}
