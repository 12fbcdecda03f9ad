// Selects from the store what the chat list shows.
import { shallowEqual } from '@mantine/hooks';
import { useChatAddress } from '../chatAddress';
import { ROOT_FOLDER_ID } from '../chatIds';
import {
  addListIfMissing,
  chatsOf,
  folderListName,
  type ListedChat,
  type ListName,
  listNameOf,
  listVersionOf,
  toListedChat,
} from '../chatLists';
import { chatStore } from '../chatStore';
import { newChatOf } from '../openedChat';
import type { ChatFilter, Folder } from '../types';

interface FolderView {
  folder: Folder;
  newChat: ListedChat;
  chats: ListedChat[];
  /** True if the folder has deleted chats that can still be restored. Then the folder isn't empty yet. */
  hasDeletedChats: boolean;
}

/** What the chat list shows: the new chat, the chats that match the filter, and the folders. */
export interface ChatListView {
  newChat: ListedChat;
  /** The chats that match the filter and aren't in a folder. */
  chats: ListedChat[];
  folders: FolderView[];
}

const reuseIfEqual = <Value extends object>(earlier: Value | undefined, next: Value): Value =>
  earlier && shallowEqual(earlier, next) ? earlier : next;

/** The last view for each filter, and the parts of the store from which it was made. */
const listViews = new Map<ChatFilter, { view: ChatListView; parts: readonly unknown[] }>();

/**
 * Returns what the list shows. Parts that haven't changed are the same objects as before, so that they aren't rendered
 * again.
 */
export function listView(filter: ChatFilter, state = chatStore.getState()): ChatListView {
  const parts = [listVersionOf(state.chats), state.newChats, state.lists, state.folders, state.category];
  const last = listViews.get(filter);
  if (last && shallowEqual(last.parts, parts)) return last.view;
  const earlier = last?.view;
  const shownChats = (name: ListName, lists = state.lists) =>
    chatsOf(lists, name, state.chats)
      .filter((chat) => !chat.isBeingDeleted)
      .map(toListedChat);
  const newChatIn = (folderId: number) => toListedChat(newChatOf(folderId, state));

  const name = listNameOf(filter, state.category);
  const folders = state.folders.map((folder, index) => {
    const before = earlier?.folders[index];
    const chats = reuseIfEqual(before?.chats, shownChats(folderListName(folder.id)));
    const hasDeletedChats = chatsOf(state.lists, folderListName(folder.id), state.chats).length > chats.length;
    return reuseIfEqual(before, { folder, newChat: newChatIn(folder.id), chats, hasDeletedChats });
  });
  const view = reuseIfEqual(earlier, {
    newChat: newChatIn(ROOT_FOLDER_ID),
    chats: reuseIfEqual(earlier?.chats, shownChats(name, addListIfMissing(state.lists, name, state.chats))),
    folders: reuseIfEqual(earlier?.folders, folders),
  });
  listViews.set(filter, { view, parts });
  return view;
}

/** Returns the chats and folders that the chat list shows with the current filter. */
export function useChatListView(): ChatListView {
  const { filter } = useChatAddress();
  return chatStore((state) => listView(filter, state));
}

/** Returns true while chats are loading, and until the first ones have arrived. */
export const useIsLoadingChats = (): boolean => chatStore(({ loadsRunning, lists }) => loadsRunning > 0 || !lists.all);
/** Returns the subject of the chats that the list shows, such as "coding", or "all". */
export const useShownCategory = (): string => chatStore((state) => state.category);
