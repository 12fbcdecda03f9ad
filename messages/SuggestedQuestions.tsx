import { textKeyFromService } from '~/foundation/format/translate';
import { useLanguage } from '~/foundation/shell/language';
import { textDirection } from '~/foundation/shell/textDirection';
import styles from './Suggestions.module.css';

interface SuggestedQuestionsProps {
  /** The translation keys of the examples. */
  questions?: string[];
  /** Called with the prompt's full text, which is longer than the text on the button. */
  onChoose: (prompt: string) => void;
}

/**
 * Shows examples for the start of a chat. A click on a button puts a prompt into the composer, where the user can still
 * change it. The prompt is longer than the text on the button.
 */
export function SuggestedQuestions({ questions = [], onChoose }: SuggestedQuestionsProps) {
  const { t } = useLanguage();
  if (questions.length === 0) return null;
  return (
    <div className={styles.questions}>
      {questions.map((key) => (
        <button
          key={key}
          type="button"
          dir={textDirection(t(textKeyFromService(`questions:${key}`)))}
          data-test-id="suggested_question"
          onClick={() => onChoose(t(textKeyFromService(`questions:${key}_description`)))}
        >
          {t(textKeyFromService(`questions:${key}`))}
        </button>
      ))}
    </div>
  );
}
