// An answer that comes late is stored after the questions that were asked meanwhile. It belongs below its own.
import type { ChatMessage } from '~/messages/types';
import { findOpen, openQuestionsOf } from '../drafts/questionsUnderWay';
import { bare } from '../normalize';
import { isTheirs } from './sameMessage';

/**
 * Puts what the service has stored among the messages that are here, each below what was stored before it. An answer that
 * would stand below an open question, or below another answer, goes to the open question that it had begun to answer, or
 * else to the first one.
 */
export function placeStored(key: string, messages: readonly ChatMessage[], stored: readonly ChatMessage[] = []) {
  // What follows a question that isn't open is its answer. One about photos is stored together with its own.
  const isCertain = (question: ChatMessage | undefined) =>
    question?.isAssistant === false && (!findOpen(key, question.id) || question.images !== undefined);
  // They may have been loaded before it was known which questions are open. What was written here stands below its own.
  const isLoose = (message: ChatMessage, place: number) =>
    message.isAssistant && isTheirs(message) && !isCertain(messages[place - 1]);
  const placed = messages.filter((message, place) => !isLoose(message, place));
  const isAnswered = (place: number) => placed[place + 1]?.isAssistant === true;

  for (const message of [...messages.filter(isLoose), ...stored]) {
    const isEarlier = ({ messageId = Number.POSITIVE_INFINITY }: ChatMessage) => messageId < (message.messageId ?? 0);
    const isOthers = ({ id }: ChatMessage) => findOpen(key, id)?.others?.includes(message.messageId ?? 0) ?? false;
    let above = placed.findLastIndex((other) => isEarlier(other) && !isOthers(other));
    if (message.isAssistant && (isAnswered(above) || !isCertain(placed[above]))) {
      const openIds = openQuestionsOf(key);
      const free = placed.flatMap((other, place) =>
        openIds.includes(other.id) && isEarlier(other) && !isOthers(other) && !isAnswered(place)
          ? { place, begun: findOpen(key, other.id)?.begun }
          : [],
      );
      const late =
        free.find(({ begun }) => begun !== undefined && bare(message.text).startsWith(bare(begun))) ??
        free.find(({ begun }) => begun === undefined);
      const { jobId } = findOpen(key, placed[above]?.id ?? '') ?? {};
      // Whose it is, the job of the question above will tell.
      if (late && jobId === undefined) above = late.place;
    }
    // Nothing comes between a question and its answer.
    placed.splice(isAnswered(above) ? above + 2 : above + 1, 0, message);
  }
  return placed;
}
