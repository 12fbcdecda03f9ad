// An answer that takes the service minutes becomes a job there, which is asked after until it is done.
import { sleep } from '~/foundation/format/sleep';
import { httpClient } from '~/foundation/http/httpClient';
import { HttpError } from '~/foundation/http/httpError';
import type { ChatAnswer } from '../types';

const JOB_CHECK_MS = 3000;
const JOB_LIMIT_MS = 20 * 60 * 1000;

interface Job {
  status: string;
  data?: unknown;
}

export async function waitForSlowAnswer(jobId: string | number, signal?: AbortSignal): Promise<ChatAnswer> {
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
