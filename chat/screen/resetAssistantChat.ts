import { httpClient } from '~/foundation/http/httpClient';
import { toastFailure } from '~/foundation/ui/toasts';
import { openChat } from '../chatAddress';
import { addChat, currentChat, removeChats } from '../chatStore';

const requestFreshChat = (assistantId: number) =>
  httpClient.postData<{ chatContextId: number }>('/assistant/reset', { assistantId });

/** An assistant forgets a conversation by getting a chat of a new id. */
export async function resetAssistantChat(): Promise<void> {
  const { id, assistant } = currentChat();
  if (!assistant) return;
  try {
    const { chatContextId } = await requestFreshChat(assistant.id);
    const latest = currentChat();
    if (latest.id !== id) return;
    addChat({ ...latest, id: chatContextId, assistant: { ...assistant, chatContextId }, messages: [] });
    openChat({ chatId: chatContextId, folderId: latest.folderId }, { inPlace: true });
    removeChats([id]);
  } catch (failure) {
    toastFailure(failure);
  }
}
