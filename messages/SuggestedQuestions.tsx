import { textKeyFromService } from '~/foundation/format/translate';
import { useLanguage } from '~/foundation/shell/language';
import styles from './Suggestions.module.css';

interface SuggestedQuestionsProps {
  /** Keys of prompt examples. */
  questions?: string[];
  /** Called with the whole prompt. */
  onChoose: (prompt: string) => void;
}

/** Examples to begin a chat with. A press puts one into the composer, where it can still be changed. */
export function SuggestedQuestions({ questions = [], onChoose }: SuggestedQuestionsProps) {
  const { t } = useLanguage();
  if (questions.length === 0) return null;
  return (
    <div className={styles.questions}>
      {questions.map((key) => (
        <button
          key={key}
          type="button"
          data-test-id="suggested_question"
          onClick={() => onChoose(t(textKeyFromService(`questions:${key}_description`)))}
        >
          {t(textKeyFromService(`questions:${key}`))}
        </button>
      ))}
    </div>
  );
}
