// All chats and folders of the page. Every change starts from the latest state, and whatever a change doesn't touch
// keeps its identity.
import { create } from 'zustand';
import { shallow } from 'zustand/shallow';
import { ALL_CATEGORIES, NEW_CHAT_ID, ROOT_FOLDER_ID } from '~/foundation/config/appConstants';
import { userStore } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { type ChatAddress, openChat, readChatAddress, useChatAddress } from './chatAddress';
import {
  addPage,
  beginList,
  CHATS_PER_PAGE,
  type ChatLists,
  chatsOf,
  folderListName,
  type ListName,
  listNameOf,
  placeFirst,
  withoutChats,
} from './chatLists';
import { createNewChat, defaultModel, normalizeChat, normalizeFolder } from './normalize';
import type { Chat, ChatFilter, Folder, SendState, ServerChat, ServerFolder } from './types';

/** Chats whose deletion can still be undone. */
export interface PendingDeletion {
  id: string;
  chatIds: number[];
}

interface ChatsState {
  chats: ReadonlyMap<number, Chat>;
  /** The entries from which the next chats begin, by folder. */
  newChats: ReadonlyMap<number, Chat>;
  lists: ChatLists;
  folders: Folder[];
  /** "all", or the one subject that the list shows. */
  category: string;
  loadsRunning: number;
  deletions: PendingDeletion[];
}

export const chatStore = create<ChatsState>(() => ({
  chats: new Map(),
  newChats: new Map([[ROOT_FOLDER_ID, createNewChat()]]),
  lists: {},
  folders: [],
  category: ALL_CATEGORIES,
  loadsRunning: 0,
  deletions: [],
}));

// Reading

/** Where a chat is kept. The new chats have no id of their own: their folder tells them apart. */
export type ChatPlace = Pick<Chat, 'id' | 'folderId'>;

export const isBusy = ({ send }: Pick<Chat, 'send'>): boolean => send.isAwaitingAnswer || send.isStreamRunning;

export const findChat = ({ id, folderId }: ChatPlace, state = chatStore.getState()): Chat | undefined =>
  id === NEW_CHAT_ID ? state.newChats.get(folderId) : state.chats.get(id);

/** An id is enough to find a chat, wherever it has been moved since the address was written. */
function chatAt({ chatId, folderId }: ChatAddress, state: ChatsState): Chat {
  const chat = state.chats.get(chatId) ?? state.newChats.get(folderId) ?? state.newChats.get(ROOT_FOLDER_ID);
  if (!chat) throw new Error('The store has lost its new chat');
  return chat;
}

export const currentChat = (): Chat => chatAt(readChatAddress(), chatStore.getState());

export function useCurrentChat(): Chat {
  const address = useChatAddress();
  return chatStore((state) => chatAt(address, state));
}

export const useChat = (id: number): Chat | undefined => chatStore((state) => state.chats.get(id));

/** A chat without its messages: a list has nothing to draw anew while an answer grows. */
export type ListedChat = Omit<Chat, 'messages'>;

export interface ChatListView {
  newChat: ListedChat;
  /** The chats outside of folders that the filter lets through. */
  chats: ListedChat[];
  folders: { folder: Folder; newChat: ListedChat; chats: ListedChat[] }[];
}

const listedChats = new WeakMap<Chat, ListedChat>();

function listed(chat: Chat): ListedChat {
  const known = listedChats.get(chat);
  if (known) return known;
  const { messages, ...rest } = chat;
  listedChats.set(chat, rest);
  return rest;
}

const keep = <Value extends object>(earlier: Value | undefined, next: Value): Value =>
  earlier && shallow(earlier, next) ? earlier : next;

const listViews = new Map<ChatFilter, ChatListView>();

/** What the list shows. Whatever looks as it did before is the same object as before. */
export function listView(filter: ChatFilter, state = chatStore.getState()): ChatListView {
  const earlier = listViews.get(filter);
  const shownChats = (name: ListName, lists = state.lists) =>
    chatsOf(lists, name, state.chats)
      .filter((chat) => !chat.isBeingDeleted)
      .map(listed);
  const newChatIn = (folderId: number) => listed(chatAt({ chatId: NEW_CHAT_ID, folderId, filter }, state));

  const name = listNameOf(filter, state.category);
  const folders = state.folders.map((folder, index) => {
    const before = earlier?.folders[index];
    const chats = keep(before?.chats, shownChats(folderListName(folder.id)));
    return keep(before, { folder, newChat: newChatIn(folder.id), chats });
  });
  const view = keep(earlier, {
    newChat: newChatIn(ROOT_FOLDER_ID),
    chats: keep(earlier?.chats, shownChats(name, beginList(state.lists, name, state.chats))),
    folders: keep(earlier?.folders, folders),
  });
  listViews.set(filter, view);
  return view;
}

export function useChatListView(): ChatListView {
  const { filter } = useChatAddress();
  return chatStore((state) => listView(filter, state));
}

/** Also until the first chats are there. */
export const useIsLoadingMore = (): boolean => chatStore(({ loadsRunning, lists }) => loadsRunning > 0 || !lists.all);
export const useChatCategory = (): string => chatStore((state) => state.category);
export const usePendingDeletions = (): PendingDeletion[] => chatStore((state) => state.deletions);

// Writing

/** Changes a chat, if it is still there. */
export function updateChat(place: ChatPlace, change: Partial<Chat> | ((chat: Chat) => Partial<Chat>)): void {
  chatStore.setState((state) => {
    const chat = findChat(place, state);
    if (!chat) return state;
    const changes = typeof change === 'function' ? change(chat) : change;
    const changed = { ...chat, ...changes };
    if (Object.keys(changes).every((field) => field === 'messages')) listedChats.set(changed, listed(chat));
    if (place.id === NEW_CHAT_ID) return { newChats: new Map(state.newChats).set(place.folderId, changed) };
    return { chats: new Map(state.chats).set(place.id, changed) };
  });
}

export const updateSend = (place: ChatPlace, changes: Partial<SendState>): void =>
  updateChat(place, ({ send }) => ({ send: { ...send, ...changes } }));

export const addMessage = (place: ChatPlace, message: ChatMessage): void =>
  updateChat(place, ({ messages }) => ({ messages: [...messages, message] }));

export const updateMessage = (place: ChatPlace, messageId: string, changes: Partial<ChatMessage>): void =>
  updateChat(place, ({ messages }) => ({
    messages: messages.map((message) => (message.id === messageId ? { ...message, ...changes } : message)),
  }));

export const removeMessage = (place: ChatPlace, messageId: string): void =>
  updateChat(place, ({ messages }) => ({ messages: messages.filter(({ id }) => id !== messageId) }));

/** Files a chat as the newest one, with changes that decide where it belongs. */
export function bringForward(place: ChatPlace, changes: Partial<Chat> = {}): void {
  updateChat(place, changes);
  chatStore.setState((state) => {
    const chat = state.chats.get(place.id);
    return chat ? { lists: placeFirst(state.lists, chat) } : state;
  });
}

/** The new chat of a folder has got its id: it joins the other chats, and a fresh one takes its place. */
export function promoteNewChat(folderId: number, created: Partial<Chat> & Pick<Chat, 'id'>): void {
  const isOpen = currentChat() === chatStore.getState().newChats.get(folderId);
  chatStore.setState((state) => {
    const entry = state.newChats.get(folderId);
    if (!entry) return state;
    const chat = { ...entry, ...created };
    const folder = state.folders.find(({ id }) => id === folderId);
    return {
      chats: new Map(state.chats).set(chat.id, chat),
      newChats: new Map(state.newChats).set(folderId, createNewChat(folder)),
      lists: placeFirst(state.lists, chat),
    };
  });
  if (isOpen) openChat({ chatId: created.id, folderId }, { inPlace: true });
}

/** Chats that were made on this page without being sent from a new chat. */
export function addChat(chat: Chat): void {
  chatStore.setState(({ chats, lists }) => ({
    chats: new Map(chats).set(chat.id, chat),
    lists: placeFirst(lists, chat),
  }));
}

export function removeChats(ids: readonly number[]): void {
  const isCurrentGone = ids.includes(currentChat().id);
  chatStore.setState(({ chats, lists }) => ({
    chats: new Map([...chats].filter(([id]) => !ids.includes(id))),
    lists: withoutChats(lists, ids),
  }));
  if (isCurrentGone) openChat({ chatId: NEW_CHAT_ID }, { inPlace: true });
}

export const updateFolder = (id: number, changes: Partial<Folder>): void =>
  chatStore.setState(({ folders }) => ({
    folders: folders.map((folder) => (folder.id === id ? { ...folder, ...changes } : folder)),
  }));

/** The folder's next chat begins with the new settings. */
export function changeFolderSettings(
  id: number,
  settings: Partial<Pick<Folder, 'name' | 'model' | 'promptId' | 'prompt'>>,
) {
  updateFolder(id, settings);
  const folder = chatStore.getState().folders.find((candidate) => candidate.id === id);
  if (!folder) return;
  const { model, promptId, prompt } = createNewChat(folder);
  updateChat({ id: NEW_CHAT_ID, folderId: id }, { model, promptId, prompt });
}

export function addFolder(folder: Folder): void {
  chatStore.setState(({ folders, newChats, lists }) => ({
    folders: [folder, ...folders],
    newChats: new Map(newChats).set(folder.id, createNewChat(folder)),
    lists: { ...lists, [folderListName(folder.id)]: { ids: [], hasMore: false } },
  }));
}

export function removeFolder(id: number): void {
  const { chats } = chatStore.getState();
  const isOpen = readChatAddress().folderId === id || currentChat().folderId === id;
  removeChats([...chats.values()].filter(({ folderId }) => folderId === id).map((chat) => chat.id));
  chatStore.setState(({ folders }) => ({ folders: folders.filter((folder) => folder.id !== id) }));
  if (isOpen) openChat({ chatId: NEW_CHAT_ID }, { inPlace: true });
}

// Records from the service

const isWorkRunning = (chat: Chat): boolean => isBusy(chat) || chat.isBeingDeleted;

/** Begins with what the service holds. Chats whose answers were still running when the page was left go on as they are. */
export function startChats({ chats, folders }: { chats: ServerChat[]; folders: ServerFolder[] }): void {
  const filed = folders.flatMap((folder) => (folder.chats ?? []).map((chat) => ({ ...chat, folderId: folder.id })));
  const folderIds = new Set(folders.map(({ id }) => id));
  const served = [...chats, ...filed].map(normalizeChat).map((chat) => {
    return folderIds.has(chat.folderId) ? chat : { ...chat, folderId: ROOT_FOLDER_ID };
  });

  chatStore.setState((state) => {
    const held = new Map([...state.chats].filter(([, chat]) => isWorkRunning(chat)));
    for (const chat of served) {
      const known = held.get(chat.id);
      if (!known) held.set(chat.id, chat);
      else if (!isWorkRunning(known)) held.set(chat.id, joinMessages(known, chat));
    }
    const ids = served.map(({ id }) => id);
    const folderList = (folderId: number) => ids.filter((id) => held.get(id)?.folderId === folderId);
    let lists: ChatLists = {};
    lists = addPage(lists, 'all', folderList(ROOT_FOLDER_ID), chats.length >= CHATS_PER_PAGE);
    for (const { id, chats = [] } of folders) {
      lists = addPage(lists, folderListName(id), folderList(id), chats.length >= CHATS_PER_PAGE);
    }
    const places = [undefined, ...folders.map(normalizeFolder)];
    const newChats = places.map((folder): [number, Chat] => {
      const folderId = folder?.id ?? ROOT_FOLDER_ID;
      const known = state.newChats.get(folderId);
      if (known && isBusy(known)) return [folderId, known];
      // What was typed before the chats came belongs to the key.
      return [folderId, { ...createNewChat(folder), ...(known && { key: known.key }) }];
    });
    return {
      chats: held,
      newChats: new Map(newChats),
      lists,
      folders: folders.map(normalizeFolder),
      category: ALL_CATEGORIES,
    };
  });
}

/** The service may send a chat twice, each time with a part of its messages. */
function joinMessages(chat: Chat, copy: Chat): Chat {
  const known = new Set(chat.messages.map(({ messageId }) => messageId));
  const messages = [...chat.messages, ...copy.messages.filter(({ messageId }) => !known.has(messageId))];
  return { ...chat, messages, hasLoadedMessages: messages.length > 0 };
}

/** Adds a page of a list. A chat that is held already stays as it is: the page may have been asked for long ago. */
export function receivePage(name: ListName, page: ServerChat[], hasMore: boolean): void {
  chatStore.setState((state) => {
    const chats = new Map(state.chats);
    for (const chat of page) if (!chats.has(chat.id)) chats.set(chat.id, normalizeChat(chat));
    const lists = beginList(state.lists, name, state.chats);
    const ids = page.map(({ id }) => id);
    return { chats, lists: addPage(lists, name, ids, hasMore) };
  });
}

// New chats that the user has not given a model follow the user's own.
userStore.subscribe(({ user }, { user: earlier }) => {
  if (!user || user.currentChatModelWeb === earlier?.currentChatModelWeb) return;
  for (const { folderId, model } of chatStore.getState().newChats.values()) {
    const hasOwnModel = model && model !== earlier?.currentChatModelWeb;
    if (!hasOwnModel) updateChat({ id: NEW_CHAT_ID, folderId }, { model: defaultModel() });
  }
});
