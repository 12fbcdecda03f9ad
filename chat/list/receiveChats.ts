// Merges chats from the service into the store, without losing what is in progress on this page.

import { isBeingCreated } from '../changes/chatCreation';
import { isBeingChanged } from '../changes/saveChange';
import type { ChatPage } from '../chatApi';
import { ALL_CATEGORIES, NEW_CHAT_ID, ROOT_FOLDER_ID } from '../chatIds';
import { keyOfChat } from '../chatKeys';
import {
  addListIfMissing,
  addPage,
  CHATS_PER_PAGE,
  type ChatLists,
  folderListName,
  keepOnlyAdded,
  type ListedChats,
  type ListName,
  placeLast,
  toListedChat,
} from '../chatLists';
import { type ChatsState, chatStore, findChat, isBusy } from '../chatStore';
import { isDeletionUnderWay } from '../deletionsUnderWay';
import { withoutMarks } from '../messageMarks';
import { createNewChat, pickedModelOf } from '../newChat';
import { normalizeChat, normalizeFolder } from '../normalize';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import { noteRequestTime } from '../refresh';
import type { Chat, Folder, ServerChat, ServerFolder } from '../types';

/**
 * Returns whether the chat has something that a response from the service may lack: an answer or a deletion in
 * progress, an error, or a question that the browser stores so that a reload can't lose it.
 */
export const hasLocalActivity = (chat: Chat): boolean =>
  isBusy(chat) || chat.isBeingDeleted || chat.send.error !== null || questionsUnderWay(chat.key).length > 0;

interface Start {
  chats: ServerChat[];
  folders: ServerFolder[];
  /** The chats in the store when the request was sent. */
  before?: ChatsState['chats'];
}

/**
 * Fills the store with the chats from the service. Chats with something in progress keep their state, and so do chats
 * that have changed since the request was sent, for example by an answer.
 */
export function initializeChats({ chats, folders, before }: Start): void {
  const filed = folders.flatMap((folder) => (folder.chats ?? []).map((chat) => ({ ...chat, folderId: folder.id })));
  const folderIds = new Set(folders.map(({ id }) => id));
  noteRequestTime('all');
  const served = [...chats, ...filed].map(normalizeChat).map((chat) => ({
    ...chat,
    folderId: folderIds.has(chat.folderId) ? chat.folderId : ROOT_FOLDER_ID,
    isBeingDeleted: isDeletionUnderWay(chat.id),
  }));

  for (const { key, hasLoadedMessages } of served) if (hasLoadedMessages) noteRequestTime(key);

  chatStore.setState((state) => {
    const isNewer = (chat: Chat) => before !== undefined && before.get(chat.key) !== chat;
    const left = [...state.chats.values()].filter(
      (chat) => chat.id !== NEW_CHAT_ID && (hasLocalActivity(chat) || isNewer(chat)),
    );
    // Closes an edit that was begun but not sent. Its draft waits until the user edits the message again.
    const asLeft = (chat: Chat) => (isBusy(chat) ? chat : { ...chat, messages: withoutMarks(chat.messages) });
    const held = new Map(left.map((chat) => [chat.key, asLeft(chat)]));
    for (const chat of served) {
      const known = held.get(chat.key);
      if (!known) held.set(chat.key, chat);
      else if (!left.some(({ key }) => key === chat.key)) held.set(chat.key, mergeCopy(known, chat));
    }
    // The chat that the page's address names may be among `chats` and in its folder. It keeps its place in the folder.
    const keys = [...new Set([...filed, ...chats].map(({ id }) => keyOfChat(id)))];
    const folderList = (folderId: number) => keys.filter((key) => held.get(key)?.folderId === folderId);
    const rootList = folderList(ROOT_FOLDER_ID);
    // The response contains the first chats of the list. If the page's address names another chat, that chat comes
    // last.
    const early = rootList.slice(CHATS_PER_PAGE);
    let lists: ChatLists = { all: { keys: rootList, hasMore: chats.length >= CHATS_PER_PAGE, early, gone: 0 } };
    for (const { id, chats } of folders) {
      lists = addPage(lists, folderListName(id), folderList(id), (chats?.length ?? 0) >= CHATS_PER_PAGE);
    }
    const normalFolders = folders.map(normalizeFolder);
    const newChats = [undefined, ...normalFolders].map((folder): Chat => {
      const key = state.newChats.get(folder?.id ?? ROOT_FOLDER_ID);
      const known = findChat(key ?? '', state);
      if (known && (isBusy(known) || isBeingCreated(known))) return known;
      const pickedModel = pickedModelOf(known);
      // The new chat keeps this key, because the draft that the user typed before the chats arrived is stored under it.
      return { ...createNewChat(folder), ...(key && { key }), ...(pickedModel && { model: pickedModel, pickedModel }) };
    });
    return {
      chats: new Map([...held, ...newChats.map((chat) => [chat.key, chat] as const)]),
      newChats: new Map(newChats.map(({ folderId, key }) => [folderId, key])),
      lists,
      folders: normalFolders,
      category: ALL_CATEGORIES,
    };
  });
}

/** Merges two copies of a chat. The service may send a chat twice, each time with a part of its messages. */
function mergeCopy(chat: Chat, copy: Chat): Chat {
  const known = new Set(chat.messages.map(({ messageId }) => messageId));
  const messages = [...chat.messages, ...copy.messages.filter(({ messageId }) => !known.has(messageId))];
  return { ...chat, messages, hasLoadedMessages: messages.length > 0 };
}

/** The chats, folders and lists in the store when a request was sent, and which chats had unsaved changes. */
export interface ChatsSnapshot {
  chats: Map<string, Chat>;
  folders: readonly Folder[];
  lists: ChatLists;
  /** The keys of chats with a change that wasn't saved yet when the request was sent. */
  changing: ReadonlySet<string>;
}

/** Returns what the store holds now, so that the response to a request can be compared with it. */
export function takeChatsSnapshot(): ChatsSnapshot {
  const { chats, folders, lists } = chatStore.getState();
  return { chats: new Map(chats), folders, lists, changing: new Set([...chats.keys()].filter(isBeingChanged)) };
}

const LISTED_FIELDS = ['title', 'model', 'isPinned', 'folderId'] as const;
type Field = (typeof LISTED_FIELDS)[number] | 'promptId' | 'prompt';

/** Returns the chat with the service's values of these fields. Fields that were changed here since the request stay. */
export function mergeChangedFields(chat: Chat, before: Chat | undefined, served: Chat, fields: readonly Field[]): Chat {
  const changed = fields.filter((field) => chat[field] !== served[field] && chat[field] === before?.[field]);
  return changed.length > 0 ? { ...chat, ...Object.fromEntries(changed.map((field) => [field, served[field]])) } : chat;
}

/**
 * Returns whether the chat is the same as before, apart from its messages. They may have been loaded during the
 * request, which doesn't count as a change of the chat.
 */
export const isSameExceptMessages = (chat: Chat, before?: Chat): boolean =>
  before !== undefined && toListedChat(chat) === toListedChat(before);

/** Returns `chats` with the service's changes, but without new chats. Chats with something in progress don't change. */
export function mergeKnownChats(
  chats: ChatsState['chats'],
  served: readonly Chat[],
  asked: ChatsSnapshot,
  fields: readonly Field[] = LISTED_FIELDS,
): Map<string, Chat> {
  const joined = new Map(chats);
  for (const chat of served) {
    const { key } = chat;
    const known = chats.get(key);
    if (!known || asked.changing.has(key) || isBusy(known)) continue;
    const before = asked.chats.get(key);
    const next = mergeChangedFields(known, before, chat, fields);
    joined.set(key, next);
    // A refresh of the list compares the chats with this snapshot several times. Without this line, a change from the
    // service would later count as the user's own change.
    if (isSameExceptMessages(known, before)) asked.chats.set(key, next);
  }
  return joined;
}

/**
 * Returns `chats` with the service's changes and new chats. The service's version wins, except for what is in progress
 * or was changed here since the request.
 */
export function mergeChats(
  chats: ChatsState['chats'],
  served: readonly Chat[],
  asked: ChatsSnapshot,
): Map<string, Chat> {
  const joined = mergeKnownChats(chats, served, asked);
  for (const chat of served) {
    const { id, key } = chat;
    // Two kinds of chats aren't added: those that were deleted here since the request, and those that were created here
    // and are in the store under another key.
    if (!joined.has(key) && !asked.chats.has(key) && keyOfChat(id) === key) joined.set(key, chat);
  }
  return joined;
}

/** Adds a single chat from the service to the page. */
export function receiveChat(served: ServerChat, asked: ChatsSnapshot): void {
  const chat = { ...normalizeChat(served), isBeingDeleted: isDeletionUnderWay(served.id) };
  if (chat.hasLoadedMessages) noteRequestTime(chat.key);
  chatStore.setState(({ chats, lists }) => ({
    chats: mergeChats(chats, [chat], asked),
    lists: placeLast(lists, chat),
  }));
}

/**
 * Adds a page of chats to a list. With `replaced`, these chats replace those that the list held when the request was
 * sent.
 */
export function receivePage(
  name: ListName,
  page: ChatPage,
  offset: number,
  asked: ChatsSnapshot,
  replaced?: ListedChats,
): void {
  chatStore.setState((state) => {
    const received = page.chats.map(normalizeChat);
    const chats = mergeChats(state.chats, received, asked);
    const lists = replaced
      ? keepOnlyAdded(state.lists, name, replaced)
      : addListIfMissing(state.lists, name, state.chats);
    const keys = received.map(({ key }) => key);
    // The service decides how many chats replace the old ones.
    const end = replaced ? keys.length : offset + CHATS_PER_PAGE;
    return { chats, lists: addPage(lists, name, keys, page.hasMoreChats, end) };
  });
}
