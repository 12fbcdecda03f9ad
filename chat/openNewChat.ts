import { closeCanvas } from '~/foundation/shell/canvas';
import { openChat, readChatAddress } from './chatAddress';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from './chatIds';
import { chatStore, isBusy, withNewChat } from './chatStore';
import { createNewChat } from './newChat';
import { newChatOf } from './openedChat';

/** Opens the new chat of a folder. Without a folder's id, opens the new chat outside of folders. */
export function openNewChat(folderId = ROOT_FOLDER_ID): void {
  // Closes the preview of a web page, which belongs to an answer in another chat.
  closeCanvas();
  // The list of assistants has no new chat, so the filter changes to all chats.
  const isAmongAssistants = readChatAddress().filter === 'assistant';
  // If the user has just asked a question in the present new chat, the service may still be creating that chat. Then
  // another new chat takes its place, but the browser's Back button still leads to the chat with the question.
  const isAnother = isBusy(newChatOf(folderId));
  openChat({ chatId: NEW_CHAT_ID, folderId, filter: isAmongAssistants ? 'all' : undefined }, { isAnother });
  if (isAnother) replaceNewChat(folderId);
}

/** Creates an empty chat and makes it the new chat of the folder. The previous new chat stays in the store. */
export const replaceNewChat = (folderId: number): void =>
  chatStore.setState((state) => withNewChat(state, createNewChat(state.folders.find(({ id }) => id === folderId))));
