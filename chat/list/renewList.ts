// Brings what another window or device has done into the list that is shown, while nobody looks for anything there.
import { sleep } from '~/foundation/format/sleep';
import { getFirstChats, getFolders } from '../chatApi';
import { chatStore, findChat } from '../chatStore';
import { isOld, lookTwice, renew } from '../comingBack';
import { normalizeChat, normalizeFolder } from '../normalize';
import { isChatGone } from '../sending/messageApi';
import type { ServerChat } from '../types';
import { CHATS_PER_PAGE, FEW_MISSING, folderListName, type ListName, missingIn, UNKNOWN_LIST } from './chatLists';
import { getPage, isPageUnderWay, shownListName } from './loadChats';
import { askedNow } from './receiveChats';
import { type Renewal, renewChats, renewNames } from './renewChats';

/**
 * Length of one sleep while the list is in use, so a waiting answer goes in at most about half a
 * second after the list is free.
 */
const LOOK_MS = 500;

/**
 * Rows that move under the pointer or the focus could make a user hit the wrong chat.
 */
const isInHand = (): boolean => document.querySelector('[data-chat-list]:is(:hover, :focus-within)') !== null;

/** For whoever comes back to the list, or opens it. */
export async function renewList(): Promise<void> {
  const name = shownListName();
  if (!chatStore.getState().lists[name]) return;
  await renew(name, async () => {
    // An answer can age while it waits for the list to be free. Then it is dropped and the service
    // is asked again.
    for (;;) {
      const renewal = await askForList(name);
      // Titles and models move no row, so they need not wait for the list to be free.
      renewNames(renewal);
      while (document.hidden || isInHand() || isPageUnderWay(name)) await sleep(LOOK_MS);
      if (!isOld(name)) return renewChats(renewal);
    }
  });
}

async function askForList(name: ListName): Promise<Renewal> {
  const { chats, folders, lists } = chatStore.getState();
  // Must be taken before the first await. It gives the renewal its `before` and `changing`, by
  // which changes made here during the requests are told from those of the service.
  const asked = askedNow();
  const [first, servedFolders] = await Promise.all([
    lookTwice(
      () => getPage(name),
      (page) => page.chats.length === 0 && (lists[name] ?? UNKNOWN_LIST).keys.length > 0,
    ),
    lookTwice(getFolders, (served) => served.length === 0 && folders.length > 0),
  ]);
  const folderIds = new Set(servedFolders.map(({ id }) => id));
  // A chat filed in a folder that the service did not send counts as unfiled: with folders 3 and 4
  // served, a folderId of 9 becomes null.
  const read = (chat: ServerChat) =>
    normalizeChat({ ...chat, folderId: folderIds.has(chat.folderId ?? 0) ? chat.folderId : null });
  const filed = servedFolders.map(({ id, chats = [] }) => ({
    name: folderListName(id),
    hasMore: chats.length >= CHATS_PER_PAGE,
    chats: chats.map((chat) => read({ ...chat, folderId: id })),
  }));
  const answers = [{ name, hasMore: first.hasMoreChats, chats: first.chats.map(read) }, ...filed];
  // If a chat comes both in the shown list and in a folder, the folder's copy wins, because it is
  // entered later.
  const served = new Map(answers.flatMap(({ chats }) => chats.map((chat) => [chat.key, chat])));
  const pages = answers.map(({ chats, ...page }) => ({ ...page, keys: chats.map(({ key }) => key) }));
  // With a folder that is gone went all that was left in it.
  const emptied = folders
    .filter(({ id }) => !folderIds.has(id))
    .map(({ id }) => ({ name: folderListName(id), hasMore: false, keys: [] }));
  // Chats that were merely moved are in `served` and need no question. A list that lacks more than
  // FEW_MISSING chats is passed over whole, which bounds the number of single requests.
  const missing = [...pages, ...emptied]
    .map((page) => missingIn(lists[page.name] ?? UNKNOWN_LIST, page, chats))
    .flatMap((keys) => (keys.length > FEW_MISSING ? [] : keys))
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
  // Undefined is the third outcome: the chat exists but was not in the answer, so it is neither
  // found nor gone and stays as it is.
  if (await isChatGone(chatId)) return null;
  return (await getFirstChats(chatId)).find(({ id }) => id === chatId);
}
