// Messages on the service: sending them, and reading what it has stored.
import { appConfig } from '~/foundation/config/appConfig';
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { sleep } from '~/foundation/format/sleep';
import { type ByteReader, httpClient } from '~/foundation/http/httpClient';
import { HttpError } from '~/foundation/http/httpError';
import type { ChatAnswer, SendMessageBody, ServerMessage } from './types';

const JOB_CHECK_MS = 3000;
const JOB_LIMIT_MS = 20 * 60 * 1000;

/** The body of the answer arrives while it is written. */
export const streamMessage = (body: SendMessageBody, signal?: AbortSignal) =>
  httpClient.postData<ByteReader>('/message/streaming', { ...body, from: getPlatformCode() }, { signal });

/** Resolves with the whole answer, which may take the service many minutes. */
export async function requestAnswer(body: SendMessageBody, signal?: AbortSignal): Promise<ChatAnswer> {
  const message = { ...body, isInternational: appConfig.IS_INTERNATIONAL, from: getPlatformCode() };
  const answer = await httpClient.postData<ChatAnswer | { jobId: string | number }>('/message', message, { signal });
  return 'jobId' in answer ? followJob(answer.jobId, signal) : answer;
}

interface Job {
  status: string;
  data?: unknown;
}

async function followJob(jobId: string | number, signal?: AbortSignal): Promise<ChatAnswer> {
  const path = `/jobs/${encodeURIComponent(jobId)}`;
  for (let waited = JOB_CHECK_MS; waited <= JOB_LIMIT_MS; waited += JOB_CHECK_MS) {
    await sleep(JOB_CHECK_MS);
    const job = await httpClient.getData<Job>(path, { signal }).catch((failure: HttpError) => {
      const isFinal = failure.statusCode === 404 || failure.statusCode >= 500;
      if (isFinal || waited === JOB_LIMIT_MS) throw failure;
      return undefined;
    });
    if (job?.status === 'completed') return job.data as ChatAnswer;
    if (job?.status === 'error') throw new HttpError(500, job.data);
  }
  throw new HttpError(500, undefined);
}

/** Oldest first. */
export const getMessages = (chatId: number) => httpClient.getData<ServerMessage[]>(`/message/chat/${chatId}`);

export const deleteMessages = (chatId: number, messageIds: readonly number[]) =>
  httpClient.deleteData('/message/', { chatId, messageIds });

export interface CostRequest {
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
