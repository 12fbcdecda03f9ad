import { errorMessageOf } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { clearComposer, editKeyOf } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { findChat, isBusy, updateChat } from '../chatStore';
import { forgetQuestion } from '../drafts/questionsUnderWay';
import { deleteMessages } from '../sending/messageApi';
import { learnMessageIds } from '../sending/messageIds';
import type { Chat, ChatPlace } from '../types';
import { markPair, withoutMarks } from './messageMarks';

/** Here and at the service. Rejects, and everything is as it was, when that refuses. */
export async function removeMessages(place: ChatPlace, ids: readonly string[]): Promise<void> {
  const { key = '', messages = [] } = findChat(place) ?? {};
  // What the service doesn't have is removed here alone.
  const messageIds = messages.flatMap(({ id, messageId }) => (ids.includes(id) ? (messageId ?? []) : []));
  if (messageIds.length > 0) await deleteMessages(place.id, messageIds);
  for (const message of messages.filter(({ id }) => ids.includes(id))) {
    forgetQuestion(key, message.id);
    clearComposer(editKeyOf(message));
  }
  updateChat(place, ({ messages, send }) => {
    const isAskedGone = send.asked !== null && ids.includes(send.asked.id);
    return {
      messages: messages.filter(({ id }) => !ids.includes(id)),
      // Whatever went wrong with a question goes with it.
      ...(isAskedGone && { send: { ...send, asked: null, error: null, hasStreamingError: false } }),
    };
  });
}

/** False, and everything as it was, when the service refuses. */
export async function deleteMarkedMessages(place: ChatPlace): Promise<boolean> {
  const marked = findChat(place)?.messages.filter(({ isMarkedToDelete }) => isMarkedToDelete) ?? [];
  if (marked.length === 0) return true;
  updateChat(place, { isDeletingMessages: true });
  try {
    if (marked.some(({ messageId }) => messageId === undefined)) await learnMessageIds(place);
    await removeMessages(
      place,
      marked.map(({ id }) => id),
    );
    return true;
  } catch (failure) {
    // The service may name a text of ours in place of a message.
    toasts.errorToast(translate(errorMessageOf(failure) ?? 'common:unknown_error_repeat'));
    return false;
  } finally {
    updateChat(place, { isDeletingMessages: false });
  }
}

/** Messages stay as they are while an answer to them is awaited, and the user is told why. True when it was refused. */
export function refuseWhileBusy(chat: Chat): boolean {
  if (isBusy(chat)) toasts.loadingToast(translate('chat:wait_last_message'));
  return isBusy(chat);
}

/** The first press marks a message and its pair, the second deletes what is marked. */
export function pressDelete(place: ChatPlace, message: ChatMessage): void {
  const chat = findChat(place);
  if (!chat || refuseWhileBusy(chat) || chat.isDeletingMessages) return;
  // What was typed in its place waits for the next edit.
  if (chat.messages.some(({ isEditing }) => isEditing)) updateChat(place, { messages: withoutMarks(chat.messages) });
  else if (message.isMarkedToDelete) deleteMarkedMessages(place);
  else updateChat(place, ({ messages }) => ({ messages: markPair(messages, message, true) }));
}

export const cancelDelete = (place: ChatPlace, message: ChatMessage): void =>
  updateChat(place, ({ messages }) => ({ messages: markPair(messages, message, false) }));
