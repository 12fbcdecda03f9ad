// Loads the pages of the chat list when the user scrolls, or chooses another filter or subject.
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { openChat, readChatAddress } from '../chatAddress';
import { type ChatPage, getAssistantPage, getChatPage } from '../chatApi';
import { ALL_CATEGORIES, CHAT_FROM_EXTENSION, CHAT_FROM_SITE, NEW_CHAT_ID } from '../chatIds';
import { keyOfChat } from '../chatKeys';
import {
  CHATS_PER_PAGE,
  folderListName,
  type ListedChats,
  type ListName,
  listNameOf,
  nextOffset,
  UNLOADED_LIST,
} from '../chatLists';
import { chatStore } from '../chatStore';
import { noteRequestTime } from '../refresh';
import type { ChatFilter, ServerChat } from '../types';
import { receivePage, takeChatsSnapshot } from './receiveChats';
import { listView } from './shownChats';

const SOURCES: Partial<Record<ListName, 1 | 2>> = { site: CHAT_FROM_SITE, extension: CHAT_FROM_EXTENSION };
const loadingPages = new Map<ListName, Promise<void>>();

const countHeld = (name: ListName): number => chatStore.getState().lists[name]?.keys.length ?? 0;

/**
 * Returns whether the list already has this chat. If so, no chat is missing above it. Chats in `early` don't count,
 * because they stand higher here than in the service's list: for example, a chat that the user took out of a folder.
 */
function isHeld(name: ListName, chat?: ServerChat): boolean {
  const { keys, early } = chatStore.getState().lists[name] ?? UNLOADED_LIST;
  const key = chat && keyOfChat(chat.id);
  return key !== undefined && keys.includes(key) && !early.includes(key);
}

/** Returns whether a page of this list is being loaded. */
export const isPageLoading = (name: ListName): boolean => loadingPages.has(name);

/**
 * Requests the chats of a list that follow after the first `offset` chats. With `hasAnyLength`, the service decides how
 * many chats it returns.
 */
export function getListPage(name: ListName, offset = 0, hasAnyLength = false): Promise<ChatPage> {
  const [kind, value] = name.split(':');
  const request = {
    offset,
    takeCount: hasAnyLength ? undefined : CHATS_PER_PAGE,
    from: SOURCES[name],
    folderId: kind === 'folder' ? Number(value) : undefined,
    category: kind === 'category' ? value : undefined,
  };
  if (offset === 0) noteRequestTime(name);
  return kind === 'assistant' ? getAssistantPage(request) : getChatPage(request);
}

/**
 * Loads the next page of a list. If the caller passes the old list as `replaced`, loads the first page instead, which
 * replaces the old chats.
 */
function loadPage(name: ListName, replaced?: ListedChats): Promise<void> {
  const load = loadingPages.get(name) ?? fetchPage(name, replaced).finally(() => loadingPages.delete(name));
  loadingPages.set(name, load);
  return load;
}

async function fetchPage(name: ListName, replaced?: ListedChats): Promise<void> {
  const countLoads = (change: number) =>
    chatStore.setState(({ loadsRunning }) => ({ loadsRunning: loadsRunning + change }));
  countLoads(1);
  try {
    const asked = takeChatsSnapshot();
    let page: ChatPage;
    let offset: number;
    let countBefore: number;
    do {
      offset = replaced ? 0 : nextOffset(chatStore.getState().lists[name]);
      page = await getListPage(name, offset, replaced !== undefined);
      // If chats were deleted on another device, the next chats have moved up on the service. Requests earlier pages
      // until one begins with a chat that the list already has, so that no chat is missing in between.
      while (offset > 0 && !isHeld(name, page.chats[0])) {
        offset = Math.max(0, offset - CHATS_PER_PAGE);
        page = await getListPage(name, offset);
      }
      countBefore = countHeld(name);
      receivePage(name, page, offset, asked, replaced);
      // The page may contain only chats that the list already holds. In this case the new ones are further down.
    } while (page.hasMoreChats && !replaced && countHeld(name) === countBefore);
  } catch (failure) {
    toastFailure(failure);
  } finally {
    countLoads(-1);
  }
}

/** Returns the name of the list that the user has chosen by its filter and subject. */
export const shownListName = (): ListName => listNameOf(readChatAddress().filter, chatStore.getState().category);

/** Loads the next page of a folder. Without `folderId`, loads the next page of the shown list of chats. */
export function loadMoreChats(folderId?: number): Promise<void> {
  return loadPage(folderId ? folderListName(folderId) : shownListName());
}

/** Loads the first page of the shown list, unless a page of that list has been loaded before. */
export async function loadShownList(): Promise<void> {
  if (!chatStore.getState().lists[shownListName()]) await loadMoreChats();
}

/** Shows the chats of one subject, or all chats for "all". Loads the first page even if it was loaded before. */
export async function chooseCategory(category: string): Promise<void> {
  chatStore.setState({ category, loadingCategory: category });
  const name = shownListName();
  await loadPage(name, chatStore.getState().lists[name] ?? UNLOADED_LIST);
  chatStore.setState(({ loadingCategory }) => (loadingCategory === category ? { loadingCategory: undefined } : {}));
}

/**
 * Changes the filter, and opens an empty chat. The filter for assistants opens an assistant instead, if there is one.
 * Only the list of all chats shows folders, so all other filters leave the folder.
 */
export async function chooseFilter(filter: ChatFilter): Promise<void> {
  if (filter === 'all') chatStore.setState({ category: ALL_CATEGORIES });
  const folderId = filter === 'all' ? readChatAddress().folderId : undefined;
  const openFirst = (inPlace: boolean) => {
    const assistant = filter === 'assistant' && listView(filter).chats[0];
    openChat({ filter, folderId, chatId: assistant ? assistant.id : NEW_CHAT_ID }, { inPlace });
  };
  openFirst(false);
  await loadShownList();
  const { chatId, filter: shown } = readChatAddress();
  if (filter === 'assistant' && shown === filter && chatId === NEW_CHAT_ID) openFirst(true);
}
