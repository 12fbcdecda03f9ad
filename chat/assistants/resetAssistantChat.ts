import { recoverLostResponse } from '~/foundation/http/lostResponse';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { findChat, isBusy, updateChat } from '../chatStore';
import { registerChat } from '../drafts/registerChat';
import { INITIAL_CHAT_STATE } from '../newChat';
import { questionsUnderWayStore } from '../questions/questionsUnderWay';
import { requestFreshChat } from './assistantApi';
import { fetchNewestAssistants } from './assistantCreation';

/** Clears the chat of an assistant. The service gives the chat a new id, and until then the chat takes no messages. */
export async function resetAssistantChat(key: string): Promise<void> {
  const chat = findChat(key);
  if (!chat?.assistant || isBusy(chat) || chat.isSaving) return;
  const { id, assistant } = chat;
  updateChat(key, { isSaving: true });
  try {
    const { chatContextId } = await recoverLostResponse(requestFreshChat(assistant.id), async () => {
      const found = (await fetchNewestAssistants()).find((newest) => newest.id === assistant.id);
      return found?.chatContextId === id ? undefined : found;
    });
    // Also forgets the questions from before a reload, which aren't among the messages until these are loaded.
    questionsUnderWayStore.setState({ [key]: [] });
    const fresh = { ...INITIAL_CHAT_STATE, id: chatContextId, messages: [], hasLoadedMessages: true };
    registerChat({ ...chat, ...fresh, loadFailure: undefined, assistant: { ...assistant, chatContextId } });
  } catch (failure) {
    updateChat(key, { isSaving: false });
    toastFailure(failure);
  }
}
