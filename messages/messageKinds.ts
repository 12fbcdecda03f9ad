import type { ChatMessage, MessageKind } from './types';

const holdsDocument = ({ file, files }: ChatMessage) =>
  [file, ...(files ?? [])].some((attachment) => attachment?.type === 'FILE');

/** How a text chat draws a message; a picture is shown with its text. */
export function messageKindInTextChat(message: ChatMessage): MessageKind {
  if (message.error) return 'error';
  return holdsDocument(message) ? 'file' : 'text';
}

/** The user's last words before a place in the list: what a failed answer there was asked. */
export function findQuestionTextBefore(messages: ChatMessage[], place: number): string | undefined {
  for (let index = place - 1; index >= 0; index -= 1) {
    const message = messages[index];
    if (message && !message.isAssistant && !message.error && message.text) return message.text;
  }
  return undefined;
}

/** On another device or in another window. Such a question, and its answer, have come unseen. */
export function isLastQuestionFromService(messages: readonly ChatMessage[]): boolean {
  const question = messages.findLast(({ isAssistant }) => !isAssistant);
  return question?.messageId !== undefined && question.after === undefined;
}
