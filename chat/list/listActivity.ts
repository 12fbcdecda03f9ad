// What the user is doing with the list right now. Rows follow their own part of it.
import { create } from 'zustand';
import type { Folder } from '../types';

type ListDialog =
  | { kind: 'folder'; folder?: Folder }
  | { kind: 'deleteFolder'; folder: Folder }
  | { kind: 'deleteAssistants'; chatKeys: readonly string[] }
  | { kind: 'share'; title: string; link: string };

interface ListState {
  isSelecting: boolean;
  checkedKeys: readonly string[];
  /**
   * What is being typed as names, by the keys of the chats; null while a name is as it was. It outlasts rows that scroll out
   * of sight.
   */
  newTitles: ReadonlyMap<string, string | null>;
  /** The chat whose name has just been asked for: its field is still to take the focus. */
  titleFocusKey: string | null;
  menu: { chatKey: string; anchor: HTMLButtonElement } | null;
  dialog: ListDialog | null;
}

export const listState = create<ListState>(() => ({
  isSelecting: false,
  checkedKeys: [],
  newTitles: new Map(),
  titleFocusKey: null,
  menu: null,
  dialog: null,
}));

export const startSelecting = (): void => listState.setState({ isSelecting: true, checkedKeys: [] });
export const stopSelecting = (): void => listState.setState({ isSelecting: false, checkedKeys: [] });

export const toggleChecked = (key: string): void =>
  listState.setState(({ checkedKeys }) => ({
    checkedKeys: checkedKeys.includes(key) ? checkedKeys.filter((other) => other !== key) : [key, ...checkedKeys],
  }));

/** Checks all of them, or none when all are checked already. */
export const toggleAllChecked = (keys: readonly string[]): void =>
  listState.setState(({ checkedKeys }) => ({ checkedKeys: checkedKeys.length < keys.length ? keys : [] }));

export function startRenaming(chatKey: string): void {
  listState.setState({ titleFocusKey: chatKey });
  setNewTitle(chatKey, null);
}
export const setNewTitle = (chatKey: string, title: string | null): void =>
  listState.setState(({ newTitles }) => ({ newTitles: new Map(newTitles).set(chatKey, title) }));
export const stopRenaming = (chatKey: string): void =>
  listState.setState(({ newTitles }) => ({ newTitles: new Map([...newTitles].filter(([key]) => key !== chatKey)) }));

/** The list has gone out of sight. What is checked stays for whoever only looks into a chat. */
export function leaveList(): void {
  listState.setState({ newTitles: new Map() });
  if (listState.getState().checkedKeys.length === 0) stopSelecting();
}

export const openChatMenu = (chatKey: string, anchor: HTMLButtonElement): void =>
  listState.setState({ menu: { chatKey, anchor } });
export const closeChatMenu = (): void => listState.setState({ menu: null });

export const openListDialog = (dialog: ListDialog): void => listState.setState({ dialog });
export const closeListDialog = (): void => listState.setState({ dialog: null });
