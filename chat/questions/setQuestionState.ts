// Where a question begins and changes its state: what is kept of it, what the window of its chat shows and a screen reader
// says. That of an earlier page comes back as `left`.

import { mergeIntoDraft } from '~/attachments/attachments';
import { toKeptAttachments } from '~/attachments/keptAttachments';
import type { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage } from '~/messages/types';
import { findChat, removeMessage, updateChat, updateMessage } from '../chatStore';
import { IDLE_SEND_STATE } from '../newChat';
import type { Chat, QuestionWithAttachments } from '../types';
import { announceIfOnScreen } from './announceIfOnScreen';
import { hasSlowAnswers } from './answerKinds';
import { propertiesOfState, type QuestionState } from './questionStates';
import { changeQuestion, findQuestion, forgetQuestion, keepQuestion } from './questionsUnderWay';
import { isUnmatchedStoredMessage, KEEPS_PLACE, UNKNOWN_AFTER } from './sameMessage';

/** A question leaves the composer. Returns how to take that back: then all is as it was. */
export function beginQuestion(chatKey: string, asked: QuestionWithAttachments): () => void {
  const { id, text, attachments } = asked;
  const { send, messages = [] } = findChat(chatKey) ?? {};
  const { after } = messages.find((message) => message.id === id) ?? {};
  const attached = toKeptAttachments(attachments);
  const before = findQuestion(chatKey, id);
  keepQuestion(chatKey, id, { after, ...before, id, state: 'preparing', text, attached });
  updateChat(chatKey, { send: { ...IDLE_SEND_STATE, ...propertiesOfState('preparing').shown, question: asked } });
  return () => {
    keepQuestion(chatKey, id, before);
    updateMessage(chatKey, id, { after });
    // What had failed before may be back in the composer by now.
    const isThere = findChat(chatKey)?.messages.some((message) => message.id === send?.question?.id);
    updateChat(chatKey, { send: send?.question && !isThere ? IDLE_SEND_STATE : send });
  };
}

/** The window shows the question that was asked last: what becomes of an earlier one is kept alone. */
export function setQuestionState(
  chatKey: string,
  id: string,
  state: QuestionState,
  error: HttpError | null = null,
): void {
  const { shown, place } = propertiesOfState(state);
  if (place === 'nowhere') forgetQuestion(chatKey, id);
  else changeQuestion(chatKey, id, { state });
  // An earlier one in the same words would be taken for it.
  if (state === 'refused') updateMessage(chatKey, id, { after: undefined });
  updateChat(chatKey, ({ send }) => (send.question?.id === id ? { send: { ...send, ...shown, error } } : {}));
  const answer = state === 'answered' && findAnswer(chatKey, id);
  if (!answer) return;
  // The answer stays below its question.
  updateMessage(chatKey, answer.id, { after: answer.after ?? KEEPS_PLACE });
  announceIfOnScreen(chatKey, answer);
}

/** What wasn't sent is back where it can be. */
export function returnQuestionToComposer(chatKey: string, asked: QuestionWithAttachments): void {
  removeMessage(chatKey, asked.id);
  mergeIntoDraft(chatKey, asked);
  setQuestionState(chatKey, asked.id, 'settled');
}

/** It is looked for again, even if the service has refused it. What that has stored already is another one. */
export function ignoreEarlierMatches(chatKey: string, id: string): void {
  const { after } = findQuestion(chatKey, id) ?? {};
  const others = findChat(chatKey)?.messages.filter(isUnmatchedStoredMessage);
  if (after !== undefined) updateMessage(chatKey, id, { after: Math.max(after, lastIdOf(others)) });
}

const lastIdOf = (messages: readonly ChatMessage[] = []): number =>
  Math.max(0, ...messages.map(({ messageId = 0 }) => messageId));

/** From now on the service may have it. What is kept here is how this page or the next finds it there. */
export function markQuestionSent(chat: Chat, id: string): void {
  const { key, hasLoadedMessages, messages } = chat;
  const after = hasLoadedMessages ? lastIdOf(messages) : undefined;
  updateMessage(key, id, { after: after ?? UNKNOWN_AFTER });
  changeQuestion(key, id, { after, sentAt: Date.now(), kind: hasSlowAnswers(chat) ? 'slow' : 'quick' });
  setQuestionState(key, id, 'sent');
}

/** Whole, half or none. */
export function findAnswer(chatKey: string, questionId: string): ChatMessage | undefined {
  const messages = findChat(chatKey)?.messages ?? [];
  return messages.find(({ isAssistant }, place) => isAssistant && messages[place - 1]?.id === questionId);
}
