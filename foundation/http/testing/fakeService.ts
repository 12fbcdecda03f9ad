// Replaces the service in tests: returns the responses that a test defines, and records the requests.
import { vi } from 'vitest';
import { sleep } from '~/foundation/format/sleep';
import { createFakeUpload } from './fakeUpload';

export interface SentRequest {
  /** For example "POST /message". */
  call: string;
  body: Record<string, unknown>;
  /** The form of a request that sends files. */
  form?: FormData;
}

type Answer = unknown | ((request: SentRequest) => unknown);

export const errorResponse = (status: number, payload: object = {}) => Response.json(payload, { status });

/** Creates a streamed response from pieces. An `Error` among them breaks the connection, a promise keeps it open. */
export function streamResponse(...pieces: (object | string | Error | Promise<never>)[]): Response {
  const encoder = new TextEncoder();
  const waiting = [...pieces];
  const body = new ReadableStream({
    pull(controller) {
      const piece = waiting.shift();
      if (piece === undefined) controller.close();
      else if (piece instanceof Error) controller.error(piece);
      else if (piece instanceof Promise) return piece;
      else controller.enqueue(encoder.encode(typeof piece === 'string' ? piece : JSON.stringify(piece)));
    },
  });
  return new Response(body, { headers: { 'Content-Type': 'text/event-stream' } });
}

function rejectOnAbort(answer: unknown, signal: AbortSignal | null | undefined): Promise<unknown> {
  const givenUp = new Promise((_, reject) => {
    signal?.addEventListener('abort', () => reject(signal.reason));
  });
  return Promise.race([answer, givenUp]);
}

/** How long an upload takes, and whether the connection breaks meanwhile. */
export const fakeConnection = { uploadMs: 0, isCut: false };

/** How far the service's clock is ahead of the device's. */
export const fakeServiceClock = { aheadMs: 0 };

const dated = () => ({ headers: { Date: new Date(Date.now() + fakeServiceClock.aheadMs).toUTCString() } });

/** Passes uploads by XMLHttpRequest on to the same fake service. */
const FakeUpload = createFakeUpload(async (address, { onProgress, ...request } = {}) => {
  onProgress?.(0.5);
  await rejectOnAbort(sleep(fakeConnection.uploadMs), request.signal);
  if (fakeConnection.isCut) throw new TypeError('Failed to fetch');
  // If the device is offline, the rest of the body isn't sent.
  if (navigator.onLine !== false) onProgress?.(1);
  return fetch(address, request);
});

/**
 * Responds by "METHOD /path", or with one function for all requests. A request without an entry succeeds with an empty
 * object, except "GET /user", because an empty record would replace the user of the test.
 */
export function fakeService(answers: Record<string, Answer> | ((request: SentRequest) => unknown) = {}) {
  const requests: SentRequest[] = [];
  vi.stubGlobal('fetch', async (url: string, { method, body, signal }: RequestInit = {}) => {
    const request = {
      call: `${method} ${url.slice(url.indexOf('/api') + '/api'.length)}`,
      body: typeof body === 'string' ? JSON.parse(body) : {},
      form: body instanceof FormData ? body : undefined,
    };
    requests.push(request);
    const byCall = { 'GET /user': () => errorResponse(503), ...answers } as Record<string, Answer>;
    const answer = typeof answers === 'function' ? answers : byCall[request.call];
    const given = await rejectOnAbort(typeof answer === 'function' ? answer(request) : answer, signal);
    if (!(given instanceof Response)) return Response.json(given ?? {}, dated());
    // If the request is aborted, the body of the response breaks off, too.
    const whole = signal && given.body?.pipeThrough(new TransformStream(), { signal });
    return whole ? new Response(whole, given) : given;
  });
  vi.stubGlobal('XMLHttpRequest', FakeUpload);
  const sent = (call: string) => requests.filter((request) => request.call === call).map(({ body }) => body);
  return { requests, sent };
}
