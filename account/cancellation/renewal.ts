// Stops or restores the plan's renewal, or changes the plan for the next period. Each function shows the result in a
// toast, and resolves with true if the change was made.
import { setAutoRenew, setNextPlan } from '~/account/profileApi';
import type { PlanKey, UserRecord, UserSubscription } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { localStore } from '~/foundation/native/storage';
import { translate } from '~/foundation/shell/language';
import { pollAccountUntil } from '~/foundation/shell/pollAccountUntil';
import { refetchUser } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { getPlanDisplayName } from '~/plans/plans';
import type { CancellationReason } from './cancellationSteps';

/**
 * Resolves with true if the service has made the change, and shows the result in a toast. If the response is lost,
 * polls the account for the change.
 */
async function awaitRenewalChange(
  sent: Promise<unknown>,
  isMade: (subscription: UserSubscription) => boolean,
  successText: () => string,
): Promise<boolean> {
  const failure = await sent.then(() => undefined, toHttpError);
  const isLost = failure && !isRefusal(failure);
  const isShown = ({ subscription }: UserRecord) => subscription !== undefined && isMade(subscription);
  // Polls the account only three times, because the user can simply repeat the change.
  if (failure && !(isLost && (await pollAccountUntil(isShown, 3)))) {
    toasts.errorToast(translate('profile:unsubscribe_error'));
    return false;
  }
  if (!failure) refetchUser();
  toasts.successToast(successText());
  return true;
}

const readCancellationSource = () => (localStore.getItem(storageKeys.APP_TYPE) === 'web' ? 'web' : 'telegram');

/** Cancels the plan's automatic renewal, and tells the service the reason. */
export const stopRenewal = (reason: CancellationReason | undefined, comment: string): Promise<boolean> =>
  awaitRenewalChange(
    setAutoRenew({
      isAutoRenew: false,
      unsubscribeReason: reason,
      unsubscribeReasonComment: (reason === 'other' && comment) || undefined,
      unsubscribeFrom: readCancellationSource(),
    }),
    ({ autoRenewal }) => !autoRenewal,
    () => translate('profile:unsubscribe_confirm'),
  );

/** Undoes a cancellation, so that the plan renews automatically again. */
export const restoreRenewal = (): Promise<boolean> =>
  awaitRenewalChange(
    setAutoRenew({ isAutoRenew: true }),
    ({ autoRenewal }) => Boolean(autoRenewal),
    () => translate('profile:unsubscribe_cancel'),
  );

/** Sets the plan for the next period: a lower plan, or the current plan if the user wants to keep it. */
export const chooseNextPlan = (plan: PlanKey): Promise<boolean> =>
  awaitRenewalChange(
    setNextPlan(plan),
    ({ nextSubscriptionType }) => nextSubscriptionType === plan,
    () => {
      const fromNextPeriod = translate('profile:next_subscription_answer', {
        next_subscription_type: getPlanDisplayName(plan, true),
      });
      return `${translate('profile:unsubscribe_cancel')}. ${fromNextPeriod}`;
    },
  );
