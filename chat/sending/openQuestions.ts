// Nobody pays twice for an answer because it is late. A question that has left is open until the service has its whole
// answer, refuses it, or doesn't know it where by now it would; or until the longest time for its kind has passed. That a
// stream ends, the line is gone, the page loads anew or "Repeat" is pressed is only a reason to look.
import { sleep } from '~/foundation/format/sleep';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { sessionEnd, untilSignedIn } from '~/foundation/http/untilSignedIn';
import { findChat, updateMessage } from '../chatStore';
import { changeQuestion, findOpen, forgetQuestion, type QuestionUnderWay } from '../drafts/questionsUnderWay';
import type { ChatAnswer } from '../types';
import { LONGEST_MS } from './answerKinds';
import { getJob } from './messageApi';
import { bare, showOthers, showStored } from './messageIds';
import { answerTo, moveQuestion } from './questionStates';
import { receiveAnswer, welcomeAnswer } from './receiveAnswer';

const LOOK_MS = 5000;
const JOB_LOOK_MS = 3000;
/** By then the service has a question that has left, unless it came with photos: those it keeps together with its answer. */
const STORED_AFTER_MS = 10_000;
/** So long its user waits without a sign of the answer. */
const QUIET_TURNS = 55;
const TURN_MS = 1000;

/** Why there is no answer where the service has given no reason. */
export const brokenOff = () => new HttpError(500, undefined, false);

type Sight = 'unknown' | 'unanswered' | 'answered';

export const isOverdue = ({ kind = 'slow', sentAt = 0 }: QuestionUnderWay): boolean =>
  Date.now() - sentAt >= LONGEST_MS[kind];

/** By question. */
const watches = new Map<string, Promise<HttpError | undefined>>();
/** Of these the service has said that it is at work on an answer. */
const heard = new Set<string>();

/**
 * Looks for what becomes of a question until it is closed, once however many wait for that. Resolves with the reason why
 * no answer came: a refusal is for the caller to show.
 */
export function watchQuestion(key: string, id: string): Promise<HttpError | undefined> {
  const watch =
    watches.get(id) ??
    findEnd(key, id).finally(() => {
      watches.delete(id);
      heard.delete(id);
    });
  watches.set(id, watch);
  return watch;
}

async function findEnd(key: string, id: string): Promise<HttpError | undefined> {
  for (;;) {
    // The service has only just begun to work on it.
    if (findOpen(key, id)?.jobId !== undefined) await sleep(JOB_LOOK_MS);
    const question = findOpen(key, id);
    const messages = findChat(key)?.messages;
    // The user has deleted it, or its chat.
    if (!question || !messages) return undefined;
    // He has cleared its chat.
    if (!messages.some((message) => message.id === id)) return void forgetQuestion(key, id);
    const { jobId, attached, sentAt = 0 } = question;
    const isLast = isOverdue(question);
    const isStoredByNow = !attached?.pictures.length && Date.now() - sentAt >= STORED_AFTER_MS;
    const look = () => (jobId === undefined ? lookAtMessages(key, id) : lookAtJob(key, id, jobId));
    // One that fails is one of many, but for a chat that is gone.
    const sight = await untilSignedIn(look).catch((cause) =>
      toHttpError(cause).statusCode === 404 ? 'unknown' : 'unseen',
    );
    if (sight instanceof HttpError) return isRefusal(sight) ? sight : closeQuestion(key, id, sight);
    if (sight === 'answered') {
      // What came through a job has been welcomed.
      if (findOpen(key, id)) welcomeAnswer(key, id);
      return undefined;
    }
    const isClosed = isLast || (sight === 'unknown' && isStoredByNow);
    if (isClosed && sight !== 'unseen') return closeQuestion(key, id, brokenOff());
    if (sight === 'at work') heard.add(id);
    if (jobId === undefined) await sleep(LOOK_MS);
  }
}

/** What the service has needs no keeping. */
export function closeQuestion(key: string, id: string, failure: HttpError): HttpError {
  moveQuestion(key, id, isStored(key, id) ? 'failed' : 'refused', failure);
  return failure;
}

/** What was asked can be taken back there. */
export const isStored = (key: string, id: string): boolean =>
  findChat(key)?.messages.some((message) => message.id === id && message.messageId !== undefined) ?? false;

/**
 * For a question that the chat shows as awaited. Nobody is held up by one that stays open: after a while without a sign of
 * its answer, offline at once, he is told. False then; true when it is closed.
 */
export async function awaitInSight(key: string, id: string): Promise<boolean> {
  const end = watchQuestion(key, id);
  // Counted in turns: a page that has slept, or whose timers rest in the background, hasn't waited.
  for (let turns = 0; watches.has(id); turns += 1) {
    // Whoever has to sign in again is told that already.
    const isSessionOver = sessionEnd.getState().refusal !== null;
    if (isSessionOver || heard.delete(id)) turns = 0;
    if (!isSessionOver && (navigator.onLine === false || turns >= QUIET_TURNS)) {
      moveQuestion(key, id, 'lost', brokenOff());
      return false;
    }
    await Promise.race([end, sleep(TURN_MS)]);
  }
  return true;
}

/** The service's own word about a slow answer. A refusal of its ends the question. */
async function lookAtJob(key: string, id: string, jobId: string | number): Promise<Sight | 'at work' | HttpError> {
  try {
    const { status, data } = await getJob(jobId);
    if (status === 'error') return new HttpError(500, data);
    if (status !== 'completed') return 'at work';
    receiveAnswer(key, id, data as ChatAnswer);
    return 'answered';
  } catch (cause) {
    const failure = toHttpError(cause);
    if (failure.statusCode !== 404) throw failure;
    // It forgets a job some time after its end: then the answer is known by its place.
    changeQuestion(key, id, { jobId: undefined });
    return (await lookAtMessages(key, id)) === 'answered' ? 'answered' : failure;
  }
}

/** Shows what the service has stored since, also in the place of half an answer. */
export async function lookAtMessages(key: string, id: string): Promise<Sight> {
  const stored = await (answerTo(key, id) ? showOthers(key) : showStored(key));
  if (!isStored(key, id)) return 'unknown';
  const answer = answerTo(key, id);
  const whole = answer?.messageId && stored.find((message) => message.id === answer.messageId);
  if (!answer || !whole) return 'unanswered';
  // Below half of one that has failed stands a notice: the same half is no answer there either.
  const shown = (findOpen(key, id) && answer.begun) ?? answer.text;
  const [come, there] = [shown, whole.text].map(bare) as [string, string];
  // More has come here than is stored there.
  if (there.length < come.length && come.startsWith(there)) return 'unanswered';
  updateMessage(key, answer.id, { text: whole.text, begun: undefined });
  return 'answered';
}
