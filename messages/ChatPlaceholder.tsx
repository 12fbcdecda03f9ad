import type { ReactNode } from 'react';
import { AssistantHeader } from './message/MessageHeader';
import itemStyles from './message/MessageItem.module.css';

const ASSISTANT_LABEL = 'Tavrin';

/** Greets the user in an empty chat. */
export const ChatPlaceholder = ({ children }: { children: ReactNode }) => (
  <div className={itemStyles.item} data-author="assistant">
    <AssistantHeader label={ASSISTANT_LABEL} />
    <div className={itemStyles.body}>{children}</div>
  </div>
);
