// Loads the messages that the service has stored for a chat, and finds the service ids of messages from this page.

import { moveDraftWithAttachments } from '~/attachments/attachments';
import { sleep } from '~/foundation/format/sleep';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { editDraftKeyOf } from '~/messages/composer/composerDraft';
import { findChat, updateChat } from '../chatStore';
import { getMessages } from '../messageApi';
import { mergeMessages } from '../questions/mergeMessages';
import { MAX_CHECK_MS } from '../questions/questionStates';
import { questionsUnderWay, questionsUnderWayStore } from '../questions/questionsUnderWay';
import { isAwaitingServiceId, UNKNOWN_AFTER } from '../questions/sameMessage';
import { noteRequestTime } from '../refresh';
import type { Chat, ServerMessage } from '../types';
import { noteChatGone } from './goneChats';

/** Loads and shows the stored messages, and resolves with them. Rejects if the request fails. */
export async function fetchAndMergeMessages(key: string): Promise<ServerMessage[]> {
  const before = findChat(key);
  if (!before) return [];
  const stored = await getMessages(before.id);
  mergeStoredIntoChat(before, stored);
  return stored;
}

/** Adds the stored messages that the chat lacks. `before` is the chat as it was when the request was sent. */
export function mergeStoredIntoChat(before: Chat, stored: readonly ServerMessage[]): void {
  const { key } = before;
  updateChat(key, ({ id, messages, hasLoadedMessages }) => {
    // A chat that was cleared meanwhile has another id, and other messages.
    if (id !== before.id) return {};
    return {
      messages: mergeMessages({ before: before.messages, shown: messages, stored, questions: questionsUnderWay(key) }),
      // The messages may have failed to load earlier.
      ...(!hasLoadedMessages && { hasLoadedMessages: true, loadFailure: undefined }),
    };
  });
  // When the user edits a message, the draft is stored under the message's id. If the message now has an id from the
  // service, the draft moves to that id. Checks all messages, because an edit that is no longer open can have a draft.
  for (const message of findChat(key)?.messages ?? []) {
    moveDraftWithAttachments(editDraftKeyOf({ id: message.id }), editDraftKeyOf(message));
  }
  // Notifies the subscribers, because questions from before a reload continue only when the messages are loaded.
  if (!before.hasLoadedMessages) questionsUnderWayStore.setState({});
}

/** Loads the messages again if some of them have no service id yet. */
export async function fetchMissingMessageIds(key: string): Promise<void> {
  if (findChat(key)?.messages.some(isAwaitingServiceId)) await fetchAndMergeMessages(key);
}

const loads = new Map<string, Promise<HttpError | undefined>>();

/**
 * Loads a chat's messages, unless they are already loaded. Never rejects. If loading fails, resolves with the failure,
 * and the chat's `loadFailure` contains the error to show.
 */
export async function loadMessages(key: string): Promise<HttpError | undefined> {
  const chat = findChat(key);
  // Loads the messages again, because the service may have stored an answer to a question that was deleted here. That
  // answer must be in the chat before the next question is sent. Otherwise it could be taken for the answer to the next
  // question.
  if (chat?.mayStoreDeletedUntil)
    await Promise.race([recheckDeletedQuestion(key).catch(() => {}), sleep(MAX_CHECK_MS)]);
  if (findChat(key)?.hasLoadedMessages !== false) return undefined;
  const load = loads.get(key) ?? fetchMessages(key).finally(() => loads.delete(key));
  loads.set(key, load);
  return load;
}

/**
 * Loads the messages again, in case the service has stored a deleted question after all. The first check that begins
 * after `mayStoreDeletedUntil` is the last one, because the service won't store the question later.
 */
async function recheckDeletedQuestion(key: string): Promise<void> {
  const askedAt = Date.now();
  await fetchAndMergeMessages(key);
  updateChat(key, ({ mayStoreDeletedUntil: end = 0 }) => (askedAt > end ? { mayStoreDeletedUntil: undefined } : {}));
}

const countSentWithoutHistory = ({ messages }: Chat): number =>
  messages.filter(({ isAssistant, after }) => !isAssistant && after === UNKNOWN_AFTER).length;

async function fetchEarlierMessages(key: string): Promise<void> {
  const before = findChat(key);
  if (before?.hasLoadedMessages !== false) return;
  const stored = await getMessages(before.id);
  const chat = findChat(key);
  // If a later request has brought the messages, this response is stale, and may contain deleted ones.
  if (chat?.hasLoadedMessages !== false) return;
  // If the response took long, a question may have been sent without waiting for it. The response may lack this question,
  // and then an older question with the same text could be taken for it. So the messages are loaded again when the
  // service has surely stored the question.
  if (countSentWithoutHistory(chat) > countSentWithoutHistory(before)) {
    await sleep(MAX_CHECK_MS);
    return fetchEarlierMessages(key);
  }
  // Messages that are written meanwhile stay at the end of the chat.
  mergeStoredIntoChat(before, stored);
}

async function fetchMessages(key: string): Promise<HttpError | undefined> {
  const asked = findChat(key)?.id;
  // If an assistant's chat was cleared meanwhile, it has another id, and what was loaded no longer concerns it.
  const update = (changes: Partial<Chat>) => updateChat(key, ({ id }) => (id === asked ? changes : {}));
  update({ isLoadingMessages: true, loadFailure: undefined });
  noteRequestTime(key);
  try {
    await fetchEarlierMessages(key);
    return undefined;
  } catch (cause) {
    // The chat shows a "Repeat" button for errors with the status 500. Every failure gets this status, because loading
    // the messages again costs nothing. Only the status 401 stays, because the user must sign in first.
    const failure = toHttpError(cause);
    const { statusCode, payload, isAnswered } = failure;
    if (statusCode === 404) noteChatGone(key);
    const loadFailure = new HttpError(statusCode === 401 ? 401 : 500, payload, isAnswered);
    // A later request may have brought the messages meanwhile.
    if (!findChat(key)?.hasLoadedMessages) update({ loadFailure });
    return failure;
  } finally {
    update({ isLoadingMessages: false });
  }
}
