import { useLayoutEffect, useRef, useState } from 'react';
import type { OnboardingAnswers } from '~/foundation/api/types';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import {
  type OnboardingTextAnswerKey,
  saveOnboardingAnswer,
  saveOnboardingTextAnswer,
  saveTypedOnboardingAnswer,
} from '~/settings/onboardingAnswers';
import type { OnboardingQuestions } from '~/settings/onboardingApi';
import { OnboardingChoiceStep } from './OnboardingChoiceStep';
import { OnboardingGoalsStep } from './OnboardingGoalsStep';
import styles from './OnboardingModal.module.css';
import { OnboardingProgressBar } from './OnboardingProgressBar';
import { OnboardingSummaryStep } from './OnboardingSummaryStep';
import { OnboardingTextStep } from './OnboardingTextStep';
import { OnboardingWelcomeStep } from './OnboardingWelcomeStep';

const STEPS = [
  'welcome',
  'onboardingGoals',
  'onboardingExperience',
  'onboardingResponseLength',
  'onboardingStyle',
  'onboardingAboutUser',
  'onboardingCustomInstructions',
  'summary',
] as const;

interface OnboardingModalProps {
  isOpen: boolean;
  data: OnboardingQuestions;
  onClose: () => void;
}

export default function OnboardingModal({ isOpen, data, onClose }: OnboardingModalProps) {
  const [stepIndex, setStepIndex] = useState(0);
  const screen = useRef<HTMLDivElement>(null);
  const step = STEPS[stepIndex] ?? 'summary';
  const next = () => setStepIndex(stepIndex + 1);
  const back = () => setStepIndex(stepIndex - 1);

  // The pressed button has gone with its screen.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new screen takes the focus.
  useLayoutEffect(() => screen.current?.focus(), [step]);

  function choose<Key extends keyof OnboardingAnswers>(key: Key, answer: OnboardingAnswers[Key]) {
    saveOnboardingAnswer(key, answer);
    next();
  }

  /** Words are not left behind: the next screen waits until the service has them. */
  async function keepText(key: OnboardingTextAnswerKey, text: string) {
    if (await saveOnboardingTextAnswer(key, text)) next();
  }

  /** What was typed until then is an answer, too. */
  function close() {
    saveTypedOnboardingAnswer('onboardingAboutUser');
    saveTypedOnboardingAnswer('onboardingCustomInstructions');
    onClose();
  }

  const screenOf = () => {
    switch (step) {
      case 'welcome':
        return <OnboardingWelcomeStep onClick={next} />;
      case 'onboardingGoals':
        return <OnboardingGoalsStep data={data[step]} onClick={(goals) => choose(step, goals)} />;
      case 'onboardingExperience':
      case 'onboardingResponseLength':
      case 'onboardingStyle':
        return (
          <OnboardingChoiceStep
            answerKey={step}
            data={data[step]}
            onSelect={(key) => choose(step, key)}
            onBack={back}
          />
        );
      case 'onboardingAboutUser':
      case 'onboardingCustomInstructions':
        return (
          <OnboardingTextStep
            key={step}
            answerKey={step}
            data={data[step]}
            onClick={(text) => keepText(step, text)}
            onBack={back}
          />
        );
      case 'summary':
        return <OnboardingSummaryStep onClick={onClose} />;
    }
  };

  return (
    <AppModal
      isOpen={isOpen}
      onClose={close}
      size="xl"
      closeOnOverlayClick={false}
      initialFocusRef={screen}
      title={<OnboardingProgressBar currentStep={stepIndex} totalSteps={STEPS.length - 1} />}
      body={
        <div ref={screen} tabIndex={-1} className={styles.screen}>
          {screenOf()}
        </div>
      }
    />
  );
}
