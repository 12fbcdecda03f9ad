// Marks that a user puts on messages before they are changed or deleted.
import type { ChatMessage } from '~/messages/types';

/** A question and its answer go together. */
export function markPair(messages: readonly ChatMessage[], { id }: ChatMessage, isMarked: boolean): ChatMessage[] {
  return messages.map((entry, place) => {
    const other = messages[entry.isAssistant ? place - 1 : place + 1];
    const isOther = other?.id === id && other.isAssistant !== entry.isAssistant;
    return entry.id === id || isOther ? { ...entry, isMarkedToDelete: isMarked } : entry;
  });
}

/** An edited question takes the place of everything from it on. */
export function markForEdit(messages: readonly ChatMessage[], message: ChatMessage): ChatMessage[] {
  const start = messages.findIndex(({ id }) => id === message.id);
  return withoutMarks(messages).map((entry, index) =>
    start < 0 || index < start ? entry : { ...entry, isEditing: index === start, isMarkedToDelete: true },
  );
}

/** A deletion that was only begun is forgotten; an edit goes on. */
export const withoutDeletionMarks = (messages: ChatMessage[]): ChatMessage[] =>
  messages.some(({ isEditing }) => isEditing) ? messages : withoutMarks(messages);

/** Messages without marks keep their identity. */
export const withoutMarks = (messages: readonly ChatMessage[]): ChatMessage[] =>
  messages.map((message) =>
    message.isEditing || message.isMarkedToDelete ? { ...message, isEditing: false, isMarkedToDelete: false } : message,
  );
