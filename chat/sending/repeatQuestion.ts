import { toHttpError } from '~/foundation/http/httpError';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { type Attachments, detach } from '../attachments/attachments';
import { keepAttachments } from '../attachments/keptAttachments';
import { idsOf, keepAgain } from '../attachments/keptPhotos';
import { findChat, isBusy, updateChat, updateMessage, updateSend } from '../chatStore';
import { forgetQuestion, keepQuestion } from '../drafts/questionsUnderWay';
import { removeMessages } from '../editing/deleteMessages';
import { IDLE } from '../newChat';
import type { Asked, Chat, ChatPlace } from '../types';
import { getMessages } from './messageApi';
import { joinStored } from './messageIds';
import { type SendOptions, submit } from './submit';

/** Asks again what failed, in place of the question that got no answer. */
export async function repeatQuestion(place: ChatPlace, options?: SendOptions): Promise<void> {
  const chat = findChat(place);
  const asked = chat?.send.asked;
  if (!chat || !asked || isBusy(chat)) return;
  const { text, attachments } = asked;
  if (chat.id !== 0 && !(await takeBack(chat, asked))) return;
  takeOutOfComposer(chat.key, text, attachments);
  await submit(place, { ...options, text, attachments });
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
  updateSend(chat, { isAwaitingAnswer: true, error: null });
  keepAgain([...idsOf(attachments.pictures), attachments.document?.textId ?? '']);
  const putBack = keepQuestion(chat.key, { id, text, attached: keepAttachments(attachments) });
  try {
    const stored = await getMessages(chat.id);
    updateChat(chat, ({ messages }) => ({ messages: joinStored(messages, stored) }));
    const messages = findChat(chat)?.messages ?? [];
    const place = messages.findIndex((message) => message.id === id);
    const next = place < 0 ? undefined : messages[place + 1];
    const answer = next?.isAssistant ? next : undefined;
    const whole = stored.find((message) => message.id === answer?.messageId);
    // What broke off here may have broken off there, too.
    if (answer && whole && !(chat.send.hasStreamingError && answer.text.startsWith(whole.text))) {
      updateMessage(chat, answer.id, { text: whole.text });
      updateSend(chat, IDLE);
      forgetQuestion(chat.key, id);
      return false;
    }
    await removeMessages(chat, answer ? [id, answer.id] : [id]);
    updateSend(chat, { isAwaitingAnswer: false });
    return true;
  } catch (failure) {
    putBack();
    updateSend(chat, { isAwaitingAnswer: false, error: toHttpError(failure) });
    return false;
  }
}
