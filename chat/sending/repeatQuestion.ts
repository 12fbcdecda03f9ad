import { toHttpError } from '~/foundation/http/httpError';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { type Attachments, detach } from '../attachments/attachments';
import { NEW_CHAT_ID } from '../chatIds';
import { findChat, isBusy, updateMessage, updateSend } from '../chatStore';
import { removeMessages } from '../editing/deleteMessages';
import type { Asked, Chat } from '../types';
import { showStored } from './messageIds';
import { beginQuestion, moveQuestion } from './questionStates';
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
async function takeBack(chat: Chat, asked: Asked): Promise<boolean> {
  const { id } = asked;
  const putBack = beginQuestion(chat.key, asked);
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
      moveQuestion(chat.key, id, 'settled');
      return false;
    }
    await removeMessages(chat.key, answer ? [id, answer.id] : [id]);
    return true;
  } catch (failure) {
    putBack();
    updateSend(chat.key, { error: toHttpError(failure) });
    return false;
  }
}
