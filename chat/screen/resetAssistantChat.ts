/*
 * Replaces an assistant's chat with an empty one under the id that the service returns. The old
 * chat is removed only after the new one is added, so a failed request leaves the conversation in
 * place.
 */
import { httpClient } from '~/foundation/http/httpClient';
import { toastFailure } from '~/foundation/ui/toasts';
import { addChat, chatStore, removeChats } from '../chatStore';

const requestFreshChat = (assistantId: number) =>
  httpClient.postData<{ chatContextId: number }>('/assistant/reset', { assistantId });

/** An assistant forgets a conversation by getting a chat of a new id. */
export async function resetAssistantChat(id: number): Promise<void> {
  const assistant = chatStore.getState().chats.get(id)?.assistant;
  if (!assistant) return;
  try {
    const { chatContextId } = await requestFreshChat(assistant.id);
    // Read again after the request, because the chat may have changed or gone meanwhile.
    const latest = chatStore.getState().chats.get(id);
    if (!latest) return;
    addChat({ ...latest, id: chatContextId, assistant: { ...assistant, chatContextId }, messages: [] });
    removeChats([id]);
  } catch (failure) {
    toastFailure(failure);
  }
}
