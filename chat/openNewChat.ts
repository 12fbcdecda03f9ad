import { closeCanvas } from '~/foundation/shell/canvas';
import { openChat, readChatAddress } from './chatAddress';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from './chatIds';
import { chatStore, isBusy, withNewChat } from './chatStore';
import { createNewChat } from './newChat';
import { newChatOf } from './openedChat';

export function openNewChat(folderId = ROOT_FOLDER_ID): void {
  // What another chat's code has drawn doesn't stay beside this one.
  closeCanvas();
  // Among the assistants there is no new chat, so they are left for it.
  const isAmongAssistants = readChatAddress().filter === 'assistant';
  // The service still makes the last one, for a question that is on its way: the next takes its place, but not where Back
  // leads to.
  const isAnother = isBusy(newChatOf(folderId));
  openChat({ chatId: NEW_CHAT_ID, folderId, filter: isAmongAssistants ? 'all' : undefined }, { isAnother });
  if (isAnother) replaceNewChat(folderId);
}

/** The next new chat of a folder, in the place of the last one. */
export const replaceNewChat = (folderId: number): void =>
  chatStore.setState((state) => withNewChat(state, createNewChat(state.folders.find(({ id }) => id === folderId))));
