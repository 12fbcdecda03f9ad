// Creates the messages that are sent or received on this page, and the names of their authors.

import type { Attachments } from '~/attachments/attachments';
import { randomUuid } from '~/foundation/format/randomUuid';
import { displayNameOf, userStore } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { getPlanDisplayName } from '~/plans/plans';

const ASSISTANT_LABEL = 'Tavrin';

/** Returns the user's name, followed by the symbol of their plan if it has one. */
function userLabel(): string {
  const { user } = userStore.getState();
  if (!user) return '';
  const mark = getPlanDisplayName(user.subscription?.type, true).split(' ')[1] ?? '';
  return `${displayNameOf(user)} ${mark}`.trim();
}

/** Returns the author's name that stands above a message. */
export const authorLabel = (isAssistant: boolean): string => (isAssistant ? ASSISTANT_LABEL : userLabel());

/** Creates the object for a message with a new id and the current time. Neither shows nor sends the message. */
export function createMessage(message: Partial<ChatMessage> & Pick<ChatMessage, 'text' | 'isAssistant'>): ChatMessage {
  return {
    id: randomUuid(),
    label: authorLabel(message.isAssistant),
    createdAt: new Date().toISOString(),
    ...message,
  };
}

/** Returns a question's text as the service gets it: with the text of the attached document. */
export const withDocumentText = (text: string, document: Attachments['document']): string =>
  [text, document?.text].filter(Boolean).join(' ');

/** Creates the message of a question. The text of an attached document follows the user's own text. */
export function createQuestion(
  { text, attachments: { pictures, document } }: { text: string; attachments: Attachments },
  chatModel: string,
): ChatMessage {
  const images = pictures.map(({ url }) => url);
  return createMessage({
    text: [text, document?.text].filter(Boolean).join('\n\n'),
    isAssistant: false,
    chatModel,
    ...(document && { ownText: text }),
    ...(images.length > 0 && { images, imageUrl: images[0] }),
  });
}
