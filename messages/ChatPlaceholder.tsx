import type { ReactNode } from 'react';
import { AssistantHeader } from './MessageHeader';
import itemStyles from './MessageItem.module.css';

const ASSISTANT_LABEL = 'Tavrin';

/** Greets the user in an empty chat. */
export const ChatPlaceholder = ({ children }: { children: ReactNode }) => (
  <div className={itemStyles.item} data-author="assistant">
    <AssistantHeader label={ASSISTANT_LABEL} />
    <div className={itemStyles.body}>{children}</div>
  </div>
);
