// Messages on the service: sending them, and reading what it has stored.
import { appConfig } from '~/foundation/config/appConfig';
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { type ByteReader, httpClient } from '~/foundation/http/httpClient';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { recoverLostResponse, SHORT_POLL } from '~/foundation/http/lostResponse';
import type { ChatAnswer, SendMessageBody, ServerMessage } from '../types';

/** The body of the answer arrives while it is written. */
export const streamMessage = (body: SendMessageBody, signal?: AbortSignal) =>
  httpClient.postData<ByteReader>('/message/streaming', { ...body, from: getPlatformCode() }, { signal });

/** An answer that takes the service minutes becomes a job there. */
export const requestAnswer = (body: SendMessageBody, signal?: AbortSignal) =>
  httpClient.postData<ChatAnswer | { jobId: string | number }>(
    '/message',
    { ...body, isInternational: appConfig.IS_INTERNATIONAL, from: getPlatformCode() },
    { signal },
  );

/** "completed" with the answer, "error" with the reason, or anything else while the service is at work. */
export const getJob = (jobId: string | number) =>
  httpClient.getData<{ status: string; data?: unknown }>(`/jobs/${encodeURIComponent(jobId)}`);

/** Why there is no answer where the service has given no reason. */
export const createNoAnswerError = () => new HttpError(500, undefined, false);

/** Oldest first. */
export const getMessages = (chatId: number) => httpClient.getData<ServerMessage[]>(`/message/chat/${chatId}`);

/** Whoever has the chat open may learn of its deletion by this alone. */
export const isChatGone = (chatId: number, look = () => getMessages(chatId)): Promise<boolean> =>
  look().then(
    () => false,
    (failure) => toHttpError(failure).statusCode === 404,
  );

export const deleteMessages = (chatId: number, messageIds: readonly number[]) =>
  recoverLostResponse(
    httpClient.deleteData('/message/', { chatId, messageIds }),
    async () => !(await getMessages(chatId)).some(({ id }) => messageIds.includes(id)) || undefined,
    SHORT_POLL,
  );

interface CostRequest {
  text: string;
  chatId: number;
  promtId: number | null;
  model: string;
}

/** What a message would cost in its chat. */
export const calculateCost = (request: CostRequest) =>
  httpClient.postData<{ requestLengthCoefficient: number; decreasedRequestCount: number }>(
    '/message/context/calculate',
    request,
  );
