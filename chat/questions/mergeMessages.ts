// Adds the service's stored messages to those on this page: decides which messages the chat shows, and in which order.
// The functions are pure.
import type { ChatMessage } from '~/messages/types';
import { normalizeMessage, withoutWhitespace } from '../normalize';
import type { ServerMessage } from '../types';
import { propertiesOfState } from './questionStates';
import { MIN_DISTINCTIVE_LENGTH, type QuestionUnderWay } from './questionsUnderWay';
import { isAwaitingServiceId, isUnmatchedStoredMessage, KEEPS_PLACE, matchStoredMessages } from './sameMessage';

interface MessagesToMerge {
  /** The chat's messages when the request for the stored messages was sent. */
  before: readonly ChatMessage[];
  shown: readonly ChatMessage[];
  stored: readonly ServerMessage[];
  questions: readonly QuestionUnderWay[];
}

/**
 * Returns all messages of a chat: those that this page shows, and those that only the service has. Leaves out messages
 * that the user has deleted while the service's messages were loading, and answers if it isn't clear yet which question
 * they belong to.
 */
export function mergeMessages({ before, shown, stored, questions }: MessagesToMerge): ChatMessage[] {
  // A message that the user has deleted during the request must not return. The chat may not have known the message's
  // service id. So the text of a deleted message is compared with the stored messages, too.
  const present = new Set(shown.map(({ id }) => id));
  const gone = before.filter(({ id }) => !present.has(id));
  // The service may store an answer after "Repeat" has deleted its question there.
  const late = stored.findLast(
    ({ id, type }, place) =>
      type === 'assistant' && stored[place - 1]?.type !== 'user' && !shown.some(({ messageId }) => messageId === id),
  );
  const here = [
    ...gone.map((message) => (isUnmatchedStoredMessage(message) ? { ...message, after: KEEPS_PLACE } : message)),
    ...shown.map((own) => (late && isHalfOf(late, own) ? { ...normalizeMessage(late), after: KEEPS_PLACE } : own)),
  ];
  const known = new Set(here.map(({ messageId }) => messageId));
  const added = stored.filter(({ id }) => !known.has(id)).map(normalizeMessage);
  const unstored = findAnswersWithoutText(shown, questions);
  const questionsBeforeReload = questions.filter(({ state }) => state === 'left');
  const matched = matchStoredMessages([...added, ...here], unstored, questionsBeforeReload).filter(
    ({ id }) => !gone.some((message) => message.id === id),
  );
  return placeStoredMessages(matched, questions);
}

/**
 * Returns whether `own` is the beginning of the answer `late`, and only on this page. It is there because the service has
 * refused the repeated question.
 */
const isHalfOf = ({ text }: ServerMessage, { isAssistant, messageId, after, heard }: ChatMessage): boolean =>
  Boolean(isAssistant && heard && (messageId ?? after) === undefined) &&
  withoutWhitespace(text ?? '').startsWith(withoutWhitespace(heard ?? ''));

/**
 * Returns whether the answer to a question may still come: the question is open, and the service hasn't responded with
 * an error.
 */
const isAwaited = (questions: readonly QuestionUnderWay[], question?: ChatMessage): boolean =>
  questions.some(
    ({ id, state }) => id === question?.id && state !== 'failing' && propertiesOfState(state).place === 'open',
  );

/**
 * Returns the failed answers of which no text has arrived, if an earlier question still waits for its answer. The
 * service hasn't stored these failed answers. So `matchStoredMessages` must not search for them: it could find the late
 * answer to the earlier question instead.
 */
const findAnswersWithoutText = (shown: readonly ChatMessage[], questions: readonly QuestionUnderWay[]): ChatMessage[] =>
  shown.filter(
    ({ heard }, place) =>
      heard === '' &&
      !isAwaited(questions, shown[place - 1]) &&
      shown.slice(0, place).some((message) => isAwaited(questions, message)),
  );

/**
 * Inserts the stored messages that match no message of this page, in the order in which the service stored them.
 *
 * Slow answers are an exception, because the service may store them after later questions. A slow answer is placed
 * below the question that it probably belongs to. If that question isn't clear yet, the answer is left out for now.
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
  // An answer surely belongs to the question above it if that question isn't open. The same holds for a question about
  // photos, because the service stores it together with its answer.
  const isCertain = (question: ChatMessage | undefined) =>
    question?.isAssistant === false && (!findOpen(question.id) || question.images !== undefined);
  // Answers that are known to belong to other questions than the open ones are placed first. Then it is clear which
  // questions have no answer yet.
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
    // The service may have stored a question from another browser tab between the question `own` and its answer. So
    // the answer in `message` belongs to `own` if it begins with the text that has already arrived as the answer to
    // `own`. A short text isn't enough, because many answers begin with the same few words.
    const isOwn = (own?.begun ?? '').length >= MIN_DISTINCTIVE_LENGTH;
    if (message.isAssistant && (isAnswered(above) || !isCertain(placed[above]) || isOwn)) {
      const { state } = questions.find(({ id }) => id === placed[above]?.id) ?? {};
      // This may be the answer that the chat shows already, in slightly different words. It is left out until the shown
      // one has a service id.
      if (state === 'answered' && placed.slice(above + 1, above + 2).some(isAwaitingServiceId)) continue;
      // Without `own`, the answer probably belongs to the first open question that shows no sign of an answer yet.
      const late = own ?? open.find(({ begun, jobId }) => begun === undefined && jobId === undefined);
      // A job is at work for one of the open questions. Only the job's result tells which question this answer belongs
      // to, so the answer is left out until then.
      if (late && open.some(({ jobId }) => jobId !== undefined)) continue;
      if (late) above = placed.findIndex(({ id }) => id === late.id);
    }
    // No message may come between a question and its answer.
    placed.splice(isAnswered(above) ? above + 2 : above + 1, 0, message);
  }
  return placed;
}
