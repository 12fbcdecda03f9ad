import type { ReactNode } from 'react';
import styles from './ChatPlaceholder.module.css';
import { AssistantHeader } from './message/MessageHeader';
import itemStyles from './message/MessageItem.module.css';

const ASSISTANT_LABEL = 'Tavrin';

interface ChatPlaceholderProps {
  /** What stands below it isn't known yet. */
  isEarly?: boolean;
  children: ReactNode;
}

/** Greets the user in an empty chat. */
export const ChatPlaceholder = ({ isEarly, children }: ChatPlaceholderProps) => (
  <div className={`${itemStyles.item} ${isEarly ? styles.early : ''}`} data-author="assistant">
    <AssistantHeader label={ASSISTANT_LABEL} />
    <div className={itemStyles.body}>{children}</div>
  </div>
);
