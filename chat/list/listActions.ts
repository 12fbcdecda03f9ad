// What a press in the list leads to, where more than one step or a question belongs to it.
import { closeCanvas } from '~/foundation/shell/canvas';
import { deleteChats } from '../changes/deleteChats';
import { openChat, readChatAddress } from '../chatAddress';
import type { ChatPlace } from '../types';
import { listState, openListDialog, stopSelecting } from './listActivity';

/** A page that another chat's code has drawn doesn't stay beside this one. */
export function chooseChat({ id, folderId }: ChatPlace): void {
  closeCanvas();
  openChat({ chatId: id, folderId });
}

/** Assistants are gone for good, so there the user is asked; other chats can be brought back for some seconds. */
export function requestDeletion(chatIds: number[]): void {
  if (readChatAddress().filter === 'assistant') openListDialog({ kind: 'deleteAssistants', chatIds });
  else deleteChats(chatIds);
}

export function deleteChecked(): void {
  const { checkedIds } = listState.getState();
  stopSelecting();
  if (checkedIds.length > 0) requestDeletion([...checkedIds]);
}
