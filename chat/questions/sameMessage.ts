// Matches the messages of this page with the messages that the service has stored: when a chat loads, while the client
// polls for an answer, and after a reload.
import type { ChatMessage } from '~/messages/types';
import { withoutWhitespace } from '../normalize';
import type { QuestionUnderWay } from './questionsUnderWay';

/** Returns whether a message came from the service and isn't matched with one that this page has sent or received. */
export const isUnmatchedStoredMessage = ({ messageId, after }: ChatMessage): boolean =>
  messageId !== undefined && after === undefined;

/**
 * Means that the last message above a question is unknown, because the chat's earlier messages could not be loaded. The
 * question and its answer have this value as `after`, instead of the service's id of that message.
 */
export const UNKNOWN_AFTER = -1;
/**
 * A value for `after`, which usually contains the id of an earlier message. A message from the service is sorted by its
 * id, and matched with this page's messages, only if it has no `after`. So this value keeps an answer below its
 * question, and prevents a match with a message that the user has just deleted.
 */
export const KEEPS_PLACE = 0;

/** Returns whether a message of this page has no service id yet, although the service may have stored it. */
export const isAwaitingServiceId = ({ messageId, after }: ChatMessage): boolean =>
  messageId === undefined && after !== undefined;

/**
 * Returns whether a stored question is the same as one of this page. The stored one may lack the text of an attached
 * document, and pictures that weren't uploaded from this page.
 */
export function isSameQuestion({ text, ownText = text, images }: ChatMessage, stored: ChatMessage): boolean {
  const hasSent = images?.some((address) => address.startsWith('blob:'));
  const hasSameText = [text, ownText].map(withoutWhitespace).includes(withoutWhitespace(stored.text));
  return hasSameText && (stored.images ? images !== undefined : !hasSent);
}

/**
 * Returns the text that this page has received of an answer, to find the answer's stored version. Returns '' if the
 * client no longer waits for the rest of the answer (`hasEnded`). The service may never store this answer, and a later
 * answer with the same beginning must not replace it. So the client then compares the question above the answer.
 */
const textSoFar = ({ text, heard = text, hasEnded }: ChatMessage): string => (hasEnded ? '' : withoutWhitespace(heard));

/**
 * Returns the chat's messages without duplicates: if the service has stored a message of this page, the two become one
 * message, with the service's id. Messages that the service can't have, such as those in `unstored`, get no id.
 *
 * `questionsBeforeReload` were sent before a reload, and aren't among `messages` yet.
 */
export function matchStoredMessages(
  messages: readonly ChatMessage[],
  unstored: readonly ChatMessage[] = [],
  questionsBeforeReload: readonly Pick<QuestionUnderWay, 'after'>[] = [],
): ChatMessage[] {
  const idOf = (message?: ChatMessage) => message?.messageId ?? 0;
  const stored = messages.filter(idOf).sort((one, other) => idOf(one) - idOf(other));
  const unmatched = new Set(stored.filter(isUnmatchedStoredMessage));
  // If the chat's earlier messages could not be loaded, an old question with the same text could be taken for a
  // question of this page. So only the last stored messages are searched: two for each question, because each may have
  // an answer.
  const asked = messages.filter(({ isAssistant, after }) => !isAssistant && after !== undefined);
  // The network can deliver a request twice. Then the service has stored the question twice, and perhaps its answer,
  // too.
  const isTwin = (other: ChatMessage, place: number) => {
    const next = stored[place + 1];
    if (!next || other.isAssistant || next.isAssistant || !isSameQuestion(other, next)) return false;
    return asked.some((own) => isSameQuestion(own, other));
  };
  // Also counts the questions from before the reload, because they or their answers may be among the last stored
  // messages, too. For example, the service stores a question about photos only together with the answer.
  const exchangeCount = asked.length + stored.filter(isTwin).length + questionsBeforeReload.length;
  // This page has sent its questions after those from before the reload, so their ids are higher than each `after` of
  // those.
  const lowestId = Math.max(UNKNOWN_AFTER, ...questionsBeforeReload.map(({ after = UNKNOWN_AFTER }) => after));
  const matched = messages.map((message) => {
    if (message.after !== UNKNOWN_AFTER) return message;
    const last = stored.at(message.isAssistant ? -1 : -2 * exchangeCount - 1);
    return { ...message, after: Math.max(last?.messageId ?? UNKNOWN_AFTER, lowestId) };
  });
  // The stored version of a message is the first one with a higher id than `after`, the same author and the same text.
  // Of an answer, only the beginning may have arrived here. If the text isn't enough, an answer is found by the
  // question above it, and a question by the answer below it.
  const find = (isAssistant: boolean, isSame: (own: ChatMessage, other: ChatMessage, place: number) => boolean) => {
    for (const [place, own] of matched.entries()) {
      if (own.isAssistant !== isAssistant || !isAwaitingServiceId(own) || unstored.some(({ id }) => id === own.id))
        continue;
      const earlierId = (isAssistant && idOf(matched[place - 1])) || (own.after ?? 0);
      const isLikely = (other: ChatMessage) => other.isAssistant === isAssistant && idOf(other) > earlierId;
      const match = [...unmatched].find((other) => isLikely(other) && isSame(own, other, place));
      if (!match) continue;
      matched[place] = { ...own, messageId: match.messageId };
      unmatched.delete(match);
    }
  };

  const isBeside = (side: number) => (own: ChatMessage, other: ChatMessage, place: number) => {
    const [pair, beside] = [matched[place + side], stored[stored.indexOf(other) + side]];
    const [come, there] = [own.heard ?? other.text, other.text].map(withoutWhitespace) as [string, string];
    const isPart = come.startsWith(there) || there.startsWith(come);
    const isPair = pair && !isUnmatchedStoredMessage(pair) && pair.isAssistant !== own.isAssistant;
    return isPart && isPair === true && idOf(beside) > 0 && idOf(pair) === idOf(beside);
  };

  const isWhole = (own: ChatMessage, other: ChatMessage) => textSoFar(own) === withoutWhitespace(other.text);

  // Answers are matched before questions, those with exactly the same text first. They show which stored question is
  // which. That matters if several questions have the same text, and one of them has never reached the service.
  find(true, isWhole);
  find(true, (own, other) => textSoFar(own) !== '' && withoutWhitespace(other.text).startsWith(textSoFar(own)));
  // Another browser tab may have sent the same question just before, so the answer below the question must match, too.
  // But if this page has sent a question twice, the service may have stored the first answer below the second question.
  // So the first question is skipped here. The next call of `find` matches it without looking at the answer.
  find(false, (own, other, place) => {
    const isLater = matched
      .slice(place + 1)
      .some((later) => isAwaitingServiceId(later) && isSameQuestion(later, other));
    return isSameQuestion(own, other) && isBeside(1)(own, other, place) && !isLater;
  });
  find(false, isSameQuestion);
  // Now more questions have their ids, which helps to find the answers below them.
  find(true, isWhole);
  find(true, isBeside(-1));
  find(false, isBeside(1));
  return matched.filter((message) => !isUnmatchedStoredMessage(message) || unmatched.has(message));
}
