// Fetches what the user will probably want next while the page has nothing else to do: going offline, or a new version on
// the server, then takes nothing away.
import { sleep } from '~/foundation/format/sleep';

const SETTLED_AFTER_MS = 2000;

interface Connection {
  saveData?: boolean;
  effectiveType?: string;
}

const connection = (): Connection => (navigator as Navigator & { connection?: Connection }).connection ?? {};
const isMetered = () => Boolean(connection().saveData);
const isCostly = () => isMetered() || /[23]g/.test(connection().effectiveType ?? '');

const idleMoment = () =>
  new Promise<unknown>((resolve) =>
    'requestIdleCallback' in window ? requestIdleCallback(resolve) : setTimeout(resolve, SETTLED_AFTER_MS),
  );

let rest: Promise<unknown> | undefined;

/** For what everybody needs, but nobody in the first seconds: on any line. */
export async function loadWhenIdle<Part>(load: () => Promise<Part>): Promise<Part> {
  rest ??= sleep(SETTLED_AFTER_MS).then(idleMoment);
  await rest;
  return load();
}

type Load = () => Promise<unknown>;

function prefetchUnless(isForbidden: () => boolean, loads: readonly Load[]): () => void {
  let isStopped = false;
  async function run() {
    for (const load of loads) {
      await idleMoment();
      if (isStopped || isForbidden()) return;
      await load().catch(() => {});
    }
  }
  const timer = setTimeout(run, SETTLED_AFTER_MS);
  return () => {
    isStopped = true;
    clearTimeout(timer);
  };
}

/** One after the other. Returns how to stop. What doesn't come is asked for again when it is needed. */
export const prefetchWhenIdle = (loads: readonly Load[]): (() => void) => prefetchUnless(isCostly, loads);

/** For few bytes that nearly everybody needs: on a slow line, too, where one would wait for them longest. */
export const prefetchSmallWhenIdle = (load: Load): (() => void) => prefetchUnless(isMetered, [load]);
