import { findChat, isBusy, removeMessage } from './chatStore';
import { type SendOptions, submit } from './submit';
import type { ChatPlace } from './types';

/** Sends the last question again, in place of the one that failed. */
export async function repeatQuestion(place: ChatPlace, options?: SendOptions): Promise<void> {
  const chat = findChat(place);
  if (!chat || isBusy(chat)) return;
  const { lastText: text, lastAttachments: attachments } = chat.send;
  const last = chat.messages.at(-1);
  if (last && !last.isAssistant && last.messageId === undefined) removeMessage(chat, last.id);
  await submit(chat, { ...options, text, attachments });
}
