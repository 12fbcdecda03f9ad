import { toHttpError } from '~/foundation/http/httpError';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { type Attachments, detach } from '../attachments/attachments';
import { keepAttachments } from '../attachments/keptAttachments';
import { NEW_CHAT_ID } from '../chatIds';
import { findChat, isBusy, updateMessage, updateSend } from '../chatStore';
import { forgetQuestion, keepQuestion } from '../drafts/questionsUnderWay';
import { removeMessages } from '../editing/deleteMessages';
import { IDLE } from '../newChat';
import type { Asked, Chat } from '../types';
import { showStored } from './messageIds';
import { type SendOptions, submit } from './submit';

/** Asks again what failed, in place of the question that got no answer. */
export async function repeatQuestion(key: string, options?: SendOptions): Promise<void> {
  const chat = findChat(key);
  const asked = chat?.send.asked;
  if (!chat || !asked || isBusy(chat)) return;
  const { text, attachments } = asked;
  if (chat.id !== NEW_CHAT_ID && !(await takeBack(chat, asked))) return;
  takeOutOfComposer(key, text, attachments);
  await submit(key, { ...options, text, attachments });
}

/** It may have gone back there. What has joined it since stays. */
function takeOutOfComposer(key: string, text: string, attachments: Attachments): void {
  const draft = readDraft(key);
  if (text && `${draft}\n`.startsWith(`${text}\n`)) writeDraft(key, draft.slice(text.length + 1));
  detach(key, attachments);
}

/**
 * Removes a question without a whole answer. The service may have stored it before the connection broke, and have
 * answered it since: then the answer is shown, and there is nothing to ask again.
 */
async function takeBack(chat: Chat, { id, text, attachments }: Asked): Promise<boolean> {
  updateSend(chat.key, { isAwaitingAnswer: true, error: null });
  const putBack = keepQuestion(chat.key, { id, text, attached: keepAttachments(attachments) });
  try {
    const stored = await showStored(chat.key);
    const messages = findChat(chat.key)?.messages ?? [];
    const place = messages.findIndex((message) => message.id === id);
    const next = place < 0 ? undefined : messages[place + 1];
    const answer = next?.isAssistant ? next : undefined;
    const whole = stored.find((message) => message.id === answer?.messageId);
    // What broke off here may have broken off there, too.
    if (answer && whole && !(chat.send.hasStreamingError && answer.text.startsWith(whole.text))) {
      updateMessage(chat.key, answer.id, { text: whole.text });
      updateSend(chat.key, IDLE);
      forgetQuestion(chat.key, id);
      return false;
    }
    await removeMessages(chat.key, answer ? [id, answer.id] : [id]);
    updateSend(chat.key, { isAwaitingAnswer: false });
    return true;
  } catch (failure) {
    putBack();
    updateSend(chat.key, { isAwaitingAnswer: false, error: toHttpError(failure) });
    return false;
  }
}
