// Questions that have left the composer. None may be lost with its page until the service has it.
import { create } from 'zustand';
import type { KeptAttachments } from '~/attachments/keptAttachments';
import { tidyPhotos } from '~/attachments/keptFiles';
import { meaningOf, type QuestionState } from './questionStates';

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
export const underWayStore = create<Record<string, readonly QuestionUnderWay[]>>(() => ({}));

export const questionsUnderWay = (key: string): readonly QuestionUnderWay[] => underWayStore.getState()[key] ?? [];

export const findQuestion = (key: string, id: string): QuestionUnderWay | undefined =>
  questionsUnderWay(key).find((question) => question.id === id);

/**
 * It hasn't left, or was refused: the next page puts it back there. What an earlier version has kept has no state: there only
 * what had left came after something.
 */
export const isForComposer = ({ state, after }: QuestionUnderWay): boolean =>
  state ? meaningOf(state).place === 'in the composer' : after === undefined;

/**
 * It is being put into other words, or was refused. Should an edit fail, it is open again, and what came of its answer
 * meanwhile is looked for at the service.
 */
export const isHeldBack = (key: string, id: string): boolean =>
  questionsUnderWay(key).some((question) => question.id === id && isForComposer(question));

/** It has left, and what becomes of it isn't known yet. */
export const findOpen = (key: string, id: string): QuestionUnderWay | undefined =>
  questionsUnderWay(key).find((question) => question.id === id && meaningOf(question.state).place === 'open');

/** They stay in the order in which they were asked. Without a question what was kept is forgotten. */
export function keepQuestion(key: string, id: string, question?: QuestionUnderWay): void {
  const isNew = question && !findQuestion(key, id);
  const changed = questionsUnderWay(key).flatMap((other) => (other.id === id ? (question ?? []) : other));
  underWayStore.setState({ [key]: isNew ? [...changed, question] : changed });
}

/** One that is no longer kept stays away. */
export function changeQuestion(key: string, id: string, changes: Partial<QuestionUnderWay>): void {
  const question = findQuestion(key, id);
  if (question) keepQuestion(key, id, { ...question, ...changes });
}

/** From here on an answer can be told from others. */
export const TELLING_LENGTH = 100;

/** Not with every word that comes: each change is written down at once. */
export function keepFirstWords(key: string, id: string, text: string): void {
  const { length } = findQuestion(key, id)?.begun ?? '';
  const isTold = length >= TELLING_LENGTH || text.trim().length <= 2 * length;
  if (!isTold) changeQuestion(key, id, { begun: text.slice(0, 2 * TELLING_LENGTH) });
}

/** Of an earlier page. The device's clock may have been set back meanwhile. */
export function returnQuestions(key: string, questions: readonly QuestionUnderWay[]): void {
  const returned = questions.map((question) => {
    return { ...question, state: 'left' as const, sentAt: Math.min(question.sentAt ?? 0, Date.now()) };
  });
  underWayStore.setState({ [key]: [...returned, ...questionsUnderWay(key)] });
}

/** For whoever finds out what has become of them: each is handed out once, and stays until then. */
export function takeReturned(key: string): QuestionUnderWay[] {
  const returned = questionsUnderWay(key).filter(({ state }) => state === 'left');
  const take = (question: QuestionUnderWay): QuestionUnderWay =>
    question.state === 'left' ? { ...question, state: 'sent' } : question;
  if (returned.length > 0) underWayStore.setState({ [key]: questionsUnderWay(key).map(take) });
  return returned;
}

/** It is back in the composer, has gone elsewhere, or the user doesn't want it any more. */
export const forgetQuestion = (key: string, id: string): void => keepQuestion(key, id);

/** The service has it with its answer, and so the browser needs no longer keep what came with it. */
export function forgetStored(key: string, id: string, answerId = 0): void {
  const { attached, kind, jobId } = findQuestion(key, id) ?? {};
  // Of two lost questions nobody knows which one was answered: the other answer may take as long as either.
  const longest = kind === 'slow' && jobId === undefined ? { kind } : {};
  forgetQuestion(key, id);
  // Else the next page may take that answer for the one to another question, which is still open.
  for (const { id, others = [] } of questionsUnderWay(key)) {
    changeQuestion(key, id, { others: [...others, answerId], ...longest });
  }
  if (attached) void tidyPhotos(attached);
}
