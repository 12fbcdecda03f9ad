// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => {
  vi.useFakeTimers();
  // Each later `import` then runs the module afresh, with its own state, as a newly opened browser
  // tab would.
  vi.resetModules();
  localStorage.clear();
  sessionStorage.clear();
});
afterEach(() => vi.useRealTimers());

/**
 * The async variant also lets promises settle between timers, so chains of waits and timers can
 * advance.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

/** Another open window; returns how to end it. */
function openOther(id: string): () => void {
  // Other windows are visible only through this key, which holds the time of their last beat and
  // is renewed every 5 seconds.
  const key = `window_${id}_pulse`;
  const beat = () => localStorage.setItem(key, String(Date.now()));
  beat();
  const timer = setInterval(beat, 5000);
  return () => {
    clearInterval(timer);
    localStorage.removeItem(key);
  };
}

test('a browser tab does not take over work while its owner is open or reloads', async () => {
  const { claimWork } = await import('./browserTabs');
  const onTaken = vi.fn();
  const leave = openOther('another');
  claimWork('film', 'another').then(onTaken);
  await pass(600);
  leave();
  // The owner's key is absent for 15 seconds, as during a reload, and then beats again. The work
  // must stay with it.
  await pass(15);
  const leaveForGood = openOther('another');
  await pass(600);
  expect(onTaken).not.toHaveBeenCalled();
  leaveForGood();
  await pass(60);
  expect(onTaken).toHaveBeenCalledOnce();
});

test('if two browser tabs wait for the work of a closed one, only one takes it over', async () => {
  const held = new Set<string>();
  const request = async (name: string, keep: () => unknown) => {
    // A second request for a held name never settles, and no name is ever released, so the first
    // holder keeps its lock for the whole test.
    if (held.has(name)) return new Promise(() => {});
    held.add(name);
    return keep();
  };
  const query = async () => ({ held: [...held].map((name) => ({ name })) });
  vi.stubGlobal('navigator', { locks: { request, query } });
  const onTaken = vi.fn();
  for (let windows = 0; windows < 2; windows += 1) {
    // Without this, both rounds would share one module instance and act as a single browser tab.
    vi.resetModules();
    const { claimWork } = await import('./browserTabs');
    claimWork('pictures', 'closed').then(onTaken);
  }
  await pass(600);
  expect(onTaken).toHaveBeenCalledOnce();
});

test.each([
  ['reloaded', 'first 5', false, true],
  ['restored after a crash', 'first', false, true],
  ['a copy of an open one', 'first', true, false],
])('a browser tab that is %s keeps its id only if no other one uses it', async (_, kept, isFirstOpen, isSame) => {
  sessionStorage.setItem('window_id', kept);
  if (isFirstOpen) openOther('first');
  const { initializeBrowserTab, browserTabId } = await import('./browserTabs');
  // Not awaited yet: the timers are fake, so any timer that the start waits for fires only while
  // `pass` moves the clock.
  const started = initializeBrowserTab();
  await pass(60);
  await started;
  expect(browserTabId() === 'first').toBe(isSame);
  expect(sessionStorage.getItem('window_id')).toBe(browserTabId());
});

test('a browser tab starts even if the browser forbids broadcast channels', async () => {
  const Forbidden = class {
    constructor() {
      throw new DOMException('The operation is insecure.', 'SecurityError');
    }
  };
  vi.stubGlobal('BroadcastChannel', Forbidden);
  sessionStorage.setItem('window_id', 'first');
  const { initializeBrowserTab, browserTabId } = await import('./browserTabs');
  // The clock isn't moved here, so the start has to finish without waiting for a timer.
  await initializeBrowserTab();
  expect(browserTabId()).toBe('first');
});
