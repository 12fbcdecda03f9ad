// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { startupRecoveryScript } from './startupRecovery';

const reload = vi.fn();
/**
 * Every address gets this answer, the page as well as its stylesheet. Each call needs a new
 * Response, because a body can be read only once.
 */
const fetch = vi.fn(async () => new Response('<link rel="stylesheet" href="/assets/page.css">'));

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  const performance = { getEntriesByType: () => [{ type: 'navigate' }] };
  const page = { href: 'https://tavrin.example/chat', reload };
  // The parameters shadow the globals, so the script uses these fakes. The type 'navigate' selects
  // the delay of 0 ms instead of 15,000.
  new Function('location', 'fetch', 'performance', startupRecoveryScript)(page, fetch, performance);
  // Vitest runs the returned function after each test. The abort removes the listeners for lost
  // start scripts, which would otherwise react in the next test, too.
  return () => window.untilStarted?.abort();
});

function lose(tag: string, attributes: object) {
  const element = Object.assign(document.createElement(tag), attributes);
  document.head.append(element);
  // This event doesn't bubble. The script notices it only because it listens on the window in the
  // capture phase, so the element must be in the document.
  element.dispatchEvent(new Event('error'));
}

test.each([
  ['is reloaded', () => {}, 1],
  ['is not reloaded if it has started after all', () => window.untilStarted?.abort(), 0],
])('a page that fails to load a start script %s', async (_, goOn, times) => {
  lose('script', { type: 'module' });
  // The loss has already started the recovery here, and an abort doesn't cancel its timers. Only
  // the check of the signal just before the reload prevents it.
  goOn();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(reload).toHaveBeenCalledTimes(times);
});

test('a failed script or stylesheet of a browser extension does not reload the page', async () => {
  lose('script', { type: 'module', src: 'https://extension.example/script.js' });
  lose('link', { rel: 'stylesheet', href: 'https://extension.example/style.css' });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(fetch).not.toHaveBeenCalled();
  expect(reload).not.toHaveBeenCalled();
});
