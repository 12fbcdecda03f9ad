// Begins questions and changes their state: what the browser stores, what the chat shows, and what screen readers
// announce. Questions that were sent before a reload are restored by `restoreQuestions` instead.

import { mergeIntoDraft } from '~/attachments/attachments';
import { toKeptAttachments } from '~/attachments/keptAttachments';
import type { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage } from '~/messages/types';
import { nameAfterPhotoAnswer } from '../changes/chatTitle';
import { findChat, removeMessage, updateChat, updateMessage } from '../chatStore';
import { IDLE_SEND_STATE } from '../newChat';
import { announceIfOnScreen } from '../questions/announceIfOnScreen';
import { hasSlowAnswers } from '../questions/answerKinds';
import { propertiesOfState, type QuestionState } from '../questions/questionStates';
import { changeQuestion, findQuestion, forgetQuestion, keepQuestion } from '../questions/questionsUnderWay';
import { isUnmatchedStoredMessage, KEEPS_PLACE, UNKNOWN_AFTER } from '../questions/sameMessage';
import type { Chat, QuestionWithAttachments } from '../types';

/**
 * Stores a question in the browser before it is sent, and shows that its answer is awaited. Returns a function that
 * undoes both. Doesn't add the question to the chat's messages.
 */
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
    // The chat's previous question may have failed, and may be back in the composer by now. Then the chat must not show
    // that question's error again.
    const isThere = findChat(chatKey)?.messages.some((message) => message.id === send?.question?.id);
    updateChat(chatKey, { send: send?.question && !isThere ? IDLE_SEND_STATE : send });
  };
}

/**
 * Changes the state of a question. The chat shows only the state of its latest question; for an earlier one, the state
 * is only stored.
 */
export function setQuestionState(
  chatKey: string,
  id: string,
  state: QuestionState,
  error: HttpError | null = null,
): void {
  const { shown, place } = propertiesOfState(state);
  if (place === 'nowhere') forgetQuestion(chatKey, id);
  else changeQuestion(chatKey, id, { state });
  // The service doesn't have a refused question. If the page searched for it among the service's messages, the page
  // could find another question with the same text. The page only searches for questions that have `after`.
  if (state === 'refused') updateMessage(chatKey, id, { after: undefined });
  updateChat(chatKey, ({ send }) => (send.question?.id === id ? { send: { ...send, ...shown, error } } : {}));
  const answer = state === 'answered' && findAnswer(chatKey, id);
  if (!answer) return;
  nameAfterPhotoAnswer(chatKey, id, answer.text);
  // Keeps the answer below its question when the service's messages are merged into the chat.
  updateMessage(chatKey, answer.id, { after: answer.after ?? KEEPS_PLACE });
  announceIfOnScreen(chatKey, answer);
}

/** Moves a question from the chat back into the composer, where the user can send it again. */
export function returnQuestionToComposer(chatKey: string, asked: QuestionWithAttachments): void {
  removeMessage(chatKey, asked.id);
  mergeIntoDraft(chatKey, asked);
  setQuestionState(chatKey, asked.id, 'settled');
}

/**
 * Prevents the client from mistaking an older message for this question or its answer. Called when the user repeats the
 * question, before the client checks whether the service has answered it.
 */
export function ignoreEarlierMatches(chatKey: string, id: string): void {
  // `after` isn't read from the message in the chat, because the message of a refused question has none.
  const { after } = findQuestion(chatKey, id) ?? {};
  const others = findChat(chatKey)?.messages.filter(isUnmatchedStoredMessage);
  // The client searches for this question and its answer only among messages with a higher id than `after`. The
  // messages in `others` belong to other questions, so `after` is raised to their highest id.
  if (after !== undefined) updateMessage(chatKey, id, { after: Math.max(after, lastIdOf(others)) });
}

const lastIdOf = (messages: readonly ChatMessage[] = []): number =>
  Math.max(0, ...messages.map(({ messageId = 0 }) => messageId));

/**
 * Changes the question's state to "sent". Also stores the id of the last message before the question, so that the page
 * can find the question among the service's messages later.
 */
export function markQuestionSent(chat: Chat, id: string): void {
  const { key, hasLoadedMessages, messages } = chat;
  const after = hasLoadedMessages ? lastIdOf(messages) : undefined;
  updateMessage(key, id, { after: after ?? UNKNOWN_AFTER });
  changeQuestion(key, id, { after, sentAt: Date.now(), kind: hasSlowAnswers(chat) ? 'slow' : 'quick' });
  setQuestionState(key, id, 'sent');
}

/** Returns the answer to a question, complete or not, if there is one. */
export function findAnswer(chatKey: string, questionId: string): ChatMessage | undefined {
  const messages = findChat(chatKey)?.messages ?? [];
  return messages.find(({ isAssistant }, place) => isAssistant && messages[place - 1]?.id === questionId);
}
