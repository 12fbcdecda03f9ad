// What a press in the list leads to, where more than one step or a question belongs to it.
import { closeCanvas } from '~/foundation/shell/canvas';
import { focusWritingField } from '~/foundation/ui/controls/dialogFocus';
import { deleteChats } from '../changes/deleteChats';
import { openChat, readChatAddress } from '../chatAddress';
import { NEW_CHAT_ID } from '../chatIds';
import { openNewChat } from '../openNewChat';
import type { Chat } from '../types';
import { listState, openListDialog, stopSelecting } from './listActivity';

/** A page that another chat's code has drawn doesn't stay beside this one. */
export function chooseChat({ id, folderId }: Pick<Chat, 'id' | 'folderId'>): void {
  closeCanvas();
  const opened = readChatAddress();
  // Nothing is drawn anew, which would take the focus.
  if (opened.chatId === id && opened.folderId === folderId) focusWritingField();
  if (id === NEW_CHAT_ID) openNewChat(folderId);
  else openChat({ chatId: id, folderId });
}

/** Assistants are gone for good, so there the user is asked; other chats can be brought back for some seconds. */
export function deleteChatsOrConfirm(chatKeys: readonly string[]): void {
  if (readChatAddress().filter === 'assistant') openListDialog({ kind: 'deleteAssistants', chatKeys });
  else deleteChats(chatKeys);
}

export function deleteChecked(): void {
  const { checkedKeys } = listState.getState();
  stopSelecting();
  if (checkedKeys.length > 0) deleteChatsOrConfirm(checkedKeys);
}
