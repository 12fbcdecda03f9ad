// Takes up chats to which the service has given an id. Their drafts come along.
import { ROOT_FOLDER_ID } from '../chatIds';
import { keyOfChat, rememberChatKey } from '../chatKeys';
import { placeWhereMissing, withoutChats } from '../chatLists';
import { chatStore, withNewChat } from '../chatStore';
import { createNewChat } from '../newChat';
import type { Chat } from '../types';
import { moveDraftToChat } from './dropDrafts';

/**
 * Stores a chat with the id that the service has given it. A new chat comes first in its lists. An assistant's chat gets
 * a new id each time it is cleared, and keeps its place.
 */
export function registerChat(chat: Chat): void {
  const { id, key } = chat;
  // The chat list may have loaded this chat before the client learned the chat's id. Then the store has the chat twice,
  // and the one from the list is removed.
  const brought = keyOfChat(id);
  rememberChatKey(id, key);
  chatStore.setState((state) => {
    // If the folder was deleted meanwhile, the chat is in no folder.
    const folder = state.folders.find((candidate) => candidate.id === chat.folderId);
    const filed = { ...chat, folderId: folder?.id ?? ROOT_FOLDER_ID, begunUnder: state.category };
    const chats = new Map(state.chats);
    chats.delete(brought);
    chats.set(key, filed);
    const wasNext = state.newChats.get(filed.folderId) === key;
    return {
      ...(wasNext ? withNewChat({ ...state, chats }, createNewChat(folder)) : { chats }),
      lists: placeWhereMissing(withoutChats(state.lists, [brought]), filed, false),
    };
  });
  if (brought !== key) void moveDraftToChat(brought, key);
}
