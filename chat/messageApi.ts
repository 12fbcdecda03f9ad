// The requests to the service that concern messages, such as sending, loading and deleting them.
import { appConfig } from '~/foundation/config/appConfig';
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { type ByteReader, httpClient } from '~/foundation/http/httpClient';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { recoverLostResponse, SHORT_POLL } from '~/foundation/http/lostResponse';
import { LONGEST_CHANGE_MS } from './chatApi';
import type { ChatAnswer, SendMessageBody, ServerMessage } from './types';

/** Sends a question. The response's body arrives while the service writes the answer. */
export const streamMessage = (body: SendMessageBody, signal?: AbortSignal) =>
  httpClient.postData<ByteReader>('/message/streaming', { ...body, from: getPlatformCode() }, { signal });

/** Sends a question. If the answer takes minutes, the service responds with the id of a job. The answer can be empty. */
export const requestAnswer = (body: SendMessageBody, signal?: AbortSignal) =>
  httpClient.postData<ChatAnswer | { jobId: string | number } | null>(
    '/message',
    { ...body, isInternational: appConfig.IS_INTERNATIONAL, from: getPlatformCode() },
    { signal },
  );

/**
 * Returns a job's status: "completed" with the answer, "error" with the reason, or anything else while the service is
 * at work.
 */
export const getJob = (jobId: string | number) =>
  httpClient.getData<{ status: string; data?: unknown }>(`/jobs/${encodeURIComponent(jobId)}`);

/** Creates the error for a missing or incomplete answer when the service has given no reason. */
export const createNoAnswerError = () => new HttpError(500, undefined, false);

/** Returns a chat's messages, the oldest first. */
export const getMessages = (chatId: number, signal?: AbortSignal) =>
  httpClient.getData<ServerMessage[]>(`/message/chat/${chatId}`, { signal });

/**
 * Asks the service whether a chat no longer exists, because the page may have no other sign that another device has
 * deleted the chat. Resolves with false if the chat exists, and also if the service can't tell because the request has
 * failed.
 */
export const isChatGone = (
  chatId: number,
  look: () => Promise<unknown> = () => getMessages(chatId),
): Promise<boolean> =>
  look().then(
    () => false,
    (failure) => toHttpError(failure).statusCode === 404,
  );

/** Deletes messages on the service, but not on the page. */
export const deleteMessages = (chatId: number, messageIds: readonly number[]) => {
  const limit = () => AbortSignal.timeout(LONGEST_CHANGE_MS);
  return recoverLostResponse(
    httpClient.deleteData('/message/', { chatId, messageIds }, { signal: limit() }),
    async () => !(await getMessages(chatId, limit())).some(({ id }) => messageIds.includes(id)) || undefined,
    SHORT_POLL,
  );
};

interface CostRequest {
  text: string;
  chatId: number;
  promtId: number | null;
  model: string;
}

/** Returns what a message would cost in its chat. */
export const calculateCost = (request: CostRequest) =>
  httpClient.postData<{ requestLengthCoefficient: number; decreasedRequestCount: number }>(
    '/message/context/calculate',
    request,
  );
