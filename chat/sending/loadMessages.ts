import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { findChat, updateChat } from '../chatStore';
import { showStored } from './storedMessages';

const loads = new Map<string, Promise<void>>();

/** Loads a chat's messages once. What is written into the chat meanwhile stays, at its end. */
export function loadMessages(key: string): Promise<void> {
  const running = loads.get(key);
  if (running) return running;
  if (findChat(key)?.hasLoadedMessages !== false) return Promise.resolve();
  const load = fetchMessages(key).finally(() => loads.delete(key));
  loads.set(key, load);
  return load;
}

async function fetchMessages(key: string): Promise<void> {
  updateChat(key, { isLoadingMessages: true, loadFailure: undefined });
  try {
    await showStored(key);
    updateChat(key, { hasLoadedMessages: true });
  } catch (failure) {
    // Looking again costs nothing, so it is offered whatever the reason.
    const { statusCode, payload, isAnswered } = toHttpError(failure);
    updateChat(key, { loadFailure: new HttpError(statusCode === 401 ? 401 : 500, payload, isAnswered) });
  } finally {
    updateChat(key, { isLoadingMessages: false });
  }
}
