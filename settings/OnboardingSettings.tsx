// Shows the answers from the questionnaire for new users, so that the user can change them.
import { useEffect, useId } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { RadioCircle } from '~/foundation/ui/controls/RadioCircle';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import styles from './OnboardingSettings.module.css';
import {
  type OnboardingTextAnswerKey,
  saveOnboardingAnswer,
  saveTypedOnboardingAnswer,
  setTypedOnboardingAnswer,
  useOnboardingTextAnswer,
} from './onboardingAnswers';
import { type OnboardingOption, useOnboardingQuestions } from './onboardingApi';
import { SettingRow } from './SettingRow';
import { useSetting } from './userSettings';

/** The settings that come from the questionnaire, such as the length of answers. */
export function OnboardingSettings() {
  const { t } = useLanguage();
  // `questions` is undefined until the questionnaire has loaded, but the four fields appear at
  // once. Until then, the choices have no buttons, and the texts have neither a length limit nor a
  // counter.
  const { data: questions, mutate: loadQuestions } = useOnboardingQuestions();
  // Requests the questions when the settings open, and again only if `loadQuestions` itself
  // changes. The braces keep its result from being returned, because React would take a returned
  // value for a cleanup function.
  useEffect(() => {
    loadQuestions();
  }, [loadQuestions]);
  // The second argument is true only as long as there are no questions.
  useBackOnline(loadQuestions, !questions);

  return (
    <>
      <OnboardingChoiceField
        title={t('common:response_length')}
        options={questions?.onboardingResponseLength?.options}
        chosen={useSetting('onboardingResponseLength')}
        onChoose={(answer) => saveOnboardingAnswer('onboardingResponseLength', answer)}
        testId="settings_page_set_onboarding_response_length"
      />
      <OnboardingChoiceField
        title={t('common:conversation_style')}
        options={questions?.onboardingStyle?.options}
        chosen={useSetting('onboardingStyle')}
        onChoose={(answer) => saveOnboardingAnswer('onboardingStyle', answer)}
        testId="settings_page_set_onboarding_style"
      />
      <OnboardingTextField
        answerKey="onboardingAboutUser"
        title={t('common:about_yourself_placeholder')}
        help={t('common:about_user_example_text')}
        maxLength={questions?.onboardingAboutUser?.maxLength}
        testId="settings_page_set_about_user"
      />
      <OnboardingTextField
        answerKey="onboardingCustomInstructions"
        title={t('common:custom_instructions_placeholder')}
        help={t('common:instruction_example_text')}
        maxLength={questions?.onboardingCustomInstructions?.maxLength}
        testId="settings_page_set_user_instruction"
      />
    </>
  );
}

interface OnboardingChoiceFieldProps {
  title: string;
  options?: OnboardingOption[];
  /**
   * The key of the saved answer. If it matches none of the options, no button is selected.
   */
  chosen: string;
  onChoose: (key: string) => void;
  testId: string;
}

function OnboardingChoiceField({ title, options = [], chosen, onChoose, testId }: OnboardingChoiceFieldProps) {
  // Radio buttons with the same name exclude each other. The generated name is shared within one
  // field but differs between fields, so choosing a style doesn't clear the response length.
  const name = useId();
  // The input and `RadioCircle` both compare `key` with `chosen`, so the drawn circle agrees with
  // what screen readers announce. A change to one comparison must also be made to the other.
  return (
    <SettingRow title={title}>
      <div role="radiogroup" aria-label={title} className={styles.choices} data-test-id={testId}>
        {options.map(({ key, description, icon }) => (
          <label key={key}>
            <input type="radio" name={name} checked={key === chosen} onChange={() => onChoose(key)} />
            <RadioCircle
              isActive={key === chosen}
              selectedColor="var(--brand500)"
              defaultColor="var(--textGrayLight)"
            />
            {icon && <img src={icon.light} alt="" width={28} height={28} />}
            {description}
          </label>
        ))}
      </div>
    </SettingRow>
  );
}

interface OnboardingTextFieldProps {
  answerKey: OnboardingTextAnswerKey;
  title: string;
  help: string;
  /**
   * Limits only what the user types: a longer saved text is still shown whole. The browser and the
   * counter both count UTF-16 units, so an emoji such as 😀 counts as 2.
   */
  maxLength?: number;
  testId: string;
}

/**
 * Each key press passes the text to `setTypedOnboardingAnswer`, and leaving the field saves it.
 * `saveTypedOnboardingAnswer` gets only the key, so it must find the text itself. It also runs
 * when nothing was typed, and a second time if the field disappears after a blur.
 */
function OnboardingTextField({ answerKey, title, help, maxLength, testId }: OnboardingTextFieldProps) {
  // The text lives outside this component, so the cleanup below can still save it while the field
  // is being removed.
  const text = useOnboardingTextAnswer(answerKey);
  // React reports no blur if the field disappears while the user is typing, for example when they go back.
  useEffect(() => () => void saveTypedOnboardingAnswer(answerKey), [answerKey]);

  return (
    <SettingRow title={title} help={<span className={styles.lines}>{help}</span>}>
      <div className={styles.text}>
        <textarea
          rows={4}
          aria-label={title}
          placeholder={`${title}...`}
          maxLength={maxLength}
          data-test-id={testId}
          value={text}
          onChange={({ currentTarget }) => setTypedOnboardingAnswer(answerKey, currentTarget.value)}
          onBlur={() => saveTypedOnboardingAnswer(answerKey)}
        />
        {maxLength !== undefined && (
          <small>
            {text.length}/{maxLength}
          </small>
        )}
      </div>
    </SettingRow>
  );
}
