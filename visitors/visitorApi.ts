// The requests for the free chat, free pictures and shared chats. They need no account.
import type { ServerChat } from '~/chat/types';
import { httpClient } from '~/foundation/http/httpClient';

interface FreeUsageAnswer {
  usageCount?: number;
  maxUsage?: number;
}

/** A message of the free chat, as the service expects it. */
export interface FreeChatTurn {
  role: 'user' | 'assistant';
  content: string;
  /** Pages that the service should read. Only the last message has them. */
  linksToParse?: string[];
}

/** Returns how many free answers and pictures the visitor has asked for, and how many the service allows. */
export const getFreeUsage = () => httpClient.getData<FreeUsageAnswer>('/promo-chat');

/** Sends all messages of the free chat, and resolves with the model's answer to the last one. */
export const askFreeQuestion = async (messages: FreeChatTurn[]): Promise<string> =>
  (await httpClient.postData<{ answer: string }>('/promo-chat/messages', { messages })).answer;

/** Makes a free picture from a description. Resolves with the picture's address. */
export const generateFreePicture = async (description: string): Promise<string> =>
  (await httpClient.postData<{ answer: string }>('/promo-chat/generate', { description })).answer;

/** Loads a chat that a user has shared by a link. `token` comes from the link. */
export const getSharedChat = (token: string) =>
  httpClient.getData<ServerChat | null>(`/message-share/${encodeURIComponent(token)}`);
