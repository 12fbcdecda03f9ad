// Which messages stand in a chat after a look at the service, and where: plain functions of what is shown, what is stored and
// which questions are under way.
import type { ChatMessage } from '~/messages/types';
import { normalizeMessage, withoutWhitespace } from '../normalize';
import type { ServerMessage } from '../types';
import { propertiesOfState } from './questionStates';
import { MIN_DISTINCTIVE_LENGTH, type QuestionUnderWay } from './questionsUnderWay';
import { isAwaitingServiceId, isUnmatchedStoredMessage, KEEPS_PLACE, matchStoredMessages } from './sameMessage';

interface MessagesToMerge {
  /** The chat's messages when the service was asked. */
  before: readonly ChatMessage[];
  shown: readonly ChatMessage[];
  stored: readonly ServerMessage[];
  questions: readonly QuestionUnderWay[];
}

/** Adds what isn't here yet. What is here, and missing there, stays. */
export function mergeMessages({ before, shown, stored, questions }: MessagesToMerge): ChatMessage[] {
  // What was deleted meanwhile stays away, also where its id wasn't known yet.
  const present = new Set(shown.map(({ id }) => id));
  const gone = before.filter(({ id }) => !present.has(id));
  const here = [
    ...gone.map((message) => (isUnmatchedStoredMessage(message) ? { ...message, after: KEEPS_PLACE } : message)),
    ...shown,
  ];
  const known = new Set(here.map(({ messageId }) => messageId));
  const added = stored.filter(({ id }) => !known.has(id)).map(normalizeMessage);
  const unstored = findEmpty(shown, questions);
  const left = questions.filter(({ state }) => state === 'left');
  const learnt = matchStoredMessages([...added, ...here], unstored, left).filter(
    ({ id }) => !gone.some((message) => message.id === id),
  );
  return placeStoredMessages(learnt, questions);
}

/** An answer may still come to it: the service hasn't failed it. */
const isAwaited = (questions: readonly QuestionUnderWay[], question?: ChatMessage): boolean =>
  questions.some(
    ({ id, state }) => id === question?.id && state !== 'failing' && propertiesOfState(state).place === 'open',
  );

/** Answers that failed before they began: what is stored beside one is a late one, while a question above awaits that. */
const findEmpty = (shown: readonly ChatMessage[], questions: readonly QuestionUnderWay[]): ChatMessage[] =>
  shown.filter(
    ({ heard }, place) =>
      heard === '' &&
      !isAwaited(questions, shown[place - 1]) &&
      shown.slice(0, place).some((message) => isAwaited(questions, message)),
  );

/**
 * Puts what the service has stored among what was written here, each below what was stored before it. An answer that would
 * stand below an open question, or below another answer, goes to the open question that it had begun to answer, or else to
 * the first one of which nothing is known. While it may be another's, it is left out. An answer that comes late was stored
 * after the questions that were asked meanwhile.
 */
export function placeStoredMessages(
  messages: readonly ChatMessage[],
  questions: readonly QuestionUnderWay[],
): ChatMessage[] {
  const findOpen = (id: string) =>
    questions.find((question) => question.id === id && propertiesOfState(question.state).place === 'open');
  const idOf = ({ messageId = Number.POSITIVE_INFINITY }: ChatMessage) => messageId;
  const placed = messages.filter((message) => !isUnmatchedStoredMessage(message));
  const isAnswered = (place: number) => placed[place + 1]?.isAssistant === true;
  const awaited = placed.filter((message) => isAwaited(questions, message));
  // What follows a question that isn't open is its answer. One about photos is stored together with its own.
  const isCertain = (question: ChatMessage | undefined) =>
    question?.isAssistant === false && (!findOpen(question.id) || question.images !== undefined);
  // Answers that are known to be others' come first: then it shows which questions still have none.
  const isUnclear = ({ isAssistant, messageId = 0 }: ChatMessage) =>
    isAssistant && awaited.length > 0 && !awaited.some(({ id }) => findOpen(id)?.others?.includes(messageId));

  const stored = messages.filter(isUnmatchedStoredMessage).sort((one, other) => idOf(one) - idOf(other));
  for (const message of stored.sort((one, other) => Number(isUnclear(one)) - Number(isUnclear(other)))) {
    const isAbove = (other: ChatMessage) =>
      idOf(other) < idOf(message) && !findOpen(other.id)?.others?.includes(idOf(message));
    let above = placed.findLastIndex(isAbove);
    const open = awaited
      .filter((question) => isAbove(question) && !isAnswered(placed.indexOf(question)))
      .flatMap(({ id }) => findOpen(id) ?? []);
    const own = open.find(
      ({ begun }) => begun !== undefined && withoutWhitespace(message.text).startsWith(withoutWhitespace(begun)),
    );
    // Another window may have asked that, and its answer be still to come. Many begin with the same few words.
    const isOwn = (own?.begun ?? '').length >= MIN_DISTINCTIVE_LENGTH;
    if (message.isAssistant && (isAnswered(above) || !isCertain(placed[above]) || isOwn)) {
      const { state } = questions.find(({ id }) => id === placed[above]?.id) ?? {};
      // It may be the same in other words, until the service is known to have that.
      if (state === 'answered' && placed.slice(above + 1, above + 2).some(isAwaitingServiceId)) continue;
      const late = own ?? open.find(({ begun, jobId }) => begun === undefined && jobId === undefined);
      // Whose it is, a job that is at work above will tell.
      if (late && open.some(({ jobId }) => jobId !== undefined)) continue;
      if (late) above = placed.findIndex(({ id }) => id === late.id);
    }
    // Nothing comes between a question and its answer.
    placed.splice(isAnswered(above) ? above + 2 : above + 1, 0, message);
  }
  return placed;
}
