import { orFind } from '~/foundation/http/lookFor';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { fileChat, findChat, isBusy, updateChat } from '../chatStore';
import { IDLE } from '../newChat';
import { forgetQuestion } from '../questions/questionsUnderWay';
import { requestFreshChat } from './assistantApi';
import { newestAssistants } from './assistantCreation';

/** Clears the chat of an assistant, which gets a new id by it. Until then the chat takes no message. */
export async function resetAssistantChat(key: string): Promise<void> {
  const chat = findChat(key);
  if (!chat?.assistant || isBusy(chat) || chat.isSaving) return;
  const { id, assistant } = chat;
  updateChat(key, { isSaving: true });
  try {
    const { chatContextId } = await orFind(requestFreshChat(assistant.id), async () => {
      const found = (await newestAssistants()).find((newest) => newest.id === assistant.id);
      return found?.chatContextId === id ? undefined : found;
    });
    for (const message of chat.messages) forgetQuestion(key, message.id);
    const fresh = { id: chatContextId, messages: [], hasLoadedMessages: true, isSaving: false, send: IDLE };
    fileChat({ ...chat, ...fresh, assistant: { ...assistant, chatContextId } });
  } catch (failure) {
    updateChat(key, { isSaving: false });
    toastFailure(failure);
  }
}
