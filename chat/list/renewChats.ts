// Joins what the service has now with what the page shows. Within its answer the service is right, but for what is under way
// here, or was changed here since it was asked.
import { removeFolder } from '../changes/folders';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from '../chatIds';
import { bringForward, type ChatsState, chatStore, findChat, isBusy, removeChats, withNewChat } from '../chatStore';
import { isInSight } from '../chatsInSight';
import { readEntries } from '../drafts/draftEntries';
import { hasRoomForDraft } from '../drafts/wholeDraft';
import { createNewChat } from '../newChat';
import { currentChat, newChatOf } from '../openedChat';
import type { Chat, Folder } from '../types';
import { type ListName, renewFirstPage, UNKNOWN_LIST } from './chatLists';
import { isUnsettled } from './receiveChats';

export interface Renewal {
  /** The page's own when the service was asked. */
  before: { chats: Map<string, Chat>; folders: readonly Folder[] };
  /** Chats of which a change was on its way then. */
  changing: ReadonlySet<string>;
  /** The beginnings of lists. */
  pages: readonly { name: ListName; keys: readonly string[]; hasMore: boolean }[];
  /** The chats of all pages. */
  served: readonly Chat[];
  /** Chats that their list lacks, and that are still there. */
  found: readonly Chat[];
  gone: readonly string[];
  folders: readonly Folder[];
}

type Field = 'title' | 'model' | 'isPinned' | 'folderId' | 'promptId' | 'prompt';

/** Only what is other there, and as it was here. */
function takeOver(chat: Chat, before: Chat | undefined, served: Chat, fields: readonly Field[]): Chat {
  const changed = fields.filter((field) => chat[field] !== served[field] && chat[field] === before?.[field]);
  return changed.length > 0 ? { ...chat, ...Object.fromEntries(changed.map((field) => [field, served[field]])) } : chat;
}

function joinChats(chats: ChatsState['chats'], renewal: Renewal, fields: readonly Field[]): Map<string, Chat> {
  const { before, changing, served, found } = renewal;
  const joined = new Map(chats);
  for (const chat of [...served, ...found]) {
    const known = chats.get(chat.key);
    if (!known || changing.has(chat.key) || isBusy(known)) continue;
    const earlier = before.chats.get(chat.key);
    const next = takeOver(known, earlier, chat, fields);
    joined.set(chat.key, next);
    // What comes from there is no change of ours.
    if (earlier === known) before.chats.set(chat.key, next);
  }
  return joined;
}

/** What moves no row. */
export const renewNames = (renewal: Renewal): void =>
  chatStore.setState(({ chats }) => ({ chats: joinChats(chats, renewal, ['title', 'model']) }));

const isOpen = (key: string): boolean => isInSight(key) || currentChat().key === key;

/** It stays in sight until its user leaves it, or asks: then he hears what has become of it. */
function isInUse(chat: Chat | undefined): boolean {
  if (!chat) return false;
  const isFor = (name: string, editedIn = Number(name)) => editedIn === chat.id;
  const hasWords = readEntries().some(({ name, draft }) => !draft.isOffered && isFor(name, draft.editedIn));
  return isOpen(chat.key) || isUnsettled(chat) || !hasRoomForDraft(chat.key) || hasWords;
}

export function renewChats(renewal: Renewal): void {
  const { before, pages, served, found, gone } = renewal;
  const state = chatStore.getState();
  const chats = joinChats(state.chats, renewal, ['title', 'model', 'isPinned', 'folderId']);
  // One that was known and is missing was deleted here meanwhile.
  for (const chat of served) if (!chats.has(chat.key) && !before.chats.has(chat.key)) chats.set(chat.key, chat);
  const isNewer = (key: string) => {
    const chat = chats.get(key);
    return chat !== undefined && (isBusy(chat) || chat !== before.chats.get(key));
  };
  const lists = { ...state.lists };
  for (const { name, keys, hasMore } of pages) {
    lists[name] = renewFirstPage(lists[name] ?? UNKNOWN_LIST, {
      keys: keys.filter((key) => chats.has(key)),
      hasMore,
      isNewer,
      isInUse: (key) => isInUse(chats.get(key)),
    });
  }
  chatStore.setState({ ...joinFolders({ ...state, chats }, renewal), lists });
  // Where it stands among the others there, only a longer look would tell.
  for (const { key } of found) {
    if (findChat(key)?.folderId !== state.chats.get(key)?.folderId) bringForward(key, {}, false);
  }
  removeChats(gone.filter((key) => !isInUse(findChat(key))));
  removeGoneFolders(renewal);
}

function joinFolders(state: ChatsState, { before, folders }: Renewal) {
  const find = (id: number, among: readonly Folder[]) => among.find((folder) => folder.id === id);
  const begun = folders.filter(({ id }) => !find(id, before.folders) && !find(id, state.folders));
  let all: Pick<ChatsState, 'chats' | 'newChats'> = state;
  for (const folder of begun) all = withNewChat(all, createNewChat(folder));
  const known = state.folders.map((folder) => {
    const served = find(folder.id, folders);
    const isSame = served && (['name', 'model', 'promptId'] as const).every((field) => folder[field] === served[field]);
    if (!served || isSame || folder.isSaving || folder !== find(folder.id, before.folders)) return folder;
    const next = findChat(all.newChats.get(folder.id) ?? '', { ...state, ...all });
    if (next) {
      const fields = ['model', 'promptId', 'prompt'] as const;
      all = withNewChat(all, takeOver(next, createNewChat(folder), createNewChat(served), fields));
    }
    return served;
  });
  return { ...all, folders: [...begun, ...known] };
}

/** Whoever is about to begin a chat there goes on: the next look finds him elsewhere. */
function removeGoneFolders({ before, folders }: Renewal): void {
  const { chats, folders: present } = chatStore.getState();
  for (const { id } of present) {
    const next = newChatOf(id);
    const isThere = folders.some((folder) => folder.id === id) || !before.folders.some((folder) => folder.id === id);
    if (isThere || isOpen(next.key) || isBusy(next)) continue;
    for (const chat of chats.values()) {
      const isLeft = chat.folderId === id && chat.id !== NEW_CHAT_ID && isInUse(chat);
      if (isLeft) bringForward(chat.key, { folderId: ROOT_FOLDER_ID }, false);
    }
    removeFolder(id);
  }
}
