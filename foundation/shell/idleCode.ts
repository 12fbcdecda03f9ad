// While the page is idle, loads code that the user will probably need next. Then the code is there even if the device
// goes offline or a new version replaces the files on the server.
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

/**
 * Waits until the page is idle, and then loads code that every user needs, but not in the first seconds. Loads it on
 * any connection, even a slow or metered one.
 */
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

/**
 * Loads code in advance, one part after the other, unless the connection is slow or metered. A part that fails to load
 * is requested again when it is needed. Returns a function that stops the loading.
 */
export const prefetchWhenIdle = (loads: readonly Load[]): (() => void) => prefetchUnless(isCostly, loads);

/**
 * Loads a small part that nearly every user needs, unless the browser is set to save data. Slow connections are no
 * reason to wait, because there the user would wait longest for this part later.
 */
export const prefetchSmallWhenIdle = (load: Load): (() => void) => prefetchUnless(isMetered, [load]);
