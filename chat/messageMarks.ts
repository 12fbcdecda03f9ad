// Marks the messages that will be deleted when the user confirms a deletion or sends an edited question.
import type { ChatMessage } from '~/messages/types';

/** Marks a message for deletion, or removes the mark. A question and its answer are always marked together. */
export function markPair(messages: readonly ChatMessage[], { id }: ChatMessage, isMarked: boolean): ChatMessage[] {
  return messages.map((entry, place) => {
    const other = messages[entry.isAssistant ? place - 1 : place + 1];
    const isOther = other?.id === id && other.isAssistant !== entry.isAssistant;
    return entry.id === id || isOther ? { ...entry, isMarkedToDelete: isMarked } : entry;
  });
}

/** Marks the edited question and all messages after it for deletion, because the new version replaces them. */
export function markForEdit(messages: readonly ChatMessage[], message: ChatMessage): ChatMessage[] {
  const start = messages.findIndex(({ id }) => id === message.id);
  return withoutMarks(messages).map((entry, index) =>
    start < 0 || index < start ? entry : { ...entry, isEditing: index === start, isMarkedToDelete: true },
  );
}

/**
 * Cancels a deletion that the user hasn't confirmed. During an edit, changes nothing, because the edit uses the same
 * marks.
 */
export const withoutDeletionMarks = (messages: ChatMessage[]): ChatMessage[] =>
  messages.some(({ isEditing }) => isEditing) ? messages : withoutMarks(messages);

/** Removes all marks. Messages without marks stay the same objects. */
export const withoutMarks = (messages: readonly ChatMessage[]): ChatMessage[] =>
  messages.map((message) =>
    message.isEditing || message.isMarkedToDelete ? { ...message, isEditing: false, isMarkedToDelete: false } : message,
  );
