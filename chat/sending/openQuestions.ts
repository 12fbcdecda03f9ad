// Nobody pays twice for an answer because it is late. A question that has left is open until the service has its whole
// answer, refuses it, or doesn't know it where by now it would; or until the longest time for its kind has passed. That a
// stream ends, the line is gone, the page loads anew or "Repeat" is pressed is only a reason to look. Whoever presses that
// again after a whole wait in vain has the last word.
import { sleep } from '~/foundation/format/sleep';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { retryAfterSignIn } from '~/foundation/http/retryAfterSignIn';
import { findChat, updateMessage } from '../chatStore';
import { withoutWhitespace } from '../normalize';
import { MAX_REQUEST_MS, MAX_SILENCE_MS } from '../questions/questionStates';
import {
  belongsInComposer,
  changeQuestion,
  findOpenQuestion,
  MATCHES_NO_ANSWER,
  ONE_LAST_LOOK,
  type QuestionUnderWay,
} from '../questions/questionsUnderWay';
import { findAnswer, setQuestionState } from '../questions/setQuestionState';
import type { ChatAnswer } from '../types';
import { markAnswerLikely, STATE_CHECK_INTERVAL_MS, startAnswerTimeout } from './answerTimeout';
import { toReadableFailure } from './mediaRequest';
import { createNoAnswerError, getJob } from './messageApi';
import { markAnsweredAndNotify, receiveAnswer } from './receiveAnswer';
import { fetchAndMergeMessages } from './storedMessages';

const POLL_MS = 5000;
const JOB_POLL_MS = 3000;

/** Counted from when the question left, or its answer last grew. Later than that nothing comes. */
export const MAX_ANSWER_WAIT_MS = { quick: 5 * 60_000, slow: 20 * 60_000 };
/** By then the service has a question that has left, unless it came with photos: those it keeps together with its answer. */
const STORED_AFTER_MS = 10_000;
/** By then it has stored what has failed. */
const FAILURE_STORED_MS = 3000;

/** What a look at the service has shown. */
export type Finding = 'unseen' | 'missing' | 'unanswered' | 'at work' | 'answered';

/** "good": there is a sign of it. "over": nobody needs to look again. */
export function assessFinding(
  { attached, kind = 'slow', sentAt = 0 }: QuestionUnderWay,
  finding: Finding,
  isRequestOpen: boolean,
): 'good' | 'unclear' | 'over' {
  const age = Date.now() - sentAt;
  const isAbsent = finding === 'missing' && !attached?.pictures.length && age >= STORED_AFTER_MS;
  // Many photos may be on their way for long, and what the service has may still come while the line holds.
  const mayCome = isRequestOpen && !isAbsent;
  const isOver = (isAbsent && !isRequestOpen) || age >= MAX_ANSWER_WAIT_MS[mayCome ? 'slow' : kind];
  if (isOver && finding !== 'unseen') return 'over';
  return finding === 'at work' || mayCome ? 'good' : 'unclear';
}

/**
 * Looks for what becomes of a question until it is closed. Resolves with the reason why no answer came, which is for whoever
 * asked to show: the question is still open then. `openLine` says how the request has ended on which the answer may come.
 */
export async function watchQuestion(key: string, id: string, requestEnd?: Promise<HttpError>) {
  let line = requestEnd;
  const answerTimeout = startAnswerTimeout(key, id);
  try {
    for (;;) {
      const lineEnd = line && (await Promise.race([line, sleep(MAX_SILENCE_MS)]));
      // The service has only just begun to work on it.
      if (findOpenQuestion(key, id)?.jobId !== undefined) await sleep(JOB_POLL_MS);
      while (belongsInComposer(key, id)) await sleep(STATE_CHECK_INTERVAL_MS);
      if (lineEnd) {
        line = undefined;
        // Photos may have left only now, and what has long been silent may be about to come.
        changeQuestion(key, id, { sentAt: Date.now() });
      }
      const question = findOpenQuestion(key, id);
      // Answered, or deleted by the user.
      if (!question) return undefined;
      if (lineEnd && isRefusal(lineEnd)) return lineEnd;
      const { jobId, sentAt = 0 } = question;
      const isSpeaking = line !== undefined && Date.now() - sentAt < MAX_SILENCE_MS;
      const finding = isSpeaking ? 'at work' : await look(key, question);
      if (!findOpenQuestion(key, id)) continue;
      if (finding instanceof HttpError) return finding;
      if (finding === 'answered') {
        markAnsweredAndNotify(key, id);
        return undefined;
      }
      const outlook = assessFinding(question, finding, line !== undefined);
      if (outlook === 'good') answerTimeout.restart();
      // The service forgets a job some time after its end: a last look tells whether its answer is there.
      if (finding === 'missing' && jobId !== undefined)
        changeQuestion(key, id, { jobId: undefined, sentAt: ONE_LAST_LOOK });
      else if (outlook === 'over') return createNoAnswerError();
      else if (!line && jobId === undefined) await sleep(POLL_MS);
    }
  } finally {
    answerTimeout.end();
  }
}

/** What is still being written isn't late, however long it gets. */
export function noteAnswerProgress(key: string, id: string): void {
  markAnswerLikely(key, id);
  const { sentAt = 0 } = findOpenQuestion(key, id) ?? {};
  if (Date.now() - sentAt >= MAX_SILENCE_MS / 2) changeQuestion(key, id, { sentAt: Date.now() });
}

/** Without an answer. What the service has needs no keeping. */
export async function closeUnlessAnswered(key: string, id: string, failure: HttpError): Promise<void> {
  const error = toReadableFailure(failure);
  if (failure.isAnswered && failure.statusCode >= 500 && findOpenQuestion(key, id)) {
    // A service that has failed may have the question, and even its answer, or be about to store them: a last look tells.
    setQuestionState(key, id, 'failing', error);
    changeQuestion(key, id, { jobId: undefined, sentAt: ONE_LAST_LOOK, begun: MATCHES_NO_ANSWER });
    await sleep(FAILURE_STORED_MS);
    if (!(await watchQuestion(key, id))) return;
  }
  setQuestionState(key, id, isQuestionStored(key, id) ? 'failed' : 'refused', error);
  const answer = findAnswer(key, id);
  if (answer) updateMessage(key, answer.id, { hasEnded: true });
  // An answer to another one may have waited for that.
  fetchAndMergeMessages(key).catch(() => {});
}

/** As far as this page knows. By its id it can be deleted there. */
export const isQuestionStored = (key: string, id: string): boolean =>
  findChat(key)?.messages.some((message) => message.id === id && message.messageId !== undefined) ?? false;

async function look(key: string, { id, jobId }: QuestionUnderWay): Promise<Finding | HttpError> {
  const silence = sleep(MAX_REQUEST_MS).then(() => Promise.reject(createNoAnswerError()));
  try {
    if (jobId === undefined) return await retryAfterSignIn(() => Promise.race([checkForAnswer(key, id), silence]));
    const { status, data } = await retryAfterSignIn(() => Promise.race([getJob(jobId), silence]));
    if (status === 'error') return new HttpError(500, data);
    if (status !== 'completed') return 'at work';
    receiveAnswer(key, id, data as ChatAnswer);
    return 'answered';
  } catch (cause) {
    // One that fails is one of many, but for a chat or a job that is gone.
    return toHttpError(cause).statusCode === 404 ? 'missing' : 'unseen';
  }
}

/** Shows what the service has stored since, also in the place of half an answer. */
export async function checkForAnswer(key: string, id: string): Promise<Finding> {
  const stored = await fetchAndMergeMessages(key);
  const answer = findAnswer(key, id);
  const whole = answer?.messageId && stored.find((message) => message.id === answer.messageId);
  // Its question may have been taken for an earlier one in the same words.
  if (!answer || !whole) return isQuestionStored(key, id) ? 'unanswered' : 'missing';
  const { state } = findOpenQuestion(key, id) ?? {};
  // By its own word the service has only half.
  if (state === 'failing' && answer.heard !== undefined) return 'unanswered';
  // Below half of one that has failed stands a notice: the same half is no answer there either.
  const shown = (state && answer.heard) || answer.text;
  const [come, there] = [shown, whole.text].map(withoutWhitespace) as [string, string];
  // More has come here than is stored there.
  if (there.length < come.length && come.startsWith(there)) return 'unanswered';
  updateMessage(key, answer.id, { text: whole.text, heard: undefined });
  return 'answered';
}
