// What the service does for people without an account.
import type { ServerChat } from '~/chat/types';
import { httpClient } from '~/foundation/http/httpClient';

interface FreeUsageAnswer {
  usageCount?: number;
  maxUsage?: number;
}

export interface FreeChatTurn {
  role: 'user' | 'assistant';
  content: string;
  /** Pages that the service is to read; only the last turn has them. */
  linksToParse?: string[];
}

/** How many free questions this visitor has asked, as the service counts them. */
export const getFreeUsage = () => httpClient.getData<FreeUsageAnswer>('/promo-chat');

export const askFreeQuestion = async (messages: FreeChatTurn[]): Promise<string> =>
  (await httpClient.postData<{ answer: string }>('/promo-chat/messages', { messages })).answer;

/** Resolves with the picture's address. */
export const generateFreePicture = async (description: string): Promise<string> =>
  (await httpClient.postData<{ answer: string }>('/promo-chat/generate', { description })).answer;

export const getSharedChat = (token: string) =>
  httpClient.getData<ServerChat | null>(`/message-share/${encodeURIComponent(token)}`);
