// What the user is doing in the chat list: selecting, renaming, an open menu or dialog. Each row subscribes only to its
// own part.
import { create } from 'zustand';
import type { Folder } from '../types';

type ListDialog =
  | { kind: 'folder'; folder?: Folder }
  | { kind: 'deleteFolder'; folder: Folder }
  | { kind: 'deleteAssistants'; chatKeys: readonly string[]; names: readonly string[] }
  | { kind: 'share'; title: string; link: string };

interface ListState {
  isSelecting: boolean;
  checkedKeys: readonly string[];
  /**
   * Titles that are being edited, by chat key. Null means that the user hasn't changed the title yet. The titles are
   * kept here, because a row that scrolls out of sight is removed together with its text field.
   */
  newTitles: ReadonlyMap<string, string | null>;
  /** The chat that the user has just chosen to rename. Its field takes the focus when it appears. */
  titleFocusKey: string | null;
  menu: { chatKey: string; anchor: HTMLButtonElement } | null;
  dialog: ListDialog | null;
}

/** Holds what the user is doing in the chat list: selected chats, titles being edited, the open menu or dialog. */
export const listState = create<ListState>(() => ({
  isSelecting: false,
  checkedKeys: [],
  newTitles: new Map(),
  titleFocusKey: null,
  menu: null,
  dialog: null,
}));

/** Shows checkboxes in the chat list, so that the user can select several chats. */
export const startSelecting = (): void => listState.setState({ isSelecting: true, checkedKeys: [] });
/** Hides the checkboxes, and forgets which chats were selected. */
export const stopSelecting = (): void => listState.setState({ isSelecting: false, checkedKeys: [] });

/** Selects a chat in the list, or removes it from the selection. */
export const toggleChecked = (key: string): void =>
  listState.setState(({ checkedKeys }) => ({
    checkedKeys: checkedKeys.includes(key) ? checkedKeys.filter((other) => other !== key) : [key, ...checkedKeys],
  }));

/**
 * Selects these chats and no others. If at least as many chats are selected already, clears the selection instead, even
 * if those are other chats, for example from another folder.
 */
export const toggleAllChecked = (keys: readonly string[]): void =>
  listState.setState(({ checkedKeys }) => ({ checkedKeys: checkedKeys.length < keys.length ? keys : [] }));

/** Shows a text field for the title in place of the chat's row. */
export function startRenaming(chatKey: string): void {
  listState.setState({ titleFocusKey: chatKey });
  setNewTitle(chatKey, null);
}
/** Keeps the title that the user is typing. The title is saved only when the user submits it. */
export const setNewTitle = (chatKey: string, title: string | null): void =>
  listState.setState(({ newTitles }) => ({ newTitles: new Map(newTitles).set(chatKey, title) }));
/** Closes the text field for a chat's title, without saving the title. */
export const stopRenaming = (chatKey: string): void =>
  listState.setState(({ newTitles }) => ({ newTitles: new Map([...newTitles].filter(([key]) => key !== chatKey)) }));

/**
 * Cancels the renaming of chats when the list disappears. Selected chats stay selected, because the user may only look
 * at a chat and then return to the list.
 */
export function leaveList(): void {
  listState.setState({ newTitles: new Map() });
  if (listState.getState().checkedKeys.length === 0) stopSelecting();
}

export const openChatMenu = (chatKey: string, anchor: HTMLButtonElement): void =>
  listState.setState({ menu: { chatKey, anchor } });
export const closeChatMenu = (): void => listState.setState({ menu: null });

export const openListDialog = (dialog: ListDialog): void => listState.setState({ dialog });
export const closeListDialog = (): void => listState.setState({ dialog: null });
