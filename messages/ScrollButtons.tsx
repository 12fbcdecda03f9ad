import type { MouseEvent } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { ArrowDownIcon } from '~/foundation/ui/icons/ArrowDownIcon';
import styles from './ScrollButtons.module.css';

interface ScrollButtonsProps {
  /** The name of the list that the buttons scroll. */
  of: string;
  isUpShown: boolean;
  isDownShown: boolean;
  hasNewMessage: boolean;
  onUp: () => void;
  onDown: () => void;
}

/**
 * Keeps the focus in the text field. Otherwise the button takes the focus and then disappears, and what the user types
 * next is lost.
 */
const preventFocusChange = (event: MouseEvent) => event.preventDefault();

const arrow = <ArrowDownIcon size="20px" color="currentColor" />;

/** Buttons that scroll to the beginning and the end of a long chat. The gallery uses only the first one. */
export function ScrollButtons({ of, isUpShown, isDownShown, hasNewMessage, onUp, onDown }: ScrollButtonsProps) {
  const { t } = useLanguage();
  return (
    <>
      {isUpShown && (
        <IconButton
          size={32}
          className={`${styles.button} ${styles.up}`}
          data-test-id="scroll_up"
          data-above-down={isDownShown || undefined}
          label={`${of} ↑`}
          title={undefined}
          onMouseDown={preventFocusChange}
          onClick={onUp}
        >
          {arrow}
        </IconButton>
      )}
      {isDownShown && (
        <IconButton
          size={32}
          className={styles.button}
          data-test-id="scroll_down"
          data-new={hasNewMessage || undefined}
          label={hasNewMessage ? t('chat:notification_message') : `${of} ↓`}
          title={undefined}
          onMouseDown={preventFocusChange}
          onClick={onDown}
        >
          {arrow}
        </IconButton>
      )}
    </>
  );
}
