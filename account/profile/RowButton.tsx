import { ChevronRightLineIcon } from '~/foundation/ui/icons/ChevronRightLineIcon';
import styles from './RowButton.module.css';

interface RowButtonProps {
  text: string;
  /** The name for screen readers, if several buttons have the same text. */
  label?: string;
  onClick: () => void;
  dataTestId?: string;
}

/** The button at the end of a row. On a narrow page it becomes an arrow, and a tap anywhere on the row presses it. */
export const RowButton = ({ text, label = text, onClick, dataTestId }: RowButtonProps) => (
  <button type="button" className={styles.button} aria-label={label} onClick={onClick} data-test-id={dataTestId}>
    <span>{text}</span>
    <ChevronRightLineIcon size="24px" />
  </button>
);
