// How an answer comes, and how long that may take.
import { userStore } from '~/foundation/shell/user';
import type { AnswerKind } from '../drafts/questionsUnderWay';
import type { Chat } from '../types';

const MINUTE = 60_000;

/** Counted from when the question left, or its answer last grew. Later than that nothing comes. */
export const LONGEST_MS: Record<AnswerKind, number> = { quick: 5 * MINUTE, slow: 20 * MINUTE };

const WHOLE_ANSWER_MODELS = new Set(['o3-pro', 'gpt-5-pro']);

export const isSlow = ({ assistant, model }: Pick<Chat, 'assistant' | 'model'>): boolean =>
  assistant !== null || WHOLE_ANSWER_MODELS.has(model);

export const isStreamed = (chat: Chat): boolean =>
  (userStore.getState().user?.settings?.isStreamingActive ?? false) && !isSlow(chat);
