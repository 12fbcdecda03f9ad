// Polls for the outcome of questions, so that nobody pays twice because an answer is late.
//
// A question that was sent is open until one of these things happens:
// - The question is deleted: by the user, or by the client in order to send it again.
// - The service has stored the complete answer, or refuses the question.
// - The service should have stored the question by now, but hasn't.
// - The longest time for this kind of answer has passed.
//
// After the end of a stream, a broken connection or a reload, the client checks for the answer, and doesn't send the
// question again. As long as the answer may still come, "Repeat" also only waits for it. If none has come by the end of
// this wait, the next press of "Repeat" sends the question again.
import { sleep } from '~/foundation/format/sleep';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { retryAfterSignIn } from '~/foundation/http/retryAfterSignIn';
import { findChat, updateMessage } from '../chatStore';
import { createNoAnswerError, getJob } from '../messageApi';
import { withoutWhitespace } from '../normalize';
import { MAX_CHECK_MS, MAX_SILENCE_MS } from '../questions/questionStates';
import {
  belongsInComposer,
  changeQuestion,
  findOpenQuestion,
  MATCHES_NO_ANSWER,
  ONE_LAST_CHECK,
  type QuestionUnderWay,
} from '../questions/questionsUnderWay';
import type { ChatAnswer } from '../types';
import { markAnswerLikely, STATE_CHECK_INTERVAL_MS, startAnswerTimeout } from './answerTimeout';
import { toReadableFailure } from './mediaRequest';
import { markAnsweredAndNotify, receiveAnswer } from './receiveAnswer';
import { findAnswer, setQuestionState } from './setQuestionState';
import { fetchAndMergeMessages } from './storedMessages';

const POLL_MS = 5000;
const JOB_POLL_MS = 3000;

/**
 * The client stops polling for an answer after this time, because no answer comes later. Some answers are `slow`: they
 * can take many minutes. The time is measured from `sentAt`: when the request was sent, when it ended, or when the
 * answer last grew, whichever is latest.
 */
export const MAX_ANSWER_WAIT_MS = { quick: 5 * 60_000, slow: 20 * 60_000 };
/**
 * After this time, the service has stored each question that it has received, except questions about photos. Those are
 * stored later, together with their answers.
 */
const STORED_AFTER_MS = 10_000;
/**
 * After an error, the service may still store the question and a part of the answer. It has done so after this time.
 */
const FAILURE_STORED_MS = 3000;

/**
 * What a check for an answer has found:
 * - "unseen": nothing, because the check failed.
 * - "missing": the service doesn't have the question, or no longer has its chat or job.
 * - "unanswered": the service has stored the question, but no complete answer.
 * - "at work": the service is working on the answer.
 * - "answered": the complete answer.
 */
export type AnswerCheckResult = 'unseen' | 'missing' | 'unanswered' | 'at work' | 'answered';

/** Returns "good" if the answer seems to be coming, "over" if the client must stop polling, and otherwise "unclear". */
export function assessCheckResult(
  { attached, kind = 'slow', sentAt = 0 }: QuestionUnderWay,
  finding: AnswerCheckResult,
  isRequestOpen: boolean,
): 'good' | 'unclear' | 'over' {
  const age = Date.now() - sentAt;
  // True if the service should have stored the question by now, but hasn't. Questions about photos are stored later.
  const isAbsent = finding === 'missing' && !attached?.pictures.length && age >= STORED_AFTER_MS;
  // While the request is open, photos may still be uploading, or the service may be working on the answer. So the
  // answer may still come, unless the question is missing on the service (`isAbsent`).
  const mayCome = isRequestOpen && !isAbsent;
  const isOver = (isAbsent && !isRequestOpen) || age >= MAX_ANSWER_WAIT_MS[mayCome ? 'slow' : kind];
  if (isOver && finding !== 'unseen') return 'over';
  return finding === 'at work' || mayCome ? 'good' : 'unclear';
}

/**
 * Polls until the outcome of a question is known. Resolves with nothing once the question is answered or deleted.
 * Otherwise resolves with the reason why no answer came. The question is still open then, and the caller must close it
 * and show the reason. `requestEnd` resolves when the request that sends the question ends, with or without an answer.
 */
export async function watchQuestion(key: string, id: string, requestEnd?: Promise<HttpError>) {
  let openRequest = requestEnd;
  const answerTimeout = startAnswerTimeout(key, id);
  try {
    for (;;) {
      const requestFailure = openRequest && (await Promise.race([openRequest, sleep(MAX_SILENCE_MS)]));
      // Waits before each check of a job, also before the first one, because the job has only just begun then.
      if (findOpenQuestion(key, id)?.jobId !== undefined) await sleep(JOB_POLL_MS);
      // The polling pauses while the client prepares to send the question again, edited or not. If that fails, the
      // polling continues.
      while (belongsInComposer(key, id)) await sleep(STATE_CHECK_INTERVAL_MS);
      if (requestFailure) {
        openRequest = undefined;
        // The request has ended, so the time limit for the answer begins again: the service may have received the
        // photos only now, or may be about to store an answer after a long silence.
        changeQuestion(key, id, { sentAt: Date.now() });
      }
      const question = findOpenQuestion(key, id);
      // The question was answered, or deleted: by the user, or by the client in order to send it again.
      if (!question) return undefined;
      if (requestFailure && isRefusal(requestFailure)) return requestFailure;
      const { jobId, sentAt = 0 } = question;
      const isRequestActive = openRequest !== undefined && Date.now() - sentAt < MAX_SILENCE_MS;
      const finding = isRequestActive ? 'at work' : await checkOutcome(key, question);
      if (!findOpenQuestion(key, id)) continue;
      if (finding instanceof HttpError) return finding;
      if (finding === 'answered') {
        markAnsweredAndNotify(key, id);
        return undefined;
      }
      const outlook = assessCheckResult(question, finding, openRequest !== undefined);
      if (outlook === 'good') answerTimeout.restart();
      // The service deletes a job some time after the job has ended. A last check of the chat's messages then shows
      // whether the service has stored the answer.
      if (finding === 'missing' && jobId !== undefined)
        changeQuestion(key, id, { jobId: undefined, sentAt: ONE_LAST_CHECK });
      else if (outlook === 'over') return createNoAnswerError();
      else if (!openRequest && jobId === undefined) await sleep(POLL_MS);
    }
  } finally {
    answerTimeout.end();
  }
}

/** Called when a part of an answer has arrived, so that the client doesn't give up on a long answer. */
export function noteAnswerProgress(key: string, id: string): void {
  markAnswerLikely(key, id);
  const { sentAt = 0 } = findOpenQuestion(key, id) ?? {};
  if (Date.now() - sentAt >= MAX_SILENCE_MS / 2) changeQuestion(key, id, { sentAt: Date.now() });
}

/**
 * Closes a question that got no answer, and shows the error. If the service itself has failed (status 500 or higher), a
 * last check for an answer comes first. The browser keeps the question only if the service hasn't stored it.
 */
export async function closeUnlessAnswered(key: string, id: string, failure: HttpError): Promise<void> {
  const error = toReadableFailure(failure);
  if (failure.isAnswered && failure.statusCode >= 500 && findOpenQuestion(key, id)) {
    // In spite of the error, the service may have the question and even its answer, or may be about to store them. A
    // last check shows that.
    setQuestionState(key, id, 'failing', error);
    changeQuestion(key, id, { jobId: undefined, sentAt: ONE_LAST_CHECK, begun: MATCHES_NO_ANSWER });
    await sleep(FAILURE_STORED_MS);
    if (!(await watchQuestion(key, id))) return;
  }
  setQuestionState(key, id, isQuestionStored(key, id) ? 'failed' : 'refused', error);
  const answer = findAnswer(key, id);
  if (answer) updateMessage(key, answer.id, { hasEnded: true });
  // While this question was open, the client may have hidden an answer, because it didn't know to which question the
  // answer belonged. Loading the messages again shows this answer.
  fetchAndMergeMessages(key).catch(() => {});
}

/**
 * Returns whether the service has stored the question, as far as this page knows. Only then can it be deleted there.
 */
export const isQuestionStored = (key: string, id: string): boolean =>
  findChat(key)?.messages.some((message) => message.id === id && message.messageId !== undefined) ?? false;

async function checkOutcome(key: string, { id, jobId }: QuestionUnderWay): Promise<AnswerCheckResult | HttpError> {
  const silence = sleep(MAX_CHECK_MS).then(() => Promise.reject(createNoAnswerError()));
  try {
    if (jobId === undefined) return await retryAfterSignIn(() => Promise.race([checkForAnswer(key, id), silence]));
    const { status, data } = await retryAfterSignIn(() => Promise.race([getJob(jobId), silence]));
    if (status !== 'completed' && status !== 'error') return 'at work';
    const answer = data as ChatAnswer | undefined;
    if (status === 'error' || !answer?.answer) return new HttpError(500, data);
    receiveAnswer(key, id, answer);
    return 'answered';
  } catch (cause) {
    // Status 404 means that the service no longer has the chat or the job. Any other failure says nothing about the
    // question, and the next check follows.
    return toHttpError(cause).statusCode === 404 ? 'missing' : 'unseen';
  }
}

/**
 * Loads and shows the stored messages, and returns what they say about a question. A complete answer replaces
 * an incomplete one.
 */
export async function checkForAnswer(key: string, id: string): Promise<AnswerCheckResult> {
  const stored = await fetchAndMergeMessages(key);
  const answer = findAnswer(key, id);
  const whole = answer?.messageId && stored.find((message) => message.id === answer.messageId);
  // `isQuestionStored` is used only if there is no stored answer, because it can be wrong: if the user has asked the
  // same question twice, the page may confuse the two.
  if (!answer || !whole || !(whole.text || whole.file || whole.files?.length))
    return isQuestionStored(key, id) ? 'unanswered' : 'missing';
  const { state } = findOpenQuestion(key, id) ?? {};
  // Only a part of the answer had arrived when the service reported an error, so the stored answer is incomplete.
  if (state === 'failing' && answer.heard !== undefined) return 'unanswered';
  // The stored answer is incomplete if it is only the beginning of `shown`. Usually, `shown` is the text that has
  // arrived here. If the user presses "Repeat" after an incomplete answer, `shown` also includes the error notice below
  // that text. The stored answer then counts as complete only if it has more text than has arrived here.
  const shown = (state && answer.heard) || answer.text;
  const text = whole.text ?? '';
  const [come, there] = [shown, text].map(withoutWhitespace) as [string, string];
  // More of the answer has arrived here than the service has stored.
  if (there.length < come.length && come.startsWith(there)) return 'unanswered';
  updateMessage(key, answer.id, { text, heard: undefined });
  return 'answered';
}
