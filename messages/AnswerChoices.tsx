import { limitRenderCost } from '~/foundation/format/limitRenderCost';
import type { AnswerChoice } from './chatViewProps';
import styles from './Suggestions.module.css';

interface AnswerChoicesProps {
  /** Questions that the model itself suggests. */
  suggestions?: string[];
  onSuggestion: (text: string) => void;
  choices: AnswerChoice[];
}

/** What the user may say next, under the last answer. */
export const AnswerChoices = ({ suggestions = [], onSuggestion, choices }: AnswerChoicesProps) => (
  <div className={styles.choices}>
    {suggestions.map((text) => (
      <button key={text} type="button" data-once data-test-id="suggested_answer" onClick={() => onSuggestion(text)}>
        {limitRenderCost(text)}
      </button>
    ))}
    {choices.map(({ label, onChoose }) => (
      <button key={label} type="button" data-once data-test-id="answer_choice" data-is-choice onClick={onChoose}>
        {label}
      </button>
    ))}
  </div>
);
