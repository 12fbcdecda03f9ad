// A message that is written on this page learns its service id afterwards, from the list of what the service has stored.
import { editKeyOf, moveDraft, readDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { findChat, updateChat } from '../chatStore';
import { changeQuestion, findOpen, isHeldBack } from '../drafts/questionsUnderWay';
import { bare, normalizeMessage } from '../normalize';
import type { ServerMessage } from '../types';
import { placeStored } from './lateAnswers';
import { getMessages } from './messageApi';

/** The service may have it all the same. */
const isUnknown = ({ messageId, isLocal }: ChatMessage): boolean => messageId === undefined && !isLocal;

const wordsOf = ({ begun, text }: ChatMessage): string => bare(begun ?? text);

/**
 * Gives the messages the ids of what the service has stored of them: by the surest sign first, and of those that look the
 * same to the first the first. What the service doesn't have, such as a question that it refused, gets none.
 */
export function learnIds(key: string, messages: readonly ChatMessage[], stored: readonly ServerMessage[]) {
  const learnt = [...messages];
  const known = new Set(messages.map(({ messageId }) => messageId));
  // Where the history could not be loaded, only its end can have been asked here, and nothing that was refused.
  const mayBeThere = ({ id, isAssistant, isEditing }: ChatMessage) =>
    !isAssistant && (isEditing || !isHeldBack(key, id));
  const asked = findChat(key)?.hasLoadedMessages === false ? messages.filter(mayBeThere) : stored;
  const free = new Set(stored.slice(-2 * asked.length || stored.length).filter(({ id }) => !known.has(id)));

  const learnBy = (isSame: (message: ChatMessage, other: ServerMessage, place: number) => boolean) => {
    for (const [place, message] of learnt.entries()) {
      if (!isUnknown(message)) continue;
      const { isAssistant } = message;
      const questionId = (isAssistant && learnt[place - 1]?.messageId) || 0;
      const isLikely = ({ id, type }: ServerMessage) => (type === 'assistant') === isAssistant && id > questionId;
      const found = [...free].find((other) => isLikely(other) && isSame(message, other, place));
      if (!found) continue;
      learnt[place] = { ...message, messageId: found.id };
      free.delete(found);
    }
  };

  // A document's words follow the question's own here, and may not there.
  const hasSameWords = (message: ChatMessage, { text }: ServerMessage) =>
    [wordsOf(message), bare(findOpen(key, message.id)?.text ?? message.text)].includes(bare(text));
  const isAlike = (message: ChatMessage, other: ServerMessage) =>
    hasSameWords(message, other) && Boolean(message.images) === Boolean(normalizeMessage(other).images);
  // Of several questions in the same words one may be about a photo, and one may have been lost or refused.
  learnBy((message, other, place) => learnt[place + 1]?.isAssistant === true && isAlike(message, other));
  learnBy((message, other) => findOpen(key, message.id) !== undefined && isAlike(message, other));
  learnBy(hasSameWords);
  // An answer may have broken off here, or be stored in other words.
  learnBy((message, other) => {
    const begun = wordsOf(message);
    return message.isAssistant && begun !== '' && bare(other.text).startsWith(begun);
  });
  learnBy(({ isAssistant, begun }, other, place) => {
    const side = isAssistant ? -1 : 1;
    const [pair, besideId = Number.NaN] = [learnt[place + side], stored[stored.indexOf(other) + side]?.id];
    const isPart = bare(begun ?? other.text).startsWith(bare(other.text));
    return isPart && pair?.isAssistant !== isAssistant && pair?.messageId === besideId;
  });
  return learnt;
}

/** Shows what the service has stored, and hands it out. Rejects when the service can't be asked. */
export async function showStored(key: string, isJoined = (_known: ChatMessage[]) => true): Promise<ServerMessage[]> {
  const asked = findChat(key);
  const stored = asked ? await getMessages(asked.id) : [];
  updateChat(key, ({ id, messages }) => {
    // Cleared meanwhile, a chat has another id, and other messages.
    if (id !== asked?.id) return {};
    // What was deleted meanwhile stays away, also where its id wasn't known yet.
    const present = new Set(messages.map(({ id }) => id));
    const gone = asked.messages.filter(({ id }) => !present.has(id));
    const learnt = learnIds(key, [...gone, ...messages], stored);
    const known = learnt.slice(gone.length);
    if (!isJoined(known)) return { messages: known };
    const ids = new Set(learnt.map(({ messageId }) => messageId));
    const missing = stored.filter(({ id }) => !ids.has(id)).map(normalizeMessage);
    return { messages: placeStored(key, known, missing) };
  });
  rememberOthers(key);
  // The words of an edit go by the id of their message, also while another one is being edited.
  for (const message of findChat(key)?.messages ?? []) {
    const before = editKeyOf({ id: message.id });
    if (readDraft(before)) moveDraft(before, editKeyOf(message));
  }
  return stored;
}

/** The next page doesn't know which of these answers had found their questions here. */
function rememberOthers(key: string): void {
  const messages = findChat(key)?.messages ?? [];
  const others = messages.flatMap(({ isAssistant, messageId }, place) => {
    const above = messages[place - 1];
    const isCertain = isAssistant && above?.isAssistant === false && !findOpen(key, above.id);
    return (isCertain && messageId) || [];
  });
  for (const { id, messageId } of messages) {
    const question = findOpen(key, id);
    const { others: known = [] } = question ?? {};
    const later = others.filter((other) => messageId !== undefined && other > messageId && !known.includes(other));
    if (question && later.length > 0) changeQuestion(key, id, { others: [...known, ...later] });
  }
}

/**
 * For a chat that has been answered: shows also what was asked there on another device, but not what stands here in other
 * words. With any message that isn't known there, another may be the same.
 */
export const showOthers = (key: string): Promise<ServerMessage[]> => showStored(key, (known) => !known.some(isUnknown));

/** Learns the ids that are missing. */
export async function learnMessageIds(key: string): Promise<void> {
  if (findChat(key)?.messages.some(isUnknown)) await showOthers(key);
}
