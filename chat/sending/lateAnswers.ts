// An answer that comes late is stored after the questions that were asked meanwhile. It belongs below its own.
import type { ChatMessage } from '~/messages/types';
import { findOpen, openQuestionsOf } from '../drafts/questionsUnderWay';

/**
 * Puts what the service has stored among the messages that are here: each below what was stored before it, but an answer
 * below its question. That is the one right above when nothing is awaited there any more, or else the first that is open.
 */
export function placeStored(
  key: string,
  messages: readonly ChatMessage[],
  stored: readonly ChatMessage[] = [],
): ChatMessage[] {
  // It may have been loaded before the open questions were known. What came word by word came below its own.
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
    // The service keeps a question about photos together with its answer.
    const isOwn = question && (!open || question.images);
    if (message.isAssistant && !isOwn) {
      const openIds = openQuestionsOf(key);
      const late = placed.findIndex(
        (other, place) => openIds.includes(other.id) && isEarlier(other) && isWaiting(place),
      );
      // Whose it is, the job of the question above will tell.
      if (late >= 0 && open?.jobId !== undefined) continue;
      if (late >= 0) above = late;
    }
    // Nothing comes between a question and its answer.
    if (placed[above + 1]?.isAssistant) above += 1;
    placed.splice(above + 1, 0, message);
  }
  return placed;
}
