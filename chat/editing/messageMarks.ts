// Marks that a user puts on messages before they are changed or deleted.
import type { ChatMessage } from '~/messages/types';

/** A question and its answer go together. */
function pairOf(messages: readonly ChatMessage[], message: ChatMessage): Set<string> {
  const index = messages.findIndex(({ id }) => id === message.id);
  const other = messages[message.isAssistant ? index - 1 : index + 1];
  const isPair = index >= 0 && other && other.isAssistant !== message.isAssistant;
  return new Set(isPair ? [message.id, other.id] : [message.id]);
}

export function markPair(messages: readonly ChatMessage[], message: ChatMessage, isMarked: boolean): ChatMessage[] {
  const pair = pairOf(messages, message);
  return messages.map((entry) => (pair.has(entry.id) ? { ...entry, isMarkedToDelete: isMarked } : entry));
}

/** An edited question takes the place of everything from it on. */
export function markForEdit(messages: readonly ChatMessage[], message: ChatMessage): ChatMessage[] {
  const start = messages.findIndex(({ id }) => id === message.id);
  return withoutMarks(messages).map((entry, index) =>
    start < 0 || index < start ? entry : { ...entry, isEditing: index === start, isMarkedToDelete: true },
  );
}

/** A deletion that was only begun is forgotten; an edit goes on. */
export const withoutDeletion = (messages: ChatMessage[]): ChatMessage[] =>
  messages.some(({ isEditing }) => isEditing) ? messages : withoutMarks(messages);

/** Messages without marks keep their identity. */
export const withoutMarks = (messages: readonly ChatMessage[]): ChatMessage[] =>
  messages.map((message) =>
    message.isEditing || message.isMarkedToDelete ? { ...message, isEditing: false, isMarkedToDelete: false } : message,
  );
