// A message that is written on this page learns its service id afterwards, from the list of what the service has stored.

import { editKeyOf, moveDraft, readDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { findChat, updateChat } from '../chatStore';
import { openQuestionsOf } from '../drafts/questionsUnderWay';
import { normalizeMessage } from '../normalize';
import type { ServerMessage } from '../types';
import { placeLateAnswers } from './lateAnswers';
import { getMessages } from './messageApi';

/** The service may have it all the same. */
const isUnknown = ({ messageId, isLocal }: ChatMessage): boolean => messageId === undefined && !isLocal;

/** Spaces and line breaks may have changed on the way. */
export const bare = (text: string): string => text.replace(/\s+/g, '');

/** Whether it may be the whole of what has come. */
function isWholeOf(message: ChatMessage, stored: ServerMessage): boolean {
  const begun = bare(message.begun ?? message.text);
  if (!message.isAssistant) return stored.type === 'user' && bare(stored.text) === begun;
  return stored.type === 'assistant' && begun !== '' && bare(stored.text).startsWith(begun);
}

/** An answer may have been stored in other words than it was streamed in, a question may not. */
function likeness(message: ChatMessage, stored: ServerMessage): number {
  if (message.isAssistant !== (stored.type === 'assistant')) return 0;
  // Of two in the same words one may be about a photo.
  const isAlike = Boolean(message.images) === Boolean(stored.file || stored.files?.length);
  if (bare(message.text) === bare(stored.text)) return isAlike ? 4 : 3;
  return message.isAssistant && (message.begun === undefined || isWholeOf(message, stored)) ? 1 : 0;
}

/** Service ids by the client's. Messages that the service doesn't have, such as a question that it refused, get none. */
export function alignMessageIds(
  messages: readonly ChatMessage[],
  stored: readonly ServerMessage[],
): Map<string, number> {
  const ids = new Map<string, number>();
  const places = new Map(stored.map(({ id }, index) => [id, index]));
  const taken = new Set(messages.map(({ messageId }) => messageId));
  let unknown: ChatMessage[] = [];
  let start = 0;

  const take = (id: string, messageId: number) => {
    ids.set(id, messageId);
    taken.add(messageId);
  };
  const alignUntil = (end: number) => {
    // An answer that came late stands here below its question, there after the next one.
    const free = stored.slice(start, end).filter(({ id }) => !taken.has(id));
    for (const pair of alignRun(unknown, free)) take(...pair);
    unknown = [];
  };

  for (const message of messages) {
    const place = message.messageId === undefined ? undefined : places.get(message.messageId);
    if (place !== undefined) {
      alignUntil(place);
      start = place + 1;
    } else if (isUnknown(message)) {
      unknown.push(message);
    }
  }
  alignUntil(stored.length);
  // What was stored in another order, as a late answer or a question about a photo, is known by its words alone.
  for (const message of messages) {
    if (!isUnknown(message) || ids.has(message.id)) continue;
    const whole = stored.find((candidate) => !taken.has(candidate.id) && isWholeOf(message, candidate));
    if (whole) take(message.id, whole.id);
  }
  return ids;
}

/** The pairs that keep both orders and are most alike altogether. Of equals the later ones belong together. */
function alignRun(messages: readonly ChatMessage[], stored: readonly ServerMessage[]): [string, number][] {
  // best[m][s]: how alike the messages from m on and the stored ones from s on can be made.
  const best = Array.from({ length: messages.length + 1 }, () => new Array<number>(stored.length + 1).fill(0));
  const bestAt = (m: number, s: number) => best[m]?.[s] ?? 0;
  for (let m = messages.length - 1; m >= 0; m--) {
    for (let s = stored.length - 1; s >= 0; s--) {
      const alike = likeness(messages[m] as ChatMessage, stored[s] as ServerMessage);
      const paired = alike && alike + bestAt(m + 1, s + 1);
      (best[m] as number[])[s] = Math.max(paired, bestAt(m + 1, s), bestAt(m, s + 1));
    }
  }

  const pairs: [string, number][] = [];
  let m = 0;
  let s = 0;
  while (m < messages.length && s < stored.length) {
    if (bestAt(m, s) === bestAt(m + 1, s)) m++;
    else if (bestAt(m, s) === bestAt(m, s + 1)) s++;
    else pairs.push([(messages[m++] as ChatMessage).id, (stored[s++] as ServerMessage).id]);
  }
  return pairs;
}

function withIds(messages: readonly ChatMessage[], stored: readonly ServerMessage[]): ChatMessage[] {
  const ids = alignMessageIds(messages, stored);
  return messages.map((message) => {
    const messageId = ids.get(message.id);
    return messageId === undefined ? message : { ...message, messageId };
  });
}

/** Adds what the service has stored beside what is here. What it doesn't have yet stays at the end. */
function joinStored(messages: readonly ChatMessage[], stored: readonly ServerMessage[]): ChatMessage[] {
  const places = new Map(stored.map(({ id }, index) => [id, index]));
  const knownIds = new Set(messages.map(({ messageId }) => messageId));
  const missing = (from: number, to?: number) =>
    stored
      .slice(from, to)
      .filter(({ id }) => !knownIds.has(id))
      .map(normalizeMessage);
  const joined: ChatMessage[] = [];
  let unstored: ChatMessage[] = [];
  let next = 0;
  for (const message of messages) {
    const place = places.get(message.messageId ?? Number.NaN);
    if (place === undefined) {
      unstored.push(message);
    } else {
      joined.push(...unstored, ...missing(next, place), message);
      unstored = [];
      next = Math.max(next, place + 1);
    }
  }
  return [...joined, ...missing(next), ...unstored];
}

/** Rejects when the service can't be asked. */
async function fetchStored(key: string, isJoined: (known: ChatMessage[]) => boolean): Promise<ServerMessage[]> {
  const asked = findChat(key);
  const stored = asked ? await getMessages(asked.id) : [];
  const editKeys = new Map(findChat(key)?.messages.map((message) => [message.id, editKeyOf(message)]));
  updateChat(key, ({ id, messages }) => {
    // Cleared meanwhile, a chat has another id, and other messages.
    if (id !== asked?.id) return {};
    // What was deleted meanwhile stays away, also where its id wasn't known yet.
    const present = new Set(messages.flatMap(({ id, messageId }) => [id, messageId]));
    const gone = withIds(asked.messages, stored).filter(
      ({ id, messageId }) => !present.has(id) && !present.has(messageId),
    );
    const deleted = new Set(gone.map(({ messageId }) => messageId));
    const left = stored.filter((message) => !deleted.has(message.id));
    const known = withIds(messages, left);
    const joined = isJoined(known) ? joinStored(known, left) : known;
    return { messages: placeLateAnswers(joined, openQuestionsOf(key), (message) => !present.has(message.id)) };
  });
  // The words of an edit go by the id of their message, also while another one is being edited.
  for (const message of findChat(key)?.messages ?? []) {
    const before = editKeys.get(message.id);
    if (before && readDraft(before)) moveDraft(before, editKeyOf(message));
  }
  return stored;
}

/** Shows what the service has stored, and hands it out. */
export const showStored = (key: string): Promise<ServerMessage[]> => fetchStored(key, () => true);

/**
 * For a chat that has been answered: shows also what was asked there on another device, but not what stands here in other
 * words. With any message that isn't known there, another may be the same.
 */
export const showOthers = (key: string): Promise<ServerMessage[]> =>
  fetchStored(key, (known) => !known.some(isUnknown));

/** Learns the ids that are missing. */
export async function learnMessageIds(key: string): Promise<void> {
  if (findChat(key)?.messages.some(isUnknown)) await fetchStored(key, () => false);
}
