// Brings what another window or device has done into the list that is shown, while nobody looks for anything there.
import { sleep } from '~/foundation/format/sleep';
import { isBeingChanged } from '../changes/saveChange';
import { getFirstChats, getFolders } from '../chatApi';
import { chatStore, findChat } from '../chatStore';
import { isOld, renew } from '../comingBack';
import { normalizeChat, normalizeFolder } from '../normalize';
import { isChatGone } from '../sending/messageApi';
import type { Chat } from '../types';
import { CHATS_PER_PAGE, FEW_MISSING, folderListName, type ListName, missingIn, UNKNOWN_LIST } from './chatLists';
import { getPage, isPageUnderWay, shownListName } from './loadChats';
import { type Renewal, renewChats, renewNames } from './renewChats';

const LOOK_MS = 500;

const isInHand = (): boolean => document.querySelector('[data-chat-list]:is(:hover, :focus-within)') !== null;

/** For whoever comes back to the list, or opens it. */
export async function renewList(): Promise<void> {
  const name = shownListName();
  if (!chatStore.getState().lists[name]) return;
  await renew(name, async () => {
    for (;;) {
      const renewal = await askForList(name);
      renewNames(renewal);
      while (document.hidden || isInHand() || isPageUnderWay(name)) await sleep(LOOK_MS);
      if (!isOld(name)) return renewChats(renewal);
    }
  });
}

async function askForList(name: ListName): Promise<Renewal> {
  const { chats, folders, lists } = chatStore.getState();
  const changing = new Set([...chats.keys()].filter(isBeingChanged));
  const [first, servedFolders] = await Promise.all([getPage(name), getFolders()]);
  const pages = [{ name, hasMore: first.hasMoreChats, chats: first.chats.map(normalizeChat) }];
  for (const { id, chats = [] } of servedFolders) {
    const filed = chats.map((chat) => normalizeChat({ ...chat, folderId: id }));
    pages.push({ name: folderListName(id), hasMore: chats.length >= CHATS_PER_PAGE, chats: filed });
  }
  const served = new Map(pages.flatMap(({ chats }) => chats.map((chat) => [chat.key, chat])));
  const goneFolders = folders.filter(({ id }) => !servedFolders.some((folder) => folder.id === id));
  const looks = [...pages, ...goneFolders.map(({ id }) => ({ name: folderListName(id), hasMore: false, chats: [] }))];
  const missing = looks
    .map(({ name, hasMore, chats }) =>
      missingIn(
        lists[name] ?? UNKNOWN_LIST,
        chats.map(({ key }) => key),
        hasMore,
      ),
    )
    .flatMap((keys) => (keys.length > FEW_MISSING ? [] : keys))
    .flatMap((key) => (served.has(key) ? [] : (findChat(key) ?? [])));
  const found = await Promise.all(missing.map(findWhereabouts));
  return {
    before: { chats: new Map(chats), folders },
    changing,
    pages: pages.map(({ chats, ...page }) => ({ ...page, keys: chats.map(({ key }) => key) })),
    served: [...served.values()],
    found: found.flatMap((chat) => chat ?? []),
    gone: missing.filter((_, index) => found[index] === null).map(({ key }) => key),
    folders: servedFolders.map(normalizeFolder),
  };
}

/** Null for a chat that is gone. That a list lacks it doesn't say so. */
async function findWhereabouts({ id }: Chat): Promise<Chat | null | undefined> {
  if (await isChatGone(id)) return null;
  const chat = (await getFirstChats(id)).find((chat) => chat.id === id);
  return chat && normalizeChat(chat);
}
