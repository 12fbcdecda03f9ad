/*
 * Shows one question with its options and a button that leads back. The component saves nothing
 * itself: it passes the key of the clicked option to `onSelect`, and the caller stores the answer
 * and opens the next step. The mark on the chosen option comes from the user's settings, not from
 * local state.
 */
import { useLanguage } from '~/foundation/shell/language';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { RadioCircle } from '~/foundation/ui/controls/RadioCircle';
import { BackArrowIcon } from '~/foundation/ui/icons/BackArrowIcon';
import { useIsNarrow } from '~/foundation/ui/screen';
import type { OnboardingChoiceQuestion } from '~/settings/onboardingApi';
import { useSetting } from '~/settings/userSettings';
import styles from './OnboardingModal.module.css';

interface OnboardingChoiceStepProps {
  /**
   * Says which setting holds the earlier answer. It is used for reading here, so it must belong to
   * the same question as `data`.
   */
  answerKey: 'onboardingExperience' | 'onboardingResponseLength' | 'onboardingStyle';
  data: OnboardingChoiceQuestion;
  onSelect: (key: string) => void;
  onBack: () => void;
}

/**
 * Asks a question with one answer. The options are buttons, because a click also opens the next step. In a radio group,
 * the arrow keys would choose each option that they pass.
 */
export function OnboardingChoiceStep({ answerKey, data, onSelect, onBack }: OnboardingChoiceStepProps) {
  const { t } = useLanguage();
  const isNarrow = useIsNarrow();
  // If the user comes back to this step, the saved answer is marked. If no option has this key,
  // none is marked.
  const chosen = useSetting(answerKey);
  // The back button shows just an arrow, so its accessible name comes from `aria-label`.
  return (
    <>
      <h2>{data.question}</h2>
      <div className={styles.options}>
        {data.options.map(({ key, description, icon }) => (
          <button
            key={key}
            type="button"
            aria-pressed={key === chosen}
            className={styles.option}
            onClick={() => onSelect(key)}
          >
            <RadioCircle isActive={key === chosen} selectedColor="var(--brand500)" defaultColor="var(--brand500)" />
            {icon && <img src={icon.light} alt="" width={28} height={28} />}
            {description}
          </button>
        ))}
      </div>
      <PrimaryButton
        variant="outline"
        w={100}
        h={isNarrow ? 24 : 40}
        py={0}
        ml={isNarrow ? '1rem' : 0}
        data-switch
        aria-label={t('common:back')}
        onClick={onBack}
      >
        <BackArrowIcon size="20px" color="currentColor" />
      </PrimaryButton>
    </>
  );
}
