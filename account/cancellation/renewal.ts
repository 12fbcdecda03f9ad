// What follows the paid period. Each change tells the user how it ended, and resolves with whether it holds.
import { setAutoRenew, setNextPlan } from '~/account/profile/profileApi';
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

/** When the answer got lost, the account says whether the change was made. */
async function awaitRenewalChange(
  sent: Promise<unknown>,
  isMade: (subscription: UserSubscription) => boolean,
  successText: () => string,
): Promise<boolean> {
  const failure = await sent.then(() => undefined, toHttpError);
  const isLost = failure && !isRefusal(failure);
  const isShown = ({ subscription }: UserRecord) => subscription !== undefined && isMade(subscription);
  // Not for long: such a change can be made again.
  if (failure && !(isLost && (await pollAccountUntil(isShown, 3)))) {
    toasts.errorToast(translate('profile:unsubscribe_error'));
    return false;
  }
  if (!failure) refetchUser();
  toasts.successToast(successText());
  return true;
}

const readCancellationSource = () => (localStore.getItem(storageKeys.APP_TYPE) === 'web' ? 'web' : 'telegram');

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

/** Takes a cancellation back. */
export const restoreRenewal = (): Promise<boolean> =>
  awaitRenewalChange(
    setAutoRenew({ isAutoRenew: true }),
    ({ autoRenewal }) => Boolean(autoRenewal),
    () => translate('profile:unsubscribe_cancel'),
  );

/** A lower plan for the next period, or the current one to stay with it. */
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
