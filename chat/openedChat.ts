// Finds the chat that the address names, and updates the address when that chat gets its id, is moved or is deleted.
import { currentSearch, onSearchChange } from '~/foundation/shell/address/address';
import { type ChatAddress, openChat, readChatAddress, useChatAddress } from './chatAddress';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from './chatIds';
import { keyOfChat } from './chatKeys';
import { type ChatsState, chatStore, chatWithId, findChat, isBusy } from './chatStore';
import type { Chat } from './types';

/**
 * Returns the folder's new chat, in which the user asks the first question. The service hasn't given this chat an id
 * yet. If the folder has no new chat, returns the new chat outside of folders.
 */
export function newChatOf(folderId: number, state = chatStore.getState()): Chat {
  const key = state.newChats.get(folderId) ?? state.newChats.get(ROOT_FOLDER_ID);
  const chat = key && findChat(key, state);
  if (!chat) throw new Error('The store has lost its new chat');
  return chat;
}

/** Finds a chat by its id alone, because an old address may name the folder from which the chat was moved. */
const chatAt = ({ chatId, folderId }: ChatAddress, state: ChatsState): Chat =>
  chatWithId(chatId, state) ?? newChatOf(folderId, state);

/**
 * Returns the chat that the address names. If there is no such chat, returns the new chat of the folder that the
 * address names, or else the new chat outside of folders.
 */
export const currentChat = (): Chat => chatAt(readChatAddress(), chatStore.getState());

/**
 * Returns the chat that the address names. If there is no such chat, returns the new chat of the folder that the
 * address names, or else the new chat outside of folders.
 */
export function useCurrentChat(): Chat {
  const address = useChatAddress();
  return chatStore((state) => chatAt(address, state));
}

/**
 * Returns whether the address names a chat that the page hasn't loaded. After a reload, the browser's Back button can
 * lead to such a chat.
 */
export const isChatMissing = ({ chatId }: ChatAddress): boolean => chatId > NEW_CHAT_ID && !chatWithId(chatId);

/** Returns whether the address names a tab such as the studio. Such an address isn't updated when a chat changes. */
const isTab = ({ chatId }: ChatAddress) => chatId < NEW_CHAT_ID;

const isShown = (chat: Chat, { chatId, folderId }: ChatAddress) =>
  chat.id === chatId && chat.folderId === folderId && !chat.isBeingDeleted;

/**
 * The key of the chat that the user began at each entry of the browser's history. The user may have left the chat
 * before its id was in the address. The browser's Back button still leads to the chat then.
 */
const begunIn = new Map<string | undefined, string>();

/**
 * Updates the page's address when the opened chat gets its id, is moved or is deleted. Returns a function that stops
 * this.
 */
export function syncAddressWithChat(): () => void {
  let search: string | undefined;
  let entry: string | undefined;
  let openedKey = '';
  /** The address names a chat that the page is still loading. See `loadWhatAddressNames`. */
  let isAwaited = false;

  function follow(): void {
    const isOther = search !== currentSearch();
    // Two new chats have the same address, but different history entries.
    const isArrival = isOther || entry !== window.history.state?.key;
    entry = window.history.state?.key;
    const address = readChatAddress();
    const opened = currentChat();
    // Finds out which chat is open now. Two new chats have the same URL, so the user may have gone from one to the
    // other although the URL hasn't changed. The URL is read here, too, because the browser's Back button changes it
    // before `onSearchChange` reports the change. Otherwise the chat that the user has just left would be opened again.
    if (isOther || findChat(openedKey)?.id === NEW_CHAT_ID) {
      isAwaited = isChatMissing(address);
      search = currentSearch();
      openedKey = isAwaited ? keyOfChat(address.chatId) : opened.key;
    }
    isAwaited &&= isChatMissing(address);
    if (isAwaited) return;
    // The chat list can load a new chat before the response to its creation arrives. Then the store has this chat
    // under two keys, until the response removes one of them. If the removed one was open, the other one is open now.
    if (!findChat(openedKey) && isShown(opened, address)) openedKey = opened.key;
    // Remembers the chat that was begun at this history entry, or returns to it after the Back button. Waits until the
    // browser shows the new query, because until then the history entry is still the previous one.
    if (window.location.search === search) {
      const begun = isArrival && address.chatId === NEW_CHAT_ID && findChat(begunIn.get(entry) ?? '');
      if (begun && begun.id !== NEW_CHAT_ID && !begun.isBeingDeleted) openedKey = begun.key;
      else if (isBusy(opened)) begunIn.set(entry, opened.key);
      else if (begunIn.get(entry) === opened.key) begunIn.delete(entry);
    }
    if (isTab(address) || (opened.key === openedKey && isShown(opened, address))) return;
    // The address must change, for example because the browser's Back button has led to a chat that was deleted. Then
    // the new chat of the same folder opens.
    const chat = findChat(openedKey);
    const { id, folderId } = chat && !chat.isBeingDeleted ? chat : newChatOf(address.folderId);
    openChat({ chatId: id, folderId }, { inPlace: true });
  }

  follow();
  const stops = [chatStore.subscribe(follow), onSearchChange(follow)];
  return () => {
    for (const stop of stops) stop();
  };
}
