/*
 * Draws a model's reasoning under a button that folds it, with a spinner while the reasoning is
 * active. The text is prepared and drawn only while the block is open, so a closed block doesn't
 * pay for a long text that is still growing.
 */
import { useState } from 'react';
import { limitRenderCost } from '~/foundation/format/limitRenderCost';
import { useLanguage } from '~/foundation/shell/language';
import { plainTextDirection } from '~/foundation/shell/textDirection';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import { Spinner } from '../Spinner';
import styles from './ReasoningBlock.module.css';

interface ReasoningBlockProps {
  reasoning: string;
  isReasoningActive?: boolean;
}

/** What the model thought before it answered. The block opens when the thinking begins. Only the user closes it. */
export function ReasoningBlock({ reasoning, isReasoningActive = false }: ReasoningBlockProps) {
  const { t } = useLanguage();
  const [isOpen, setIsOpen] = useState(isReasoningActive);
  const [wasActive, setWasActive] = useState(isReasoningActive);
  // State is set during rendering, so React renders again before the browser shows the outdated,
  // closed block. `setWasActive` must run, or the condition would stay true and React would stop
  // with an error.
  if (wasActive !== isReasoningActive) {
    setWasActive(isReasoningActive);
    if (isReasoningActive) setIsOpen(true);
  }

  return (
    <div className={styles.block}>
      <button
        type="button"
        className={styles.toggle}
        data-test-id="message_reasoning"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        {t('chat:reasoning')}
        {isReasoningActive && <Spinner />}
        <ChevronDownIcon size="16px" color="currentColor" className={styles.chevron} />
      </button>
      {isOpen && (
        <div className={styles.text} dir={plainTextDirection(reasoning)}>
          {limitRenderCost(reasoning)}
        </div>
      )}
    </div>
  );
}
