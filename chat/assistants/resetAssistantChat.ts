import { orFind } from '~/foundation/http/lookFor';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { addChat, chatStore, isBusy, removeChats, updateChat } from '../chatStore';
import { IDLE } from '../newChat';
import { requestFreshChat } from './assistantApi';
import { newestAssistants } from './assistantCreation';

/** Clears the chat of an assistant, which gets a new id by it. Until then the chat takes no message. */
export async function resetAssistantChat(id: number): Promise<void> {
  const chat = chatStore.getState().chats.get(id);
  if (!chat?.assistant || isBusy(chat) || chat.isSaving) return;
  const { assistant } = chat;
  updateChat(chat, { isSaving: true });
  try {
    const { chatContextId } = await orFind(requestFreshChat(assistant.id), async () => {
      const found = (await newestAssistants()).find((newest) => newest.id === assistant.id);
      return found?.chatContextId === id ? undefined : found;
    });
    const fresh = { id: chatContextId, messages: [], hasLoadedMessages: true, isSaving: false, send: IDLE };
    addChat({ ...chat, ...fresh, assistant: { ...assistant, chatContextId } });
    removeChats([id]);
  } catch (failure) {
    updateChat(chat, { isSaving: false });
    toastFailure(failure);
  }
}
