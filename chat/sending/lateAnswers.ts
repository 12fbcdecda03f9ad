// An answer that comes late is stored after the questions that were asked meanwhile. It belongs below its own.
import type { ChatMessage } from '~/messages/types';
import { findOpen } from '../drafts/questionsUnderWay';
import { bare } from '../normalize';
import { isTheirs, isUnknown } from './sameMessage';

/**
 * Puts what the service has stored among what was written here, each below what was stored before it. An answer that would
 * stand below an open question, or below another answer, goes to the open question that it had begun to answer, or else to
 * the first one.
 */
export function placeStored(key: string, messages: readonly ChatMessage[]): ChatMessage[] {
  const placed = messages.filter((message) => !isTheirs(message));
  const isAnswered = (place: number) => placed[place + 1]?.isAssistant === true;
  // What follows a question that isn't open is its answer. One about photos is stored together with its own.
  const isCertain = (question: ChatMessage | undefined) =>
    question?.isAssistant === false && (!findOpen(key, question.id) || question.images !== undefined);

  const idOf = ({ messageId = Number.POSITIVE_INFINITY }: ChatMessage) => messageId;
  for (const message of messages.filter(isTheirs).sort((one, other) => idOf(one) - idOf(other))) {
    const isAbove = (other: ChatMessage) =>
      idOf(other) < idOf(message) && !findOpen(key, other.id)?.others?.includes(idOf(message));
    const findLate = () => {
      const open = placed.flatMap((question, place) => {
        const found = isAbove(question) && !isAnswered(place) && findOpen(key, question.id);
        return found ? { place, begun: found.begun } : [];
      });
      const own = open.find(({ begun }) => begun !== undefined && bare(message.text).startsWith(bare(begun)));
      return (own ?? open.find(({ begun }) => begun === undefined))?.place;
    };
    let above = placed.findLastIndex(isAbove);
    const answer = placed[above + 1];
    // It may be the same in other words, until that is known.
    if (message.isAssistant && answer?.isAssistant && isUnknown(answer) && isCertain(placed[above])) continue;
    const isLate = message.isAssistant && (isAnswered(above) || !isCertain(placed[above]));
    // Where a job is at work above, that will tell whose it is.
    const hasJob = placed.some((other) => isAbove(other) && findOpen(key, other.id)?.jobId !== undefined);
    if (isLate && !hasJob) above = findLate() ?? above;
    // Nothing comes between a question and its answer.
    placed.splice(isAnswered(above) ? above + 2 : above + 1, 0, message);
  }
  return placed;
}
