// Merges the chats and folders that the service has now with those that the page shows. The service's version wins,
// except for what is in progress on this page, or has changed here since the request was sent.
import { removeFolder } from '../changes/folders';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from '../chatIds';
import { type FirstPage, folderListName, type ListName, mergeFirstPage, placeFirst, UNLOADED_LIST } from '../chatLists';
import { type ChatsState, chatStore, findChat, isBusy, moveChatToTop, removeChats, withNewChat } from '../chatStore';
import { isChatOnScreen } from '../chatsOnScreen';
import { readEntries } from '../drafts/draftEntries';
import { hasRoomForDraft } from '../drafts/wholeDraft';
import { createNewChat } from '../newChat';
import { currentChat, newChatOf } from '../openedChat';
import type { Chat, Folder } from '../types';
import {
  type ChatsSnapshot,
  hasLocalActivity,
  isSameExceptMessages,
  mergeChangedFields,
  mergeChats,
  mergeKnownChats,
} from './receiveChats';

/** What the service returned when the list was refreshed, and the state of the page before (`asked`). */
export interface ListRefresh {
  asked: ChatsSnapshot;
  /** The first chats of the shown list and of each folder. */
  pages: readonly (FirstPage & { name: ListName })[];
  /** All chats that `pages` names. */
  served: readonly Chat[];
  /** Chats that are missing on the first page of their list, but still exist on the service. */
  found: readonly Chat[];
  /** The keys of chats that the service no longer has. */
  gone: readonly string[];
  folders: readonly Folder[];
}

/** Updates only the titles and models of chats. No row moves, so this is possible while the user is using the list. */
export const applyTitlesAndModels = ({ asked, served, found }: ListRefresh): void =>
  chatStore.setState(({ chats }) => ({
    chats: mergeKnownChats(chats, [...served, ...found], asked, ['title', 'model']),
  }));

const isOpen = (key: string): boolean => isChatOnScreen(key) || currentChat().key === key;

/**
 * Returns whether the chat is open, has a draft, or has something in progress. Such a chat stays in the list for now,
 * even if it was deleted on another device. If the user sends a question in the deleted chat, the service's response
 * reports the deletion.
 */
function isInUse(chat: Chat | undefined): boolean {
  if (!chat) return false;
  const isFor = (name: string, editedIn = Number(name)) => editedIn === chat.id;
  const hasWords = readEntries().some(({ name, draft }) => !draft.isOffered && isFor(name, draft.editedIn));
  return isOpen(chat.key) || hasLocalActivity(chat) || !hasRoomForDraft(chat.key) || hasWords;
}

/** Updates the chats, folders and lists of the page with what the service returned. */
export function applyListRefresh(renewal: ListRefresh): void {
  const { asked, pages, served, found, gone } = renewal;
  const state = chatStore.getState();
  const chats = mergeChats(mergeKnownChats(state.chats, found, asked), served, asked);
  const isNewer = (key: string) => {
    const chat = chats.get(key);
    return chat !== undefined && (isBusy(chat) || !isSameExceptMessages(chat, asked.chats.get(key)));
  };
  const moved = found
    .flatMap(({ key }) => chats.get(key) ?? [])
    .filter(({ key, folderId }) => folderId !== state.chats.get(key)?.folderId);
  const lists = moved.reduce((all, chat) => placeFirst(all, chat, false), state.lists);
  const renewed = { ...lists };
  for (const { name, ...first } of pages) {
    const page = { ...first, keys: first.keys.filter((key) => chats.has(key)) };
    const present = { chats: state.chats, isNewer, isInUse: (key: string) => isInUse(chats.get(key)) };
    renewed[name] = mergeFirstPage(lists[name] ?? UNLOADED_LIST, page, present);
  }
  chatStore.setState({ ...mergeFolders({ ...state, chats }, renewal), lists: renewed });
  removeChats(gone.filter((key) => !isInUse(findChat(key))));
  removeGoneFolders(renewal);
}

function mergeFolders(state: ChatsState, { asked, folders }: ListRefresh) {
  const find = (id: number, among: readonly Folder[]) => among.find((folder) => folder.id === id);
  // True for a folder that the user has created on this page since the refresh began. If such a folder is no longer on
  // the page, the user has deleted it, so it must not be added again.
  const isBegunHere = (id: number) => folderListName(id) in state.lists && !(folderListName(id) in asked.lists);
  const begun = folders.filter(({ id }) => !find(id, asked.folders) && !find(id, state.folders) && !isBegunHere(id));
  let all: Pick<ChatsState, 'chats' | 'newChats'> = state;
  for (const folder of begun) all = withNewChat(all, createNewChat(folder));
  const known = state.folders.map((folder) => {
    const served = find(folder.id, folders);
    const isSame = served && (['name', 'model', 'promptId'] as const).every((field) => folder[field] === served[field]);
    if (!served || isSame || folder.isSaving || folder !== find(folder.id, asked.folders)) return folder;
    const next = findChat(all.newChats.get(folder.id) ?? '', { ...state, ...all });
    if (next) {
      const fields = ['model', 'promptId', 'prompt'] as const;
      all = withNewChat(all, mergeChangedFields(next, createNewChat(folder), createNewChat(served), fields));
    }
    return served;
  });
  return { ...all, folders: [...begun, ...known] };
}

/**
 * Removes folders that were deleted on another device. Their chats that are in use move to the main list. A folder in
 * which the user is about to begin a chat stays until a later refresh.
 */
function removeGoneFolders({ asked, folders }: ListRefresh): void {
  const { chats, folders: present } = chatStore.getState();
  for (const { id, isSaving } of present) {
    const next = newChatOf(id);
    const isThere = folders.some((folder) => folder.id === id) || !asked.folders.some((folder) => folder.id === id);
    // Skips a folder that the user is deleting on this page (`isSaving`), because `deleteFolder` removes it and its
    // chats.
    if (isThere || isSaving || isOpen(next.key) || isBusy(next)) continue;
    for (const chat of chats.values()) {
      const isLeft = chat.folderId === id && chat.id !== NEW_CHAT_ID && isInUse(chat);
      if (isLeft) moveChatToTop(chat.key, { folderId: ROOT_FOLDER_ID }, false);
    }
    removeFolder(id);
  }
}
