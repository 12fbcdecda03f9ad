/*
 * Leads the user through a welcome, the questions that the service has sent, and a summary. An
 * index into the filtered list of steps decides which component is shown, and each component hands
 * its answer back here. Goals and choices are saved while the next step opens at once, but a typed
 * text must be stored first. Closing the dialog early also saves typed texts, so they have to be
 * kept outside the step components.
 */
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

/**
 * The order in which the steps appear. Every name except the first and the last is also the key of
 * a question in `data` and of the answer that is saved.
 */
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

/** The dialog that asks users about themselves, one question at a time. */
export default function OnboardingModal({ isOpen, data, onClose }: OnboardingModalProps) {
  const [stepIndex, setStepIndex] = useState(0);
  // Refers to the container around each step. It has `tabIndex={-1}`, so code can focus it, but
  // the Tab key skips it.
  const screen = useRef<HTMLDivElement>(null);
  // Leaves out questions that `data` doesn't contain. If it only has `onboardingGoals`, the steps
  // are `welcome`, `onboardingGoals` and `summary`.
  const steps = STEPS.filter((name) => name === 'welcome' || name === 'summary' || data[name]);
  // An index past the end shows the summary, for example if `data` has lost a question since the
  // last render.
  const step = steps[stepIndex] ?? 'summary';
  // Counts from the index of this render, so two quick clicks on the same button both lead to the
  // same step and skip no question.
  const next = () => setStepIndex(stepIndex + 1);
  // The welcome step gets no back button, so the index can't fall below 0.
  const back = () => setStepIndex(stepIndex - 1);

  // The clicked button disappears together with its step, so the focus would be lost.
  // biome-ignore lint/correctness/useExhaustiveDependencies: moves the focus to each new step.
  useLayoutEffect(() => screen.current?.focus(), [step]);

  // Doesn't wait for the request, unlike `keepText`. The type parameter ties the answer's type to
  // its key: a list for the goals, one key for a choice.
  function choose<Key extends keyof OnboardingAnswers>(key: Key, answer: OnboardingAnswers[Key]) {
    saveOnboardingAnswer(key, answer);
    next();
  }

  /** Saves a typed answer. The next step only opens once the service has stored the text, so that no text is lost. */
  async function keepText(key: OnboardingTextAnswerKey, text: string) {
    // If the text wasn't stored, the step stays open and the user can submit it again.
    if (await saveOnboardingTextAnswer(key, text)) next();
  }

  /** Closes the dialog, and saves the texts that the user has typed but not submitted. */
  function close() {
    // Both texts are saved whatever step is open, because the user may have typed one and then
    // gone back.
    saveTypedOnboardingAnswer('onboardingAboutUser');
    saveTypedOnboardingAnswer('onboardingCustomInstructions');
    onClose();
  }

  // The filter above already guarantees that the question exists, but TypeScript can't see that.
  // The checks of `data[step]` narrow the type.
  const screenOf = () => {
    switch (step) {
      case 'welcome':
        return <OnboardingWelcomeStep onClick={next} />;
      case 'onboardingGoals':
        return data[step] && <OnboardingGoalsStep data={data[step]} onClick={(goals) => choose(step, goals)} />;
      case 'onboardingExperience':
      case 'onboardingResponseLength':
      case 'onboardingStyle':
        return (
          data[step] && (
            <OnboardingChoiceStep
              answerKey={step}
              data={data[step]}
              onSelect={(key) => choose(step, key)}
              onBack={back}
            />
          )
        );
      case 'onboardingAboutUser':
      case 'onboardingCustomInstructions':
        // The two text steps can follow each other directly. Without the `key`, React would keep
        // the same component, and the second step would start with the first one's `isSaving`.
        return (
          data[step] && (
            <OnboardingTextStep
              key={step}
              answerKey={step}
              data={data[step]}
              onClick={(text) => keepText(step, text)}
              onBack={back}
            />
          )
        );
      case 'summary':
        // Uses `onClose` instead of `close`, because each text step on the way here was left
        // through `keepText`, which has already stored its text.
        return <OnboardingSummaryStep onClick={onClose} />;
    }
  };

  // The last step has the index `steps.length - 1`, so the bar is empty at the welcome and full at
  // the summary. With all 8 steps, the summary is 7 of 7.
  return (
    <AppModal
      isOpen={isOpen}
      onClose={close}
      size="xl"
      closeOnOverlayClick={false}
      initialFocusRef={screen}
      title={<OnboardingProgressBar currentStep={stepIndex} totalSteps={steps.length - 1} />}
      body={
        <div ref={screen} tabIndex={-1} className={styles.screen}>
          {screenOf()}
        </div>
      }
    />
  );
}
