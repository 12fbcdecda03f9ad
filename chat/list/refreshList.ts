// Brings what another window or device has done into the list that is shown, while nobody looks for anything there.
import { sleep } from '~/foundation/format/sleep';
import { getFirstChats, getFolders } from '../chatApi';
import { chatStore, findChat } from '../chatStore';
import { normalizeChat, normalizeFolder } from '../normalize';
import { fetchTwiceIfDoubtful, isRefreshDue, refreshIfDue } from '../refresh';
import { isChatGone } from '../sending/messageApi';
import type { ServerChat } from '../types';
import { applyListRefresh, applyTitlesAndModels, type ListRefresh } from './applyListRefresh';
import {
  CHATS_PER_PAGE,
  findMissingKeys,
  folderListName,
  type ListName,
  MAX_MISSING_CHATS,
  UNLOADED_LIST,
} from './chatLists';
import { getListPage, isPageLoading, shownListName } from './loadChats';
import { takeChatsSnapshot } from './receiveChats';

const LOOK_MS = 500;
const IN_HAND_MS = 2000;
/** Until somebody has seen that another row has come under his finger. */
const SURPRISE_MS = 500;

/** Whoever comes back with a touch may have brought this code by it. */
let handledAt = performance.now();
/** A pointer or a focus that merely rests there looks for nothing. */
const HANDLING = ['pointermove', 'pointerdown', 'scroll', 'dragover', 'keydown'];

function hearHand({ target }: Event): void {
  if (target instanceof Element && target.closest('[data-chat-list]')) handledAt = performance.now();
}

const isInHand = (): boolean => performance.now() - handledAt < IN_HAND_MS;

let movedAt = Number.NEGATIVE_INFINITY;
/** Where the rows stood before that, by their keys. */
let places = new Map<string | undefined, string | null>();

const placeOf = (row: HTMLElement) => row.getAttribute('aria-posinset');

function moveRows(renewal: ListRefresh): void {
  const rows = [...document.querySelectorAll<HTMLElement>('[data-chat-list] [data-row]')];
  places = new Map(rows.map((row) => [row.dataset.row, placeOf(row)]));
  movedAt = performance.now();
  applyListRefresh(renewal);
}

function hearPress(event: MouseEvent): void {
  const { target, detail } = event;
  const row = target instanceof Element && target.closest<HTMLElement>('[data-chat-list] [data-row]');
  if (!row || performance.now() - movedAt > SURPRISE_MS || places.get(row.dataset.row) === placeOf(row)) return;
  // An Enter in the field of a name presses its button, too.
  if (detail === 0 && target.closest('form')) return;
  event.preventDefault();
  event.stopPropagation();
}

// Not only once a list is opened: this code may have come too late for that.
for (const type of HANDLING) window.addEventListener(type, hearHand, { capture: true, passive: true });
window.addEventListener('click', hearPress, true);

/** For whoever opens a list. */
export function refreshOpenedList(): Promise<void> {
  handledAt = performance.now();
  return refreshList();
}

/** For whoever comes back to the list. */
export async function refreshList(): Promise<void> {
  const name = shownListName();
  if (!chatStore.getState().lists[name]) return;
  await refreshIfDue(name, async () => {
    for (;;) {
      const renewal = await fetchListRefresh(name);
      applyTitlesAndModels(renewal);
      while (document.hidden || isInHand() || isPageLoading(name)) await sleep(LOOK_MS);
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
  const filed = servedFolders.map(({ id, chats = [] }) => ({
    name: folderListName(id),
    hasMore: chats.length >= CHATS_PER_PAGE,
    chats: chats.map((chat) => read({ ...chat, folderId: id })),
  }));
  const answers = [{ name, hasMore: first.hasMoreChats, chats: first.chats.map(read) }, ...filed];
  const served = new Map(answers.flatMap(({ chats }) => chats.map((chat) => [chat.key, chat])));
  const pages = answers.map(({ chats, ...page }) => ({ ...page, keys: chats.map(({ key }) => key) }));
  // With a folder that is gone went all that was left in it.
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

/** Null for a chat that is gone. That a list lacks it doesn't say so. */
async function findWhereabouts(chatId: number): Promise<ServerChat | null | undefined> {
  if (await isChatGone(chatId)) return null;
  return (await getFirstChats(chatId)).find(({ id }) => id === chatId);
}
