// Messages on the service: sending them, and reading what it has stored.
import { appConfig } from '~/foundation/config/appConfig';
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { type ByteReader, httpClient } from '~/foundation/http/httpClient';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { lookFor } from '~/foundation/http/lookFor';
import type { ChatAnswer, SendMessageBody, ServerMessage } from '../types';
import { waitForSlowAnswer } from './slowAnswer';

/** The body of the answer arrives while it is written. */
export const streamMessage = (body: SendMessageBody, signal?: AbortSignal) =>
  httpClient.postData<ByteReader>('/message/streaming', { ...body, from: getPlatformCode() }, { signal });

/** Resolves with the whole answer, which may take the service many minutes. */
export async function requestAnswer(body: SendMessageBody, signal?: AbortSignal): Promise<ChatAnswer> {
  const message = { ...body, isInternational: appConfig.IS_INTERNATIONAL, from: getPlatformCode() };
  const answer = await httpClient.postData<ChatAnswer | { jobId: string | number }>('/message', message, { signal });
  return 'jobId' in answer ? waitForSlowAnswer(answer.jobId, signal) : answer;
}

/** Oldest first. */
export const getMessages = (chatId: number) => httpClient.getData<ServerMessage[]>(`/message/chat/${chatId}`);

/** Whoever waits for a deletion waits for this. */
const SHORT_LOOK = { times: 2, everyMs: 1500 };

/** Rejects only while the service still has the messages: an answer that got lost doesn't bring them back. */
export async function deleteMessages(chatId: number, messageIds: readonly number[]): Promise<void> {
  const lookWhetherGone = async () =>
    (await getMessages(chatId)).some(({ id }) => messageIds.includes(id)) ? undefined : true;
  try {
    await httpClient.deleteData('/message/', { chatId, messageIds });
  } catch (failure) {
    if (isRefusal(toHttpError(failure)) || !(await lookFor(lookWhetherGone, SHORT_LOOK))) throw failure;
  }
}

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
