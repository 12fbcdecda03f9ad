/*
 * Checks the rows built from a chat list view, the stretch of rows that belongs to a folder, and
 * the chat that the keyboard reaches next. The tests share one `view`, with three chats outside of
 * folders, two in folder 7 and none in folder 8. None of them changes it, so their order doesn't
 * matter. Rows are compared by key or position, so the expected values depend on the ids chosen
 * here.
 */
import { expect, test } from 'vitest';
import type { ListedChat } from '../../chatLists';
import { createNewChat } from '../../newChat';
import { normalizeChat } from '../../normalize';
import type { Folder } from '../../types';
import type { ChatListView } from '../shownChats';
import { buildListRows, neighbourOf, placeOfFolder } from './listRows';

const chat = (id: number, folderId = 0): ListedChat => normalizeChat({ id, folderId, title: `Chat ${id}`, model: 'm' });
const folder = (id: number): Folder => ({
  id,
  name: `Folder ${id}`,
  model: null,
  promptId: null,
  prompt: null,
  isSaving: false,
});
/**
 * Sets a fixed key, because the expected rows name the new chat of folder 7 as `new-7`.
 */
const newChatIn = (entry: Folder): ListedChat => ({ ...createNewChat(entry), key: `new-${entry.id}` });

const view: ChatListView = {
  newChat: createNewChat(),
  chats: [chat(1), chat(2), chat(3)],
  folders: [
    { folder: folder(7), newChat: newChatIn(folder(7)), chats: [chat(71, 7), chat(72, 7)], hasDeletedChats: false },
    { folder: folder(8), newChat: newChatIn(folder(8)), chats: [], hasDeletedChats: false },
  ],
};

const keysOf = (options: Partial<Parameters<typeof buildListRows>[1]>) =>
  buildListRows(view, { openFolders: [], hasFolders: true, hasMore: () => false, ...options }).map(({ key }) => key);

test('open folders show their chats, and incomplete lists end with a row that loads more', () => {
  expect(keysOf({})).toEqual(['folder-7', 'folder-8', '1', '2', '3']);
  expect(keysOf({ hasFolders: false })).toEqual(['1', '2', '3']);
  // The number at the end of a `more` key counts the loaded chats without the folder's new chat,
  // so folder 7 gives 2.
  expect(keysOf({ openFolders: [7], hasMore: (id) => id !== 8 })).toEqual([
    ...['folder-7', 'new-7', '71', '72', 'more-7-2', 'folder-8'],
    ...['1', '2', '3', 'more-0-3'],
  ]);
});

test('a folder only counts as empty if it has no chats here or on the service', () => {
  const emptyFolders = (hasMore: (id: number) => boolean, hasDeletedChats = false) =>
    buildListRows(
      { ...view, folders: view.folders.map((entry) => ({ ...entry, hasDeletedChats })) },
      { openFolders: [], hasFolders: true, hasMore },
    )
      .filter((row) => row.kind === 'folder' && row.isEmpty)
      .map(({ folderId }) => folderId);
  // Both folders are closed here, so being empty doesn't depend on being open: folder 7 still has
  // its two chats.
  expect(emptyFolders(() => false)).toEqual([8]);
  expect(emptyFolders(() => true)).toEqual([]);
  // A folder isn't empty while its deleted chats can still be restored.
  expect(emptyFolders(() => false, true)).toEqual([]);
});

test('a chat can be dropped on any row of a folder', () => {
  const rows = buildListRows(view, { openFolders: [7], hasFolders: true, hasMore: () => false });
  // The four rows are the folder itself, its new chat, and chats 71 and 72. That puts the closed
  // folder 8 at index 4 and the chats outside of folders at 5.
  expect(placeOfFolder(rows, 7)).toEqual({ first: 0, count: 4 });
  expect(placeOfFolder(rows, 8)).toEqual({ first: 4, count: 1 });
  expect(placeOfFolder(rows, 0)).toEqual({ first: 5, count: 3 });
});

// Each case gives the open chat's address, the step and the expected id. From chat 3, index 2, a
// step of 1 gives 3 % 3 = 0, which is chat 1. From chat 1, a step of -1 gives -1, which `at` reads
// as the last chat.
test.each([
  ['from a chat to the next one', { chatId: 1, folderId: 0 }, 1, 2],
  ['from the last to the first', { chatId: 3, folderId: 0 }, 1, 1],
  ['from the first to the last', { chatId: 1, folderId: 0 }, -1, 3],
  ['within a folder, its new chat included', { chatId: 72, folderId: 7 }, 1, 0],
  ['from a folder’s new chat', { chatId: 0, folderId: 7 }, 1, 71],
  ['through the chat’s own folder, even if the address does not name it', { chatId: 71, folderId: 0 }, 1, 72],
  ['nowhere from the new chat outside of folders', { chatId: 0, folderId: 0 }, 1, undefined],
] as const)('the keyboard leads %s', (_, address, step, expected) => {
  expect(neighbourOf(address, view, step)?.id).toBe(expected);
});
