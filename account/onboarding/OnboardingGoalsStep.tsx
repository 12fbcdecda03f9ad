/*
 * Shows the possible goals as checkboxes and collects the choice in local state. Nothing is saved
 * while the user ticks options: the button below passes the whole list to the caller, which stores
 * it and opens the next step.
 */
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { CheckboxCheckedIcon } from '~/foundation/ui/icons/CheckboxCheckedIcon';
import { CheckboxEmptyIcon } from '~/foundation/ui/icons/CheckboxEmptyIcon';
import type { OnboardingChoiceQuestion } from '~/settings/onboardingApi';
import { useSetting } from '~/settings/userSettings';
import styles from './OnboardingModal.module.css';

interface OnboardingGoalsStepProps {
  data: OnboardingChoiceQuestion;
  /**
   * Receives all chosen keys at once. The button is disabled while the list is empty, so this step
   * can't be passed without a goal.
   */
  onClick: (goals: string[]) => void;
}

/** Asks for the user's goals. The user can choose several. */
export function OnboardingGoalsStep({ data, onClick }: OnboardingGoalsStepProps) {
  const { t } = useLanguage();
  // The saved goals are just the initial value. A later change of the setting doesn't alter what
  // the user has ticked here.
  const [goals, setGoals] = useState(useSetting('onboardingGoals'));

  // Builds a new array, because React ignores a state that is the same object. A goal that is
  // chosen again moves to the end: from `['a', 'b']`, two clicks on `a` give `['b']` and then
  // `['b', 'a']`.
  const toggle = (key: string) =>
    setGoals(goals.includes(key) ? goals.filter((goal) => goal !== key) : [...goals, key]);

  return (
    <>
      <h2>{data.question}</h2>
      <div className={styles.options}>
        {data.options.map(({ key, description }) => {
          const isChosen = goals.includes(key);
          return (
            // biome-ignore lint/a11y/useSemanticElements: looks like a button, but has the state of a checkbox.
            <button
              key={key}
              type="button"
              role="checkbox"
              aria-checked={isChosen}
              className={styles.option}
              onClick={() => toggle(key)}
            >
              {isChosen ? (
                <CheckboxCheckedIcon size="20px" />
              ) : (
                <CheckboxEmptyIcon size="20px" color="var(--brand500)" />
              )}
              {description}
            </button>
          );
        })}
      </div>
      <PrimaryButton isDisabled={goals.length === 0} onClick={() => onClick(goals)}>
        {t('common:next')} →
      </PrimaryButton>
    </>
  );
}
