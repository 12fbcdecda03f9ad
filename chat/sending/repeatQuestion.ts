import { toHttpError } from '~/foundation/http/httpError';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { type Attachments, detach } from '../attachments/attachments';
import { findChat, isBusy, removeMessage, updateChat, updateMessage, updateSend } from '../chatStore';
import { IDLE } from '../newChat';
import type { Chat, ChatPlace } from '../types';
import { deleteMessages, getMessages } from './messageApi';
import { joinStored } from './messageIds';
import { type SendOptions, submit } from './submit';

/** Sends the last question again, in place of the one that failed. */
export async function repeatQuestion(place: ChatPlace, options?: SendOptions): Promise<void> {
  const chat = findChat(place);
  if (!chat || isBusy(chat)) return;
  const { lastText: text, lastAttachments: attachments } = chat.send;
  if (chat.id !== 0 && !(await takeBack(chat))) return;
  takeOutOfComposer(chat.key, text, attachments);
  await submit(place, { ...options, text, attachments });
}

/** It may have gone back there. What has joined it since stays. */
function takeOutOfComposer(key: string, text: string, attachments: Attachments): void {
  const draft = readDraft(key);
  if (text && `${draft}\n`.startsWith(`${text}\n`)) writeDraft(key, draft.slice(text.length + 1));
  detach(key, attachments);
}

/** The question that failed. Of an edited one nothing is left here, unless the service has it after all. */
function failedQuestion({ messages, send }: Chat, latest: readonly ChatMessage[]): ChatMessage | undefined {
  const question = messages.findLast(({ isAssistant }) => !isAssistant);
  if (question && (send.hasStreamingError || question === messages.at(-1))) return question;
  const known = new Set(messages.map(({ id }) => id));
  return latest.find(({ id, isAssistant }) => !isAssistant && !known.has(id));
}

/**
 * Removes a question without a whole answer. The service may have stored it before the connection broke, and have
 * answered it since: then the answer is shown, and there is nothing to ask again.
 */
async function takeBack(chat: Chat): Promise<boolean> {
  updateSend(chat, { isAwaitingAnswer: true, error: null });
  try {
    const stored = await getMessages(chat.id);
    updateChat(chat, ({ messages }) => ({ messages: joinStored(messages, stored) }));
    const messages = findChat(chat)?.messages ?? [];
    const id = failedQuestion(chat, messages)?.id;
    const failed = id === undefined ? [] : messages.slice(messages.findIndex((message) => message.id === id));
    const [, answer] = failed;
    const whole = stored.find((message) => message.id === answer?.messageId);
    // What broke off here may have broken off there, too.
    if (answer && whole && !(chat.send.hasStreamingError && answer.text.startsWith(whole.text))) {
      updateMessage(chat, answer.id, { text: whole.text });
      updateSend(chat, IDLE);
      return false;
    }
    const messageIds = failed.flatMap(({ messageId }) => messageId ?? []);
    if (messageIds.length > 0) await deleteMessages(chat.id, messageIds);
    for (const { id } of failed) removeMessage(chat, id);
    updateSend(chat, { isAwaitingAnswer: false });
    return true;
  } catch (failure) {
    updateSend(chat, { isAwaitingAnswer: false, error: toHttpError(failure) });
    return false;
  }
}
