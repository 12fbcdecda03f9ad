// Turns the chat list into rows of the same height, so that only the visible ones need to be rendered.
import type { ChatAddress } from '../../chatAddress';
import type { ListedChat } from '../../chatLists';
import type { Folder } from '../../types';
import type { ChatListView } from '../shownChats';

/**
 * A row of the chat list: a folder, a chat, or the row that loads more chats. `folderId` is also the folder into which
 * a chat goes when it is dropped on the row. 0 means outside of folders.
 */
export type ListRow = { key: string; folderId: number } & (
  | { kind: 'folder'; folder: Folder; isOpen: boolean; isEmpty: boolean }
  | { kind: 'chat'; chat: ListedChat }
  | { kind: 'more' }
);

interface RowsOptions {
  openFolders: readonly number[];
  /** False while the list is filtered, because folders are shown only among all chats. */
  hasFolders: boolean;
  hasMore: (folderId: number) => boolean;
}

/** Returns the rows of the chat list in their order: folders, chats, and rows that load more chats. */
export function buildListRows(view: ChatListView, { openFolders, hasFolders, hasMore }: RowsOptions): ListRow[] {
  const rows: ListRow[] = [];

  const addChats = (folderId: number, chats: ListedChat[]) => {
    for (const chat of chats) rows.push({ kind: 'chat', key: chat.key, folderId, chat });
    // This row gets a new key each time more chats are loaded. So it is created again, and loads the next chats if it
    // is still visible.
    if (hasMore(folderId)) rows.push({ kind: 'more', key: `more-${folderId}-${chats.length}`, folderId });
  };

  for (const { folder, newChat, chats, hasDeletedChats } of hasFolders ? view.folders : []) {
    const isOpen = openFolders.includes(folder.id);
    const isEmpty = chats.length === 0 && !hasDeletedChats && !hasMore(folder.id);
    rows.push({ kind: 'folder', key: `folder-${folder.id}`, folderId: folder.id, folder, isOpen, isEmpty });
    if (!isOpen) continue;
    rows.push({ kind: 'chat', key: newChat.key, folderId: folder.id, chat: newChat });
    addChats(folder.id, chats);
  }
  addChats(0, view.chats);
  return rows;
}

/**
 * Returns the chat before or after the open one in the same folder. The first chat follows the last one, and the last
 * one comes before the first. Returns undefined if the open chat isn't in the list.
 */
export function neighbourOf(
  { chatId, folderId }: Pick<ChatAddress, 'chatId' | 'folderId'>,
  view: ChatListView,
  step: 1 | -1,
): ListedChat | undefined {
  const folder = view.folders.find((entry) =>
    chatId ? entry.chats.some(({ id }) => id === chatId) : entry.folder.id === folderId,
  );
  const chats = folder ? [folder.newChat, ...folder.chats] : view.chats;
  const current = chats.findIndex(({ id }) => id === chatId);
  return current < 0 ? undefined : chats.at((current + step) % chats.length);
}

/** Returns the position of the folder's first row, and how many rows the folder has. */
export function placeOfFolder(rows: readonly ListRow[], folderId: number): { first: number; count: number } {
  const first = rows.findIndex((row) => row.folderId === folderId);
  return { first, count: rows.filter((row) => row.folderId === folderId).length };
}
