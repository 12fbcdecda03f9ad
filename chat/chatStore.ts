// The store of all chats and folders. Each change starts from the latest state. Chats and lists that don't change stay
// the same objects, so that the components that show them aren't rendered again.
import { create } from 'zustand';
import { userStore } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { ALL_CATEGORIES, ROOT_FOLDER_ID } from './chatIds';
import { keyOfChat } from './chatKeys';
import {
  type ChatLists,
  keepListedChatIdentity,
  keepListVersion,
  placeFirst,
  placeWhereMissing,
  withoutChats,
} from './chatLists';
import { createNewChat, defaultModel } from './newChat';
import type { Chat, Folder, SendState } from './types';

/** The chats of this page, with their lists and folders. */
export interface ChatsState {
  /** All chats by their keys, including chats that have no id yet. */
  chats: ReadonlyMap<string, Chat>;
  /** Each folder has one new chat, which has no id yet. This map contains its key by the folder's id (0: no folder). */
  newChats: ReadonlyMap<number, string>;
  lists: ChatLists;
  folders: Folder[];
  /** "all", or the subject whose chats the list shows. */
  category: string;
  loadsRunning: number;
  /** The subject that the user has just chosen, until its chats are loaded. */
  loadingCategory?: string;
}

type AllChats = Pick<ChatsState, 'chats' | 'newChats'>;

/**
 * Makes a chat the one that opens when the user begins a new chat in its folder. Returns changed copies of `chats` and
 * `newChats`. The chat that opened there before stays in `chats`.
 */
export const withNewChat = ({ chats, newChats }: AllChats, chat: Chat): AllChats => ({
  chats: new Map(chats).set(chat.key, chat),
  newChats: new Map(newChats).set(chat.folderId, chat.key),
});

/** Holds the chats of this page and their messages, the lists and the folders. */
export const chatStore = create<ChatsState>(() => ({
  ...withNewChat({ chats: new Map(), newChats: new Map() }, createNewChat()),
  lists: {},
  folders: [],
  category: ALL_CATEGORIES,
  loadsRunning: 0,
}));

/** Returns whether the chat awaits an answer, or its answer is still growing. */
export const isBusy = ({ send }: Pick<Chat, 'send'>): boolean => send.isAwaitingAnswer || send.isStreamRunning;

/** Returns the chat with this key (not the service's id), if the page has it. */
export const findChat = (key: string, state = chatStore.getState()): Chat | undefined => state.chats.get(key);

/** Finds a chat by the id that the service or the address uses. */
export const chatWithId = (id: number, state = chatStore.getState()): Chat | undefined =>
  findChat(keyOfChat(id), state);

/** Returns the chat with this key, and renders the component again when the chat changes. */
export const useChat = (key: string): Chat | undefined => chatStore((state) => findChat(key, state));

/** Returns the number of chats in the store, without the new chat of each folder. */
export const countChats = ({ chats, newChats }: ChatsState): number => chats.size - newChats.size;

/** Changes a chat, if it is still there. */
export function updateChat(key: string, change: Partial<Chat> | ((chat: Chat) => Partial<Chat>)): void {
  chatStore.setState((state) => {
    const chat = findChat(key, state);
    if (!chat) return state;
    const changes = typeof change === 'function' ? change(chat) : change;
    const changed = { ...chat, ...changes };
    const chats = new Map(state.chats).set(key, changed);
    if (Object.keys(changes).every((field) => field === 'messages')) {
      keepListedChatIdentity(chat, changed);
      keepListVersion(state.chats, chats);
    }
    return { chats };
  });
}

/** Changes the state of the chat's last question, for example whether its answer is awaited. */
export const updateSendState = (key: string, changes: Partial<SendState>): void =>
  updateChat(key, ({ send }) => ({ send: { ...send, ...changes } }));

/**
 * Adds a message at the end of the chat, or directly below the question with `questionId`. Changes only the page, not
 * the service.
 */
export const addMessage = (key: string, message: ChatMessage, questionId?: string): void =>
  updateChat(key, ({ messages }) => {
    const place = messages.findIndex(({ id }) => id === questionId) + 1 || messages.length;
    const above = messages.slice(0, place);
    // Sending an edited message deletes everything below it, including this new message.
    const isMarkedToDelete = above.some(({ isEditing }) => isEditing) || undefined;
    const { after } = questionId === undefined ? message : (above.at(-1) ?? message);
    const added = { ...message, after, isMarkedToDelete };
    return { messages: [...above, added, ...messages.slice(place)] };
  });

/** Changes a message on the page, but not on the service. */
export const updateMessage = (key: string, messageId: string, changes: Partial<ChatMessage>): void =>
  updateChat(key, ({ messages }) => ({
    messages: messages.map((message) => (message.id === messageId ? { ...message, ...changes } : message)),
  }));

/** Removes a message from the page, but not from the service. */
export const removeMessage = (key: string, messageId: string): void =>
  updateChat(key, ({ messages }) => ({ messages: messages.filter(({ id }) => id !== messageId) }));

/**
 * Applies `changes` to a chat, and moves the chat to the top of its lists on the page. `isFirstOnService` is false if
 * the chat keeps its place in the service's lists, for example when the user only moves the chat to a folder. The
 * client needs to know this when it loads more chats.
 */
export function moveChatToTop(key: string, changes: Partial<Chat> = {}, isFirstOnService = true): void {
  // The changes come first, because they may decide to which lists the chat belongs.
  updateChat(key, changes);
  chatStore.setState((state) => {
    const chat = findChat(key, state);
    return chat ? { lists: placeFirst(state.lists, chat, isFirstOnService) } : state;
  });
}

/** Changes the subject of a chat. The chat keeps its place, and the list of the new subject takes it up. */
export function changeCategory(key: string, category: string): void {
  updateChat(key, { category });
  chatStore.setState((state) => {
    const chat = findChat(key, state);
    return chat ? { lists: placeWhereMissing(state.lists, chat, true) } : state;
  });
}

/** Removes chats from the page, but not from the service. */
export function removeChats(keys: readonly string[]): void {
  chatStore.setState(({ chats, newChats, lists }) => ({
    chats: new Map([...chats].filter(([key]) => !keys.includes(key))),
    newChats: new Map([...newChats].filter(([, key]) => !keys.includes(key))),
    lists: withoutChats(lists, keys),
  }));
}

// When the user chooses another default model, the new chat outside of folders changes to it. The new chat of a folder
// changes only if neither the folder nor the chat has a model of its own. While the first question of a new chat is
// being sent, the chat keeps its model.
userStore.subscribe(({ user }, { user: earlier }) => {
  if (!user || user.currentChatModelWeb === earlier?.currentChatModelWeb) return;
  const { newChats, folders } = chatStore.getState();
  for (const [folderId, key] of newChats) {
    const chat = findChat(key);
    const hasOwnModel = chat?.model && chat.model !== earlier?.currentChatModelWeb;
    const hasFolderModel = folders.some(({ id, model }) => id === folderId && model);
    const takesDefault = !hasOwnModel || (earlier && folderId === ROOT_FOLDER_ID);
    if (chat && !isBusy(chat) && !hasFolderModel && takesDefault) updateChat(key, { model: defaultModel() });
  }
});
