// All chats and folders of the page. Every change starts from the latest state, and whatever a change doesn't touch
// keeps its identity.
import { create } from 'zustand';
import { userStore } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { ALL_CATEGORIES, NEW_CHAT_ID, ROOT_FOLDER_ID } from './chatIds';
import { keepKey } from './chatKeys';
import { type ChatLists, keepListed, placeFirst, withoutChats } from './list/chatLists';
import { createNewChat, defaultModel } from './newChat';
import type { Chat, ChatPlace, Folder, SendState } from './types';

export interface ChatsState {
  chats: ReadonlyMap<number, Chat>;
  /** The entries from which the next chats begin, by folder. */
  newChats: ReadonlyMap<number, Chat>;
  lists: ChatLists;
  folders: Folder[];
  /** "all", or the one subject that the list shows. */
  category: string;
  loadsRunning: number;
}

export const chatStore = create<ChatsState>(() => ({
  chats: new Map(),
  newChats: new Map([[ROOT_FOLDER_ID, createNewChat()]]),
  lists: {},
  folders: [],
  category: ALL_CATEGORIES,
  loadsRunning: 0,
}));

export const isBusy = ({ send }: Pick<Chat, 'send'>): boolean => send.isAwaitingAnswer || send.isStreamRunning;

export const findChat = ({ id, folderId }: ChatPlace, state = chatStore.getState()): Chat | undefined =>
  id === NEW_CHAT_ID ? state.newChats.get(folderId) : state.chats.get(id);

export const useChat = (id: number): Chat | undefined => chatStore((state) => state.chats.get(id));

/** Changes a chat, if it is still there. */
export function updateChat(place: ChatPlace, change: Partial<Chat> | ((chat: Chat) => Partial<Chat>)): void {
  chatStore.setState((state) => {
    const chat = findChat(place, state);
    if (!chat) return state;
    const changes = typeof change === 'function' ? change(chat) : change;
    const changed = { ...chat, ...changes };
    if (Object.keys(changes).every((field) => field === 'messages')) keepListed(chat, changed);
    if (place.id === NEW_CHAT_ID) return { newChats: new Map(state.newChats).set(place.folderId, changed) };
    return { chats: new Map(state.chats).set(place.id, changed) };
  });
}

export const updateSend = (place: ChatPlace, changes: Partial<SendState>): void =>
  updateChat(place, ({ send }) => ({ send: { ...send, ...changes } }));

/** What comes after a message that is being edited goes with it. */
export const addMessage = (place: ChatPlace, message: ChatMessage): void =>
  updateChat(place, ({ messages }) => ({
    messages: [
      ...messages,
      messages.some(({ isEditing }) => isEditing) ? { ...message, isMarkedToDelete: true } : message,
    ],
  }));

export const updateMessage = (place: ChatPlace, messageId: string, changes: Partial<ChatMessage>): void =>
  updateChat(place, ({ messages }) => ({
    messages: messages.map((message) => (message.id === messageId ? { ...message, ...changes } : message)),
  }));

export const removeMessage = (place: ChatPlace, messageId: string): void =>
  updateChat(place, ({ messages }) => ({ messages: messages.filter(({ id }) => id !== messageId) }));

/** Files a chat as the newest one, with changes that decide where it belongs. For the service only a new message makes it that. */
export function bringForward(place: ChatPlace, changes: Partial<Chat> = {}, isNewest = true): void {
  updateChat(place, changes);
  chatStore.setState((state) => {
    const chat = state.chats.get(place.id);
    return chat ? { lists: placeFirst(state.lists, chat, isNewest) } : state;
  });
}

/** The new chat of a folder has got its id: it joins the other chats, and a fresh one takes its place. */
export function promoteNewChat(folderId: number, created: Partial<Chat> & Pick<Chat, 'id'>): void {
  chatStore.setState((state) => {
    const entry = state.newChats.get(folderId);
    if (!entry) return state;
    const chat = { ...entry, ...created, begunUnder: state.category };
    keepKey(chat.id, chat.key);
    const folder = state.folders.find(({ id }) => id === folderId);
    return {
      chats: new Map(state.chats).set(chat.id, chat),
      newChats: new Map(state.newChats).set(folderId, createNewChat(folder)),
      lists: placeFirst(state.lists, chat, true),
    };
  });
}

/** Chats that were made on this page without being sent from a new chat. */
export function addChat(added: Chat): void {
  keepKey(added.id, added.key);
  chatStore.setState(({ chats, lists, category }) => {
    const chat = { ...added, begunUnder: category };
    return { chats: new Map(chats).set(chat.id, chat), lists: placeFirst(lists, chat, true) };
  });
}

export function removeChats(ids: readonly number[]): void {
  chatStore.setState(({ chats, lists }) => ({
    chats: new Map([...chats].filter(([id]) => !ids.includes(id))),
    lists: withoutChats(lists, ids),
  }));
}

// New chats that the user has not given a model follow the user's own.
userStore.subscribe(({ user }, { user: earlier }) => {
  if (!user || user.currentChatModelWeb === earlier?.currentChatModelWeb) return;
  for (const { folderId, model } of chatStore.getState().newChats.values()) {
    const hasOwnModel = model && model !== earlier?.currentChatModelWeb;
    if (!hasOwnModel) updateChat({ id: NEW_CHAT_ID, folderId }, { model: defaultModel() });
  }
});
