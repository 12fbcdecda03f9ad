// A message that is written on this page learns its service id afterwards, from the list of what the service has stored.
import { editKeyOf, moveDraft, readDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { findChat, updateChat } from '../chatStore';
import { normalizeMessage } from '../normalize';
import type { ServerMessage } from '../types';
import { placeStored } from './lateAnswers';
import { getMessages } from './messageApi';
import { isSameQuestion, lacksId, learnIds } from './sameMessage';

/** Where the history could not be loaded, only its end can have been asked here, from the first question in the same words on. */
function endOf(stored: readonly ChatMessage[], messages: readonly ChatMessage[]): ChatMessage[] {
  const asked = messages.filter(({ isAssistant, after }) => !isAssistant && after !== undefined);
  const end = stored.slice(-2 * asked.length);
  const isAsked = (other: ChatMessage) => !other.isAssistant && asked.some((own) => isSameQuestion(own, other));
  const first = end.findIndex(isAsked);
  return first < 0 ? [] : end.slice(first);
}

/** Shows what the service has stored, and hands it out. Rejects when the service can't be asked. */
export async function showStored(key: string): Promise<ServerMessage[]> {
  const before = findChat(key);
  const stored = before ? await getMessages(before.id) : [];
  updateChat(key, ({ id, messages, hasLoadedMessages }) => {
    // Cleared meanwhile, a chat has another id, and other messages.
    if (id !== before?.id) return {};
    // What was deleted meanwhile stays away, also where its id wasn't known yet.
    const present = new Set(messages.map(({ id }) => id));
    const gone = before.messages.filter(({ id }) => !present.has(id));
    const here = new Map(messages.map((message) => [message.messageId, message]));
    const all = stored.map((message) => here.get(message.id) ?? normalizeMessage(message));
    const learnt = learnIds([...gone, ...messages], hasLoadedMessages ? all : endOf(all, messages));
    const ids = new Set(learnt.map(({ messageId }) => messageId));
    // What is stored by now, and isn't the same, never will be.
    const after = hasLoadedMessages ? undefined : all.at(-1)?.messageId;
    const known = learnt
      .filter(({ id }) => present.has(id))
      .map((message) => (after !== undefined && lacksId(message) ? { ...message, after } : message));
    const missing = all.filter(({ messageId }) => !ids.has(messageId));
    return { messages: placeStored(key, [...known, ...missing]) };
  });
  // The words of an edit go by the id of their message, also while another one is being edited.
  for (const message of findChat(key)?.messages ?? []) {
    const before = editKeyOf({ id: message.id });
    if (readDraft(before)) moveDraft(before, editKeyOf(message));
  }
  return stored;
}

/** Learns the ids that are missing. */
export async function learnMessageIds(key: string): Promise<void> {
  if (findChat(key)?.messages.some(lacksId)) await showStored(key);
}
