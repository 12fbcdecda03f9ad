import { ChevronRightLineIcon } from '../icons/ChevronRightLineIcon';
import styles from './RowButton.module.css';

interface RowButtonProps {
  text: string;
  fontWeight?: number;
  /** The name for screen readers, if several buttons have the same text. */
  label?: string;
  onClick: () => void;
  dataTestId?: string;
}

/**
 * The button at the end of a row. On a narrow page it becomes an arrow, and a tap anywhere on the row presses it. The
 * row needs `position: relative`, otherwise the button covers more than its row.
 */
export const RowButton = ({ text, fontWeight, label = text, onClick, dataTestId }: RowButtonProps) => (
  <button type="button" className={styles.button} aria-label={label} onClick={onClick} data-test-id={dataTestId}>
    <span className={styles.text} style={{ fontWeight }}>
      {text}
    </span>
    <span className={styles.arrow}>
      <ChevronRightLineIcon size="24px" />
    </span>
  </button>
);
