// Asks the highlighter for a code's colours. It is loaded for the first code that needs it.

export interface ColorRequest {
  id: number;
  code: string;
  lang: string;
}

export interface ColorResponse {
  id: number;
  /** Markup for each of the code's chunks; missing when the language is unknown. */
  chunks?: string[];
}

type Colors = string[] | undefined;

const MOST_KEPT = 200;
const colorCache = new Map<string, Colors>();
const waiting = new Map<number, (colors: Colors) => void>();
let worker: Worker | undefined;
let lastId = 0;

const keyOf = (code: string, lang: string): string => `${lang}\n${code}`;

/** The colours of code that was shown before. */
export const findCachedColors = (code: string, lang: string): Colors => colorCache.get(keyOf(code, lang));

/** Resolves with nothing when the code is to stay plain. */
export function highlightCode(code: string, lang: string): Promise<Colors> {
  if (typeof Worker === 'undefined') return Promise.resolve(undefined);
  worker ??= startWorker();
  const request: ColorRequest = { id: ++lastId, code, lang };
  worker.postMessage(request);
  return new Promise((resolve) => {
    waiting.set(request.id, (colors) => {
      if (colorCache.size >= MOST_KEPT) colorCache.clear();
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
  // It could not be loaded, or it failed: what waits stays plain, and the next code starts another one.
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
