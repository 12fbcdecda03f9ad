// The requests for the free chat, free pictures and shared chats. They need no account.
import type { ServerChat } from '~/chat/types';
import { httpClient } from '~/foundation/http/httpClient';
import { HttpError } from '~/foundation/http/httpError';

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

/** Rejects if the service sends an empty answer or none, because there is nothing to show then. */
async function requestAnswer(path: string, body: object): Promise<string> {
  const { answer } = await httpClient.postData<{ answer?: string | null }>(path, body);
  if (!answer) throw new HttpError(500, undefined);
  return answer;
}

/** Sends all messages of the free chat, and resolves with the model's answer to the last one. */
export const askFreeQuestion = (messages: FreeChatTurn[]): Promise<string> =>
  requestAnswer('/promo-chat/messages', { messages });

/** Makes a free picture from a description. Resolves with the picture's address. */
export const generateFreePicture = (description: string): Promise<string> =>
  requestAnswer('/promo-chat/generate', { description });

/** Loads a chat that a user has shared by a link. `token` comes from the link. */
export const getSharedChat = (token: string) =>
  httpClient.getData<ServerChat | null>(`/message-share/${encodeURIComponent(token)}`);
