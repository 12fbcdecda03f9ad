import type { ReactNode } from 'react';
import styles from './ChatPlaceholder.module.css';
import { AssistantHeader } from './message/MessageHeader';
import itemStyles from './message/MessageItem.module.css';

const ASSISTANT_LABEL = 'Tavrin';

interface ChatPlaceholderProps {
  /** What stands below it isn't known yet. */
  isDelayed?: boolean;
  children: ReactNode;
}

/** Greets the user in an empty chat. */
export const ChatPlaceholder = ({ isDelayed, children }: ChatPlaceholderProps) => (
  <div className={`${itemStyles.item} ${isDelayed ? styles.early : ''}`} data-author="assistant">
    <AssistantHeader label={ASSISTANT_LABEL} />
    <div className={itemStyles.body}>{children}</div>
  </div>
);
