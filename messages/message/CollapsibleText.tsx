import { type MouseEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { limitRenderCost } from '~/foundation/format/limitRenderCost';
import { useLanguage } from '~/foundation/shell/language';
import { plainTextDirection } from '~/foundation/shell/textDirection';
import styles from './MessageItem.module.css';

/** Shows the user's question exactly as it was written. A question with more than `limit` characters is collapsed. */
export function CollapsibleText({ text, limit }: { text: string; limit: number }) {
  const { t } = useLanguage();
  const [isExpanded, setIsExpanded] = useState(false);
  const words = { className: styles.words, dir: plainTextDirection(text) };
  if (text.length <= limit) return <p {...words}>{limitRenderCost(text)}</p>;
  // The text must not be cut between the two halves of an emoji.
  const end = /[\uD800-\uDBFF]/.test(text[limit - 1] ?? '') ? limit - 1 : limit;

  /** Keeps the button at its place on the screen when the text above it becomes shorter. */
  function toggle({ currentTarget: button }: MouseEvent) {
    const { top } = button.getBoundingClientRect();
    flushSync(() => setIsExpanded(!isExpanded));
    if (isExpanded) button.closest('[data-scroller]')?.scrollBy(0, button.getBoundingClientRect().top - top);
  }

  return (
    <>
      {isExpanded ? (
        <p {...words}>{limitRenderCost(text)}</p>
      ) : (
        <p {...words}>
          {limitRenderCost(text.slice(0, end))}
          <span data-dots>...</span>
          {/* Hidden, but on the page, because the question must be complete on paper and in a copied chat. */}
          <span hidden>{limitRenderCost(text.slice(end))}</span>
        </p>
      )}
      <button
        type="button"
        className={styles.expand}
        data-test-id="message_expand"
        aria-expanded={isExpanded}
        onClick={toggle}
      >
        {t(isExpanded ? 'chat:collapse' : 'chat:expand')}
      </button>
    </>
  );
}
