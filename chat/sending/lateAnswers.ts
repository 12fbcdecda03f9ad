// An answer that comes late is stored after the questions that were asked meanwhile. It belongs below its own.
import type { ChatMessage } from '~/messages/types';
import { findOpen, openQuestionsOf } from '../drafts/questionsUnderWay';

/**
 * Puts what is stored below what was stored before it, but an answer below the question that waits for it: the one right
 * above when that is closed, or else the first that is open.
 */
export function placeStored(
  key: string,
  messages: readonly ChatMessage[],
  stored: readonly ChatMessage[] = [],
): ChatMessage[] {
  // What was loaded before it was known which questions are open. Half an answer came to this page, below its own.
  const isLoose = ({ isAssistant, messageId, begun }: ChatMessage, place: number) => {
    const above = messages[place - 1];
    const isBelowClosed = above && !above.isAssistant && !findOpen(key, above.id);
    return isAssistant && messageId !== undefined && begun === undefined && !isBelowClosed;
  };
  const placed = messages.filter((message, place) => !isLoose(message, place));
  const isWaiting = (place: number) => placed[place]?.isAssistant === false && !placed[place + 1]?.isAssistant;

  for (const message of [...messages.filter(isLoose), ...stored]) {
    const isEarlier = ({ messageId = Number.POSITIVE_INFINITY }: ChatMessage) => messageId < (message.messageId ?? 0);
    let above = placed.findLastIndex(isEarlier);
    const question = isWaiting(above) ? placed[above] : undefined;
    const open = question && findOpen(key, question.id);
    if (!message.isAssistant) {
      // No question comes between another and its answer.
      if (placed[above + 1]?.isAssistant) above += 1;
      // The service keeps a question about photos together with its answer.
    } else if (!question || (open && !question.images)) {
      const openIds = openQuestionsOf(key);
      const late = placed.findIndex(
        (other, place) => openIds.includes(other.id) && isEarlier(other) && isWaiting(place),
      );
      // The job of the question above will tell whose it is.
      if (late >= 0 && open?.jobId !== undefined) continue;
      if (late >= 0) above = late;
    }
    placed.splice(above + 1, 0, message);
  }
  return placed;
}
