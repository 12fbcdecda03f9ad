// An answer that comes late is stored after the questions that were asked meanwhile. It belongs below its own.
import type { ChatMessage } from '~/messages/types';

/**
 * Gives the questions that are still open the answers that nobody else's question has: the earliest the first. `isNew`
 * tells what this page has only now learnt of: any other message stands where it belongs.
 */
export function placeLateAnswers(
  messages: readonly ChatMessage[],
  openIds: readonly string[],
  isNew: (message: ChatMessage) => boolean,
): ChatMessage[] {
  const placed = [...messages];
  const isFree = (place: number): boolean => {
    const [above, message, below] = [placed[place - 1], placed[place], placed[place + 1]];
    if (!message?.isAssistant || message.isLocal || !isNew(message)) return false;
    const isBetween = below?.isAssistant === true && !isNew(below);
    // The service keeps a question about photos together with its answer.
    if (above?.images) return isBetween;
    return Boolean(above?.isAssistant) || isBetween || openIds.includes(above?.id ?? '');
  };
  for (const { id } of messages.filter((message) => openIds.includes(message.id))) {
    const next = placed.findIndex((message) => message.id === id) + 1;
    if (placed[next]?.isAssistant) continue;
    const place = placed.findIndex((_, index) => index > next && isFree(index));
    if (place > 0) placed.splice(next, 0, ...placed.splice(place, 1));
  }
  return placed;
}
