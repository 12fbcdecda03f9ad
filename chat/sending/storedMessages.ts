// What the service has stored of a chat: for its first loading, and for what was written here and learns its id from it.

import { moveDraftWithAttachments } from '~/attachments/attachments';
import { sleep } from '~/foundation/format/sleep';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { editDraftKeyOf } from '~/messages/composer/composerDraft';
import { findChat, updateChat } from '../chatStore';
import { noteChatGone } from '../goneChats';
import { mergeMessages } from '../questions/mergeMessages';
import { MAX_REQUEST_MS } from '../questions/questionStates';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import { isAwaitingServiceId } from '../questions/sameMessage';
import { noteRequestTime } from '../refresh';
import type { Chat, ServerMessage } from '../types';
import { getMessages } from './messageApi';

/** Shows what the service has stored, and hands it out. Rejects when the service can't be asked. */
export async function fetchAndMergeMessages(key: string): Promise<ServerMessage[]> {
  const before = findChat(key);
  if (!before) return [];
  const stored = await getMessages(before.id);
  mergeStoredIntoChat(before, stored);
  return stored;
}

/** Adds what isn't here yet. `before` is the chat as it was when the service was asked. */
export function mergeStoredIntoChat(before: Chat, stored: readonly ServerMessage[]): void {
  const { key } = before;
  updateChat(key, ({ id, messages }) => {
    // Cleared meanwhile, a chat has another id, and other messages.
    if (id !== before.id) return {};
    return {
      messages: mergeMessages({ before: before.messages, shown: messages, stored, questions: questionsUnderWay(key) }),
    };
  });
  // The words of an edit go by the id of their message, also while another one is being edited.
  for (const message of findChat(key)?.messages ?? []) {
    moveDraftWithAttachments(editDraftKeyOf({ id: message.id }), editDraftKeyOf(message));
  }
}

/** Learns the ids that are missing. */
export async function fetchMissingMessageIds(key: string): Promise<void> {
  if (findChat(key)?.messages.some(isAwaitingServiceId)) await fetchAndMergeMessages(key);
}

const loads = new Map<string, Promise<void>>();

/** Loads a chat's messages once. What is written into the chat meanwhile stays, at its end. */
export async function loadMessages(key: string): Promise<void> {
  const chat = findChat(key);
  // What is there already answers nobody who asks only now.
  if (chat?.mayStoreDeletedUntil)
    await Promise.race([recheckDeletedQuestion(key).catch(() => {}), sleep(MAX_REQUEST_MS)]);
  if (chat?.hasLoadedMessages !== false) return;
  const load = loads.get(key) ?? fetchMessages(key).finally(() => loads.delete(key));
  loads.set(key, load);
  await load;
}

/** The first look after that time is the last one. */
async function recheckDeletedQuestion(key: string): Promise<void> {
  const askedAt = Date.now();
  await fetchAndMergeMessages(key);
  updateChat(key, ({ mayStoreDeletedUntil: end = 0 }) => (askedAt > end ? { mayStoreDeletedUntil: undefined } : {}));
}

async function fetchMessages(key: string): Promise<void> {
  updateChat(key, { isLoadingMessages: true, loadFailure: undefined });
  noteRequestTime(key);
  try {
    await fetchAndMergeMessages(key);
    updateChat(key, { hasLoadedMessages: true });
  } catch (failure) {
    // Looking again costs nothing, so it is offered whatever the reason.
    const { statusCode, payload, isAnswered } = toHttpError(failure);
    if (statusCode === 404) noteChatGone(key);
    updateChat(key, { loadFailure: new HttpError(statusCode === 401 ? 401 : 500, payload, isAnswered) });
  } finally {
    updateChat(key, { isLoadingMessages: false });
  }
}
