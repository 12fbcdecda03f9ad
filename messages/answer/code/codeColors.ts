// Requests the colours of code from the syntax highlighter, which is loaded for the first code that needs it.

/** Sent to the worker that highlights code. */
export interface ColorRequest {
  id: number;
  code: string;
  lang: string;
}

/** The worker's response to a `ColorRequest`. */
export interface ColorResponse {
  id: number;
  /** Markup for each chunk of the code. Missing if the highlighter doesn't know the language. */
  chunks?: string[];
}

type Colors = string[] | undefined;

const MAX_CACHED = 200;
const colorCache = new Map<string, Colors>();
const waiting = new Map<number, (colors: Colors) => void>();
let worker: Worker | undefined;
let lastId = 0;

const keyOf = (code: string, lang: string): string => `${lang}\n${code}`;

/** Returns the colours of code that was highlighted before. */
export const findCachedColors = (code: string, lang: string): Colors => colorCache.get(keyOf(code, lang));

/** Resolves with the colours, or with undefined if the code stays plain. */
export function highlightCode(code: string, lang: string): Promise<Colors> {
  if (typeof Worker === 'undefined') return Promise.resolve(undefined);
  worker ??= startWorker();
  const request: ColorRequest = { id: ++lastId, code, lang };
  worker.postMessage(request);
  return new Promise((resolve) => {
    waiting.set(request.id, (colors) => {
      if (colorCache.size >= MAX_CACHED) colorCache.clear();
      colorCache.set(keyOf(code, lang), colors);
      resolve(colors);
    });
  });
}

function startWorker(): Worker {
  const started = new Worker(new URL('./codeColors.worker.ts', import.meta.url), { type: 'module' });
  started.addEventListener('message', ({ data }: MessageEvent<ColorResponse>) => {
    waiting.get(data.id)?.(data.chunks);
    waiting.delete(data.id);
  });
  // The worker couldn't be loaded, or it failed. The waiting code stays plain, and the next code starts a new worker.
  started.addEventListener('error', () => {
    started.terminate();
    worker = undefined;
    for (const [id, resolve] of waiting) {
      waiting.delete(id);
      resolve(undefined);
    }
  });
  return started;
}
