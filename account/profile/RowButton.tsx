import { ChevronRightLineIcon } from '~/foundation/ui/icons/ChevronRightLineIcon';
import styles from './RowButton.module.css';

interface RowButtonProps {
  text: string;
  /** Tells buttons of the same text apart. */
  label?: string;
  onClick: () => void;
  dataTestId?: string;
}

/** Ends a row. Where the page is narrow it becomes an arrow, and the whole row takes the tap. */
export const RowButton = ({ text, label = text, onClick, dataTestId }: RowButtonProps) => (
  <button type="button" className={styles.button} aria-label={label} onClick={onClick} data-test-id={dataTestId}>
    <span>{text}</span>
    <ChevronRightLineIcon size="24px" />
  </button>
);
