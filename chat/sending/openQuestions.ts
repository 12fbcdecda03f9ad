// Nobody pays twice for an answer because it is late. A question that has left is open until the service has its whole
// answer, refuses it, or doesn't know it where by now it would; or until the longest time for its kind has passed. That a
// stream ends, the line is gone, the page loads anew or "Repeat" is pressed is only a reason to look. Whoever presses that
// again after a whole wait in vain has the last word.
import { sleep } from '~/foundation/format/sleep';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { untilSignedIn } from '~/foundation/http/untilSignedIn';
import { findChat, updateMessage } from '../chatStore';
import { bare } from '../normalize';
import { answerTo, moveQuestion } from '../questions/moveQuestion';
import { LONGEST_LOOK_MS, SILENCE_MS } from '../questions/questionStates';
import {
  changeQuestion,
  findOpen,
  isHeldBack,
  MATCHES_NO_ANSWER,
  ONE_LAST_LOOK,
  type QuestionUnderWay,
} from '../questions/questionsUnderWay';
import type { ChatAnswer } from '../types';
import { refusalInWords } from './mediaRequest';
import { brokenOff, getJob } from './messageApi';
import { createPatience, giveHope, TURN_MS } from './patience';
import { receiveAnswer, welcomeAnswer } from './receiveAnswer';
import { showStored } from './storedMessages';

const LOOK_MS = 5000;
const JOB_LOOK_MS = 3000;

/** Counted from when the question left, or its answer last grew. Later than that nothing comes. */
export const LONGEST_MS = { quick: 5 * 60_000, slow: 20 * 60_000 };
/** By then the service has a question that has left, unless it came with photos: those it keeps together with its answer. */
const STORED_AFTER_MS = 10_000;
/** By then it has stored what has failed. */
const FAILURE_STORED_MS = 3000;

/** What a look at the service has shown. */
export type Finding = 'unseen' | 'missing' | 'unanswered' | 'at work' | 'answered';

/** "good": there is a sign of it. "over": nobody needs to look again. */
export function outlookOf(
  { attached, kind = 'slow', sentAt = 0 }: QuestionUnderWay,
  finding: Finding,
  hasLine: boolean,
): 'good' | 'unclear' | 'over' {
  const age = Date.now() - sentAt;
  const isAbsent = finding === 'missing' && !attached?.pictures.length && age >= STORED_AFTER_MS;
  // Many photos may be on their way for long, and what the service has may still come while the line holds.
  const mayCome = hasLine && !isAbsent;
  const isOver = (isAbsent && !hasLine) || age >= LONGEST_MS[mayCome ? 'slow' : kind];
  if (isOver && finding !== 'unseen') return 'over';
  return finding === 'at work' || mayCome ? 'good' : 'unclear';
}

/**
 * Looks for what becomes of a question until it is closed. Resolves with the reason why no answer came, which is for whoever
 * asked to show: the question is still open then. `openLine` says how the request has ended on which the answer may come.
 */
export async function watchQuestion(key: string, id: string, openLine?: Promise<HttpError>) {
  let line = openLine;
  const patience = createPatience(key, id);
  try {
    for (;;) {
      const lineEnd = line && (await Promise.race([line, sleep(SILENCE_MS)]));
      // The service has only just begun to work on it.
      if (findOpen(key, id)?.jobId !== undefined) await sleep(JOB_LOOK_MS);
      while (isHeldBack(key, id)) await sleep(TURN_MS);
      if (lineEnd) {
        line = undefined;
        // Photos may have left only now, and what has long been silent may be about to come.
        changeQuestion(key, id, { sentAt: Date.now() });
      }
      const question = findOpen(key, id);
      // Answered, or deleted by the user.
      if (!question) return undefined;
      if (lineEnd && isRefusal(lineEnd)) return lineEnd;
      const { jobId, sentAt = 0 } = question;
      const isSpeaking = line !== undefined && Date.now() - sentAt < SILENCE_MS;
      const finding = isSpeaking ? 'at work' : await look(key, question);
      if (!findOpen(key, id)) continue;
      if (finding instanceof HttpError) return finding;
      if (finding === 'answered') {
        welcomeAnswer(key, id);
        return undefined;
      }
      const outlook = outlookOf(question, finding, line !== undefined);
      if (outlook === 'good') patience.renew();
      // The service forgets a job some time after its end: a last look tells whether its answer is there.
      if (finding === 'missing' && jobId !== undefined)
        changeQuestion(key, id, { jobId: undefined, sentAt: ONE_LAST_LOOK });
      else if (outlook === 'over') return brokenOff();
      else if (!line && jobId === undefined) await sleep(LOOK_MS);
    }
  } finally {
    patience.end();
  }
}

/** What is still being written isn't late, however long it gets. */
export function hearAnswer(key: string, id: string): void {
  giveHope(key, id);
  const { sentAt = 0 } = findOpen(key, id) ?? {};
  if (Date.now() - sentAt >= SILENCE_MS / 2) changeQuestion(key, id, { sentAt: Date.now() });
}

/** Without an answer. What the service has needs no keeping. */
export async function closeUnlessAnswered(key: string, id: string, failure: HttpError): Promise<void> {
  const error = refusalInWords(failure);
  if (failure.isAnswered && failure.statusCode >= 500 && findOpen(key, id)) {
    // A service that has failed may have the question, and even its answer, or be about to store them: a last look tells.
    moveQuestion(key, id, 'failing', error);
    changeQuestion(key, id, { jobId: undefined, sentAt: ONE_LAST_LOOK, begun: MATCHES_NO_ANSWER });
    await sleep(FAILURE_STORED_MS);
    if (!(await watchQuestion(key, id))) return;
  }
  moveQuestion(key, id, isStored(key, id) ? 'failed' : 'refused', error);
  const answer = answerTo(key, id);
  if (answer) updateMessage(key, answer.id, { hasEnded: true });
  // An answer to another one may have waited for that.
  showStored(key).catch(() => {});
}

/** As far as this page knows. By its id it can be deleted there. */
export const isStored = (key: string, id: string): boolean =>
  findChat(key)?.messages.some((message) => message.id === id && message.messageId !== undefined) ?? false;

async function look(key: string, { id, jobId }: QuestionUnderWay): Promise<Finding | HttpError> {
  const silence = sleep(LONGEST_LOOK_MS).then(() => Promise.reject(brokenOff()));
  try {
    if (jobId === undefined) return await untilSignedIn(() => Promise.race([lookAtMessages(key, id), silence]));
    const { status, data } = await untilSignedIn(() => Promise.race([getJob(jobId), silence]));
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
export async function lookAtMessages(key: string, id: string): Promise<Finding> {
  const stored = await showStored(key);
  const answer = answerTo(key, id);
  const whole = answer?.messageId && stored.find((message) => message.id === answer.messageId);
  // Its question may have been taken for an earlier one in the same words.
  if (!answer || !whole) return isStored(key, id) ? 'unanswered' : 'missing';
  const { state } = findOpen(key, id) ?? {};
  // By its own word the service has only half.
  if (state === 'failing' && answer.heard !== undefined) return 'unanswered';
  // Below half of one that has failed stands a notice: the same half is no answer there either.
  const shown = (state && answer.heard) || answer.text;
  const [come, there] = [shown, whole.text].map(bare) as [string, string];
  // More has come here than is stored there.
  if (there.length < come.length && come.startsWith(there)) return 'unanswered';
  updateMessage(key, answer.id, { text: whole.text, heard: undefined });
  return 'answered';
}
