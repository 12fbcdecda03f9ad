// Messages that are written on this page, and whose they are.
import { randomUuid } from '~/foundation/format/randomUuid';
import { displayNameOf, userStore } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { getPlanDisplayName } from '~/plans/plans';

const ASSISTANT_LABEL = 'Tavrin';

/** The user's name with the mark of the plan. */
function userLabel(): string {
  const { user } = userStore.getState();
  if (!user) return '';
  const mark = getPlanDisplayName(user.subscription?.type, true).split(' ')[1] ?? '';
  return `${displayNameOf(user)} ${mark}`.trim();
}

/** Under which name a message stands. */
export const authorLabel = (isAssistant: boolean): string => (isAssistant ? ASSISTANT_LABEL : userLabel());

export function createMessage(message: Partial<ChatMessage> & Pick<ChatMessage, 'text' | 'isAssistant'>): ChatMessage {
  return {
    id: randomUuid(),
    label: authorLabel(message.isAssistant),
    createdAt: new Date().toISOString(),
    ...message,
  };
}
