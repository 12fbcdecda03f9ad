// An answer that comes late is stored after the questions that were asked meanwhile. It belongs below its own.
import type { ChatMessage } from '~/messages/types';
import { findOpen } from '../drafts/questionsUnderWay';
import { bare } from '../normalize';
import { isTheirs, isUnknown } from './sameMessage';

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

  for (const { messageId: ownId = 0, ...message } of [...messages.filter(isLoose), ...stored]) {
    const isAbove = ({ id, messageId = Number.POSITIVE_INFINITY }: ChatMessage) =>
      messageId < ownId && !findOpen(key, id)?.others?.includes(ownId);
    const findLate = () => {
      const open = placed.flatMap((question, place) => {
        const { begun, jobId } = findOpen(key, question.id) ?? { jobId: 'none' };
        return isAbove(question) && !isAnswered(place) && jobId === undefined ? { place, begun } : [];
      });
      const own = open.find(({ begun }) => begun !== undefined && bare(message.text).startsWith(bare(begun)));
      return (own ?? open.find(({ begun }) => begun === undefined))?.place;
    };
    let above = placed.findLastIndex(isAbove);
    const answer = placed[above + 1];
    // It may be the same in other words, until that is known.
    if (message.isAssistant && answer?.isAssistant && isUnknown(answer) && isCertain(placed[above])) continue;
    const isLate = message.isAssistant && (isAnswered(above) || !isCertain(placed[above]));
    // Whose it is, the job of the question above will tell.
    const hasJob = findOpen(key, placed[above]?.id ?? '')?.jobId !== undefined;
    if (isLate && !hasJob) above = findLate() ?? above;
    // Nothing comes between a question and its answer.
    placed.splice(isAnswered(above) ? above + 2 : above + 1, 0, { ...message, messageId: ownId });
  }
  return placed;
}
