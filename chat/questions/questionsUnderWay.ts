// Questions that have left the composer. Until the service has stored them, the browser keeps them, so that none is
// lost when the page closes.
import { create } from 'zustand';
import type { KeptAttachments } from '~/attachments/keptAttachments';
import { deleteUnusedFiles } from '~/attachments/keptFiles';
import { propertiesOfState, type QuestionState } from './questionStates';

/**
 * What the page remembers of a question that has left the composer. Stored in the browser's local storage as `underWay`
 * of `KeptDraft`, so the fields must keep their names.
 */
export interface QuestionUnderWay {
  /** The client's id of the question's message. */
  id: string;
  state: QuestionState;
  text: string;
  attached?: KeptAttachments;
  /** The service's id of the last message above the question when it was sent. The question itself has a higher id. */
  after?: number;
  /**
   * The service's ids of later answers that belong to other questions. None of them can be the answer to this question.
   */
  others?: readonly number[];
  /**
   * The latest of these times: when the request was sent, when it ended, or (roughly) when the answer last grew. With
   * `ONE_LAST_CHECK`, the client checks only once more for an answer.
   */
  sentAt?: number;
  /** "quick": the answer comes soon, streamed or complete. "slow": the answer can take many minutes. */
  kind?: 'quick' | 'slow';
  /** The id of the service's job on a slow answer. The client polls this job for the answer, also after a reload. */
  jobId?: string | number;
  /** The first words of the answer. They identify the answer among the stored messages. */
  begun?: string;
}

/**
 * The value of `sentAt` that ends the wait for an answer: the client checks the service's messages once more, and then
 * stops polling. A refused question may still have this value. Browsers store it, so it must stay as it is.
 */
export const ONE_LAST_CHECK = 0;
/**
 * The value of `begun` after the service has responded with an error. No answer begins with this character, so the
 * client can't find the answer by its first words. Only the message directly after the question can then be its answer.
 * Browsers store this value, so it must stay as it is.
 */
export const MATCHES_NO_ANSWER = '\0';

/**
 * By the chat's key: the questions that have left the composer and are still stored in the browser. Some of them may be
 * refused or answered already.
 */
export const questionsUnderWayStore = create<Record<string, readonly QuestionUnderWay[]>>(() => ({}));

/** Returns a chat's questions from the store. Questions from before a reload are missing until they are restored. */
export const questionsUnderWay = (chatKey: string): readonly QuestionUnderWay[] =>
  questionsUnderWayStore.getState()[chatKey] ?? [];

/** Returns a question from the store, if it is still there. */
export const findQuestion = (chatKey: string, id: string): QuestionUnderWay | undefined =>
  questionsUnderWay(chatKey).find((question) => question.id === id);

/**
 * Returns whether the question goes back into the composer after a reload, because its request wasn't sent or was
 * refused.
 */
export const mustReturnToComposer = ({ state, after }: QuestionUnderWay): boolean =>
  // An earlier version of the client stored questions without a state. Of those, only the sent ones have an `after`.
  state ? propertiesOfState(state).place === 'in the composer' : after === undefined;

/**
 * Returns whether the question hasn't been sent yet, is about to be sent again, or was refused. After a reload, such a
 * question returns to the composer.
 */
export const belongsInComposer = (chatKey: string, id: string): boolean =>
  questionsUnderWay(chatKey).some((question) => question.id === id && mustReturnToComposer(question));

/** Returns the question if its request was sent and its outcome isn't known yet. */
export const findOpenQuestion = (chatKey: string, id: string): QuestionUnderWay | undefined =>
  questionsUnderWay(chatKey).find(
    (question) => question.id === id && propertiesOfState(question.state).place === 'open',
  );

/**
 * Replaces, adds or (without `question`) removes a stored question. The questions stay in the order in which they were
 * asked.
 */
export function keepQuestion(chatKey: string, id: string, question?: QuestionUnderWay): void {
  const isNew = question && !findQuestion(chatKey, id);
  const changed = questionsUnderWay(chatKey).flatMap((other) => (other.id === id ? (question ?? []) : other));
  questionsUnderWayStore.setState({ [chatKey]: isNew ? [...changed, question] : changed });
}

/** Changes a stored question. A question that has been removed is not stored again. */
export function changeQuestion(chatKey: string, id: string, changes: Partial<QuestionUnderWay>): void {
  const question = findQuestion(chatKey, id);
  if (question) keepQuestion(chatKey, id, { ...question, ...changes });
}

/**
 * Only a beginning of at least this length identifies an answer, because many answers begin with the same few words.
 */
export const MIN_DISTINCTIVE_LENGTH = 100;

/**
 * Stores the first words of a growing answer. It does so only when the text has doubled, because each change is written
 * to the browser's storage at once.
 */
export function keepFirstWords(chatKey: string, id: string, text: string): void {
  const { length } = findQuestion(chatKey, id)?.begun ?? '';
  const isTold = length >= MIN_DISTINCTIVE_LENGTH || text.trim().length <= 2 * length;
  if (!isTold) changeQuestion(chatKey, id, { begun: text.slice(0, 2 * MIN_DISTINCTIVE_LENGTH) });
}

/**
 * Adds the questions that were under way when the page was reloaded or closed. A `sentAt` in the future is replaced by
 * the present time, because the device's clock may have been set back since.
 */
export function restoreQuestions(chatKey: string, questions: readonly QuestionUnderWay[]): void {
  const returned = questions.map((question) => {
    return { ...question, state: 'left' as const, sentAt: Math.min(question.sentAt ?? 0, Date.now()) };
  });
  questionsUnderWayStore.setState({ [chatKey]: [...returned, ...questionsUnderWay(chatKey)] });
}

/**
 * Returns the restored questions and marks them as sent, so that the next call doesn't return them again. They stay
 * stored until their outcome is known.
 */
export function takeRestoredQuestions(chatKey: string): QuestionUnderWay[] {
  const returned = questionsUnderWay(chatKey).filter(({ state }) => state === 'left');
  const take = (question: QuestionUnderWay): QuestionUnderWay =>
    question.state === 'left' ? { ...question, state: 'sent' } : question;
  if (returned.length > 0) questionsUnderWayStore.setState({ [chatKey]: questionsUnderWay(chatKey).map(take) });
  return returned;
}

/**
 * Removes a question from `questionsUnderWayStore`, and so from the browser's storage. Called, for example, when the
 * question is back in the composer, or when the user has deleted it.
 */
export const forgetQuestion = (chatKey: string, id: string): void => keepQuestion(chatKey, id);

/**
 * Removes an answered question from `questionsUnderWayStore`, and deletes the photos that the browser kept for it. By
 * now, the service should have stored the question and its answer. Also notes the answer's id in the chat's other
 * questions in this store, and may make the client wait longer for their answers.
 */
export function forgetAnsweredQuestion(chatKey: string, id: string, answerId = 0): void {
  const { attached, kind, jobId } = findQuestion(chatKey, id) ?? {};
  // The service may store the answer to a slow question after the answers to later questions. If the client has
  // confused these answers, the slow one is still missing. So the client now waits for the answers to all other
  // questions as long as for a slow answer.
  const longest = kind === 'slow' && jobId === undefined ? { kind } : {};
  forgetQuestion(chatKey, id);
  // Notes this answer in the other questions. Otherwise the client may take it for the answer to one of them after a
  // reload.
  for (const { id, others = [] } of questionsUnderWay(chatKey)) {
    changeQuestion(chatKey, id, { others: [...others, answerId], ...longest });
  }
  if (attached) void deleteUnusedFiles(attached);
}
