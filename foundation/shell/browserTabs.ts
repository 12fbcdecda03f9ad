// Whose is this, and is that window still open? What a window of the browser writes down, such as words, photos and
// orders, carries the window's name. Others leave it alone until that window is gone.
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { storageKeys } from '~/foundation/config/storageKeys';
import { randomUuid } from '~/foundation/format/randomUuid';
import { sleep } from '~/foundation/format/sleep';
import { clearPersonalSessionStorage, releaseBrowserTabAfterSignOut } from '~/foundation/http/pageOwner';
import { localStore, sessionStore } from '~/foundation/native/storage';

let ownId = randomUuid();
/** When the window's earlier page ended, for as long as nobody has touched this one. */
let endedAt = Number.POSITIVE_INFINITY;

/** Stays the same when the page is loaded anew, and when the browser brings its windows back. */
export const browserTabId = (): string => ownId;

/** So far apart windows are when the browser ends them all. */
const TOGETHER_MS = 2000;

/** The browser may be bringing its windows back, one after the other: what ended with this one isn't gone for good. */
export const canBrowserTabBeRestored = (lastSeenAt: number): boolean => lastSeenAt > endedAt - TOGETHER_MS;

const lockOf = (id: string) => `window_${id}`;
const endKey = (id: string) => storageKeys.BROWSER_TAB_END_PREFIX + id;

/** Undefined where storage is forbidden: calls to other windows are, too. */
export function openBroadcastChannel(name = 'windows'): BroadcastChannel | undefined {
  try {
    return new BroadcastChannel(name);
  } catch {
    return undefined;
  }
}

/** An open window answers to its name. */
function answerPresenceChecks(): void {
  const calls = openBroadcastChannel();
  calls?.addEventListener('message', ({ data }) => data === ownId && calls.postMessage(`${ownId} is here`));
}

/** A page that has gone still seems to be there for a moment: it doesn't answer. */
const FAREWELL_LOOKS = 50;
const FAREWELL_MS = 100;

async function isUsedElsewhere(id: string): Promise<boolean> {
  const calls = openBroadcastChannel();
  let isAnswered = false;
  calls?.addEventListener('message', ({ data }) => {
    isAnswered ||= data === `${id} is here`;
  });
  calls?.postMessage(id);
  let isUsed = await isBrowserTabOpen(id);
  for (let look = 0; isUsed && !isAnswered && look < FAREWELL_LOOKS; look += 1) {
    await sleep(FAREWELL_MS);
    isUsed = await isBrowserTabOpen(id);
  }
  calls?.close();
  return isUsed;
}

function forgetEnds(): void {
  const isOld = (key: string) =>
    key.startsWith(storageKeys.BROWSER_TAB_END_PREFIX) && Date.now() - Number(localStore.getItem(key)) > LOADING_MS;
  localStore.keys().filter(isOld).forEach(localStore.removeItem);
}

/** Until the page is left. The browser may keep it for the way back, and would keep its lock with it. */
function beOpen(): void {
  sessionStore.setItem(storageKeys.BROWSER_TAB_ID, ownId);
  const left = new Promise((resolve) => window.addEventListener('pagehide', resolve, { once: true }));
  void holdUntil(lockOf(ownId), left);
}

/** Resolves when the window knows its name. Nothing is written down before. */
export async function initializeBrowserTab(): Promise<void> {
  releaseBrowserTabAfterSignOut();
  const [earlierId, end] = sessionStore.getItem(storageKeys.BROWSER_TAB_ID)?.split(' ') ?? [];
  if (earlierId) {
    // A copied window begins with all that the first one knew, which is still using that name.
    if (!end && (await isUsedElsewhere(earlierId))) {
      // What a visitor was about to ask goes along to where he signs up.
      if (sessionStore.getItem(storageKeys.PAGE_OWNER) !== null) clearPersonalSessionStorage();
    } else {
      ownId = earlierId;
      endedAt = Number(end ?? 0);
    }
  }
  beOpen();
  // When the window's next page asks for this, the browser gives up the one it has kept: they would share all entries.
  void hold(`page_${ownId}`);
  forgetEnds();
  answerPresenceChecks();
  window.addEventListener('pagehide', () => {
    sessionStore.setItem(storageKeys.BROWSER_TAB_ID, `${ownId} ${Date.now()}`);
    localStore.setItem(endKey(ownId), String(Date.now()));
  });
  window.addEventListener('pageshow', ({ persisted }) => persisted && beOpen());
  const beTouched = () => {
    endedAt = Number.POSITIVE_INFINITY;
  };
  for (const type of ['pointerdown', 'keydown'])
    window.addEventListener(type, beTouched, { capture: true, once: true });
}

/** For a moment it is not while its page is loaded anew. */
const isBrowserTabOpen = async (id: string): Promise<boolean> => id === ownId || isHeld(lockOf(id));

/** So long a page may take to come after the one before. */
const LOADING_MS = 1000;

/** A window whose page is loaded anew is waited for. */
export async function isBrowserTabClosed(id: string): Promise<boolean> {
  if (await isBrowserTabOpen(id)) return false;
  const age = Date.now() - Number(localStore.getItem(endKey(id)));
  // The device's clock may have been set back meanwhile.
  if (age < 0 || age > LOADING_MS) return true;
  await sleep(LOADING_MS - age);
  return !(await isBrowserTabOpen(id));
}

const LOOK_MS = 10_000;
const FREE_LOOKS = 3;

async function waitUntilClosed(id: string): Promise<void> {
  for (let free = 0; free < FREE_LOOKS; free = (await isBrowserTabOpen(id)) ? 0 : free + 1) await sleep(LOOK_MS);
}

/** Resolves when work that a window has begun is this one's. It remains so for as long as the page lives. */
export async function claimWork(name: string, ownerId = ownId): Promise<void> {
  if (ownerId !== ownId) await waitUntilClosed(ownerId);
  await hold(name);
}

/** One window at a time does such work. The browser lets the next one in also when a window has gone. */
export async function runExclusively<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  let running: Promise<Result> | undefined;
  const begin = () => {
    running ??= work();
    return running;
  };
  // Where there are no turns, the work begins all the same, and never twice.
  await navigator.locks?.request(name, begin).catch(() => {});
  return begin();
}

const holds = new Map<string, Promise<void>>();

function hold(name: string): Promise<void> {
  const held = holds.get(name) ?? holdUntil(name, new Promise(() => {}));
  holds.set(name, held);
  return held;
}

const holdUntil = (name: string, end: Promise<unknown>) => (navigator.locks ? holdLock : holdByPulse)(name, end);

const isHeld = async (name: string): Promise<boolean> => {
  if (!navigator.locks) return hasPulse(name);
  // Where storage is forbidden locks are, too: then nothing is shared with other windows.
  const { held = [] } = await navigator.locks.query().catch(() => ({ held: [] }));
  return held.some((lock) => lock.name === name);
};

const holdLock = (name: string, end: Promise<unknown>) =>
  new Promise<void>((resolve) => {
    const keep = () => {
      resolve();
      return end;
    };
    navigator.locks.request(name, keep).catch(() => resolve());
  });

// Browsers without locks: the window says again and again that it lives, and takes its leave.

const PULSE_MS = 5000;
/** The timers of a hidden window may run only once a minute. */
const SILENCE_MS = 90_000;

const pulseKey = (name: string) => `${name}_pulse`;

/** The phone ends its application without a word, and has a single window. */
const hasPulse = (name: string) =>
  !isNativePlatform() && Date.now() - Number(localStore.getItem(pulseKey(name))) < SILENCE_MS;

async function holdByPulse(name: string, end: Promise<unknown>): Promise<void> {
  const beat = () => localStore.setItem(pulseKey(name), String(Date.now()));
  beat();
  const timer = setInterval(beat, PULSE_MS);
  void end.then(() => clearInterval(timer));
  window.addEventListener('pagehide', () => localStore.removeItem(pulseKey(name)));
}
