// Brings the chats onto the page, and follows the address from then on.
import { useEffect, useState } from 'react';
import { toHttpError } from '~/foundation/http/httpError';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { onSearchChange } from '~/foundation/shell/address/address';
import { useErrorRedirect } from '~/foundation/shell/address/errorRedirect';
import { openChat, readChatAddress } from './chatAddress';
import { getFirstChats, getFolders } from './chatApi';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from './chatIds';
import { keyOfChat } from './chatKeys';
import { chatStore, chatWithId, findChat, withNewChat } from './chatStore';
import { readEntries } from './drafts/draftEntries';
import { moveDraftToChat } from './drafts/dropDrafts';
import { keepDrafts, moveOrphanedEdits, restoreDraft } from './drafts/keepDrafts';
import { removeGoneChats } from './goneChats';
import { loadShownList } from './list/loadChats';
import { initializeChats } from './list/receiveChats';
import { createNewChat } from './newChat';
import { currentChat, newChatOf, syncAddressWithChat } from './openedChat';
import { onReturnOrReconnect } from './refresh';
import { withConversationRefresh, withListRefresh } from './renewals';
import { getMessages, isChatGone } from './sending/messageApi';
import { loadConversation } from './sending/restoredQuestions';
import type { Chat } from './types';

/** What is written before the folders have come belongs to the folder, too. */
function getOrAddNewChat(folderId: number): Chat {
  const isKnown = chatStore.getState().newChats.has(folderId);
  if (!isKnown) chatStore.setState((state) => withNewChat(state, { ...createNewChat(), folderId }));
  return newChatOf(folderId);
}

/** Loads the list, the folders and the chat that the address names. */
export async function loadChats(chatId = readChatAddress().chatId): Promise<void> {
  const isNamed = chatId > NEW_CHAT_ID;
  const key = isNamed ? keyOfChat(chatId) : getOrAddNewChat(readChatAddress().folderId).key;
  void restoreDraft(key);
  const before = chatStore.getState().chats;
  try {
    const [chats, folders] = await Promise.all([
      retryWithBackoff(() => getFirstChats(isNamed ? chatId : undefined)),
      retryWithBackoff(getFolders),
    ]);
    initializeChats({ chats, folders, before });
  } catch (failure) {
    // The named chat may be gone, or someone else's: then the others can still be shown.
    const { statusCode } = toHttpError(failure);
    if (!isNamed || statusCode === 401 || statusCode >= 500) throw failure;
    openChat({ chatId: NEW_CHAT_ID }, { inPlace: true });
    await loadChats(NEW_CHAT_ID);
  }
  if (!findChat(key)) void moveOrphanedDraft(key, chatId);
  // Nobody opens the others any more, should they be gone.
  const others = readEntries().map(({ name, draft }) => draft.editedIn ?? Number(name));
  for (const id of others) if (id > NEW_CHAT_ID && !chatWithId(id)) void moveOrphanedDraft(keyOfChat(id), id);
}

const looksUnderWay = new Set<number>();

/** The chat or its folder is gone: what waits there goes on in the new chat. The page doesn't wait for that. */
async function moveOrphanedDraft(key: string, chatId: number): Promise<void> {
  const open = currentChat();
  const nextKey = (open.id === NEW_CHAT_ID ? open : newChatOf(ROOT_FOLDER_ID)).key;
  // Not every chat is on the first page: one that is still there keeps what waits in it until another brings it.
  const look = () => retryWithBackoff(() => getMessages(chatId));
  if (chatId > NEW_CHAT_ID) {
    if (looksUnderWay.has(chatId)) return;
    looksUnderWay.add(chatId);
    const isGone = await isChatGone(chatId, look);
    looksUnderWay.delete(chatId);
    if (!isGone) return;
  }
  await restoreDraft(key);
  await moveDraftToChat(key, nextKey);
  await moveOrphanedEdits(chatId, nextKey);
}

/** Whichever way led to the open chat: a press in the list, a link, or the browser's way back. */
export function loadOpenedChat(): void {
  const { key } = currentChat();
  void removeGoneChats(key);
  void loadConversation(key);
}

/** Until the returned function is called, whoever comes back to the page sees what has happened elsewhere. */
export const refreshChatsOnReturn = (): (() => void) =>
  onReturnOrReconnect(() => {
    withConversationRefresh(({ refreshConversation }) => refreshConversation(currentChat().key));
    withListRefresh(({ refreshList }) => refreshList());
  });

/** False until the chats are there. */
export function useChatStartUp(): boolean {
  const leave = useErrorRedirect();
  const [isReady, setIsReady] = useState(false);
  useEffect(keepDrafts, []);

  useEffect(() => {
    loadChats().then(
      () => setIsReady(true),
      (failure) => {
        console.error(failure);
        void leave(failure);
      },
    );
  }, [leave]);

  useEffect(() => {
    if (!isReady) return;
    const stopFollowing = syncAddressWithChat();
    const stopLoading = onSearchChange(loadOpenedChat);
    loadOpenedChat();
    const stopLooking = refreshChatsOnReturn();
    loadShownList();
    return () => {
      stopLooking();
      stopFollowing();
      stopLoading();
    };
  }, [isReady]);

  return isReady;
}
