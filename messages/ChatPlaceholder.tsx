import type { ReactNode } from 'react';
import styles from './ChatPlaceholder.module.css';
import { AssistantHeader } from './message/MessageHeader';
import itemStyles from './message/MessageItem.module.css';

const ASSISTANT_LABEL = 'Tavrin';

interface ChatPlaceholderProps {
  /** The text appears 300 ms later. By then, the page usually knows what stands below it, so the text doesn't move. */
  isDelayed?: boolean;
  children: ReactNode;
}

/** Shows a text under the assistant's name that isn't a message, such as the greeting, or a notice to wait. */
export const ChatPlaceholder = ({ isDelayed, children }: ChatPlaceholderProps) => (
  <div className={`${itemStyles.item} ${isDelayed ? styles.early : ''}`} data-author="assistant">
    <AssistantHeader label={ASSISTANT_LABEL} />
    <div className={itemStyles.body}>{children}</div>
  </div>
);
