import { useState } from 'react';
import { limitRenderCost } from '~/foundation/format/limitRenderCost';
import { truncateText } from '~/foundation/format/text';
import { useLanguage } from '~/foundation/shell/language';
import styles from './MessageItem.module.css';

/** Shows the user's question exactly as it was written. A question with more than `limit` characters is collapsed. */
export function CollapsibleText({ text, limit }: { text: string; limit: number }) {
  const { t } = useLanguage();
  const [isExpanded, setIsExpanded] = useState(false);
  if (text.length <= limit) return <p className={styles.words}>{limitRenderCost(text)}</p>;
  return (
    <>
      <p className={styles.words}>{limitRenderCost(isExpanded ? text : truncateText(text, limit))}</p>
      <button
        type="button"
        className={styles.expand}
        data-test-id="message_expand"
        aria-expanded={isExpanded}
        onClick={() => setIsExpanded(!isExpanded)}
      >
        {t(isExpanded ? 'chat:collapse' : 'chat:expand')}
      </button>
    </>
  );
}
