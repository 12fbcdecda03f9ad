// An answer that takes the service minutes becomes a job there, which is asked after until it is done.
import { sleep } from '~/foundation/format/sleep';
import { httpClient } from '~/foundation/http/httpClient';
import { HttpError, isPassing, isRefusal } from '~/foundation/http/httpError';
import { untilSignedIn } from '~/foundation/http/untilSignedIn';
import type { ChatAnswer } from '../types';

const JOB_CHECK_MS = 3000;
const JOB_LIMIT_MS = 20 * 60 * 1000;

interface Job {
  status: string;
  data?: unknown;
}

/** A check that gets lost is one check of many; only the service itself says that there is nothing to wait for. */
const isFinal = (failure: HttpError): boolean =>
  isRefusal(failure) && !isPassing(failure) && (failure.statusCode === 404 || failure.statusCode >= 500);

export async function waitForSlowAnswer(jobId: string | number, signal?: AbortSignal): Promise<ChatAnswer> {
  const path = `/jobs/${encodeURIComponent(jobId)}`;
  for (let waited = JOB_CHECK_MS; waited <= JOB_LIMIT_MS; waited += JOB_CHECK_MS) {
    await sleep(JOB_CHECK_MS);
    const check = untilSignedIn(() => httpClient.getData<Job>(path, { signal }));
    const job = await check.catch((failure: HttpError) => {
      if (isFinal(failure) || signal?.aborted || waited === JOB_LIMIT_MS) throw failure;
      return undefined;
    });
    if (job?.status === 'completed') return job.data as ChatAnswer;
    if (job?.status === 'error') throw new HttpError(500, job.data);
  }
  throw new HttpError(500, undefined);
}
