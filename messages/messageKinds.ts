import type { ChatMessage, MessageKind } from './types';

const holdsDocument = ({ file, files }: ChatMessage) =>
  [file, ...(files ?? [])].some((attachment) => attachment?.type === 'FILE');

/** Decides how a text chat draws a message. A picture is shown together with its text. */
export function messageKindInTextChat(message: ChatMessage): MessageKind {
  if (message.error) return 'error';
  return holdsDocument(message) ? 'file' : 'text';
}

/** Returns the user's last question before a place in the list. A failed answer there belongs to this question. */
export function findQuestionTextBefore(messages: ChatMessage[], place: number): string | undefined {
  for (let index = place - 1; index >= 0; index -= 1) {
    const message = messages[index];
    if (message && !message.isAssistant && !message.error && message.text) return message.text;
  }
  return undefined;
}

/**
 * Returns whether the last question was sent on another device or in another browser tab. The user hasn't seen it here,
 * nor its answer.
 */
export function isLastQuestionFromService(messages: readonly ChatMessage[]): boolean {
  const question = messages.findLast(({ isAssistant }) => !isAssistant);
  return question?.messageId !== undefined && question.after === undefined;
}
