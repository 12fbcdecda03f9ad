// Loads the chats when the page starts, and keeps the chats and the address up to date from then on.
import { useEffect, useLayoutEffect, useState } from 'react';
import { CHAT_ID_PARAM } from '~/foundation/config/queryKeys';
import { type HttpError, isTransient, toHttpError } from '~/foundation/http/httpError';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { currentSearch, onSearchChange } from '~/foundation/shell/address/address';
import { useErrorRedirect } from '~/foundation/shell/address/errorRedirect';
import { type ChatAddress, openChat, readChatAddress } from '../chatAddress';
import { getChatCategory, getFirstChats, getFolders } from '../chatApi';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from '../chatIds';
import { keyOfChat } from '../chatKeys';
import { chatStore, chatWithId, findChat, withNewChat } from '../chatStore';
import { findUnloadedChatsWithDrafts } from '../drafts/draftEntries';
import { moveDraftToChat } from '../drafts/dropDrafts';
import { keepDrafts, moveOrphanedEdits, restoreDraft } from '../drafts/keepDrafts';
import { withListRefresh } from '../list/listRefreshCode';
import { loadShownList } from '../list/loadChats';
import { initializeChats, receiveChat, takeChatsSnapshot } from '../list/receiveChats';
import { getMessages, isChatGone } from '../messageApi';
import { createNewChat } from '../newChat';
import { currentChat, isChatMissing, newChatOf, syncAddressWithChat } from '../openedChat';
import { onReturnOrReconnect } from '../refresh';
import { withConversationRefresh } from '../sending/conversationRefreshCode';
import { removeGoneChats } from '../sending/goneChats';
import { loadConversation } from '../sending/restoredQuestions';
import type { Chat } from '../types';

/**
 * Returns the empty new chat of a folder. Creates this chat if the folders haven't loaded yet, so that the user's text
 * belongs to the right folder.
 */
function getOrAddNewChat(folderId: number): Chat {
  const isKnown = chatStore.getState().newChats.has(folderId);
  if (!isKnown) chatStore.setState((state) => withNewChat(state, { ...createNewChat(), folderId }));
  return newChatOf(folderId);
}

/** Returns whether the address has "chat_id=0", and not only no id. `earlyRequestsScript` has the same rule. */
const isNewChatInAddress = (): boolean =>
  readChatAddress().chatId === NEW_CHAT_ID && new URLSearchParams(currentSearch()).has(CHAT_ID_PARAM);

/** Loads the list of chats, the folders and the chat that the address names. */
export async function loadChats(chatId = readChatAddress().chatId): Promise<void> {
  const isNamed = chatId > NEW_CHAT_ID;
  const key = isNamed ? keyOfChat(chatId) : getOrAddNewChat(readChatAddress().folderId).key;
  void restoreDraft(key);
  const before = chatStore.getState().chats;
  try {
    const [chats, folders] = await Promise.all([
      retryWithBackoff(() => getFirstChats(isNamed || isNewChatInAddress() ? chatId : undefined)),
      retryWithBackoff(getFolders),
    ]);
    initializeChats({ chats, folders, before });
    // The service may return the list without the chat that the address names. If the user has pressed the browser's
    // Back button meanwhile, the address names another chat, which `loadWhatAddressNames` loads.
    const { folderId, ...opened } = readChatAddress();
    if (isNamed && opened.chatId === chatId && !findChat(key))
      openChat({ chatId: NEW_CHAT_ID, folderId }, { inPlace: true });
  } catch (failure) {
    // The chat that the address names may have been deleted, or belong to another user. Then a new chat opens instead,
    // and the list shows the user's other chats.
    const { statusCode } = toHttpError(failure);
    if (!isNamed || statusCode === 401 || statusCode >= 500) throw failure;
    openChat({ chatId: NEW_CHAT_ID }, { inPlace: true });
    await loadChats(NEW_CHAT_ID);
  }
  if (!findChat(key)) void moveOrphanedDraft(key, chatId);
  // Other chats with drafts may have been deleted, too. If so, their drafts move to the new chat, because nobody can
  // open a deleted chat.
  void moveOrphanedDrafts(findUnloadedChatsWithDrafts());
}

/** Checks one chat after another, because many requests at once would delay the first answer. */
async function moveOrphanedDrafts(chatIds: readonly number[]): Promise<void> {
  for (const id of chatIds) if (!chatWithId(id)) await moveOrphanedDraft(keyOfChat(id), id);
}

const runningChecks = new Set<number>();

/**
 * Moves the draft of a chat to the new chat if the chat was deleted, alone or with its folder. The page doesn't wait
 * for this.
 */
async function moveOrphanedDraft(key: string, chatId: number): Promise<void> {
  const open = currentChat();
  const nextKey = (open.id === NEW_CHAT_ID ? open : newChatOf(ROOT_FOLDER_ID)).key;
  // The first page of the list doesn't contain all chats, so the service is asked whether this chat still exists. If it
  // does, its draft stays until the chat is loaded. The messages are only requested after a 404, as a second check.
  const look = () => retryWithBackoff<unknown>(() => getChatCategory(chatId));
  const lookAgain = () => retryWithBackoff(() => getMessages(chatId));
  if (chatId > NEW_CHAT_ID) {
    if (runningChecks.has(chatId)) return;
    runningChecks.add(chatId);
    const isGone = (await isChatGone(chatId, look)) && (await isChatGone(chatId, lookAgain));
    runningChecks.delete(chatId);
    if (!isGone) return;
  }
  await restoreDraft(key);
  await moveDraftToChat(key, nextKey);
  await moveOrphanedEdits(chatId, nextKey);
}

const loadingChats = new Set<number>();

/**
 * Loads the chat that the address names, because the page has only the first pages of the list. Opens the new chat if
 * the service doesn't have that chat.
 */
async function loadNamedChat({ chatId, folderId }: ChatAddress): Promise<void> {
  if (loadingChats.has(chatId)) return;
  loadingChats.add(chatId);
  const asked = takeChatsSnapshot();
  const isOpen = () => readChatAddress().chatId === chatId;
  const isWorthWaiting = (failure: HttpError) => isOpen() && (isTransient(failure) || failure.statusCode >= 500);
  const chats = await retryWithBackoff(() => getFirstChats(chatId), isWorthWaiting, Number.POSITIVE_INFINITY).catch(
    () => [],
  );
  const found = chats.find(({ id }) => id === chatId);
  if (found) receiveChat(found, asked);
  // The service may return the chats of assistants only in their own list.
  else await loadShownList();
  loadingChats.delete(chatId);
  if (!isOpen()) return;
  if (chatWithId(chatId)) loadWhatAddressNames();
  else openChat({ chatId: NEW_CHAT_ID, folderId }, { inPlace: true });
}

/**
 * Loads the shown list and the open chat with its messages, whether the user came by the list, by a link or by the
 * browser's Back button.
 */
export function loadWhatAddressNames(): void {
  void loadShownList();
  const address = readChatAddress();
  if (isChatMissing(address)) {
    void loadNamedChat(address);
    return;
  }
  const { key } = currentChat();
  void removeGoneChats(key);
  void loadConversation(key);
}

/**
 * Refreshes the open chat and the chat list when the user returns to the page or the connection is back. Returns a
 * function that stops this.
 */
export const refreshChatsOnReturn = (): (() => void) =>
  onReturnOrReconnect(() => {
    withConversationRefresh(({ refreshConversation }) => refreshConversation(currentChat().key));
    withListRefresh(({ refreshList }) => refreshList());
  });

/** Loads the chats when the page opens, and keeps them up to date. Returns false until the chats are loaded. */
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

  // Before the browser draws the page, because a list that isn't being loaded would look as if it couldn't be loaded.
  useLayoutEffect(() => {
    if (!isReady) return;
    const stopFollowing = syncAddressWithChat();
    const stopLoading = onSearchChange(loadWhatAddressNames);
    loadWhatAddressNames();
    const stopLooking = refreshChatsOnReturn();
    return () => {
      stopLooking();
      stopFollowing();
      stopLoading();
    };
  }, [isReady]);

  return isReady;
}
