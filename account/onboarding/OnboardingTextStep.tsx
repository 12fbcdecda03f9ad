/*
 * Shows a question with a text field, a character count, and buttons to go back or submit. The
 * typed text is kept in a shared place outside this component, so it outlasts the step, and the
 * dialog can save it when it closes. Submitting passes the text to the caller and shows the button
 * as loading until the caller's promise has settled.
 */
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AutoResizeTextarea } from '~/foundation/ui/controls/AutoResizeTextarea';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { setTypedOnboardingAnswer, useOnboardingTextAnswer } from '~/settings/onboardingAnswers';
import type { OnboardingTextQuestion } from '~/settings/onboardingApi';
import styles from './OnboardingModal.module.css';

/**
 * The keys of this object also define which values `answerKey` may have, so a new text question
 * needs an entry here. With equal `rows` and `maxRows`, the field keeps its height.
 */
const LOOKS = {
  onboardingAboutUser: {
    rows: 4,
    maxRows: 14,
    placeholder: 'common:about_yourself_placeholder',
    submit: 'common:next',
    sign: '→',
  },
  onboardingCustomInstructions: {
    rows: 5,
    maxRows: 5,
    placeholder: 'common:custom_instructions_placeholder',
    submit: 'common:done',
    sign: '✓',
  },
} as const;

interface OnboardingTextStepProps {
  answerKey: keyof typeof LOOKS;
  data: OnboardingTextQuestion;
  /**
   * Must resolve only when saving has ended, because the button's loading state lasts as long as
   * this promise.
   */
  onClick: (text: string) => Promise<void>;
  onBack: () => void;
}

/** Asks a question that the user answers in their own words. */
export function OnboardingTextStep({ answerKey, data, onClick, onBack }: OnboardingTextStepProps) {
  const { t } = useLanguage();
  // Each change goes through `setTypedOnboardingAnswer` and comes back through this hook, so the
  // field and the counter show the same text.
  const text = useOnboardingTextAnswer(answerKey);
  const [isSaving, setIsSaving] = useState(false);
  const { rows, maxRows, placeholder, submit, sign } = LOOKS[answerKey];

  async function save() {
    setIsSaving(true);
    await onClick(text);
    // Matters when the text wasn't stored: the step then stays open, and the button must work
    // again.
    setIsSaving(false);
  }

  // The text is cut in `onChange` as well, so a stored change can't exceed the limit, however it
  // got into the field.
  return (
    <>
      <h2 className={styles.textQuestion}>{data.question}</h2>
      <div className={styles.text}>
        <AutoResizeTextarea
          minRows={rows}
          maxRows={maxRows}
          aria-label={t(placeholder)}
          placeholder={`${t(placeholder)}...`}
          maxLength={data.maxLength}
          value={text}
          onChange={({ target }) => setTypedOnboardingAnswer(answerKey, target.value.slice(0, data.maxLength))}
        />
        <small>
          {text.length}/{data.maxLength}
        </small>
      </div>
      <div className={styles.buttons}>
        <PrimaryButton variant="outline" onClick={onBack}>
          {t('common:back')}
        </PrimaryButton>
        <PrimaryButton loading={isSaving} onClick={save}>
          {t(submit)} {sign}
        </PrimaryButton>
      </div>
    </>
  );
}
