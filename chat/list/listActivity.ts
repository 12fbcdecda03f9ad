// What the user is doing with the list right now. Rows follow their own part of it.
import { create } from 'zustand';
import type { MenuAnchor } from '~/foundation/ui/controls/PopupMenu';
import type { Folder } from '../types';

type ListDialog =
  | { kind: 'folder'; folder?: Folder }
  | { kind: 'deleteFolder'; folder: Folder }
  | { kind: 'deleteAssistants'; chatIds: number[] }
  | { kind: 'share'; title: string; link: string };

interface ListState {
  isSelecting: boolean;
  checkedIds: readonly number[];
  renamedChatId: number | null;
  menu: { chatId: number; anchor: MenuAnchor } | null;
  dialog: ListDialog | null;
}

export const listState = create<ListState>(() => ({
  isSelecting: false,
  checkedIds: [],
  renamedChatId: null,
  menu: null,
  dialog: null,
}));

export const startSelecting = (): void => listState.setState({ isSelecting: true, checkedIds: [] });
export const stopSelecting = (): void => listState.setState({ isSelecting: false, checkedIds: [] });

export const toggleChecked = (id: number): void =>
  listState.setState(({ checkedIds }) => ({
    checkedIds: checkedIds.includes(id) ? checkedIds.filter((other) => other !== id) : [id, ...checkedIds],
  }));

/** Checks all of them, or none when all are checked already. */
export const toggleAllChecked = (ids: readonly number[]): void =>
  listState.setState(({ checkedIds }) => ({ checkedIds: checkedIds.length < ids.length ? ids : [] }));

export const startRenaming = (chatId: number): void => listState.setState({ renamedChatId: chatId });
export const stopRenaming = (): void => listState.setState({ renamedChatId: null });

export const openChatMenu = (chatId: number, anchor: MenuAnchor): void =>
  listState.setState({ menu: { chatId, anchor } });
export const closeChatMenu = (): void => listState.setState({ menu: null });

export const openListDialog = (dialog: ListDialog): void => listState.setState({ dialog });
export const closeListDialog = (): void => listState.setState({ dialog: null });
