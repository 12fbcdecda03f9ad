import { limitRenderCost } from '~/foundation/format/limitRenderCost';
import { textDirection } from '~/foundation/shell/textDirection';
import type { AnswerChoice } from './chatViewProps';
import { focusComposer } from './composer/composerDraft';
import styles from './Suggestions.module.css';

interface AnswerChoicesProps {
  /** Questions that the model itself suggests. */
  suggestions?: string[];
  onSuggestion: (text: string) => void;
  choices: AnswerChoice[];
  /** The composer that gets the focus, because a pressed button disappears. */
  composerKey?: string;
}

/** Shows below the last answer what the user can reply with one click. */
export function AnswerChoices({ suggestions = [], onSuggestion, choices, composerKey }: AnswerChoicesProps) {
  const reply = (choose: () => void) => () => {
    choose();
    focusComposer(composerKey);
  };

  return (
    <div className={styles.choices}>
      {suggestions.map((text) => (
        <button
          key={text}
          type="button"
          dir={textDirection(text)}
          data-once
          data-test-id="suggested_answer"
          onClick={reply(() => onSuggestion(text))}
        >
          {limitRenderCost(text)}
        </button>
      ))}
      {choices.map(({ label, onChoose }) => (
        <button
          key={label}
          type="button"
          data-once
          data-test-id="answer_choice"
          data-is-choice
          onClick={reply(onChoose)}
        >
          {label}
        </button>
      ))}
    </div>
  );
}
