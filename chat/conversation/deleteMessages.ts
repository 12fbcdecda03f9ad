import { sleep } from '~/foundation/format/sleep';
import { textKeyFromService } from '~/foundation/format/translate';
import { errorMessageOf } from '~/foundation/http/httpError';
import { registerDeletion } from '~/foundation/http/openDeletions';
import { translate } from '~/foundation/shell/language';
import { announce } from '~/foundation/ui/announcements';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { editDraftKeyOf, prependToDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { findChat, isBusy, updateChat } from '../chatStore';
import { readEntries, removeEntry } from '../drafts/draftEntries';
import { takeDraft } from '../drafts/dropDrafts';
import { createNoAnswerError, deleteMessages } from '../messageApi';
import { markPair, withoutMarks } from '../messageMarks';
import { MAX_CHECK_MS } from '../questions/questionStates';
import { findOpenQuestion, findQuestion } from '../questions/questionsUnderWay';
import { isAwaitingServiceId } from '../questions/sameMessage';
import { MAX_ANSWER_WAIT_MS } from '../sending/openQuestions';
import { findAnswer, setQuestionState } from '../sending/setQuestionState';
import { fetchAndMergeMessages } from '../sending/storedMessages';
import type { Chat } from '../types';

/**
 * Returns what a request reads, or rejects after 20 seconds, because a single request can hang for minutes on a bad line.
 */
export const limitWait = <Answer>(reading: Promise<Answer>): Promise<Answer> =>
  Promise.race([reading, sleep(MAX_CHECK_MS).then(() => Promise.reject(createNoAnswerError()))]);

/** Deletes messages on the service and here. If the request fails, this function rejects, and nothing changes here. */
export async function deleteMessagesEverywhere(key: string, ids: readonly string[]): Promise<void> {
  const { id: chatId, messages = [] } = findChat(key) ?? {};
  const removed = messages.filter(({ id }) => ids.includes(id));
  // Messages that the service doesn't have are only removed here.
  const messageIds = removed.flatMap(({ messageId }) => messageId ?? []);
  if (chatId && messageIds.length > 0) await deleteMessages(chatId, messageIds);
  // Also removes the stored drafts of edits that were left unfinished before a reload.
  const edits = removed.map(editDraftKeyOf);
  for (const entry of readEntries()) if (edits.includes(entry.name)) removeEntry(entry);
  for (const message of removed) {
    const { text: typed } = takeDraft(editDraftKeyOf(message));
    const { state, text, kind = 'slow' } = findQuestion(key, message.id) ?? {};
    if (findOpenQuestion(key, message.id) && isAwaitingServiceId(message)) {
      const end = Date.now() + MAX_ANSWER_WAIT_MS[kind];
      updateChat(key, ({ mayStoreDeletedUntil: last = 0 }) => ({ mayStoreDeletedUntil: Math.max(last, end) }));
    }
    // While an edited question is being sent, the user may go on typing in its text field. This field disappears with
    // the old version of the question, so the changed text moves to the composer.
    if (state === 'preparing' && typed !== text) prependToDraft(typed, key);
    // Forgets the state of the question, so that its failure disappears together with the message.
    setQuestionState(key, message.id, 'settled');
  }
  updateChat(key, ({ messages }) => ({ messages: messages.filter(({ id }) => !ids.includes(id)) }));
}

/** Deletes the marked messages. If a request fails, shows an error, returns false, and the messages stay. */
export async function deleteMarkedMessages(key: string): Promise<boolean> {
  const marked = findChat(key)?.messages.filter(({ isMarkedToDelete }) => isMarkedToDelete) ?? [];
  if (marked.length === 0) return true;
  const ids = marked.map(({ id }) => id);
  updateChat(key, { isDeletingMessages: true });
  try {
    // If a question was sent in another browser tab, its answer may not be shown here yet. The messages are loaded
    // first, so that the answer is deleted, too.
    const isBare = ({ id, messageId, isAssistant }: ChatMessage) =>
      messageId !== undefined && !isAssistant && !findAnswer(key, id);
    if (marked.some((message) => isAwaitingServiceId(message) || isBare(message)))
      await limitWait(fetchAndMergeMessages(key));
    // An answer may have arrived after its question was marked.
    const answers = marked.flatMap(({ id, isAssistant }) => (isAssistant ? [] : (findAnswer(key, id)?.id ?? [])));
    await deleteMessagesEverywhere(key, [...ids, ...answers]);
    return true;
  } catch (failure) {
    // The error message of the service may be the key of one of our texts.
    toasts.errorToast(translate(textKeyFromService(errorMessageOf(failure) ?? 'common:unknown_error_repeat')));
    return false;
  } finally {
    updateChat(key, { isDeletingMessages: false });
  }
}

/**
 * Returns true while messages can't be changed, because an answer is awaited or messages are being deleted. If an
 * answer is awaited, also shows a toast that asks the user to wait.
 */
export function refuseWhileBusy(chat: Chat): boolean {
  if (isBusy(chat)) toasts.loadingToast(translate('chat:wait_last_message'));
  return isBusy(chat) || chat.isDeletingMessages;
}

/** Closes an open edit. Its draft is kept for the next edit of the same message. */
export const leaveEdit = (key: string): void =>
  updateChat(key, ({ messages }) => ({ messages: withoutMarks(messages) }));

/**
 * Handles the delete button of a message. The first press marks a question and its answer. A press on a marked message
 * deletes all marked questions and answers of the chat. While an edit is open, the press only closes the edit.
 */
export function markOrDeleteMessage(key: string, message: ChatMessage): void {
  const chat = findChat(key);
  if (!chat || refuseWhileBusy(chat)) return;
  if (chat.messages.some(({ isEditing }) => isEditing)) leaveEdit(key);
  else if (message.isMarkedToDelete) registerDeletion(deleteMarkedMessages(key));
  else {
    updateChat(key, ({ messages }) => ({ messages: markPair(messages, message, true) }));
    announce(`${translate('common:delete')}: ${translate('common:submit')}`);
  }
}

/** Removes the marks of a question and its answer, so that they are no longer about to be deleted. */
export const cancelDelete = (key: string, message: ChatMessage): void =>
  updateChat(key, ({ messages }) => ({ messages: markPair(messages, message, false) }));
