// What a user does to single messages of the open chat.
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import type { ChatMessage } from '~/messages/types';
import { currentChat, isBusy, updateChat } from './chatStore';
import { beginEditInComposer, endEditInComposer } from './composerEdit';
import { deleteMarkedMessages } from './messageDeletion';
import { markForEdit, markPair, withoutMarks } from './messageMarks';
import { sendEdited } from './sendMessage';

/**
 * False while the open chat is busy or its messages are being deleted, so that neither an edit nor
 * a new deletion starts then.
 */
const canChange = () => !isBusy(currentChat()) && !currentChat().isDeletingMessages;

export function editMessage(message: ChatMessage): void {
  // Only the user's own messages can be edited.
  if (!canChange() || message.isAssistant) return;
  const chat = currentChat();
  // With a mobile browser, the text also goes to the composer under the chat's key. The message is
  // marked for editing in either case.
  if (isMobileUserAgent()) beginEditInComposer(chat.key, message.text);
  updateChat(chat, ({ messages }) => ({ messages: markForEdit(messages, message) }));
}

/**
 * Ends both halves of an edit, the one in the composer and the marks on the messages.
 */
export function cancelEdit(): void {
  const chat = currentChat();
  endEditInComposer(chat.key);
  updateChat(chat, ({ messages }) => ({ messages: withoutMarks(messages) }));
}

export const submitEdit = (text: string): void => void sendEdited(text);

/** The first press marks a message and its pair, the second deletes what is marked. */
export function pressDelete(message: ChatMessage): void {
  if (!canChange()) return;
  const chat = currentChat();
  // While a message is being edited, the press only cancels the edit. Marking takes another press,
  // and deleting one more.
  if (chat.messages.some(({ isEditing }) => isEditing)) cancelEdit();
  else if (message.isMarkedToDelete) deleteMarkedMessages(chat);
  else updateChat(chat, ({ messages }) => ({ messages: markPair(messages, message, true) }));
}

export const cancelDelete = (message: ChatMessage): void =>
  updateChat(currentChat(), ({ messages }) => ({ messages: markPair(messages, message, false) }));
