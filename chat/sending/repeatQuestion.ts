import { toHttpError } from '~/foundation/http/httpError';
import type { ChatMessage } from '~/messages/types';
import { findChat, isBusy, removeMessage, updateChat, updateSend } from '../chatStore';
import { IDLE } from '../newChat';
import type { ChatPlace } from '../types';
import { deleteMessages, getMessages } from './messageApi';
import { joinStored } from './messageIds';
import { type SendOptions, submit } from './submit';

/** Sends the last question again, in place of the one that failed. */
export async function repeatQuestion(place: ChatPlace, options?: SendOptions): Promise<void> {
  const chat = findChat(place);
  if (!chat || isBusy(chat)) return;
  const { lastText: text, lastAttachments: attachments } = chat.send;
  const question = chat.messages.at(-1);
  if (question && !question.isAssistant && !(await takeBack(place, question))) return;
  await submit(place, { ...options, text, attachments });
}

/**
 * Removes a question without an answer. The service may have stored it before the connection broke, and have answered
 * it since: then the answer is shown, and there is nothing to ask again.
 */
async function takeBack(place: ChatPlace, question: ChatMessage): Promise<boolean> {
  updateSend(place, { isAwaitingAnswer: true, error: null });
  try {
    const stored = await getMessages(place.id);
    updateChat(place, ({ messages }) => ({ messages: joinStored(messages, stored) }));
    const messages = findChat(place)?.messages ?? [];
    if (messages.at(-1)?.id !== question.id) {
      updateSend(place, IDLE);
      return false;
    }
    const messageId = messages.at(-1)?.messageId;
    if (messageId !== undefined) await deleteMessages(place.id, [messageId]);
    removeMessage(place, question.id);
    updateSend(place, { isAwaitingAnswer: false });
    return true;
  } catch (failure) {
    updateSend(place, { isAwaitingAnswer: false, error: toHttpError(failure) });
    return false;
  }
}
