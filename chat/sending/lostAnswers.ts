// An answer that didn't come, or not whole, may stand at the service all the same: there it is looked for.
import { sleep } from '~/foundation/format/sleep';
import { HttpError } from '~/foundation/http/httpError';
import { lookFor } from '~/foundation/http/lookFor';
import { translate } from '~/foundation/shell/language';
import type { ChatMessage } from '~/messages/types';
import { findChat, updateMessage } from '../chatStore';
import type { ServerMessage } from '../types';
import { showOthers, showStored } from './messageIds';
import { answerTo, moveQuestion } from './questionStates';

/** By then the service has stored an answer that has ended. */
const STORED_AFTER_MS = 3000;

/** Stands below half an answer. */
export const breakNotice = (): string => `\n\n**${translate('chat:streaming_error')}**`;

export const brokenOff = () => new HttpError(500, undefined, false);

interface Patience {
  times?: number;
  /** So long it may take until the service has the question at all. */
  unknownMs?: number;
  /** From when the wait counts. */
  since?: number;
}

/**
 * Asking again would be paid for again. The service may have the answer, or be about to: it writes on without a listener.
 */
export async function findLostAnswer(
  key: string,
  questionId: string,
  { times, unknownMs = 0, since = Date.now() }: Patience = {},
): Promise<boolean> {
  const find = async () => {
    const state = await lookAtQuestion(key, questionId);
    return state === 'answered' || (state === 'unknown' && Date.now() - since >= unknownMs) ? state : undefined;
  };
  const isAnswered = (await lookFor(find, { times, since })) === 'answered';
  if (isAnswered) moveQuestion(key, questionId, 'answered');
  return isAnswered;
}

/** Shows what the service has stored since, also in the place of half an answer. "unknown": it doesn't have the question. */
export async function lookAtQuestion(key: string, questionId: string): Promise<'unknown' | 'unanswered' | 'answered'> {
  const stored = await (answerTo(key, questionId) ? showOthers(key) : showStored(key));
  const question = findChat(key)?.messages.find(({ id }) => id === questionId);
  if (question?.messageId === undefined) return 'unknown';
  const answer = answerTo(key, questionId);
  const whole = answer && findWhole(key, answer, stored)?.text;
  if (!answer || whole === undefined) return 'unanswered';
  if (answer.text === whole) return 'answered';
  // What broke off here may have broken off there, too.
  if (answer.text.startsWith(whole)) return 'unanswered';
  updateMessage(key, answer.id, { text: whole });
  return 'answered';
}

/** With the next question stored before it, an answer can't learn its id: then its beginning tells which one it is. */
function findWhole(key: string, answer: ChatMessage, stored: readonly ServerMessage[]): ServerMessage | undefined {
  if (answer.messageId !== undefined) return stored.find(({ id }) => id === answer.messageId);
  const begun = answer.text.replace(breakNotice(), '');
  const known = new Set(findChat(key)?.messages.map(({ messageId }) => messageId));
  return stored.find(({ id, type, text }) => type === 'assistant' && !known.has(id) && begun && text.startsWith(begun));
}

/** By the question, the looks for the rest of its answer. Nobody but a repetition waits for them. */
const looks = new Map<string, Promise<boolean>>();

export function lookForRest(key: string, questionId: string): void {
  moveQuestion(key, questionId, 'lost', brokenOff());
  looks.set(questionId, findLostAnswer(key, questionId));
}

/** Over HTTP/1.1 a connection that breaks may look like the end. */
export async function checkEnd(key: string, questionId: string): Promise<void> {
  await sleep(STORED_AFTER_MS);
  if (!(await findLostAnswer(key, questionId, { times: 1 }))) lookForRest(key, questionId);
}

/** For a question that is to be repeated. Rejects when the service can't be asked. */
export async function isAnsweredSince(key: string, questionId: string): Promise<boolean> {
  if (await looks.get(questionId)) return true;
  if ((await lookAtQuestion(key, questionId)) !== 'answered') return false;
  moveQuestion(key, questionId, 'answered');
  return true;
}
