// Tells how a chat's answers arrive: streamed or complete, soon or after minutes.
import { userStore } from '~/foundation/shell/user';
import type { Chat } from '../types';

const WHOLE_ANSWER_MODELS = new Set(['o3-pro', 'gpt-5-pro']);

/**
 * Returns whether the chat's answers always arrive complete, often after minutes. Assistants and a few text models
 * answer in this way.
 */
export const hasSlowAnswers = ({ assistant, model }: Pick<Chat, 'assistant' | 'model'>): boolean =>
  assistant !== null || WHOLE_ANSWER_MODELS.has(model);

/** Returns whether the chat's answers appear while the service writes them. The user can turn this off. */
export const hasStreamedAnswers = (chat: Chat): boolean =>
  (userStore.getState().user?.settings?.isStreamingActive ?? false) && !hasSlowAnswers(chat);
