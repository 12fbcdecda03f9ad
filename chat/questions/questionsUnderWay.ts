// Questions that have left the composer. None may be lost with its page until the service has it.
import { create } from 'zustand';
import type { KeptAttachments } from '~/attachments/keptAttachments';
import { deleteUnusedPhotos } from '~/attachments/keptFiles';
import { propertiesOfState, type QuestionState } from './questionStates';

export interface QuestionUnderWay {
  /** Of its message. */
  id: string;
  state: QuestionState;
  text: string;
  attached?: KeptAttachments;
  /** The service's id of the last message before it, once it has left. Its own is higher. */
  after?: number;
  /** The service's ids of answers that have come since, and belong to other questions. */
  others?: readonly number[];
  /**
   * When it left for the service, or its line ended, or about when its answer last grew. `ONE_LAST_LOOK` once a single look
   * is to decide: a refused question may have kept that.
   */
  sentAt?: number;
  /** How its answer comes: at once, be it word by word, or after many minutes. */
  kind?: 'quick' | 'slow';
  /** Under which the service works on a slow answer: the next page asks it what has become of that. */
  jobId?: string | number;
  /** The first words of its answer, or all of a short one, by which the next page finds that. */
  begun?: string;
}

/** The value of `sentAt` when one more look at the service's messages decides what becomes of the question. It is stored. */
export const ONE_LAST_LOOK = 0;
/**
 * The value of `begun` when no stored answer may be taken for this question's, on this page or the next one. No answer
 * begins with this character. It is stored.
 */
export const MATCHES_NO_ANSWER = '\0';

/** By the key of their chat. */
export const questionsUnderWayStore = create<Record<string, readonly QuestionUnderWay[]>>(() => ({}));

export const questionsUnderWay = (chatKey: string): readonly QuestionUnderWay[] =>
  questionsUnderWayStore.getState()[chatKey] ?? [];

export const findQuestion = (chatKey: string, id: string): QuestionUnderWay | undefined =>
  questionsUnderWay(chatKey).find((question) => question.id === id);

/**
 * It hasn't left, or was refused: the next page puts it back there. What an earlier version has kept has no state: there only
 * what had left came after something.
 */
export const isForComposer = ({ state, after }: QuestionUnderWay): boolean =>
  state ? propertiesOfState(state).place === 'in the composer' : after === undefined;

/**
 * It is being put into other words, or was refused. Should an edit fail, it is open again, and what came of its answer
 * meanwhile is looked for at the service.
 */
export const belongsInComposer = (chatKey: string, id: string): boolean =>
  questionsUnderWay(chatKey).some((question) => question.id === id && isForComposer(question));

/** It has left, and what becomes of it isn't known yet. */
export const findOpenQuestion = (chatKey: string, id: string): QuestionUnderWay | undefined =>
  questionsUnderWay(chatKey).find(
    (question) => question.id === id && propertiesOfState(question.state).place === 'open',
  );

/** They stay in the order in which they were asked. Without a question what was kept is forgotten. */
export function keepQuestion(chatKey: string, id: string, question?: QuestionUnderWay): void {
  const isNew = question && !findQuestion(chatKey, id);
  const changed = questionsUnderWay(chatKey).flatMap((other) => (other.id === id ? (question ?? []) : other));
  questionsUnderWayStore.setState({ [chatKey]: isNew ? [...changed, question] : changed });
}

/** One that is no longer kept stays away. */
export function changeQuestion(chatKey: string, id: string, changes: Partial<QuestionUnderWay>): void {
  const question = findQuestion(chatKey, id);
  if (question) keepQuestion(chatKey, id, { ...question, ...changes });
}

/** From here on an answer can be told from others. */
export const MIN_DISTINCTIVE_LENGTH = 100;

/** Not with every word that comes: each change is written down at once. */
export function keepFirstWords(chatKey: string, id: string, text: string): void {
  const { length } = findQuestion(chatKey, id)?.begun ?? '';
  const isTold = length >= MIN_DISTINCTIVE_LENGTH || text.trim().length <= 2 * length;
  if (!isTold) changeQuestion(chatKey, id, { begun: text.slice(0, 2 * MIN_DISTINCTIVE_LENGTH) });
}

/** Of an earlier page. The device's clock may have been set back meanwhile. */
export function restoreQuestions(chatKey: string, questions: readonly QuestionUnderWay[]): void {
  const returned = questions.map((question) => {
    return { ...question, state: 'left' as const, sentAt: Math.min(question.sentAt ?? 0, Date.now()) };
  });
  questionsUnderWayStore.setState({ [chatKey]: [...returned, ...questionsUnderWay(chatKey)] });
}

/** For whoever finds out what has become of them: each is handed out once, and stays until then. */
export function takeRestoredQuestions(chatKey: string): QuestionUnderWay[] {
  const returned = questionsUnderWay(chatKey).filter(({ state }) => state === 'left');
  const take = (question: QuestionUnderWay): QuestionUnderWay =>
    question.state === 'left' ? { ...question, state: 'sent' } : question;
  if (returned.length > 0) questionsUnderWayStore.setState({ [chatKey]: questionsUnderWay(chatKey).map(take) });
  return returned;
}

/** It is back in the composer, has gone elsewhere, or the user doesn't want it any more. */
export const forgetQuestion = (chatKey: string, id: string): void => keepQuestion(chatKey, id);

/** The service has it with its answer, and so the browser needs no longer keep what came with it. */
export function forgetAnsweredQuestion(chatKey: string, id: string, answerId = 0): void {
  const { attached, kind, jobId } = findQuestion(chatKey, id) ?? {};
  // Of two lost questions nobody knows which one was answered: the other answer may take as long as either.
  const longest = kind === 'slow' && jobId === undefined ? { kind } : {};
  forgetQuestion(chatKey, id);
  // Else the next page may take that answer for the one to another question, which is still open.
  for (const { id, others = [] } of questionsUnderWay(chatKey)) {
    changeQuestion(chatKey, id, { others: [...others, answerId], ...longest });
  }
  if (attached) void deleteUnusedPhotos(attached);
}
