// The address names the open chat, its folder, and the filter of the chat list.
import { useMemo, useSyncExternalStore } from 'react';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { CHAT_ID_PARAM, DEFAULT_FILTER_PARAM, FOLDER_ID_PARAM } from '~/foundation/config/queryKeys';
import { changeSearch, currentSearch, onSearchChange, setQueryParams } from '~/foundation/shell/address/address';
import { ASSISTANT_CREATE_TAB_ID, NEW_CHAT_ID, ROOT_FOLDER_ID } from './chatIds';
import type { Chat, ChatFilter } from './types';

/** What the page's address names: the open chat, its folder, and the filter of the chat list. */
export interface ChatAddress {
  /** 0 stands for a new chat. Negative ids stand for screens that aren't chats, such as the studio. */
  chatId: number;
  /** 0 if the chat is in no folder. */
  folderId: number;
  filter: ChatFilter;
  /** The filter as it stands in the address. Null if the address has none. */
  givenFilter: string | null;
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
    givenFilter: filter,
  };
}

/** Returns which chat, folder and filter the page's address names now. */
export const readChatAddress = (): ChatAddress => parseChatAddress(currentSearch());

/**
 * Returns which chat, folder and filter the address names. The result changes as soon as `openChat` writes the address,
 * so a click on a chat never waits for the router.
 */
export function useChatAddress(): ChatAddress {
  const search = useSyncExternalStore(onSearchChange, currentSearch, () => '');
  return useMemo(() => parseChatAddress(search), [search]);
}

interface ChatToOpen {
  chatId: number;
  /** The folder in which a new chat begins, if any. An existing chat always opens in its own folder. */
  folderId?: number;
  /** If missing, the chat list keeps its present filter. */
  filter?: ChatFilter;
}

/**
 * Opens a chat. The browser's Back button then returns to the chat that was open before, unless `inPlace` is true.
 * Set `isAnother` when a new chat replaces another new chat: both have the same address, but each needs its own entry
 * in the browser's history.
 */
export function openChat({ chatId, folderId, filter }: ChatToOpen, { inPlace = false, isAnother = false } = {}): void {
  const query = {
    ...(filter && { [DEFAULT_FILTER_PARAM]: filter }),
    [CHAT_ID_PARAM]: String(chatId),
    [FOLDER_ID_PARAM]: folderId ? String(folderId) : null,
  };
  setQueryParams(query, { asNewEntry: !inPlace, isAnother });
}

/**
 * Returns the address of a chat for a link, which the user can also open in another browser tab. `filter` is the one in
 * the page's address. The form for a new assistant has no address of its own, so its link only leads to the chat page.
 */
export function chatHref(
  { id, folderId }: Pick<Chat, 'id' | 'folderId'>,
  filter = readChatAddress().givenFilter,
): string {
  const query = {
    [DEFAULT_FILTER_PARAM]: filter,
    [CHAT_ID_PARAM]: id === ASSISTANT_CREATE_TAB_ID ? null : String(id),
    [FOLDER_ID_PARAM]: folderId ? String(folderId) : null,
  };
  return CHAT_ROUTE + changeSearch('', query);
}
