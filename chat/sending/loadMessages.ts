import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { chatStore, updateChat } from '../chatStore';
import { getMessages } from './messageApi';
import { joinStored } from './messageIds';

const loads = new Map<number, Promise<void>>();

/** Loads a chat's messages once. What is written into the chat meanwhile stays, at its end. */
export function loadMessages(chatId: number): Promise<void> {
  const running = loads.get(chatId);
  if (running) return running;
  const chat = chatStore.getState().chats.get(chatId);
  if (!chat || chat.hasLoadedMessages) return Promise.resolve();
  const load = fetchMessages(chatId).finally(() => loads.delete(chatId));
  loads.set(chatId, load);
  return load;
}

async function fetchMessages(chatId: number): Promise<void> {
  const place = { id: chatId, folderId: 0 };
  updateChat(place, { isLoadingMessages: true, loadFailure: undefined });
  try {
    const stored = await getMessages(chatId);
    updateChat(place, ({ messages }) => ({ messages: joinStored(messages, stored), hasLoadedMessages: true }));
  } catch (failure) {
    toastFailure(failure);
    // Looking again costs nothing, so it is offered whatever the reason.
    const { statusCode, payload } = toHttpError(failure);
    updateChat(place, { loadFailure: new HttpError(statusCode === 401 ? 401 : 500, payload) });
  } finally {
    updateChat(place, { isLoadingMessages: false });
  }
}
