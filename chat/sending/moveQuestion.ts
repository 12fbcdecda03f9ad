// The one place where a question changes its state: what is kept of it, and what the window of its chat shows.
import type { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage } from '~/messages/types';
import { keptAttachmentsOf } from '../attachments/keptAttachments';
import { findChat, updateChat } from '../chatStore';
import { type QuestionState, STATES } from '../drafts/questionStates';
import { changeQuestion, forgetQuestion, keepQuestion, type QuestionUnderWay } from '../drafts/questionsUnderWay';
import { IDLE } from '../newChat';
import type { Asked } from '../types';
import { isSlow } from './answerKinds';
import { sayAnswer } from './sayAnswer';

/** A question leaves the composer. Returns how to take that back: then all is as it was. */
export function beginQuestion(key: string, asked: Asked): () => void {
  const { id, text, attachments } = asked;
  const send = findChat(key)?.send;
  const putBack = keepQuestion(key, { id, state: 'preparing', text, attached: keptAttachmentsOf(attachments) });
  updateChat(key, { send: { ...IDLE, ...STATES.preparing.shown, asked } });
  return () => {
    putBack();
    updateChat(key, { send });
  };
}

/** The window shows the question that was asked last: what becomes of an earlier one is kept alone. */
export function moveQuestion(key: string, id: string, state: QuestionState, error: HttpError | null = null): void {
  const { shown, place } = STATES[state];
  if (place === 'nowhere') forgetQuestion(key, id);
  else changeQuestion(key, id, { state, ...findWhatIsKnown(key, id, state) });
  updateChat(key, ({ send }) => (send.asked?.id === id ? { send: { ...send, ...shown, error } } : {}));
  if (state === 'answered') sayAnswer(key, answerTo(key, id));
}

/** By which the next page finds it. */
function findWhatIsKnown(key: string, id: string, state: QuestionState): Partial<QuestionUnderWay> {
  const chat = findChat(key);
  if (state === 'doubtful') {
    const { messageId = 1 } = chat?.messages.find((message) => message.id === id) ?? {};
    return { after: messageId - 1 };
  }
  if (state !== 'sent' || !chat) return {};
  const after = Math.max(0, ...chat.messages.map(({ messageId = 0 }) => messageId));
  return { after, sentAt: Date.now(), kind: isSlow(chat) ? 'slow' : 'quick' };
}

/** Whole, half or none. */
export function answerTo(key: string, questionId: string): ChatMessage | undefined {
  const messages = findChat(key)?.messages ?? [];
  return messages.find(({ isAssistant }, place) => isAssistant && messages[place - 1]?.id === questionId);
}
