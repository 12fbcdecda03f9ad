// For tests: answers fetch by path and remembers what was sent.
import { vi } from 'vitest';

interface Refusal {
  status: number;
  message?: string;
  type?: string;
}

/** A path without an entry is accepted with an empty answer. */
export function fakeService(answers: Record<string, unknown> = {}, refusals: Record<string, Refusal> = {}) {
  const requests: { path: string; body: unknown }[] = [];
  vi.stubGlobal(
    'fetch',
    vi.fn(async (url: string, init?: RequestInit) => {
      const path = url.slice(url.indexOf('/api') + '/api'.length);
      requests.push({ path, body: init?.body && JSON.parse(String(init.body)) });
      const { status = 200, ...refusal } = refusals[path] ?? {};
      return Response.json(refusals[path] ? refusal : (answers[path] ?? {}), { status });
    }),
  );
  return { requests };
}
