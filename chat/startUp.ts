// Brings the chats onto the page, and follows the address from then on.
import { useEffect, useState } from 'react';
import { toHttpError } from '~/foundation/http/httpError';
import { untilAnswered } from '~/foundation/http/untilAnswered';
import { onSearchChange } from '~/foundation/shell/address/address';
import { useWayOut } from '~/foundation/shell/address/wayOut';
import { fillComposer } from '~/messages/composer/composerDraft';
import { openChat, readChatAddress } from './chatAddress';
import { getFirstChats, getFolders } from './chatApi';
import { NEW_CHAT_ID } from './chatIds';
import { keyOfChat } from './chatKeys';
import { keepDrafts } from './drafts/keepDrafts';
import { takeWords } from './drafts/questionsUnderWay';
import { showList } from './list/loadChats';
import { startChats } from './list/receiveChats';
import { currentChat, followOpenedChat } from './openedChat';
import { loadConversation } from './sending/leftQuestions';

/** Loads the list, the folders and the chat that the address names. */
export async function loadChats(chatId = readChatAddress().chatId): Promise<void> {
  const isNamed = chatId > NEW_CHAT_ID;
  try {
    const [chats, folders] = await Promise.all([
      untilAnswered(() => getFirstChats(isNamed ? chatId : undefined)),
      untilAnswered(getFolders),
    ]);
    startChats({ chats, folders });
  } catch (failure) {
    // The named chat may be gone, or someone else's: then the others can still be shown.
    const { statusCode } = toHttpError(failure);
    if (!isNamed || statusCode === 401 || statusCode >= 500) throw failure;
    openChat({ chatId: NEW_CHAT_ID }, { inPlace: true });
    await loadChats(NEW_CHAT_ID);
    fillComposer(takeWords(keyOfChat(chatId)), currentChat().key);
  }
}

/** Whichever way led to the open chat: a press in the list, a link, or the browser's way back. */
function loadOpenedChat(): void {
  void loadConversation(currentChat().key);
}

/** False until the chats are there. */
export function useChatStartUp(): boolean {
  const leave = useWayOut();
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
    const stopFollowing = followOpenedChat();
    const stopLoading = onSearchChange(loadOpenedChat);
    loadOpenedChat();
    showList();
    return () => {
      stopFollowing();
      stopLoading();
    };
  }, [isReady]);

  return isReady;
}
