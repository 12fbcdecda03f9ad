// Which chat the address means. The address follows its chat: a new one gets its id, others are moved or deleted.
import { currentSearch, onSearchChange } from '~/foundation/shell/address/address';
import { type ChatAddress, openChat, readChatAddress, useChatAddress } from './chatAddress';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from './chatIds';
import { type ChatsState, chatStore, chatWithId, findChat, isBusy } from './chatStore';
import type { Chat } from './types';

export function newChatOf(folderId: number, state = chatStore.getState()): Chat {
  const key = state.newChats.get(folderId) ?? state.newChats.get(ROOT_FOLDER_ID);
  const chat = key && findChat(key, state);
  if (!chat) throw new Error('The store has lost its new chat');
  return chat;
}

/** An id is enough to find a chat, wherever it has been moved since the address was written. */
const chatAt = ({ chatId, folderId }: ChatAddress, state: ChatsState): Chat =>
  chatWithId(chatId, state) ?? newChatOf(folderId, state);

export const currentChat = (): Chat => chatAt(readChatAddress(), chatStore.getState());

export function useCurrentChat(): Chat {
  const address = useChatAddress();
  return chatStore((state) => chatAt(address, state));
}

/** A tab beside the chats has a place of its own, which no chat can change. */
const isTab = ({ chatId }: ChatAddress) => chatId < NEW_CHAT_ID;

const isShown = (chat: Chat, { chatId, folderId }: ChatAddress) =>
  chat.id === chatId && chat.folderId === folderId && !chat.isBeingDeleted;

/** By the browser's entry, the chat that was begun there. The user may have gone on before that had an address. */
const begunIn = new Map<string | undefined, string>();

/** Keeps the address true for as long as the chats are on the page. Returns how to stop. */
export function syncAddressWithChat(): () => void {
  let search: string | undefined;
  let entry: string | undefined;
  let openedKey = '';

  function follow(): void {
    const isOther = search !== currentSearch();
    // Two new chats have the same address, but an entry each.
    const isArrival = isOther || entry !== window.history.state?.key;
    entry = window.history.state?.key;
    // The browser's way back changes the address before anybody is told, and may lead to what is gone. A new chat that is
    // still being made gives its place to the next one.
    if (isOther || findChat(openedKey)?.id === NEW_CHAT_ID) {
      search = currentSearch();
      openedKey = currentChat().key;
    }
    const address = readChatAddress();
    const opened = currentChat();
    // A list may have brought the chat before it was known to be the one that was begun here.
    if (!findChat(openedKey) && isShown(opened, address)) openedKey = opened.key;
    // An address that was just written has no entry yet.
    if (window.location.search === search) {
      const begun = isArrival && address.chatId === NEW_CHAT_ID && findChat(begunIn.get(entry) ?? '');
      if (begun && begun.id !== NEW_CHAT_ID && !begun.isBeingDeleted) openedKey = begun.key;
      else if (isBusy(opened)) begunIn.set(entry, opened.key);
      else if (begunIn.get(entry) === opened.key) begunIn.delete(entry);
    }
    if (isTab(address) || (opened.key === openedKey && isShown(opened, address))) return;
    const chat = findChat(openedKey);
    const isThere = chat && !chat.isBeingDeleted;
    openChat(isThere ? { chatId: chat.id, folderId: chat.folderId } : { chatId: NEW_CHAT_ID }, { inPlace: true });
  }

  follow();
  const stops = [chatStore.subscribe(follow), onSearchChange(follow)];
  return () => {
    for (const stop of stops) stop();
  };
}
