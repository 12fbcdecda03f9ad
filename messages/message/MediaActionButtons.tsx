// What the service offers to do next with a picture.
import { labelOfButton } from './buttonLabels';
import styles from './MediaActionButtons.module.css';

interface MediaActionButtonsProps {
  /** Their values, as the service names them. */
  buttons: readonly string[];
  onPress: (button: string) => void;
  isLoading?: boolean;
}

/** Many buttons stand closer together. */
function minButtonWidth(count: number): string {
  if (count < 4) return '6rem';
  return count < 10 ? '3.5rem' : '3rem';
}

export function MediaActionButtons({ buttons, onPress, isLoading = false }: MediaActionButtonsProps) {
  if (buttons.length === 0) return null;
  return (
    <div className={styles.buttons}>
      {buttons.map((button) => (
        <button
          key={button}
          type="button"
          disabled={isLoading}
          style={{ minWidth: minButtonWidth(buttons.length) }}
          data-once
          onClick={() => onPress(button)}
        >
          {labelOfButton(button)}
        </button>
      ))}
    </div>
  );
}
