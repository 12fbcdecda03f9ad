// Decides which chats belong to which list, and in what order. The service has a separate list for each filter, subject
// and folder, and sends it page by page. To find the beginning of the next page, the client counts the chats of the
// list that it has already.
import { ALL_CATEGORIES, CHAT_FROM_EXTENSION, CHAT_FROM_SITE } from './chatIds';
import type { Chat, ChatFilter } from './types';

/** The chats of one list, as far as they are loaded. */
export interface ListedChats {
  /**
   * The keys of the chats in the service's order: first the pinned chats, then the others. But when the user asks a
   * question in a chat, the client moves this chat to the top, even above the pinned ones. `chatsOf` returns the pinned
   * chats first again.
   */
  keys: readonly string[];
  hasMore: boolean;
  /**
   * Chats in `keys` that the service's list has further down, or doesn't have. They don't count when the client
   * calculates where the next page begins.
   */
  early: readonly string[];
  /**
   * How many more chats the client has than the service, in the part of the list that is loaded. Doesn't count `early`.
   * Positive if chats were deleted on other devices, negative if chats were added there.
   */
  gone: number;
}

/** The name of a filter, "category:" with a subject, or "folder:" with a folder's id. */
export type ListName = string;
/** All lists of chats on this page, by their names. */
export type ChatLists = Readonly<Record<ListName, ListedChats>>;

type Filed = Pick<Chat, 'key' | 'folderId' | 'assistant' | 'from' | 'category' | 'begunUnder' | 'isPinned'>;

export const CHATS_PER_PAGE = 15;
/** A list of which no chats have been loaded yet. */
export const UNLOADED_LIST: ListedChats = { keys: [], hasMore: true, early: [], gone: 0 };

const keyOf = ({ key }: Pick<Chat, 'key'>): string => key;

/** Returns the name of the list that contains a folder's chats. */
export const folderListName = (folderId: number): ListName => `folder:${folderId}`;

/**
 * Returns the name of the list for a filter. The subject (`category`) counts only with the filter "all". The filter
 * "realtime" uses the list "all".
 */
export function listNameOf(filter: ChatFilter, category: string): ListName {
  if (filter === 'realtime') return 'all';
  return filter === 'all' && category !== ALL_CATEGORIES ? `category:${category}` : filter;
}

function belongsTo(name: ListName, chat: Filed): boolean {
  const [kind, value] = name.split(':');
  if (kind === 'folder') return chat.folderId === Number(value);
  if (chat.folderId !== 0) return false;
  if (kind === 'assistant') return chat.assistant !== null;
  if (chat.assistant) return false;
  if (kind === 'site') return chat.from === CHAT_FROM_SITE;
  if (kind === 'extension') return chat.from === CHAT_FROM_EXTENSION;
  return kind !== 'category' || chat.category === value || chat.begunUnder === value;
}

/**
 * Returns whether a chat that is already in a list stays there. In the list of a category, doesn't compare the chat's
 * `category`, because the service decides which chats the list contains.
 */
const staysIn = (name: ListName, chat: Filed): boolean => belongsTo(name.startsWith('category:') ? 'all' : name, chat);

const isEarly = (name: ListName, chat: Filed): boolean => !belongsTo(name, { ...chat, begunUnder: undefined });

/** Returns the chats of a list in the order in which they are shown. */
export function chatsOf<Listed extends Filed>(
  lists: ChatLists,
  name: ListName,
  chats: ReadonlyMap<string, Listed>,
): Listed[] {
  const listed = (lists[name] ?? UNLOADED_LIST).keys.flatMap((key) => chats.get(key) ?? []);
  const own = listed.filter((chat) => staysIn(name, chat));
  return [...own.filter((chat) => chat.isPinned), ...own.filter((chat) => !chat.isPinned)];
}

/**
 * Puts a chat at the top of every list to which it belongs, and removes it from all others. `isFirstOnService` tells
 * whether the service also moves the chat to the top.
 */
export function placeFirst(lists: ChatLists, chat: Filed, isFirstOnService: boolean): ChatLists {
  const { key } = chat;
  const placed = { ...withoutChats(lists, [key]) };
  for (const [name, list] of Object.entries(placed)) {
    const wasListed = lists[name]?.keys.includes(key);
    if (!(wasListed ? staysIn(name, chat) : belongsTo(name, chat))) continue;
    const early = isFirstOnService && !isEarly(name, chat) ? list.early : [...list.early, key];
    placed[name] = { ...list, keys: [key, ...list.keys], early };
  }
  return placed;
}

/**
 * Puts a chat at the top of those lists to which it belongs and that lack it. In all other lists, it keeps its place.
 * `isPlaceSure` is false if the service may have moved the chat in its own lists.
 */
export function placeWhereMissing(lists: ChatLists, chat: Filed, isPlaceSure: boolean): ChatLists {
  const { key } = chat;
  const placed = { ...placeFirst(lists, chat, true) };
  for (const [name, list] of Object.entries(lists)) {
    if (!list.keys.includes(key)) continue;
    placed[name] = isPlaceSure ? list : { ...list, early: [...new Set([...list.early, key])] };
  }
  return placed;
}

/**
 * Puts a chat at the end of those lists to which it belongs and that lack it. Used if its place in the service's lists
 * isn't known.
 */
export function placeLast(lists: ChatLists, chat: Filed): ChatLists {
  const place = (name: ListName, list: ListedChats) =>
    !belongsTo(name, chat) || list.keys.includes(chat.key)
      ? list
      : { ...list, keys: [...list.keys, chat.key], early: [...list.early, chat.key] };
  return Object.fromEntries(Object.entries(lists).map(([name, list]) => [name, place(name, list)]));
}

/** Returns all lists without these chats. */
export function withoutChats(lists: ChatLists, keys: readonly string[]): ChatLists {
  const gone = new Set(keys);
  const stays = (key: string) => !gone.has(key);
  const without = (list: ListedChats) => ({
    ...list,
    keys: list.keys.filter(stays),
    early: list.early.filter(stays),
  });
  return Object.fromEntries(Object.entries(lists).map(([name, list]) => [name, without(list)]));
}

/**
 * Adds a list if it doesn't exist yet. The new list begins with those chats of the list `all` that also belong to the
 * new one. Only the list of assistants begins empty.
 */
export function addListIfMissing(lists: ChatLists, name: ListName, chats: ReadonlyMap<string, Filed>): ChatLists {
  if (lists[name]) return lists;
  const all = lists.all ?? UNLOADED_LIST;
  const known = name === 'assistant' ? [] : all.keys.flatMap((key) => chats.get(key) ?? []);
  const own = known.filter((chat) => belongsTo(name, chat));
  const early = own.filter((chat) => all.early.includes(chat.key) || isEarly(name, chat));
  return { ...lists, [name]: { ...UNLOADED_LIST, keys: own.map(keyOf), early: early.map(keyOf) } };
}

/**
 * Returns how many chats the service must skip when the list's next page is loaded. This is two fewer than the list
 * already has from the service, for two reasons:
 * - The page must begin with a chat that the list already has. This shows that no chat is missing in between.
 * - The list may have one chat too many: the chat from the URL, which can be much further down on the service.
 */
export const nextOffset = ({ keys, early, gone } = UNLOADED_LIST): number =>
  Math.max(0, keys.length - early.length - gone - 2);

/**
 * Adds a page to the current list, which may have changed since the request. `end` is the position on the service at
 * which the page ends.
 */
export function addPage(
  lists: ChatLists,
  name: ListName,
  page: readonly string[],
  hasMore: boolean,
  end = page.length,
): ChatLists {
  const list = lists[name] ?? UNLOADED_LIST;
  const keys = [...new Set([...list.keys, ...page])];
  const early = list.early.filter((key) => !page.includes(key));
  return { ...lists, [name]: { keys, hasMore, early, gone: keys.length - early.length - end } };
}

/** The first chats of a list, as the service has it. */
export interface FirstPage {
  keys: readonly string[];
  hasMore: boolean;
  /** The last chat of the page is pinned. So the service's next page may begin with pinned chats, too. */
  endsPinned?: boolean;
}

/**
 * Returns the chats that the list shows among the first ones, but that the service's first page doesn't contain. They
 * were deleted, moved or unpinned, or are further down on the service.
 */
export function findMissingKeys(list: ListedChats, page: FirstPage, chats: ReadonlyMap<string, Filed>): string[] {
  const isPinned = (key: string) => chats.get(key)?.isPinned ?? false;
  const drawn = [...list.keys.filter(isPinned), ...list.keys.filter((key) => !isPinned(key))];
  const end = page.hasMore ? drawn.indexOf(page.keys.at(-1) ?? '') : drawn.length;
  const hasAllPinned = !(page.hasMore && page.endsPinned);
  return drawn
    .filter((key, place) => place < end || (hasAllPinned && isPinned(key)))
    .filter((key) => !page.keys.includes(key) && !list.early.includes(key));
}

/**
 * Limits how many missing chats are looked up one by one. If more are missing, the list has changed too much, and the
 * new first page replaces it.
 */
export const MAX_MISSING_CHATS = CHATS_PER_PAGE;

interface Present {
  /** The chats in the store, before the service's response changes them. */
  chats: ReadonlyMap<string, Filed>;
  /** Returns whether the chat awaits an answer, or has changed here since the request. */
  isNewer: (key: string) => boolean;
  /** Returns whether the chat must stay in the list. */
  isInUse: (key: string) => boolean;
}

/**
 * Returns the list with its beginning replaced by `page`, the first chats of the service's list. Chats at the top that
 * have changed in this browser tab since the request stay above them.
 */
export function mergeFirstPage(list: ListedChats, page: FirstPage, { chats, isNewer, isInUse }: Present): ListedChats {
  const firstOld = list.keys.findIndex((key) => !isNewer(key) && !list.early.includes(key));
  const newest = list.keys.slice(0, firstOld < 0 ? undefined : firstOld).filter(isNewer);
  const missing = findMissingKeys(list, page, chats);
  const isConnected = !page.hasMore || list.keys.includes(page.keys.at(-1) ?? '');
  const goesOn = isConnected && missing.length <= MAX_MISSING_CHATS;
  const served = new Set(page.keys);
  const top = new Set([...newest, ...served]);
  // The rest of the list stays below. If the service's list has changed too much, only those chats stay that are open,
  // or that have a draft or something in progress.
  const rest = list.keys.filter((key) => !top.has(key) && (goesOn || isInUse(key)));
  const keys = [...top, ...rest];
  const isEarly = (key: string) =>
    list.early.includes(key) || (rest.includes(key) && (!goesOn || missing.includes(key)));
  const early = keys.filter((key) => !served.has(key) && isEarly(key));
  const isRestKnown = rest.some((key) => !early.includes(key));
  return { keys, hasMore: isRestKnown ? list.hasMore : page.hasMore, early, gone: 0 };
}

/** Keeps only the chats that were added to the list since `earlier`, because the others are about to be replaced. */
export const keepOnlyAdded = (lists: ChatLists, name: ListName, earlier: ListedChats): ChatLists => ({
  ...lists,
  [name]: withoutChats(lists, earlier.keys)[name] ?? UNLOADED_LIST,
});

/** A chat without its messages, so that the list isn't rendered again while an answer grows. */
export type ListedChat = Omit<Chat, 'messages'>;

const listedChats = new WeakMap<Chat, ListedChat>();

/** Returns the chat without its messages: the same object until something else in the chat changes. */
export function toListedChat(chat: Chat): ListedChat {
  const known = listedChats.get(chat);
  if (known) return known;
  const { messages, ...rest } = chat;
  listedChats.set(chat, rest);
  return rest;
}

/**
 * Makes `toListedChat` return the same object for `changed` as for `earlier`, so that the chat list isn't rendered
 * again. The two may differ only in their messages.
 */
export const keepListedChatIdentity = (earlier: Chat, changed: Chat): void =>
  void listedChats.set(changed, toListedChat(earlier));

const listVersions = new WeakMap<ReadonlyMap<string, Chat>, object>();

/** Returns an object that stays the same until something else than messages changes in the chats of the store. */
export function listVersionOf(chats: ReadonlyMap<string, Chat>): object {
  const version = listVersions.get(chats) ?? {};
  listVersions.set(chats, version);
  return version;
}

/**
 * Makes `listVersionOf` return the same object for `changed` as for `earlier`, so that the list isn't worked out again in
 * each frame while an answer grows. The two may differ only in the messages of their chats.
 */
export const keepListVersion = (earlier: ReadonlyMap<string, Chat>, changed: ReadonlyMap<string, Chat>): void =>
  void listVersions.set(changed, listVersionOf(earlier));
