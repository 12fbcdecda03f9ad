import { toastFailure } from '~/foundation/ui/toasts';
import { addChat, chatStore, removeChats } from '../chatStore';
import { requestFreshChat } from './assistantApi';

/** Clears the chat of an assistant, which gets a new id by it. */
export async function resetAssistantChat(id: number): Promise<void> {
  const assistant = chatStore.getState().chats.get(id)?.assistant;
  if (!assistant) return;
  try {
    const { chatContextId } = await requestFreshChat(assistant.id);
    const latest = chatStore.getState().chats.get(id);
    if (!latest) return;
    addChat({ ...latest, id: chatContextId, assistant: { ...assistant, chatContextId }, messages: [] });
    removeChats([id]);
  } catch (failure) {
    toastFailure(failure);
  }
}
