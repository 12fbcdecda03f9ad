// What the service has stored of a chat: for its first loading, and for what was written here and learns its id from it.

import { moveComposer } from '~/attachments/attachments';
import { sleep } from '~/foundation/format/sleep';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { editKeyOf } from '~/messages/composer/composerDraft';
import { findChat, updateChat } from '../chatStore';
import { noteAsked } from '../comingBack';
import { noteGone } from '../goneChats';
import { joinMessages } from '../questions/joinMessages';
import { LONGEST_LOOK_MS } from '../questions/questionStates';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import { lacksId } from '../questions/sameMessage';
import type { Chat, ServerMessage } from '../types';
import { getMessages } from './messageApi';

/** Shows what the service has stored, and hands it out. Rejects when the service can't be asked. */
export async function showStored(key: string): Promise<ServerMessage[]> {
  const before = findChat(key);
  if (!before) return [];
  const stored = await getMessages(before.id);
  joinStored(before, stored);
  return stored;
}

/** Adds what isn't here yet. `before` is the chat as it was when the service was asked. */
export function joinStored(before: Chat, stored: readonly ServerMessage[]): void {
  const { key } = before;
  updateChat(key, ({ id, messages }) => {
    // Cleared meanwhile, a chat has another id, and other messages.
    if (id !== before.id) return {};
    return {
      messages: joinMessages({ before: before.messages, shown: messages, stored, questions: questionsUnderWay(key) }),
    };
  });
  // The words of an edit go by the id of their message, also while another one is being edited.
  for (const message of findChat(key)?.messages ?? []) {
    moveComposer(editKeyOf({ id: message.id }), editKeyOf(message));
  }
}

/** Learns the ids that are missing. */
export async function learnMessageIds(key: string): Promise<void> {
  if (findChat(key)?.messages.some(lacksId)) await showStored(key);
}

const loads = new Map<string, Promise<void>>();

/** Loads a chat's messages once. What is written into the chat meanwhile stays, at its end. */
export async function loadMessages(key: string): Promise<void> {
  const chat = findChat(key);
  // What is there already answers nobody who asks only now.
  if (chat?.mayStoreDeletedUntil) await Promise.race([showDeleted(key).catch(() => {}), sleep(LONGEST_LOOK_MS)]);
  if (chat?.hasLoadedMessages !== false) return;
  const load = loads.get(key) ?? fetchMessages(key).finally(() => loads.delete(key));
  loads.set(key, load);
  await load;
}

/** The first look after that time is the last one. */
async function showDeleted(key: string): Promise<void> {
  const askedAt = Date.now();
  await showStored(key);
  updateChat(key, ({ mayStoreDeletedUntil: end = 0 }) => (askedAt > end ? { mayStoreDeletedUntil: undefined } : {}));
}

async function fetchMessages(key: string): Promise<void> {
  updateChat(key, { isLoadingMessages: true, loadFailure: undefined });
  noteAsked(key);
  try {
    await showStored(key);
    updateChat(key, { hasLoadedMessages: true });
  } catch (failure) {
    // Looking again costs nothing, so it is offered whatever the reason.
    const { statusCode, payload, isAnswered } = toHttpError(failure);
    if (statusCode === 404) noteGone(key);
    updateChat(key, { loadFailure: new HttpError(statusCode === 401 ? 401 : 500, payload, isAnswered) });
  } finally {
    updateChat(key, { isLoadingMessages: false });
  }
}
