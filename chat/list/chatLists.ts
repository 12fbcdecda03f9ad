// Which chats stand in which list, and in what order. The service has a list of its own for each filter, subject and
// folder, and hands it out page by page: how many of a list we hold says where its next page begins.
import { ALL_CATEGORIES, CHAT_FROM_EXTENSION, CHAT_FROM_SITE } from '../chatIds';
import type { Chat, ChatFilter } from '../types';

export interface ChatList {
  /** Newest first; pinned chats are drawn above the others, but hold no other place here. */
  ids: readonly number[];
  hasMore: boolean;
  /** Those that stand here before their turn: the service has them further down, or in another list. */
  earlyIds: readonly number[];
}

/** A filter, "category:" with a subject, or "folder:" with a folder's id. */
export type ListName = string;
export type ChatLists = Readonly<Record<ListName, ChatList>>;

type Filed = Pick<Chat, 'id' | 'folderId' | 'assistant' | 'from' | 'category' | 'begunUnder' | 'isPinned'>;

export const CHATS_PER_PAGE = 15;
const UNKNOWN_LIST: ChatList = { ids: [], hasMore: true, earlyIds: [] };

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
  chats: ReadonlyMap<number, Listed>,
): Listed[] {
  const listed = (lists[name] ?? UNKNOWN_LIST).ids.flatMap((id) => chats.get(id) ?? []);
  const own = listed.filter((chat) => staysIn(name, chat));
  return [...own.filter((chat) => chat.isPinned), ...own.filter((chat) => !chat.isPinned)];
}

/** Files a chat anew, as the newest of every list that it belongs to, whether or not the service does the same. */
export function placeFirst(lists: ChatLists, chat: Filed, isNewest: boolean): ChatLists {
  const placed = { ...withoutChats(lists, [chat.id]) };
  for (const [name, list] of Object.entries(placed)) {
    const wasListed = lists[name]?.ids.includes(chat.id);
    if (!(wasListed ? staysIn(name, chat) : belongsTo(name, chat))) continue;
    const earlyIds = isNewest && !isEarly(name, chat) ? list.earlyIds : [...list.earlyIds, chat.id];
    placed[name] = { ...list, ids: [chat.id, ...list.ids], earlyIds };
  }
  return placed;
}

export function withoutChats(lists: ChatLists, ids: readonly number[]): ChatLists {
  const gone = new Set(ids);
  const stays = (id: number) => !gone.has(id);
  const without = ({ ids, hasMore, earlyIds }: ChatList) => ({
    ids: ids.filter(stays),
    hasMore,
    earlyIds: earlyIds.filter(stays),
  });
  return Object.fromEntries(Object.entries(lists).map(([name, list]) => [name, without(list)]));
}

/** Begins a list with what is known of it: what we hold of all chats holds the first of each kind. */
export function beginList(lists: ChatLists, name: ListName, chats: ReadonlyMap<number, Filed>): ChatLists {
  if (lists[name]) return lists;
  const all = lists.all ?? UNKNOWN_LIST;
  const known = name === 'assistant' ? [] : all.ids.flatMap((id) => chats.get(id) ?? []);
  const own = known.filter((chat) => belongsTo(name, chat));
  const early = own.filter((chat) => all.earlyIds.includes(chat.id) || isEarly(name, chat));
  return { ...lists, [name]: { ids: own.map(({ id }) => id), hasMore: true, earlyIds: early.map(({ id }) => id) } };
}

/** Where the next page begins. One chat is asked for again: the one that the address named may stand here before its turn. */
export const nextOffset = ({ ids, earlyIds } = UNKNOWN_LIST): number => Math.max(0, ids.length - earlyIds.length - 1);

/** Adds a page to the list as it is now, which may have changed since the page was asked for. */
export function addPage(lists: ChatLists, name: ListName, page: readonly number[], hasMore: boolean): ChatLists {
  const list = lists[name] ?? UNKNOWN_LIST;
  const ids = [...new Set([...list.ids, ...page])];
  return { ...lists, [name]: { ids, hasMore, earlyIds: list.earlyIds.filter((id) => !page.includes(id)) } };
}

/** What has come into the list since it was as it is given here: the rest is about to be told anew. */
export const keepAdded = (lists: ChatLists, name: ListName, earlier: ChatList): ChatLists => ({
  ...lists,
  [name]: withoutChats(lists, earlier.ids)[name] ?? UNKNOWN_LIST,
});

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
