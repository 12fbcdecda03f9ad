// Says which message is which: for chats that load, answers that are looked for, and pages that come back.
import type { ChatMessage } from '~/messages/types';
import { bare } from '../normalize';

/** What came from the service alone, and nothing that was written here. */
export const isTheirs = ({ messageId, after }: ChatMessage): boolean => messageId !== undefined && after === undefined;

/** The service may have it all the same. */
export const isUnknown = ({ messageId, after }: ChatMessage): boolean => messageId === undefined && after !== undefined;

/** Words of a document may be missing there. So may pictures, unless they were sent from here. */
function isSameQuestion({ text, ownText = text, images }: ChatMessage, stored: ChatMessage): boolean {
  const hasSent = images?.some((address) => address.startsWith('blob:'));
  return [text, ownText].map(bare).includes(bare(stored.text)) && (stored.images ? images !== undefined : !hasSent);
}

/** What had come of an answer when its line broke. */
const wordsOf = ({ text, begun = text }: ChatMessage): string => bare(begun);

/**
 * What was written here is the first stored message that came after all that stood here then, by the same author and in the
 * same words; an answer may only have begun here. Whoever stands beside a known one may be there in other words.
 */
export function findStored(written: readonly ChatMessage[], stored: readonly ChatMessage[]) {
  const found = new Map<ChatMessage, ChatMessage>();
  const idOf = (message?: ChatMessage) => message && (message.messageId ?? found.get(message)?.messageId);
  const known = new Set(written.filter((message) => !isTheirs(message)).map(({ messageId }) => messageId));
  const free = stored.filter(({ messageId }) => !known.has(messageId));

  const find = (isSame: (message: ChatMessage, other: ChatMessage, place: number) => boolean) => {
    for (const [place, message] of written.entries()) {
      if (!isUnknown(message) || found.has(message)) continue;
      const { isAssistant, after = 0 } = message;
      const earlierId = (isAssistant && idOf(written[place - 1])) || after;
      const isLikely = ({ messageId = 0, ...other }: ChatMessage) =>
        other.isAssistant === isAssistant && messageId > earlierId;
      const index = free.findIndex((other) => isLikely(other) && isSame(message, other, place));
      for (const other of free.splice(index, index < 0 ? 0 : 1)) found.set(message, other);
    }
  };

  // The surest sign first: of several questions in the same words one may never have arrived.
  find((message, other) => message.isAssistant && wordsOf(message) === bare(other.text));
  find(
    (message, other) => message.isAssistant && wordsOf(message) !== '' && bare(other.text).startsWith(wordsOf(message)),
  );
  find(
    (message, other, place) =>
      (idOf(written[place + 1]) ?? 0) > (other.messageId ?? 0) && isSameQuestion(message, other),
  );
  find((message, other) => !message.isAssistant && isSameQuestion(message, other));
  find(({ isAssistant, begun }, other, place) => {
    const side = isAssistant ? -1 : 1;
    const [pair, beside] = [written[place + side], stored[stored.indexOf(other) + side]];
    const isPart = bare(begun ?? other.text).startsWith(bare(other.text));
    return isPart && pair?.isAssistant === !isAssistant && beside !== undefined && idOf(pair) === beside.messageId;
  });
  return found;
}

/** What was written here gets the ids of what the service has stored of it, which then stands here only once. */
export function learnIds(messages: readonly ChatMessage[], stored = messages.filter(isTheirs)): ChatMessage[] {
  const found = findStored(messages, stored);
  const ids = new Set([...found.values()].map(({ messageId }) => messageId));
  return messages
    .filter((message) => !isTheirs(message) || !ids.has(message.messageId))
    .map((message) => (found.has(message) ? { ...message, messageId: found.get(message)?.messageId } : message));
}
