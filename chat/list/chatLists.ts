// Which chats stand in which list, and in what order. The service has a list of its own for each filter, subject and
// folder, and hands it out page by page: how many of a list we hold says where its next page begins.
import { ALL_CATEGORIES, CHAT_FROM_EXTENSION, CHAT_FROM_SITE } from '../chatIds';
import type { Chat, ChatFilter } from '../types';

export interface ChatList {
  /** Newest first; pinned chats are drawn above the others, but hold no other place here. */
  keys: readonly string[];
  hasMore: boolean;
}

/** A filter, "category:" with a subject, or "folder:" with a folder's id. */
export type ListName = string;
export type ChatLists = Readonly<Record<ListName, ChatList>>;

type Filed = Pick<Chat, 'key' | 'folderId' | 'assistant' | 'from' | 'category' | 'begunUnder' | 'isPinned'>;

export const CHATS_PER_PAGE = 15;
const UNKNOWN_LIST: ChatList = { keys: [], hasMore: true };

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

/** The chats of a list as they are drawn. */
export function chatsOf<Listed extends Filed>(
  lists: ChatLists,
  name: ListName,
  chats: ReadonlyMap<string, Listed>,
): Listed[] {
  const listed = (lists[name] ?? UNKNOWN_LIST).keys.flatMap((key) => chats.get(key) ?? []);
  const own = listed.filter((chat) => belongsTo(name, chat));
  return [...own.filter((chat) => chat.isPinned), ...own.filter((chat) => !chat.isPinned)];
}

/** Files a chat anew, as the newest of every list that it belongs to. */
export function placeFirst(lists: ChatLists, chat: Filed): ChatLists {
  const placed = { ...withoutChats(lists, [chat.key]) };
  for (const [name, list] of Object.entries(placed)) {
    if (belongsTo(name, chat)) placed[name] = { ...list, keys: [chat.key, ...list.keys] };
  }
  return placed;
}

export function withoutChats(lists: ChatLists, keys: readonly string[]): ChatLists {
  const gone = new Set(keys);
  const without = ({ keys, hasMore }: ChatList) => ({ keys: keys.filter((key) => !gone.has(key)), hasMore });
  return Object.fromEntries(Object.entries(lists).map(([name, list]) => [name, without(list)]));
}

/** Begins a list with what is known of it: what we hold of all chats holds the first of each kind. */
export function beginList(lists: ChatLists, name: ListName, chats: ReadonlyMap<string, Filed>): ChatLists {
  if (lists[name]) return lists;
  const known = name === 'assistant' ? [] : (lists.all ?? UNKNOWN_LIST).keys;
  const keys = known.filter((key) => {
    const chat = chats.get(key);
    return chat && belongsTo(name, chat);
  });
  return { ...lists, [name]: { keys, hasMore: true } };
}

/** Where the next page begins. One chat is asked for again: the one that the address named may stand here before its turn. */
export const nextOffset = (list: ChatList | undefined): number => Math.max(0, (list?.keys.length ?? 0) - 1);

/** Adds a page to the list as it is now, which may have changed since the page was asked for. */
export function addPage(lists: ChatLists, name: ListName, page: readonly string[], hasMore: boolean): ChatLists {
  const keys = new Set([...(lists[name]?.keys ?? []), ...page]);
  return { ...lists, [name]: { keys: [...keys], hasMore } };
}

/** A chat without its messages: a list has nothing to draw anew while an answer grows. */
export type ListedChat = Omit<Chat, 'messages'>;

const listedChats = new WeakMap<Chat, ListedChat>();

export function listed(chat: Chat): ListedChat {
  const known = listedChats.get(chat);
  if (known) return known;
  const { messages, ...rest } = chat;
  listedChats.set(chat, rest);
  return rest;
}

/** For a chat of which nothing but its messages has changed. */
export const keepListed = (earlier: Chat, changed: Chat): void => void listedChats.set(changed, listed(earlier));
