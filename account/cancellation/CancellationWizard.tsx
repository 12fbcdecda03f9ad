/*
 * Turns the state of a cancellation into one dialog whose content changes with the current step.
 * The `cancellation` object owns the step, the choices and the requests; this component keeps no
 * state and only calls its methods. The user goes from the lost features, through the lower plans
 * if there are any, to the reasons, and ends either with a scheduled lower plan or with a stopped
 * renewal. Each step supplies its own icon, texts and buttons, while opening, closing and size are
 * handled in one place.
 */
import type { ComponentProps } from 'react';
import { InfoModal } from '~/account/InfoModal';
import { subscriptionEndText } from '~/account/subscriptionEnd';
import type { UserSubscription } from '~/foundation/api/types';
import { useLanguage } from '~/foundation/shell/language';
import { BrandButton, GhostButton } from '~/foundation/ui/controls/buttonPresets';
import { CheckSquircleIcon } from '~/foundation/ui/icons/CheckSquircleIcon';
import { InfoIcon } from '~/foundation/ui/icons/InfoIcon';
import { WarningDiamondIcon } from '~/foundation/ui/icons/WarningDiamondIcon';
import { WarningTriangleIcon } from '~/foundation/ui/icons/WarningTriangleIcon';
import { Markup } from '~/foundation/ui/Markup';
import { useIsNarrow } from '~/foundation/ui/screen';
import { getPlanDisplayName } from '~/plans/plans';
import type { CancellationStep } from './cancellationSteps';
import { isReasonGiven } from './cancellationSteps';
import { LostFeatures } from './LostFeatures';
import { LowerPlans } from './LowerPlans';
import { ReturnToChatButton } from './ReturnToChatButton';
import { UnsubscribeReasons } from './UnsubscribeReasons';
import type { Cancellation } from './useCancellation';

interface CancellationWizardProps {
  cancellation: Cancellation;
  subscription: UserSubscription;
  /**
   * Called from the last step when the user changes their mind. The parent sends the request and
   * shows its result, because this dialog is closed by then.
   */
  onRestore: () => void;
}

/**
 * What a step may decide about the dialog. The three omitted props are set once for all steps, so
 * a step cannot supply them by mistake.
 */
type StepContent = Omit<ComponentProps<typeof InfoModal>, 'isOpen' | 'onClose' | 'size'>;

/** Shows the dialog in which the user cancels their plan, step by step. */
export function CancellationWizard({ cancellation, subscription, onRestore }: CancellationWizardProps) {
  const { t } = useLanguage();
  const isNarrow = useIsNarrow();
  const { step, chosenPlan, reason, comment, isLocked, close } = cancellation;
  // The same text serves as the end of the current plan and as the start of the lower one.
  const end = subscriptionEndText(subscription);
  // An unknown plan type is shown as it is; only an empty one falls back to the "no subscription"
  // text.
  const currentSubscription = getPlanDisplayName(subscription.type) || subscription.type || t('common:no_subscription');
  const closeButton = (
    <GhostButton h={40} onClick={close}>
      {t('common:close')}
    </GhostButton>
  );
  // Keeping the plan takes no request of its own: the button does the same as closing the dialog.
  const keepPlanButton = <BrandButton onClick={close}>{t('profile:save_subscription')}</BrandButton>;

  // The `Record` type makes the compiler demand an entry for each `CancellationStep`. The entries
  // are functions, so only the current step's content is built. They are called directly and not
  // rendered as components, so they must not use hooks: the order of hooks would change from step
  // to step.
  const steps: Record<CancellationStep, () => StepContent> = {
    // The first step has no `onBack`, because nothing comes before it.
    losses: () => ({
      isTall: true,
      icon: <WarningTriangleIcon size="32px" color="var(--red500)" />,
      title: t('profile:cancel_subscription2'),
      message: <Markup of="profile:lose_access_premium_features" />,
      children: <LostFeatures end={end} />,
      buttons: (
        <>
          <GhostButton onClick={cancellation.goOnFromLosses}>{t('profile:cancel_subscription')}</GhostButton>
          {keepPlanButton}
        </>
      ),
    }),
    // The second button depends on the choice: without a chosen plan it keeps the current one, and
    // with a plan it schedules the change. While `isLocked` is true, the way back, the plans and
    // the way on are all switched off, so the choice cannot change under a running request.
    lowerPlans: () => ({
      isTall: true,
      onBack: isLocked ? undefined : cancellation.goBack,
      icon: <WarningDiamondIcon size="32px" />,
      title: t('profile:cancel_subscription_alternative'),
      message: <Markup of="profile:cancel_subscription_after" />,
      children: <LowerPlans chosenPlan={chosenPlan} isDisabled={isLocked} onChoose={cancellation.choosePlan} />,
      buttons: (
        <>
          <GhostButton isDisabled={isLocked} onClick={cancellation.goOnToReasons}>
            {t('profile:cancel_subscription')}
          </GhostButton>
          {chosenPlan ? (
            <BrandButton
              loading={cancellation.isSavingNextPlan}
              onClick={() => cancellation.scheduleLowerPlan(chosenPlan)}
            >
              {t('profile:change_subscription')}
            </BrandButton>
          ) : (
            keepPlanButton
          )}
        </>
      ),
    }),
    // The red button stays disabled until `isReasonGiven` accepts the input. "Other" with "four"
    // is too short at 4 characters, while "words" passes with 5; the other reasons need no
    // comment.
    reasons: () => ({
      isTall: true,
      onBack: isLocked ? undefined : cancellation.goBack,
      icon: <InfoIcon size="32px" color="var(--blueDefault)" />,
      title: t('profile:cancel_subscription_why'),
      message: <Markup of="profile:cancel_subscription_why_answer" />,
      children: <UnsubscribeReasons cancellation={cancellation} />,
      buttons: (
        <>
          {closeButton}
          <BrandButton
            bg="var(--red500)"
            isDisabled={!isReasonGiven(reason, comment)}
            loading={cancellation.isStopping}
            onClick={cancellation.stopRenewal}
            dataTestId="cancellation_stop"
          >
            {t('profile:cancel_subscription')}
          </BrandButton>
        </>
      ),
    }),
    // Reads `chosenPlan` again for the message, so the choice must survive the move to this step.
    // The step has no `onBack`, because the change is already scheduled.
    lowered: () => ({
      icon: <CheckSquircleIcon size="32px" />,
      title: t('profile:cancel_subscription_changed'),
      message: (
        <Markup
          of="profile:cancel_subscription_changed_success"
          values={{ nextSubscription: getPlanDisplayName(chosenPlan), startDate: end, currentSubscription }}
        />
      ),
      buttons: (
        <>
          {closeButton}
          <ReturnToChatButton />
        </>
      ),
    }),
    // Here the renewal has been stopped, but the plan still runs until `end`, so the button offers
    // to restore it.
    cancelled: () => ({
      icon: <CheckSquircleIcon size="32px" />,
      title: t('profile:cancel_subscription3'),
      message: <Markup of="profile:cancel_subscription_ended_success" values={{ currentSubscription, endDate: end }} />,
      buttons: (
        <>
          {closeButton}
          <BrandButton
            onClick={() => {
              // Closes this dialog first, because a successful restore opens a dialog of its own
              // in the parent.
              close();
              onRestore();
            }}
          >
            {t('profile:subscribe_button')}
          </BrandButton>
        </>
      ),
    }),
  };

  // Only the function for the current step runs, and its result fills the remaining props of the
  // dialog.
  return <InfoModal isOpen={cancellation.isOpen} onClose={close} size={isNarrow ? 'xs' : '2xl'} {...steps[step]()} />;
}
