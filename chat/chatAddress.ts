// The address holds which chat is open, in which folder, and which chats the list shows.
import { useMemo, useSyncExternalStore } from 'react';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { CHAT_ID_PARAM, DEFAULT_FILTER_PARAM, FOLDER_ID_PARAM } from '~/foundation/config/queryKeys';
import { changeSearch, currentSearch, onSearchChange, setQueryParams } from '~/foundation/shell/address/address';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from './chatIds';
import type { Chat, ChatFilter } from './types';

export interface ChatAddress {
  /** 0 is the new chat; the tabs beside the chats have negative ids. */
  chatId: number;
  /** 0 outside of folders. */
  folderId: number;
  filter: ChatFilter;
}

const FILTERS: readonly string[] = ['all', 'site', 'extension', 'assistant', 'realtime'] satisfies ChatFilter[];
const isFilter = (value: string | null): value is ChatFilter => value !== null && FILTERS.includes(value);

function parseChatAddress(search: string): ChatAddress {
  const query = new URLSearchParams(search);
  const filter = query.get(DEFAULT_FILTER_PARAM);
  return {
    chatId: Number(query.get(CHAT_ID_PARAM)) || NEW_CHAT_ID,
    folderId: Number(query.get(FOLDER_ID_PARAM)) || ROOT_FOLDER_ID,
    filter: isFilter(filter) ? filter : 'all',
  };
}

export const readChatAddress = (): ChatAddress => parseChatAddress(currentSearch());

/** Follows at once what openChat writes: a press on a chat never waits for the router. */
export function useChatAddress(): ChatAddress {
  const search = useSyncExternalStore(onSearchChange, currentSearch, () => '');
  return useMemo(() => parseChatAddress(search), [search]);
}

interface ChatToOpen {
  chatId: number;
  /** Without one the chat stands outside of folders. */
  folderId?: number;
  /** Without one the list goes on showing what it shows. */
  filter?: ChatFilter;
}

const queryOf = ({ chatId, folderId, filter }: ChatToOpen) => ({
  ...(filter && { [DEFAULT_FILTER_PARAM]: filter }),
  [CHAT_ID_PARAM]: String(chatId),
  [FOLDER_ID_PARAM]: folderId ? String(folderId) : null,
});

/** Going back returns to the chat that was open, unless this one takes its place. */
export function openChat(chat: ChatToOpen, { inPlace = false, isAnother = false } = {}): void {
  setQueryParams(queryOf(chat), { asNewEntry: !inPlace, isAnother });
}

/** For real links, which can be opened in a tab of their own. */
export function chatHref(
  { id, folderId }: Pick<Chat, 'id' | 'folderId'>,
  filter: ChatFilter = readChatAddress().filter,
): string {
  return (
    CHAT_ROUTE + changeSearch('', queryOf({ chatId: id, folderId, filter: filter === 'all' ? undefined : filter }))
  );
}
