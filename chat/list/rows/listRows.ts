// The chat list as rows of one height, one below the other, so that only those on screen need drawing.
import type { ChatAddress } from '../../chatAddress';
import type { Folder } from '../../types';
import type { ListedChat } from '../chatLists';
import type { ChatListView } from '../shownChats';

/** A row's folder is also where a chat goes that is dropped on it; 0 is the place outside of folders. */
export type ListRow = { key: string; folderId: number } & (
  | { kind: 'folder'; folder: Folder; isOpen: boolean; isEmpty: boolean }
  | { kind: 'chat'; chat: ListedChat }
  | { kind: 'more' }
);

interface RowsOptions {
  openFolders: readonly number[];
  /** Folders are left out where the list is filtered. */
  hasFolders: boolean;
  hasMore: (folderId: number) => boolean;
}

export function buildListRows(view: ChatListView, { openFolders, hasFolders, hasMore }: RowsOptions): ListRow[] {
  const rows: ListRow[] = [];

  const addChats = (folderId: number, chats: ListedChat[]) => {
    for (const chat of chats) rows.push({ kind: 'chat', key: chat.key, folderId, chat });
    // With another key for every page: reaching the end again asks again.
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

/** The chat before or after the open one in its folder, round and round; none when the open one isn't listed there. */
export function neighbourOf(
  { chatId, folderId }: ChatAddress,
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

/** Where a folder's rows stand. */
export function placeOfFolder(rows: readonly ListRow[], folderId: number): { first: number; count: number } {
  const first = rows.findIndex((row) => row.folderId === folderId);
  return { first, count: rows.filter((row) => row.folderId === folderId).length };
}
