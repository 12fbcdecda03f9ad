// Which chats stand in which list, and in what order. The service has a list of its own for each filter, subject and
// folder, and hands it out page by page: how many of a list we hold says where its next page begins.
import { ALL_CATEGORIES, CHAT_FROM_EXTENSION, CHAT_FROM_SITE } from '../chatIds';
import type { Chat, ChatFilter } from '../types';

export interface ChatList {
  /** Newest first; pinned chats are drawn above the others, but hold no other place here. */
  keys: readonly string[];
  hasMore: boolean;
  /** Those that stand here before their turn: the service has them further down, or in another list. */
  early: readonly string[];
  /** How many of the others the service no longer has before its next page. Negative where some were added elsewhere. */
  gone: number;
}

/** A filter, "category:" with a subject, or "folder:" with a folder's id. */
export type ListName = string;
export type ChatLists = Readonly<Record<ListName, ChatList>>;

type Filed = Pick<Chat, 'key' | 'folderId' | 'assistant' | 'from' | 'category' | 'begunUnder' | 'isPinned'>;

export const CHATS_PER_PAGE = 15;
export const UNLOADED_LIST: ChatList = { keys: [], hasMore: true, early: [], gone: 0 };

const keyOf = ({ key }: Pick<Chat, 'key'>): string => key;

export const folderListName = (folderId: number): ListName => `folder:${folderId}`;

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

/** What the service lists under a subject stays there, whatever the chat itself says. */
const staysIn = (name: ListName, chat: Filed): boolean => belongsTo(name.startsWith('category:') ? 'all' : name, chat);

const isEarly = (name: ListName, chat: Filed): boolean => !belongsTo(name, { ...chat, begunUnder: undefined });

/** The chats of a list as they are drawn. */
export function chatsOf<Listed extends Filed>(
  lists: ChatLists,
  name: ListName,
  chats: ReadonlyMap<string, Listed>,
): Listed[] {
  const listed = (lists[name] ?? UNLOADED_LIST).keys.flatMap((key) => chats.get(key) ?? []);
  const own = listed.filter((chat) => staysIn(name, chat));
  return [...own.filter((chat) => chat.isPinned), ...own.filter((chat) => !chat.isPinned)];
}

/** Files a chat anew, as the newest of every list that it belongs to, whether or not the service does the same. */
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

export function withoutChats(lists: ChatLists, keys: readonly string[]): ChatLists {
  const gone = new Set(keys);
  const stays = (key: string) => !gone.has(key);
  const without = (list: ChatList) => ({
    ...list,
    keys: list.keys.filter(stays),
    early: list.early.filter(stays),
  });
  return Object.fromEntries(Object.entries(lists).map(([name, list]) => [name, without(list)]));
}

/** Begins a list with what is known of it: what we hold of all chats holds the first of each kind. */
export function beginList(lists: ChatLists, name: ListName, chats: ReadonlyMap<string, Filed>): ChatLists {
  if (lists[name]) return lists;
  const all = lists.all ?? UNLOADED_LIST;
  const known = name === 'assistant' ? [] : all.keys.flatMap((key) => chats.get(key) ?? []);
  const own = known.filter((chat) => belongsTo(name, chat));
  const early = own.filter((chat) => all.early.includes(chat.key) || isEarly(name, chat));
  return { ...lists, [name]: { ...UNLOADED_LIST, keys: own.map(keyOf), early: early.map(keyOf) } };
}

/**
 * Where the next page begins. Two chats are asked for again: one, as the chat that the address named may stand here before
 * its turn, and another one to see that none is missing between.
 */
export const nextOffset = ({ keys, early, gone } = UNLOADED_LIST): number =>
  Math.max(0, keys.length - early.length - gone - 2);

/**
 * Adds a page to the list as it is now, which may have changed since the page was asked for. On the service it ends before
 * `end`.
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

interface FirstPage {
  keys: readonly string[];
  hasMore: boolean;
}

/** Which chats a first page lacks, though they stood among its own. They were deleted, moved, unpinned, or have slid down. */
export function findMissingKeys(list: ChatList, page: FirstPage, chats: ReadonlyMap<string, Filed>): string[] {
  const isPinned = (key: string) => chats.get(key)?.isPinned ?? false;
  const drawn = [...list.keys.filter(isPinned), ...list.keys.filter((key) => !isPinned(key))];
  const end = page.hasMore ? drawn.indexOf(page.keys.at(-1) ?? '') : drawn.length;
  return drawn
    .filter((key, place) => place < end || isPinned(key))
    .filter((key) => !page.keys.includes(key) && !list.early.includes(key));
}

/** So many may be looked for one by one. More of them, and the list has changed too much to go on from it. */
export const MAX_MISSING_CHATS = CHATS_PER_PAGE;

interface Present {
  /** As they were when the page was asked for. */
  chats: ReadonlyMap<string, Filed>;
  /** Something has happened there since. */
  isNewer: (key: string) => boolean;
  /** Must not be lost from sight. */
  isInUse: (key: string) => boolean;
}

/** Puts a first page above what is further down. What it lacks stays below it, and is found again where it stands now. */
export function mergeFirstPage(list: ChatList, page: FirstPage, { chats, isNewer, isInUse }: Present): ChatList {
  const firstOld = list.keys.findIndex((key) => !isNewer(key) && !list.early.includes(key));
  const newest = list.keys.slice(0, firstOld < 0 ? undefined : firstOld).filter(isNewer);
  const missing = findMissingKeys(list, page, chats);
  const isConnected = !page.hasMore || list.keys.includes(page.keys.at(-1) ?? '');
  const goesOn = isConnected && missing.length <= MAX_MISSING_CHATS;
  const served = new Set(page.keys);
  const top = new Set([...newest, ...served]);
  const rest = list.keys.filter((key) => !top.has(key) && (goesOn || isInUse(key)));
  const keys = [...top, ...rest];
  const isEarly = (key: string) =>
    list.early.includes(key) || (rest.includes(key) && (!goesOn || missing.includes(key)));
  const early = keys.filter((key) => !served.has(key) && isEarly(key));
  const isRestKnown = rest.some((key) => !early.includes(key));
  return { keys, hasMore: isRestKnown ? list.hasMore : page.hasMore, early, gone: 0 };
}

/** What has come into the list since it was as it is given here: the rest is about to be told anew. */
export const keepOnlyAdded = (lists: ChatLists, name: ListName, earlier: ChatList): ChatLists => ({
  ...lists,
  [name]: withoutChats(lists, earlier.keys)[name] ?? UNLOADED_LIST,
});

/** A chat without its messages: a list has nothing to draw anew while an answer grows. */
export type ListedChat = Omit<Chat, 'messages'>;

const listedChats = new WeakMap<Chat, ListedChat>();

export function toListedChat(chat: Chat): ListedChat {
  const known = listedChats.get(chat);
  if (known) return known;
  const { messages, ...rest } = chat;
  listedChats.set(chat, rest);
  return rest;
}

/** For a chat of which nothing but its messages has changed. */
export const reuseListedChat = (earlier: Chat, changed: Chat): void =>
  void listedChats.set(changed, toListedChat(earlier));
