// How an answer comes.
import { userStore } from '~/foundation/shell/user';
import type { Chat } from '../types';

const WHOLE_ANSWER_MODELS = new Set(['o3-pro', 'gpt-5-pro']);

export const hasSlowAnswers = ({ assistant, model }: Pick<Chat, 'assistant' | 'model'>): boolean =>
  assistant !== null || WHOLE_ANSWER_MODELS.has(model);

export const hasStreamedAnswers = (chat: Chat): boolean =>
  (userStore.getState().user?.settings?.isStreamingActive ?? false) && !hasSlowAnswers(chat);
