// Knows which browser tabs are open. Drafts, photos and orders are stored with the id of their browser tab. Other
// browser tabs don't touch these entries until that tab is closed.
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { storageKeys } from '~/foundation/config/storageKeys';
import { randomUuid } from '~/foundation/format/randomUuid';
import { sleep } from '~/foundation/format/sleep';
import { clearPersonalSessionStorage, releaseBrowserTabAfterSignOut } from '~/foundation/http/pageOwner';
import { localStore, sessionStore } from '~/foundation/native/storage';

let ownId = randomUuid();
/**
 * When this browser tab's previous page was closed or reloaded. After a restart, the browser may still restore other
 * tabs that were open at this time or later (see `canBrowserTabBeRestored`).
 * - Zero means that any other tab may still come back. After a crash, the time is unknown.
 * - Infinity means that no other tab is expected to come back: this tab had no previous page, or the user has clicked
 *   or pressed a key since the restart.
 */
let endedAt = Number.POSITIVE_INFINITY;

/**
 * Returns the id of this browser tab. The id survives reloads, and restarts after which the browser restores its tabs.
 */
export const browserTabId = (): string => ownId;

/** When the browser quits, all its tabs end within this time. */
const BROWSER_QUIT_MS = 2000;

/**
 * Tells whether the browser may still restore a browser tab that was last seen at `lastSeenAt`. After a restart, the
 * browser restores its tabs one after the other. So a tab that was closed together with this one may come back after
 * this one.
 */
export const canBrowserTabBeRestored = (lastSeenAt: number): boolean => lastSeenAt > endedAt - BROWSER_QUIT_MS;

const lockOf = (id: string) => `window_${id}`;
const endKey = (id: string) => storageKeys.BROWSER_TAB_END_PREFIX + id;

/**
 * Opens a channel for messages between browser tabs. Returns undefined if the browser forbids storage, because it then
 * forbids such messages, too.
 */
export function openBroadcastChannel(name = 'windows'): BroadcastChannel | undefined {
  try {
    return new BroadcastChannel(name);
  } catch {
    return undefined;
  }
}

/** Responds when another browser tab asks whether this one is open. */
function answerPresenceChecks(): void {
  const calls = openBroadcastChannel();
  calls?.addEventListener('message', ({ data }) => data === ownId && calls.postMessage(`${ownId} is here`));
}

/**
 * If a browser tab has a lock but doesn't respond, its lock is checked again, this many times. The lock of a page that
 * was closed or reloaded can remain for a moment.
 */
const MAX_LOCK_CHECKS = 50;
const LOCK_CHECK_MS = 100;

async function isUsedElsewhere(id: string): Promise<boolean> {
  const calls = openBroadcastChannel();
  let isAnswered = false;
  calls?.addEventListener('message', ({ data }) => {
    isAnswered ||= data === `${id} is here`;
  });
  calls?.postMessage(id);
  let isUsed = await isBrowserTabOpen(id);
  for (let look = 0; isUsed && !isAnswered && look < MAX_LOCK_CHECKS; look += 1) {
    await sleep(LOCK_CHECK_MS);
    isUsed = await isBrowserTabOpen(id);
  }
  calls?.close();
  return isUsed;
}

function removeOldEndTimes(): void {
  const isOld = (key: string) =>
    key.startsWith(storageKeys.BROWSER_TAB_END_PREFIX) && Date.now() - Number(localStore.getItem(key)) > MAX_RELOAD_MS;
  localStore.keys().filter(isOld).forEach(localStore.removeItem);
}

/**
 * Takes a lock, which marks this browser tab as open, and releases it when the user leaves the page. Otherwise a page
 * in the browser's back/forward cache would keep the lock, and the tab would still count as open.
 */
function holdOpenLock(): void {
  sessionStore.setItem(storageKeys.BROWSER_TAB_ID, ownId);
  const left = new Promise((resolve) => window.addEventListener('pagehide', resolve, { once: true }));
  void holdUntil(lockOf(ownId), left);
}

/**
 * Restores or creates the id of this browser tab, and marks the tab as open. No page is shown before this has ended, so
 * components can use `browserTabId` at once. Code that runs earlier must wait before it stores entries with this id.
 */
export async function initializeBrowserTab(): Promise<void> {
  releaseBrowserTabAfterSignOut();
  const [earlierId, end] = sessionStore.getItem(storageKeys.BROWSER_TAB_ID)?.split(' ') ?? [];
  if (earlierId) {
    // A duplicated browser tab starts with a copy of the session storage, and with the id that the original still uses.
    if (!end && (await isUsedElsewhere(earlierId))) {
      // This browser tab is a duplicate. The entries of a signed-in user are deleted here, because the original tab
      // still uses them. A visitor's drafts stay, because the visitor may have opened the duplicate to sign up.
      if (sessionStore.getItem(storageKeys.PAGE_OWNER) !== null) clearPersonalSessionStorage();
    } else {
      ownId = earlierId;
      endedAt = Number(end ?? 0);
    }
  }
  holdOpenLock();
  // Each page that loads in this browser tab requests this lock. If the back/forward cache contains an earlier page
  // with the lock, the browser discards that page. Otherwise the user could return to it, and both pages would use the
  // same stored entries.
  void hold(`page_${ownId}`);
  removeOldEndTimes();
  answerPresenceChecks();
  window.addEventListener('pagehide', () => {
    sessionStore.setItem(storageKeys.BROWSER_TAB_ID, `${ownId} ${Date.now()}`);
    localStore.setItem(endKey(ownId), String(Date.now()));
  });
  window.addEventListener('pageshow', ({ persisted }) => persisted && holdOpenLock());
  const beTouched = () => {
    endedAt = Number.POSITIVE_INFINITY;
  };
  for (const type of ['pointerdown', 'keydown'])
    window.addEventListener(type, beTouched, { capture: true, once: true });
}

/** Tells whether the browser tab is open. During a reload, it counts as closed for a moment. */
const isBrowserTabOpen = async (id: string): Promise<boolean> => id === ownId || isHeld(lockOf(id));

/** The longest time that a reload takes, from the end of the old page to the start of the new one. */
const MAX_RELOAD_MS = 1000;

/** Tells whether the browser tab is closed. If its page has just ended, waits first, because this may be a reload. */
export async function isBrowserTabClosed(id: string): Promise<boolean> {
  if (await isBrowserTabOpen(id)) return false;
  const age = Date.now() - Number(localStore.getItem(endKey(id)));
  // The device's clock may have been set back meanwhile.
  if (age < 0 || age > MAX_RELOAD_MS) return true;
  await sleep(MAX_RELOAD_MS - age);
  return !(await isBrowserTabOpen(id));
}

const LOOK_MS = 10_000;
const FREE_LOOKS = 3;

async function waitUntilClosed(id: string): Promise<void> {
  for (let free = 0; free < FREE_LOOKS; free = (await isBrowserTabOpen(id)) ? 0 : free + 1) await sleep(LOOK_MS);
}

/**
 * Reserves the work for this browser tab until its page is closed or reloaded. If another browser tab has started the
 * work, first waits until that one is closed.
 */
export async function claimWork(name: string, ownerId = ownId): Promise<void> {
  if (ownerId !== ownId) await waitUntilClosed(ownerId);
  await hold(name);
}

/**
 * Runs the work in one browser tab at a time. If that browser tab closes, the browser lets the next one start. If the
 * browser has no locks or forbids them, each browser tab runs the work without waiting for the others.
 */
export async function runExclusively<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  let running: Promise<Result> | undefined;
  const begin = () => {
    running ??= work();
    return running;
  };
  // If locks are missing or forbidden, the work starts without a lock. `begin` never starts the work twice.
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
  // If the browser forbids storage, it forbids locks, too. Then this browser tab shares nothing with others.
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

// For browsers without locks: an open browser tab stores the current time again and again, and removes it at the end.

const PULSE_MS = 5000;
/**
 * If the stored time is older than this, the browser tab counts as closed. The timers of a hidden browser tab may run
 * only once a minute.
 */
const SILENCE_MS = 90_000;

const pulseKey = (name: string) => `${name}_pulse`;

/**
 * Tells whether the browser tab that holds a lock has stored the time recently. Never true in the phone app: the system
 * ends the app without an event, and the app has only one window.
 */
const hasPulse = (name: string) =>
  !isNativePlatform() && Date.now() - Number(localStore.getItem(pulseKey(name))) < SILENCE_MS;

async function holdByPulse(name: string, end: Promise<unknown>): Promise<void> {
  const beat = () => localStore.setItem(pulseKey(name), String(Date.now()));
  beat();
  const timer = setInterval(beat, PULSE_MS);
  void end.then(() => clearInterval(timer));
  window.addEventListener('pagehide', () => localStore.removeItem(pulseKey(name)));
}
