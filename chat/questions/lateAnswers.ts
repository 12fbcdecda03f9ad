// An answer that comes late is stored after the questions that were asked meanwhile. It belongs below its own.
import type { ChatMessage } from '~/messages/types';
import { bare } from '../normalize';
import { findOpen, findQuestion, TELLING_LENGTH } from './questionsUnderWay';
import { isTheirs, lacksId } from './sameMessage';

/**
 * Puts what the service has stored among what was written here, each below what was stored before it. An answer that would
 * stand below an open question, or below another answer, goes to the open question that it had begun to answer, or else to
 * the first one of which nothing is known. While it may be another's, it is left out.
 */
export function placeStored(key: string, messages: readonly ChatMessage[]): ChatMessage[] {
  const idOf = ({ messageId = Number.POSITIVE_INFINITY }: ChatMessage) => messageId;
  const placed = messages.filter((message) => !isTheirs(message));
  const isAnswered = (place: number) => placed[place + 1]?.isAssistant === true;
  // The service has failed the others.
  const awaited = placed.filter(({ id }) => (findOpen(key, id)?.state ?? 'failing') !== 'failing');
  // What follows a question that isn't open is its answer. One about photos is stored together with its own.
  const isCertain = (question: ChatMessage | undefined) =>
    question?.isAssistant === false && (!findOpen(key, question.id) || question.images !== undefined);
  // Answers that are known to be others' come first: then it shows which questions still have none.
  const isUnclear = ({ isAssistant, messageId = 0 }: ChatMessage) =>
    isAssistant && awaited.length > 0 && !awaited.some(({ id }) => findOpen(key, id)?.others?.includes(messageId));

  const stored = messages.filter(isTheirs).sort((one, other) => idOf(one) - idOf(other));
  for (const message of stored.sort((one, other) => Number(isUnclear(one)) - Number(isUnclear(other)))) {
    const isAbove = (other: ChatMessage) =>
      idOf(other) < idOf(message) && !findOpen(key, other.id)?.others?.includes(idOf(message));
    let above = placed.findLastIndex(isAbove);
    const open = awaited
      .filter((question) => isAbove(question) && !isAnswered(placed.indexOf(question)))
      .flatMap(({ id }) => findOpen(key, id) ?? []);
    const own = open.find(({ begun }) => begun !== undefined && bare(message.text).startsWith(bare(begun)));
    // Another window may have asked that, and its answer be still to come. Many begin with the same few words.
    const isOwn = (own?.begun ?? '').length >= TELLING_LENGTH;
    if (message.isAssistant && (isAnswered(above) || !isCertain(placed[above]) || isOwn)) {
      const { state } = findQuestion(key, placed[above]?.id ?? '') ?? {};
      // It may be the same in other words, until the service is known to have that.
      if (state === 'answered' && placed.slice(above + 1, above + 2).some(lacksId)) continue;
      const late = own ?? open.find(({ begun, jobId }) => begun === undefined && jobId === undefined);
      // Whose it is, a job that is at work above will tell.
      if (late && open.some(({ jobId }) => jobId !== undefined)) continue;
      if (late) above = placed.findIndex(({ id }) => id === late.id);
    }
    // Nothing comes between a question and its answer.
    placed.splice(isAnswered(above) ? above + 2 : above + 1, 0, message);
  }
  return placed;
}
