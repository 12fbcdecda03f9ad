import { useRef, useState } from 'react';
import { useTabDialog } from '~/account/useTabDialog';
import type { PlanKey } from '~/foundation/api/types';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import { userStore } from '~/foundation/shell/user';
import { getNextSubscriptionButtons } from '~/plans/planButtons';
import {
  type CancellationReason,
  type CancellationStep,
  previousCancellationStep,
  stepAfterLosses,
} from './cancellationSteps';
import { chooseNextPlan, stopRenewal } from './renewal';

/**
 * Returns the state of the dialog in which the user cancels their plan or chooses a lower one, and the functions for
 * its buttons.
 */
export function useCancellation() {
  const { mutate: stop, isLoading: isStopping } = useApiRequest(stopRenewal);
  const { mutate: chooseNext, isLoading: isSavingNextPlan } = useApiRequest(chooseNextPlan);
  const [isOpen, setIsOpen] = useTabDialog();
  const [step, setStep] = useState<CancellationStep>('losses');
  const [chosenPlan, setChosenPlan] = useState<PlanKey>();
  const [reason, setReason] = useState<CancellationReason>();
  const [comment, setComment] = useState('');
  // Counts how often the dialog was opened, so that a response for an earlier opening can't change the dialog.
  const lastOpening = useRef(0);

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
    isSavingNextPlan,
    /**
     * True while a request is under way. The user can't change their choice then, because the response refers to that
     * choice.
     */
    isLocked: isStopping || isSavingNextPlan,
    open: () => {
      lastOpening.current += 1;
      goOn('losses');
      setIsOpen(true);
    },
    close: () => {
      setReason(undefined);
      setComment('');
      setIsOpen(false);
    },
    goOnFromLosses: () => setStep(stepAfterLosses(hasLowerPlans())),
    goOnToReasons: () => goOn('reasons'),
    goBack: () => setStep(previousCancellationStep(step, hasLowerPlans())),
    /** Chooses one of the lower plans that the dialog offers. Choosing the same plan again clears the choice. */
    choosePlan: (plan: PlanKey) => setChosenPlan(plan === chosenPlan ? undefined : plan),
    chooseReason: (chosen: CancellationReason) => {
      setReason(chosen);
      if (chosen !== 'other') setComment('');
    },
    setComment,

    scheduleLowerPlan: async (plan: PlanKey) => {
      const ownOpening = lastOpening.current;
      const isChosen = await chooseNext(plan);
      if (ownOpening !== lastOpening.current) return;
      if (isChosen === true) setStep('lowered');
      else setChosenPlan(undefined);
    },

    stopRenewal: async () => {
      const ownOpening = lastOpening.current;
      const isStopped = await stop(reason, comment);
      if (ownOpening !== lastOpening.current) return;
      if (isStopped === true) setStep('cancelled');
      // After a failed request, closes the dialog, but keeps the reason and the comment for the next attempt.
      else setIsOpen(false);
    },
  };
}

/** What `useCancellation` returns: the current step, the user's choices, and functions that change them. */
export type Cancellation = ReturnType<typeof useCancellation>;
