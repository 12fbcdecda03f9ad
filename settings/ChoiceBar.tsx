import type { ReactNode } from 'react';
import styles from './ChoiceBar.module.css';

/** One button of a `ChoiceBar`, and the value that it stands for. */
export interface Choice<Value> {
  value: Value;
  /** The content of the button. An icon without text also needs `spokenLabel`. */
  label: ReactNode;
  spokenLabel?: string;
  testId: string;
}

interface ChoiceBarProps<Value> {
  label: string;
  /** Shows the label above the bar. Otherwise, the label is only for screen readers. */
  isLabelShown?: boolean;
  choices: Choice<Value>[];
  chosen: Value | undefined;
  onChoose: (value: Value) => void;
}

/** A row of buttons for choosing one of a few values. */
export function ChoiceBar<Value>({ label, isLabelShown, choices, chosen, onChoose }: ChoiceBarProps<Value>) {
  return (
    <div>
      {isLabelShown && (
        <div aria-hidden="true" className={styles.label}>
          {label}
        </div>
      )}
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset can't be laid out as a row. */}
      <div role="group" aria-label={label} className={styles.bar}>
        {choices.map((choice) => (
          <button
            key={choice.testId}
            type="button"
            aria-label={choice.spokenLabel}
            title={choice.spokenLabel}
            aria-pressed={choice.value === chosen}
            data-test-id={choice.testId}
            onClick={() => onChoose(choice.value)}
          >
            {choice.label}
          </button>
        ))}
      </div>
    </div>
  );
}
