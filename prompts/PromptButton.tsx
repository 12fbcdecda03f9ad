import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import styles from './PromptButton.module.css';

interface PromptButtonProps {
  /** The chosen prompt, or the word for prompts. The button cuts a long text, so the tooltip shows all of it. */
  label: string;
  isChosen?: boolean;
  onClick: () => void;
}

/** The button above a chat that shows the chat's prompt. */
export const PromptButton = ({ label, isChosen, onClick }: PromptButtonProps) => (
  <TouchTooltip label={label} position="bottom" maw={290} multiline withArrow opensByTap={false}>
    <button
      type="button"
      className={styles.button}
      data-chosen={isChosen || undefined}
      data-test-id="promt_modal"
      aria-haspopup="dialog"
      onClick={onClick}
    >
      {label}
    </button>
  </TouchTooltip>
);
