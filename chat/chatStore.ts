// All chats and folders of the page. Every change starts from the latest state, and whatever a change doesn't touch
// keeps its identity.
import { create } from 'zustand';
import { userStore } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { ALL_CATEGORIES, ROOT_FOLDER_ID } from './chatIds';
import { keyOfChat, rememberChatKey } from './chatKeys';
import { moveDraftToChat } from './drafts/dropDrafts';
import { type ChatLists, placeFirst, reuseListedChat, withoutChats } from './list/chatLists';
import { createNewChat, defaultModel } from './newChat';
import type { Chat, Folder, SendState } from './types';

export interface ChatsState {
  /** By key, those that have no id yet among them. */
  chats: ReadonlyMap<string, Chat>;
  /** The key of the chat that is begun next, by folder. */
  newChats: ReadonlyMap<number, string>;
  lists: ChatLists;
  folders: Folder[];
  /** "all", or the one subject that the list shows. */
  category: string;
  loadsRunning: number;
}

type AllChats = Pick<ChatsState, 'chats' | 'newChats'>;

/** With one that its folder's next chat begins from. */
export const withNewChat = ({ chats, newChats }: AllChats, chat: Chat): AllChats => ({
  chats: new Map(chats).set(chat.key, chat),
  newChats: new Map(newChats).set(chat.folderId, chat.key),
});

export const chatStore = create<ChatsState>(() => ({
  ...withNewChat({ chats: new Map(), newChats: new Map() }, createNewChat()),
  lists: {},
  folders: [],
  category: ALL_CATEGORIES,
  loadsRunning: 0,
}));

export const isBusy = ({ send }: Pick<Chat, 'send'>): boolean => send.isAwaitingAnswer || send.isStreamRunning;

export const findChat = (key: string, state = chatStore.getState()): Chat | undefined => state.chats.get(key);

/** For whoever comes from the service or the address. */
export const chatWithId = (id: number, state = chatStore.getState()): Chat | undefined =>
  findChat(keyOfChat(id), state);

export const useChat = (key: string): Chat | undefined => chatStore((state) => findChat(key, state));

/** Without those that are still to be begun. */
export const countChats = ({ chats, newChats }: ChatsState): number => chats.size - newChats.size;

/** Changes a chat, if it is still there. */
export function updateChat(key: string, change: Partial<Chat> | ((chat: Chat) => Partial<Chat>)): void {
  chatStore.setState((state) => {
    const chat = findChat(key, state);
    if (!chat) return state;
    const changes = typeof change === 'function' ? change(chat) : change;
    const changed = { ...chat, ...changes };
    if (Object.keys(changes).every((field) => field === 'messages')) reuseListedChat(chat, changed);
    return { chats: new Map(state.chats).set(key, changed) };
  });
}

export const updateSendState = (key: string, changes: Partial<SendState>): void =>
  updateChat(key, ({ send }) => ({ send: { ...send, ...changes } }));

/** At the end, or below the question that it answers. What comes after a message that is being edited goes with it. */
export const addMessage = (key: string, message: ChatMessage, questionId?: string): void =>
  updateChat(key, ({ messages }) => {
    const place = messages.findIndex(({ id }) => id === questionId) + 1 || messages.length;
    const above = messages.slice(0, place);
    const isMarkedToDelete = above.some(({ isEditing }) => isEditing) || undefined;
    const { after } = questionId === undefined ? message : (above.at(-1) ?? message);
    const added = { ...message, after, isMarkedToDelete };
    return { messages: [...above, added, ...messages.slice(place)] };
  });

export const updateMessage = (key: string, messageId: string, changes: Partial<ChatMessage>): void =>
  updateChat(key, ({ messages }) => ({
    messages: messages.map((message) => (message.id === messageId ? { ...message, ...changes } : message)),
  }));

export const removeMessage = (key: string, messageId: string): void =>
  updateChat(key, ({ messages }) => ({ messages: messages.filter(({ id }) => id !== messageId) }));

/** Files a chat as the newest one, with changes that decide where it belongs. For the service only a new message makes it that. */
export function moveChatToTop(key: string, changes: Partial<Chat> = {}, isFirstOnService = true): void {
  updateChat(key, changes);
  chatStore.setState((state) => {
    const chat = findChat(key, state);
    return chat ? { lists: placeFirst(state.lists, chat, isFirstOnService) } : state;
  });
}

/** For a chat that has got an id from the service, be it a new one. It is filed as the newest. */
export function registerChat(chat: Chat): void {
  const { id, key } = chat;
  // A list may have brought it before the answer that tells its id.
  const brought = keyOfChat(id);
  rememberChatKey(id, key);
  chatStore.setState((state) => {
    // Deleted meanwhile, a folder leaves it outside.
    const folder = state.folders.find((candidate) => candidate.id === chat.folderId);
    const filed = { ...chat, folderId: folder?.id ?? ROOT_FOLDER_ID, begunUnder: state.category };
    const chats = new Map(state.chats);
    chats.delete(brought);
    chats.set(key, filed);
    const wasNext = state.newChats.get(filed.folderId) === key;
    return {
      ...(wasNext ? withNewChat({ ...state, chats }, createNewChat(folder)) : { chats }),
      lists: placeFirst(withoutChats(state.lists, [brought]), filed, true),
    };
  });
  if (brought !== key) void moveDraftToChat(brought, key);
}

export function removeChats(keys: readonly string[]): void {
  chatStore.setState(({ chats, newChats, lists }) => ({
    chats: new Map([...chats].filter(([key]) => !keys.includes(key))),
    newChats: new Map([...newChats].filter(([, key]) => !keys.includes(key))),
    lists: withoutChats(lists, keys),
  }));
}

// New chats that the user has not given a model follow the user's own.
userStore.subscribe(({ user }, { user: earlier }) => {
  if (!user || user.currentChatModelWeb === earlier?.currentChatModelWeb) return;
  for (const key of chatStore.getState().newChats.values()) {
    const model = findChat(key)?.model;
    const hasOwnModel = model && model !== earlier?.currentChatModelWeb;
    if (!hasOwnModel) updateChat(key, { model: defaultModel() });
  }
});
