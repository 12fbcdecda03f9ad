// What one window of the browser has begun, others leave alone until that window is gone.
import { storageKeys } from '~/foundation/config/storageKeys';
import { randomUuid } from '~/foundation/format/randomUuid';
import { sleep } from '~/foundation/format/sleep';
import { localStore, sessionStore } from '~/foundation/native/storage';

/** Stays the same when the window loads its page anew. */
export function windowId(): string {
  const id = sessionStore.getItem(storageKeys.WINDOW_ID) ?? randomUuid();
  sessionStore.setItem(storageKeys.WINDOW_ID, id);
  return id;
}

/** Resolves when the work is this window's. It remains so for as long as the page lives. */
export async function takeWork(name: string, ownerId: string): Promise<void> {
  if (ownerId !== windowId()) await untilAbandoned(name);
  await (navigator.locks ? holdLock(name) : holdByPulse(name));
}

const LOOK_MS = 10_000;
/** A window that loads its page anew holds nothing for a while. */
const FREE_LOOKS = 3;

async function untilAbandoned(name: string): Promise<void> {
  for (let free = 0; free < FREE_LOOKS; free = (await isHeld(name)) ? 0 : free + 1) await sleep(LOOK_MS);
}

/** By this window or another. */
export const isHeld = async (name: string): Promise<boolean> =>
  navigator.locks ? navigator.locks.request(name, { ifAvailable: true }, (lock) => lock === null) : hasPulse(name);

const holdLock = (name: string) =>
  new Promise<void>((resolve) => {
    const keep = () => {
      resolve();
      return new Promise(() => {});
    };
    // Where storage is forbidden locks are, too: then nothing is shared with other windows.
    navigator.locks.request(name, keep).catch(() => resolve());
  });

// Browsers without locks: the window says again and again that it lives, and takes its leave.

const PULSE_MS = 5000;
/** The timers of a hidden window may run only once a minute. */
const SILENCE_MS = 90_000;

const pulseKey = (name: string) => `${name}_pulse`;
const hasPulse = (name: string) => Date.now() - Number(localStore.getItem(pulseKey(name))) < SILENCE_MS;

function holdByPulse(name: string): void {
  const beat = () => localStore.setItem(pulseKey(name), String(Date.now()));
  beat();
  setInterval(beat, PULSE_MS);
  window.addEventListener('pagehide', () => localStore.removeItem(pulseKey(name)));
}
