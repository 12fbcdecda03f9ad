// What becomes of a question from the press of a button to its answer. Its state says what the window of its chat shows,
// and where the next page finds the question, should this one go.
import type { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage } from '~/messages/types';
import { keptAttachmentsOf } from '../attachments/keptAttachments';
import { findChat, updateChat } from '../chatStore';
import { changeQuestion, forgetQuestion, keepQuestion, settleQuestion } from '../drafts/questionsUnderWay';
import { IDLE } from '../newChat';
import type { Asked, SendState } from '../types';
import { isSlow } from './answerKinds';
import { sayAnswer } from './sayAnswer';

interface Meaning {
  shown: Partial<SendState>;
  /** Where it was, unless this says otherwise. */
  next?: 'in the composer' | 'at the service' | 'perhaps at the service' | 'elsewhere' | 'nowhere';
}

const AWAITED = { isAwaitingAnswer: true, isStreamRunning: false };
const WRITTEN = { isAwaitingAnswer: false, isStreamRunning: true };
const ENDED = { isAwaitingAnswer: false, isStreamRunning: false };

const STATES = {
  /** Something comes first: its chat is made, links are asked about, what it replaces is deleted. */
  preparing: { shown: AWAITED, next: 'in the composer' },
  /** From here on the service may have it. */
  sent: { shown: AWAITED, next: 'at the service' },
  answering: { shown: WRITTEN },
  /** It had been lost, and is looked for again. */
  awaited: { shown: AWAITED },
  /** No whole answer came, and nobody knows what the service did. */
  lost: { shown: ENDED },
  /** The service doesn't have it, nor will it. */
  refused: { shown: ENDED, next: 'in the composer' },
  /** Can be asked again, and needs no keeping: the service has it. */
  failed: { shown: ENDED, next: 'elsewhere' },
  /** So can this one, but its deletion may have gone through: the next page finds out. */
  doubtful: { shown: ENDED, next: 'perhaps at the service' },
  /** Back in the composer, deleted, handed on, or about to be asked again. */
  settled: { shown: IDLE, next: 'elsewhere' },
  /** The browser needs no longer keep what came with it, once the service has the answer, too. */
  answered: { shown: IDLE, next: 'nowhere' },
} satisfies Record<string, Meaning>;

export type QuestionState = keyof typeof STATES;

/** A question leaves the composer. Returns how to take that back: then all is as it was. */
export function beginQuestion(key: string, asked: Asked): () => void {
  const { id, text, attachments } = asked;
  const send = findChat(key)?.send;
  const putBack = keepQuestion(key, { id, text, attached: keptAttachmentsOf(attachments) });
  updateChat(key, { send: { ...IDLE, ...AWAITED, asked } });
  return () => {
    putBack();
    updateChat(key, { send });
  };
}

/** The window shows the question that was asked last: what becomes of an earlier one is kept alone. */
export function moveQuestion(key: string, id: string, state: QuestionState, error: HttpError | null = null): void {
  const { shown, next }: Meaning = STATES[state];
  const answer = answerTo(key, id);
  const chat = findChat(key);
  if (next === 'nowhere' && answer?.begun !== undefined) changeQuestion(key, id, { isAnswered: true });
  else if (next === 'nowhere') settleQuestion(key, id);
  else if (next === 'elsewhere') forgetQuestion(key, id);
  else if (next === 'perhaps at the service') {
    const { messageId = 1 } = chat?.messages.find((message) => message.id === id) ?? {};
    changeQuestion(key, id, { after: messageId - 1, isAnswered: true });
  } else if (next === 'in the composer') changeQuestion(key, id, { after: undefined });
  else if (next === 'at the service' && chat) {
    const after = Math.max(0, ...chat.messages.map(({ messageId = 0 }) => messageId));
    changeQuestion(key, id, { after, sentAt: Date.now(), kind: isSlow(chat) ? 'slow' : 'quick' });
  }
  updateChat(key, ({ send }) => (send.asked?.id === id ? { send: { ...send, ...shown, error } } : {}));
  if (state === 'answered') sayAnswer(key, answer);
}

/** Whole, half or none. */
export function answerTo(key: string, questionId: string): ChatMessage | undefined {
  const messages = findChat(key)?.messages ?? [];
  return messages.find(({ isAssistant }, place) => isAssistant && messages[place - 1]?.id === questionId);
}
