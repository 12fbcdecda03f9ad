import { useRef, useState } from 'react';
import { useAutoRenew } from '~/account/profile/profileApi';
import type { PlanKey } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { HttpError } from '~/foundation/http/httpError';
import { localStore } from '~/foundation/native/storage';
import { translate } from '~/foundation/shell/language';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts';
import { getNextSubscriptionButtons } from '~/plans/planButtons';
import { type CancellationStep, type Reason, stepAfterLosses, stepBefore } from './cancellationSteps';
import { useLowerPlan } from './useLowerPlan';

const startedFrom = () => (localStore.getItem(storageKeys.APP_TYPE) === 'web' ? 'web' : 'telegram');

/** Where the user stands on the road to the end of the plan, and what was chosen on the way. */
export function useCancellation() {
  const { mutate: setAutoRenew, isLoading: isStopping } = useAutoRenew();
  const { lowerPlan, isLowering } = useLowerPlan();
  const [isOpen, setIsOpen] = useState(false);
  const [step, setStep] = useState<CancellationStep>('losses');
  const [chosenPlan, setChosenPlan] = useState<PlanKey>();
  const [reason, setReason] = useState<Reason>();
  const [comment, setComment] = useState('');
  // An answer that comes after its dialog was closed has no say in the next one.
  const visit = useRef(0);

  const hasLowerPlans = () => getNextSubscriptionButtons(userStore.getState().user).length > 0;

  const close = () => {
    visit.current += 1;
    setIsOpen(false);
  };

  const goOn = (to: CancellationStep) => {
    setChosenPlan(undefined);
    setStep(to);
  };

  return {
    isOpen,
    step,
    chosenPlan,
    reason,
    comment,
    isStopping,
    isLowering,
    open: () => {
      goOn('losses');
      setIsOpen(true);
    },
    close: () => {
      setReason(undefined);
      setComment('');
      close();
    },
    goOnFromLosses: () => goOn(stepAfterLosses(hasLowerPlans())),
    goOnToReasons: () => goOn('reasons'),
    goBack: () => goOn(stepBefore(step, hasLowerPlans())),
    /** Choosing the same plan again takes the choice back. */
    choosePlan: (plan: PlanKey) => setChosenPlan(plan === chosenPlan ? undefined : plan),
    chooseReason: (chosen: Reason) => {
      setReason(chosen);
      if (chosen !== 'other') setComment('');
    },
    setComment,

    stepDown: async (plan: PlanKey) => {
      const ownVisit = visit.current;
      const isLowered = await lowerPlan(plan);
      if (ownVisit !== visit.current) return;
      if (isLowered) setStep('lowered');
      else setChosenPlan(undefined);
    },

    stopRenewal: async () => {
      const ownVisit = visit.current;
      const answer = await setAutoRenew({
        isAutoRenew: false,
        unsubscribeReason: reason,
        unsubscribeReasonComment: (reason === 'other' && comment) || undefined,
        unsubscribeFrom: startedFrom(),
      });
      if (answer instanceof HttpError) {
        toasts.errorToast(translate('profile:unsubscribe_error'));
        // What was typed is there at the next attempt.
        if (ownVisit === visit.current) close();
        return;
      }
      refetchUser();
      toasts.successToast(translate('profile:unsubscribe_confirm'));
      if (ownVisit === visit.current) setStep('cancelled');
    },
  };
}

export type Cancellation = ReturnType<typeof useCancellation>;
