// Actions of the chat list that take several steps, or ask the user first.
import { closeCanvas } from '~/foundation/shell/canvas';
import { focusWritingField } from '~/foundation/ui/controls/dialogFocus';
import { deleteChats } from '../changes/deleteChats';
import { openChat, readChatAddress } from '../chatAddress';
import { NEW_CHAT_ID } from '../chatIds';
import { findChat } from '../chatStore';
import { openNewChat } from '../openNewChat';
import type { Chat } from '../types';
import { listState, openListDialog, stopSelecting } from './listActivity';

/** Opens a chat, and closes the preview of a web page, which belongs to an answer in the chat that was open before. */
export function chooseChat({ id, folderId }: Pick<Chat, 'id' | 'folderId'>): void {
  closeCanvas();
  const opened = readChatAddress();
  // If the chat is open already, nothing new is rendered that would focus the text field. So it is focused here.
  if (opened.chatId === id && opened.folderId === folderId) focusWritingField();
  if (id === NEW_CHAT_ID) openNewChat(folderId);
  else openChat({ chatId: id, folderId });
}

/** Asks before it deletes assistants, because they can't be restored. Other chats can be restored for some seconds. */
export function deleteChatsOrConfirm(chatKeys: readonly string[]): void {
  const names = chatKeys.flatMap((key) => findChat(key)?.title ?? []);
  if (readChatAddress().filter === 'assistant') openListDialog({ kind: 'deleteAssistants', chatKeys, names });
  else deleteChats(chatKeys);
}

/** Deletes the chats that the user has selected in the list. Assistants are only deleted if the user confirms this. */
export function deleteChecked(): void {
  const { checkedKeys } = listState.getState();
  stopSelecting();
  if (checkedKeys.length > 0) deleteChatsOrConfirm(checkedKeys);
}
