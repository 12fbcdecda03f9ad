// Says which message is which: for chats that load, answers that are looked for, and pages that come back.
import type { ChatMessage } from '~/messages/types';
import { withoutWhitespace } from '../normalize';
import type { QuestionUnderWay } from './questionsUnderWay';

/** What came from the service alone, and nothing that was written here. */
export const isUnmatchedStoredMessage = ({ messageId, after }: ChatMessage): boolean =>
  messageId !== undefined && after === undefined;

/** The value of `after` for a message whose chat's earlier messages could not be loaded when it was written. */
export const UNKNOWN_AFTER = -1;
/** The value of `after` for a stored message that keeps its place in the chat, instead of being sorted by its id. */
export const KEEPS_PLACE = 0;

/** The service may have it all the same. */
export const isAwaitingServiceId = ({ messageId, after }: ChatMessage): boolean =>
  messageId === undefined && after !== undefined;

/** Words of a document may be missing there. So may pictures, unless they were sent from here. */
export function isSameQuestion({ text, ownText = text, images }: ChatMessage, stored: ChatMessage): boolean {
  const hasSent = images?.some((address) => address.startsWith('blob:'));
  const hasSameText = [text, ownText].map(withoutWhitespace).includes(withoutWhitespace(stored.text));
  return hasSameText && (stored.images ? images !== undefined : !hasSent);
}

/** Of an answer, what had come of it, by which it is found wherever it is stored. */
const wordsOf = ({ text, heard = text, hasEnded }: ChatMessage): string => (hasEnded ? '' : withoutWhitespace(heard));

/**
 * What was written here is the first stored message that came after all that stood here then, by the same author and in the
 * same words; an answer may only have begun here. Where no words agree, a known neighbour tells.
 *
 * It gets the id of that, which then stands among the messages only once. What the service can't have gets none.
 *
 * `left` are the questions that were sent before a reload and aren't among `messages` yet.
 */
export function matchStoredMessages(
  messages: readonly ChatMessage[],
  unstored: readonly ChatMessage[] = [],
  left: readonly Pick<QuestionUnderWay, 'after'>[] = [],
): ChatMessage[] {
  const idOf = (message?: ChatMessage) => message?.messageId ?? 0;
  const stored = messages.filter(idOf).sort((one, other) => idOf(one) - idOf(other));
  const free = new Set(stored.filter(isUnmatchedStoredMessage));
  // Where the history could not be loaded, only its end can have been asked here, and answered below that: a question and an
  // answer for each. What an earlier page has left may have had others after it (`leftQuestions.ts`), so that looks further up.
  const asked = messages.filter(({ isAssistant, after }) => !isAssistant && after !== undefined);
  // What the network has delivered twice stands there twice, and so may its answer.
  const isTwin = (other: ChatMessage, place: number) => {
    const next = stored[place + 1];
    if (!next || other.isAssistant || next.isAssistant || !isSameQuestion(other, next)) return false;
    return asked.some((own) => isSameQuestion(own, other));
  };
  // The service may store a question from before the reload, or its answer, after the questions that were asked since: a
  // question about photos is stored together with its answer.
  const exchangeCount = asked.length + stored.filter(isTwin).length + left.length;
  // A question that was asked since the reload is newer than what stood above those.
  const lowestId = Math.max(UNKNOWN_AFTER, ...left.map(({ after = UNKNOWN_AFTER }) => after));
  const learnt = messages.map((message) => {
    if (message.after !== UNKNOWN_AFTER) return message;
    const last = stored.at(message.isAssistant ? -1 : -2 * exchangeCount - 1);
    return { ...message, after: Math.max(last?.messageId ?? UNKNOWN_AFTER, lowestId) };
  });
  const find = (isAssistant: boolean, isSame: (own: ChatMessage, other: ChatMessage, place: number) => boolean) => {
    for (const [place, own] of learnt.entries()) {
      if (own.isAssistant !== isAssistant || !isAwaitingServiceId(own) || unstored.some(({ id }) => id === own.id))
        continue;
      const earlierId = (isAssistant && idOf(learnt[place - 1])) || (own.after ?? 0);
      const isLikely = (other: ChatMessage) => other.isAssistant === isAssistant && idOf(other) > earlierId;
      const match = [...free].find((other) => isLikely(other) && isSame(own, other, place));
      if (!match) continue;
      learnt[place] = { ...own, messageId: match.messageId };
      free.delete(match);
    }
  };

  const isBeside = (side: number) => (own: ChatMessage, other: ChatMessage, place: number) => {
    const [pair, beside] = [learnt[place + side], stored[stored.indexOf(other) + side]];
    const [come, there] = [own.heard ?? other.text, other.text].map(withoutWhitespace) as [string, string];
    const isPart = come.startsWith(there) || there.startsWith(come);
    const isPair = pair && !isUnmatchedStoredMessage(pair) && pair.isAssistant !== own.isAssistant;
    return isPart && isPair === true && idOf(beside) > 0 && idOf(pair) === idOf(beside);
  };

  const isWhole = (own: ChatMessage, other: ChatMessage) => wordsOf(own) === withoutWhitespace(other.text);

  // The surest sign first: of several questions in the same words one may never have arrived.
  find(true, isWhole);
  find(true, (own, other) => wordsOf(own) !== '' && withoutWhitespace(other.text).startsWith(wordsOf(own)));
  // Another tab may have asked the same just before, or this page just after.
  find(false, (own, other, place) => {
    const isLater = learnt.slice(place + 1).some((later) => isAwaitingServiceId(later) && isSameQuestion(later, other));
    return isSameQuestion(own, other) && isBeside(1)(own, other, place) && !isLater;
  });
  find(false, isSameQuestion);
  // Below a question that is known by now.
  find(true, isWhole);
  find(true, isBeside(-1));
  find(false, isBeside(1));
  return learnt.filter((message) => !isUnmatchedStoredMessage(message) || free.has(message));
}
