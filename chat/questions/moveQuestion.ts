// Where a question begins and changes its state: what is kept of it, what the window of its chat shows and a screen reader
// says. That of an earlier page comes back as `left`.

import { returnToComposer } from '~/attachments/attachments';
import { keptAttachmentsOf } from '~/attachments/keptAttachments';
import type { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage } from '~/messages/types';
import { findChat, removeMessage, updateChat, updateMessage } from '../chatStore';
import { IDLE } from '../newChat';
import type { Asked, Chat } from '../types';
import { isSlow } from './answerKinds';
import { meaningOf, type QuestionState } from './questionStates';
import { changeQuestion, findQuestion, forgetQuestion, keepQuestion } from './questionsUnderWay';
import { isTheirs, KEEPS_PLACE, UNKNOWN } from './sameMessage';
import { sayAnswer } from './sayAnswer';

/** A question leaves the composer. Returns how to take that back: then all is as it was. */
export function beginQuestion(key: string, asked: Asked): () => void {
  const { id, text, attachments } = asked;
  const { send, messages = [] } = findChat(key) ?? {};
  const { after } = messages.find((message) => message.id === id) ?? {};
  const attached = keptAttachmentsOf(attachments);
  const before = findQuestion(key, id);
  keepQuestion(key, id, { after, ...before, id, state: 'preparing', text, attached });
  updateChat(key, { send: { ...IDLE, ...meaningOf('preparing').shown, asked } });
  return () => {
    keepQuestion(key, id, before);
    updateMessage(key, id, { after });
    // What had failed before may be back in the composer by now.
    const isThere = findChat(key)?.messages.some((message) => message.id === send?.asked?.id);
    updateChat(key, { send: send?.asked && !isThere ? IDLE : send });
  };
}

/** The window shows the question that was asked last: what becomes of an earlier one is kept alone. */
export function moveQuestion(key: string, id: string, state: QuestionState, error: HttpError | null = null): void {
  const { shown, place } = meaningOf(state);
  if (place === 'nowhere') forgetQuestion(key, id);
  else changeQuestion(key, id, { state });
  // An earlier one in the same words would be taken for it.
  if (state === 'refused') updateMessage(key, id, { after: undefined });
  updateChat(key, ({ send }) => (send.asked?.id === id ? { send: { ...send, ...shown, error } } : {}));
  const answer = state === 'answered' && answerTo(key, id);
  if (!answer) return;
  // The answer stays below its question.
  updateMessage(key, answer.id, { after: answer.after ?? KEEPS_PLACE });
  sayAnswer(key, answer);
}

/** What wasn't sent is back where it can be. */
export function takeBack(key: string, asked: Asked): void {
  removeMessage(key, asked.id);
  returnToComposer(key, asked);
  moveQuestion(key, asked.id, 'settled');
}

/** It is looked for again, even if the service has refused it. What that has stored already is another one. */
export function raiseAfter(key: string, id: string): void {
  const { after } = findQuestion(key, id) ?? {};
  const others = findChat(key)?.messages.filter(isTheirs);
  if (after !== undefined) updateMessage(key, id, { after: Math.max(after, lastIdOf(others)) });
}

const lastIdOf = (messages: readonly ChatMessage[] = []): number =>
  Math.max(0, ...messages.map(({ messageId = 0 }) => messageId));

/** From now on the service may have it. What is kept here is how this page or the next finds it there. */
export function sendOff(chat: Chat, id: string): void {
  const { key, hasLoadedMessages, messages } = chat;
  const after = hasLoadedMessages ? lastIdOf(messages) : undefined;
  updateMessage(key, id, { after: after ?? UNKNOWN });
  changeQuestion(key, id, { after, sentAt: Date.now(), kind: isSlow(chat) ? 'slow' : 'quick' });
  moveQuestion(key, id, 'sent');
}

/** Whole, half or none. */
export function answerTo(key: string, questionId: string): ChatMessage | undefined {
  const messages = findChat(key)?.messages ?? [];
  return messages.find(({ isAssistant }, place) => isAssistant && messages[place - 1]?.id === questionId);
}
