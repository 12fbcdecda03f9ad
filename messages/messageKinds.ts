import type { ChatMessage, MessageKind } from './types';

const holdsDocument = ({ file, files }: ChatMessage) =>
  [file, ...(files ?? [])].some((attachment) => attachment?.type === 'FILE');

/** Decides how a text chat draws a message. The kind "text" also shows the message's pictures. */
export function messageKindInTextChat(message: ChatMessage): MessageKind {
  if (message.error) return 'error';
  return holdsDocument(message) ? 'file' : 'text';
}

/**
 * Returns the text of the last question before `place`. If a failed answer is at `place`, it belongs to this question.
 */
export function findQuestionTextBefore(messages: ChatMessage[], place: number): string | undefined {
  for (let index = place - 1; index >= 0; index -= 1) {
    const message = messages[index];
    if (message && !message.isAssistant && !message.error && message.text) return message.text;
  }
  return undefined;
}

/**
 * Returns whether the last question was loaded from the service, not sent from this page. If such a question appears in
 * an open chat, it comes from another device or browser tab. The user hasn't seen it and its answer yet, and the chat
 * doesn't scroll to them.
 */
export function isLastQuestionFromService(messages: readonly ChatMessage[]): boolean {
  const question = messages.findLast(({ isAssistant }) => !isAssistant);
  return question?.messageId !== undefined && question.after === undefined;
}
