// Buttons for what the service can do next with a picture or film.
import { labelOfButton } from './buttonLabels';
import styles from './MediaActionButtons.module.css';

interface MediaActionButtonsProps {
  /** The buttons' values, as the service names them. */
  buttons: readonly string[];
  onPress: (button: string) => void;
  isLoading?: boolean;
}

/**
 * Returns the smallest width of a button. If there are many buttons, they can be narrower, so that more fit into a row.
 */
function minButtonWidth(count: number): string {
  if (count < 4) return '6rem';
  return count < 10 ? '3.5rem' : '3rem';
}

/** Shows the buttons below a picture or film, for example to make variants of a picture. */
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
