// What one window of the browser has begun, others leave alone until that window is gone.
import { sleep } from '~/foundation/format/sleep';
import { localStore } from '~/foundation/native/storage';

/**
 * Resolves when no other window has the work in hand. From then on it is this window's, for as long as its page lives.
 * The window that begins it asks first, and needn't wait.
 */
export async function takeWork(name: string): Promise<void> {
  if (!navigator.locks) return takeByPulse(name);
  await new Promise<void>((resolve) => {
    const keep = () => {
      resolve();
      return new Promise(() => {});
    };
    // Where storage is forbidden locks are, too; then there is nothing to share with other windows.
    navigator.locks.request(name, keep).catch(() => resolve());
  });
}

const PULSE_MS = 5000;
/** Browsers let the timers of a hidden window run once a minute. */
const SILENCE_MS = 90_000;

/** For browsers without locks: the window says again and again that it lives, and takes its leave. */
async function takeByPulse(name: string): Promise<void> {
  const key = `${name}_pulse`;
  while (Date.now() - Number(localStore.getItem(key)) < SILENCE_MS) await sleep(PULSE_MS);
  const beat = () => localStore.setItem(key, String(Date.now()));
  beat();
  setInterval(beat, PULSE_MS);
  window.addEventListener('pagehide', () => localStore.removeItem(key));
}
