import { useRef, useState } from 'react';
import { useTabDialog } from '~/account/profile/useTabDialog';
import type { PlanKey } from '~/foundation/api/types';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import { userStore } from '~/foundation/shell/user';
import { getNextSubscriptionButtons } from '~/plans/planButtons';
import { type CancellationStep, type Reason, stepAfterLosses, stepBefore } from './cancellationSteps';
import { chooseNextPlan, stopRenewal } from './renewal';

/** Where the user stands on the road to the end of the plan, and what was chosen on the way. */
export function useCancellation() {
  const { mutate: stop, isLoading: isStopping } = useApiRequest(stopRenewal);
  const { mutate: chooseNext, isLoading: isLowering } = useApiRequest(chooseNextPlan);
  const [isOpen, setIsOpen] = useTabDialog();
  const [step, setStep] = useState<CancellationStep>('losses');
  const [chosenPlan, setChosenPlan] = useState<PlanKey>();
  const [reason, setReason] = useState<Reason>();
  const [comment, setComment] = useState('');
  // An answer that comes after its dialog was closed has no say in the next one.
  const visit = useRef(0);

  const hasLowerPlans = () => getNextSubscriptionButtons(userStore.getState().user).length > 0;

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
    /** The answer speaks of what was sent: nothing of the step changes before. */
    isLocked: isStopping || isLowering,
    open: () => {
      visit.current += 1;
      goOn('losses');
      setIsOpen(true);
    },
    close: () => {
      setReason(undefined);
      setComment('');
      setIsOpen(false);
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
      const isChosen = await chooseNext(plan);
      if (ownVisit !== visit.current) return;
      if (isChosen === true) setStep('lowered');
      else setChosenPlan(undefined);
    },

    stopRenewal: async () => {
      const ownVisit = visit.current;
      const isStopped = await stop(reason, comment);
      if (ownVisit !== visit.current) return;
      if (isStopped === true) setStep('cancelled');
      // What was typed is there at the next attempt.
      else setIsOpen(false);
    },
  };
}

export type Cancellation = ReturnType<typeof useCancellation>;
