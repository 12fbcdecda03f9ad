// Nobody pays twice for an answer because it is late. A question that has left is open until the service has its whole
// answer, refuses it, or doesn't know it where by now it would; or until the longest time for its kind has passed. That a
// stream ends, the line is gone, the page loads anew or "Repeat" is pressed is only a reason to look.
import { sleep } from '~/foundation/format/sleep';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { sessionEnd, untilSignedIn } from '~/foundation/http/untilSignedIn';
import { findChat, updateMessage } from '../chatStore';
import { changeQuestion, findOpen, forgetQuestion } from '../drafts/questionsUnderWay';
import type { ChatAnswer } from '../types';
import { LONGEST_MS } from './answerKinds';
import { refusalInWords } from './mediaRequest';
import { getJob } from './messageApi';
import { bare, showOthers, showStored } from './messageIds';
import { answerTo, moveQuestion } from './questionStates';
import { receiveAnswer, welcomeAnswer } from './receiveAnswer';

const LOOK_MS = 5000;
const JOB_LOOK_MS = 3000;
/** A connection may die without a word. */
const SILENCE_MS = 30_000;
/** By then the service has a question that has left, unless it came with photos: those it keeps together with its answer. */
const STORED_AFTER_MS = 10_000;
/** So long its user waits without a sign of the answer. */
const QUIET_TURNS = 55;
const TURN_MS = 1000;

/** Why there is no answer where the service has given no reason. */
export const brokenOff = () => new HttpError(500, undefined, false);

type Sight = 'unknown' | 'unanswered' | 'answered';

/** Of a connection on which an answer may come: with the reason when none did. */
type LineEnd = Promise<HttpError | undefined>;

/** By question. */
const watches = new Map<string, Promise<HttpError | undefined>>();

/**
 * Looks for what becomes of a question until it is closed, once however many wait for that. Resolves with the reason why
 * no answer came, which is for whoever asked to show.
 */
export function watchQuestion(key: string, id: string, line?: LineEnd): Promise<HttpError | undefined> {
  const watch = watches.get(id) ?? findEnd(key, id, line).finally(() => watches.delete(id));
  watches.set(id, watch);
  return watch;
}

/** What is still being written isn't late, however long it gets. */
export function hearAnswer(key: string, id: string): void {
  const { sentAt = 0 } = findOpen(key, id) ?? {};
  if (Date.now() - sentAt >= SILENCE_MS / 2) changeQuestion(key, id, { sentAt: Date.now() });
}

async function findEnd(key: string, id: string, line?: LineEnd): Promise<HttpError | undefined> {
  const patience = beginPatience(key, id);
  let isLineOpen = line !== undefined;
  const lineEnd = line?.then((failure) => {
    isLineOpen = false;
    // Photos may have left only now, and what has long been silent may be about to come.
    changeQuestion(key, id, { sentAt: Date.now() });
    return failure;
  });
  try {
    for (;;) {
      const refusal = isLineOpen && (await Promise.race([lineEnd, sleep(SILENCE_MS)]));
      if (refusal && isRefusal(refusal)) return refusal;
      // The service has only just begun to work on it.
      if (findOpen(key, id)?.jobId !== undefined) await sleep(JOB_LOOK_MS);
      const question = findOpen(key, id);
      const messages = findChat(key)?.messages;
      // The user has deleted it, or its chat.
      if (!question || !messages) return undefined;
      // He has cleared its chat.
      if (!messages.some((message) => message.id === id)) return void forgetQuestion(key, id);
      const { jobId, attached, kind = 'slow', sentAt = 0 } = question;
      const age = Date.now() - sentAt;
      const hasLine = isLineOpen;
      if (hasLine && age < SILENCE_MS) continue;
      const look = () => (jobId === undefined ? lookAtMessages(key, id) : lookAtJob(key, id, jobId));
      // One that fails is one of many, but for a chat that is gone.
      const sight = await untilSignedIn(look).catch((cause) =>
        toHttpError(cause).statusCode === 404 ? 'unknown' : 'unseen',
      );
      if (sight instanceof HttpError) return sight;
      if (sight === 'answered') {
        // What came through a job has been welcomed.
        if (findOpen(key, id)) welcomeAnswer(key, id);
        return undefined;
      }
      const isMissing = sight === 'unknown' && !attached?.pictures.length && age >= STORED_AFTER_MS;
      // What the service has may still come while the line holds; many photos may be on their way for as long.
      const isAwaited = hasLine && !isMissing;
      const isClosed = age >= LONGEST_MS[isAwaited ? 'slow' : kind] || (isMissing && !hasLine);
      if (isClosed && sight !== 'unseen') return brokenOff();
      if (isAwaited || sight === 'at work') patience.renew();
      if (!isLineOpen && jobId === undefined) await sleep(LOOK_MS);
    }
  } finally {
    patience.end();
  }
}

/** Nobody is held up by a question that stays open: after a while without a sign of its answer, offline at once, he is told. */
function beginPatience(key: string, id: string) {
  let turns = 0;
  // Counted in turns: a page that has slept, or whose timers rest in the background, hasn't waited.
  const timer = setInterval(() => {
    const { asked, isAwaitingAnswer } = findChat(key)?.send ?? {};
    // Whoever has to sign in again is told that already.
    const isWaiting = asked?.id === id && isAwaitingAnswer && sessionEnd.getState().refusal === null;
    turns = isWaiting ? turns + 1 : 0;
    const isOver = turns > QUIET_TURNS || navigator.onLine === false;
    if (isWaiting && isOver) moveQuestion(key, id, 'lost', brokenOff());
  }, TURN_MS);
  return {
    renew: () => {
      turns = 0;
    },
    end: () => clearInterval(timer),
  };
}

/** Without an answer. What the service has needs no keeping. */
export const closeQuestion = (key: string, id: string, failure: HttpError): void =>
  moveQuestion(key, id, isStored(key, id) ? 'failed' : 'refused', refusalInWords(failure));

/** What was asked can be taken back there. */
export const isStored = (key: string, id: string): boolean =>
  findChat(key)?.messages.some((message) => message.id === id && message.messageId !== undefined) ?? false;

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
