import { hasAttachments, NO_ATTACHMENTS, takeAttachments, updateAttachedPictures } from '~/attachments/attachments';
import type { Photo } from '~/attachments/keptFiles';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { prependToDraft, readDraft } from '~/messages/composer/composerDraft';
import { isListedDuringCreation } from '../changes/chatCreation';
import { findChat, isBusy } from '../chatStore';
import { type QuestionOptions, submitQuestion } from '../sending/submitQuestion';
import type { Chat } from '../types';
import { composerKeyOf, sendEdited } from './editQuestion';

/**
 * Returns the chat if it can take a question now. If the chat awaits an answer or is still being created, puts the text
 * and its pictures into the composer, and returns undefined. If the page no longer has the chat, returns undefined
 * without keeping the text.
 */
function findFreeChatOrKeepText(key: string, text: string, pictures: readonly Photo[] = []): Chat | undefined {
  const chat = findChat(key);
  if (!chat || !(isBusy(chat) || isListedDuringCreation(chat))) return chat;
  toasts.attentionToast(translate('chat:wait_last_message'));
  prependToDraft(text, chat.key);
  updateAttachedPictures(chat.key, (attached) => [...pictures, ...attached]);
  return undefined;
}

/** Sends what the user has written and attached. Resolves when the answer is complete, or after a failure. */
export async function sendMessage(key: string, text: string, options?: QuestionOptions): Promise<void> {
  const chat = findFreeChatOrKeepText(key, text);
  if (!chat) return;
  // On phones, messages are edited in the composer, which is emptied before its text is sent. So if the composer still
  // contains an edit here, `text` was dictated. It is sent as a new question, and the edit stays in the composer. This
  // also happens if an edit fails, and returns to the composer while the user dictates their next question.
  const composerKey = composerKeyOf(chat);
  if (composerKey !== chat.key)
    return (readDraft(composerKey).trim() ? sendWithoutComposer : sendEdited)(key, text, options);
  const attachments = takeAttachments(chat.key);
  if (text.trim() || hasAttachments(attachments)) await submitQuestion(key, { ...options, text, attachments });
}

/**
 * Sends a text that doesn't come from the composer. Whatever the user has written, attached or begun to edit there
 * stays.
 */
export async function sendWithoutComposer(
  key: string,
  text: string,
  options?: QuestionOptions,
  pictures: readonly Photo[] = [],
): Promise<void> {
  const chat = findFreeChatOrKeepText(key, text, pictures);
  if (chat) await submitQuestion(key, { ...options, text, attachments: { ...NO_ATTACHMENTS, pictures } });
}
