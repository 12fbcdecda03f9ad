// Adds changes from other browser tabs and devices to the shown list of chats. Rows move only while the user isn't
// using the list.
import { sleep } from '~/foundation/format/sleep';
import { getFirstChats, getFolders } from '../chatApi';
import {
  CHATS_PER_PAGE,
  findMissingKeys,
  folderListName,
  type ListName,
  MAX_MISSING_CHATS,
  UNLOADED_LIST,
} from '../chatLists';
import { chatStore, findChat } from '../chatStore';
import { isChatGone } from '../messageApi';
import { normalizeChat, normalizeFolder } from '../normalize';
import { fetchTwiceIfDoubtful, isRefreshDue, refreshIfDue } from '../refresh';
import type { ServerChat } from '../types';
import { applyListRefresh, applyTitlesAndModels, type ListRefresh } from './applyListRefresh';
import { getListPage, isPageLoading, shownListName } from './loadChats';
import { takeChatsSnapshot } from './receiveChats';

/** How often the refresh checks whether the user has stopped using the list. */
const USE_CHECK_INTERVAL_MS = 500;
/** The list counts as in use for this time after the last movement or key press in it. */
const LIST_IN_USE_MS = 2000;
/**
 * Clicks on a row that has just moved are ignored for this time, because users need a moment to see that another row is
 * under their finger.
 */
const IGNORED_CLICKS_MS = 500;

/** When the list was last used. At first the present time, because it may have been used before this file loaded. */
let listUsedAt = performance.now();
/** Events that show that the user is using the list. A pointer or a focus that only rests there doesn't count. */
const LIST_USE_EVENTS = ['pointermove', 'pointerdown', 'scroll', 'dragover', 'keydown'];

function noteListUse({ target }: Event): void {
  if (target instanceof Element && target.closest('[data-chat-list]')) listUsedAt = performance.now();
}

const isListInUse = (): boolean => performance.now() - listUsedAt < LIST_IN_USE_MS;

let movedAt = Number.NEGATIVE_INFINITY;
/** The `aria-posinset` of each row (its number in the list) before the rows last moved, by row key. */
let earlierPositions = new Map<string | undefined, string | null>();

const placeOf = (row: HTMLElement) => row.getAttribute('aria-posinset');

function moveRows(renewal: ListRefresh): void {
  const rows = [...document.querySelectorAll<HTMLElement>('[data-chat-list] [data-row]')];
  earlierPositions = new Map(rows.map((row) => [row.dataset.row, placeOf(row)]));
  movedAt = performance.now();
  applyListRefresh(renewal);
}

function ignoreClickOnMovedRow(event: MouseEvent): void {
  const { target, detail } = event;
  const row = target instanceof Element && target.closest<HTMLElement>('[data-chat-list] [data-row]');
  if (!row || performance.now() - movedAt > IGNORED_CLICKS_MS || earlierPositions.get(row.dataset.row) === placeOf(row))
    return;
  // Pressing Enter in the title field also fires a click on its save button. This click must not be ignored.
  if (detail === 0 && target.closest('form')) return;
  event.preventDefault();
  event.stopPropagation();
}

// The listeners are added when this file loads, not when a list opens, because a list may be open before this file has
// loaded.
for (const type of LIST_USE_EVENTS) window.addEventListener(type, noteListUse, { capture: true, passive: true });
window.addEventListener('click', ignoreClickOnMovedRow, true);

/**
 * Refreshes the list that the user has just opened, if it may be stale. For a moment, the rows stay in their places,
 * because the user may be about to click one.
 */
export function refreshOpenedList(): Promise<void> {
  // Opening a list counts as using it.
  listUsedAt = performance.now();
  return refreshList();
}

/**
 * Refreshes the shown list if it may be stale. Called when the user opens a list, returns to the page, or is online
 * again.
 */
export async function refreshList(): Promise<void> {
  const name = shownListName();
  if (!chatStore.getState().lists[name]) return;
  await refreshIfDue(name, async () => {
    for (;;) {
      const renewal = await fetchListRefresh(name);
      applyTitlesAndModels(renewal);
      while (document.hidden || isListInUse() || isPageLoading(name)) await sleep(USE_CHECK_INTERVAL_MS);
      if (!isRefreshDue(name)) return moveRows(renewal);
    }
  });
}

async function fetchListRefresh(name: ListName): Promise<ListRefresh> {
  const { chats, folders, lists } = chatStore.getState();
  const asked = takeChatsSnapshot();
  const [first, servedFolders] = await Promise.all([
    fetchTwiceIfDoubtful(
      () => getListPage(name),
      (page) => page.chats.length === 0 && (lists[name] ?? UNLOADED_LIST).keys.length > 0,
    ),
    fetchTwiceIfDoubtful(getFolders, (served) => served.length === 0 && folders.length > 0),
  ]);
  const folderIds = new Set(servedFolders.map(({ id }) => id));
  const read = (chat: ServerChat) =>
    normalizeChat({ ...chat, folderId: folderIds.has(chat.folderId ?? 0) ? chat.folderId : null });
  const filed = servedFolders.map(({ id, chats }) => ({
    name: folderListName(id),
    hasMore: (chats?.length ?? 0) >= CHATS_PER_PAGE,
    chats: (chats ?? []).map((chat) => read({ ...chat, folderId: id })),
  }));
  const answers = [{ name, hasMore: first.hasMoreChats, chats: first.chats.map(read) }, ...filed];
  const served = new Map(answers.flatMap(({ chats }) => chats.map((chat) => [chat.key, chat])));
  const pages = answers.map(({ chats, ...page }) => ({
    ...page,
    keys: chats.map(({ key }) => key),
    endsPinned: chats.at(-1)?.isPinned,
  }));
  // Folders that were deleted in another browser tab or on another device. They count as empty here, so that
  // `findMissingKeys` returns the chats that they contained. Some of these chats may still exist, because the user may
  // have moved them out of the folder first.
  const emptied = folders
    .filter(({ id }) => !folderIds.has(id))
    .map(({ id }) => ({ name: folderListName(id), hasMore: false, keys: [] }));
  const missing = [...pages, ...emptied]
    .map((page) => findMissingKeys(lists[page.name] ?? UNLOADED_LIST, page, chats))
    .flatMap((keys) => (keys.length > MAX_MISSING_CHATS ? [] : keys))
    .flatMap((key) => (served.has(key) ? [] : (findChat(key) ?? [])));
  const found = await Promise.all(missing.map(({ id }) => findWhereabouts(id)));
  return {
    asked,
    pages,
    served: [...served.values()],
    found: found.flatMap((chat) => (chat ? read(chat) : [])),
    gone: missing.filter((_, index) => found[index] === null).map(({ key }) => key),
    folders: servedFolders.map(normalizeFolder),
  };
}

/**
 * Loads a chat that is missing on the first page of its list, because the chat may be further down or in another list.
 * Returns null if the chat was deleted, and undefined if it wasn't found but may still exist.
 */
async function findWhereabouts(chatId: number): Promise<ServerChat | null | undefined> {
  if (await isChatGone(chatId)) return null;
  return (await getFirstChats(chatId)).find(({ id }) => id === chatId);
}
