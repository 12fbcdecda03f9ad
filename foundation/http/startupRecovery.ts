// Reloads a page whose scripts failed to load at the start. One lost script stops all others, and then no code is left
// that could retry. So this script stands in the page's `<head>`. It waits until all files can be fetched, and then
// reloads the page. No text is lost, because the user can't have typed anything yet. A lost stylesheet is only fetched
// again.
import { FAILED_IMPORT_MESSAGE } from './codeFiles';

declare global {
  interface Window {
    /** Aborted once the page has started: from then on, other code handles scripts that fail to load. */
    untilStarted?: AbortController;
  }
}

const RETRY_MS = 3000;
/**
 * How long the recovery waits if the page has just been reloaded. If a reload hasn't helped, something other than
 * the connection may keep the scripts from running.
 */
const REPEATED_RELOAD_DELAY_MS = 15_000;

/** The script in the page's `<head>` that reloads the page if its code failed to load. */
export const startupRecoveryScript = `(() => {
  async function bring(address) {
    const answer = await fetch(address);
    // If a file no longer exists, servers of single-page applications respond with an HTML page instead of a 404.
    if (!answer.ok || /html/.test(answer.headers.get('Content-Type'))) throw new Error(address);
    await answer.arrayBuffer();
  }
  async function bringStart() {
    // A new version may have replaced the files, and the page that links them.
    const answer = await fetch(location.href, { cache: 'no-cache' });
    const page = new DOMParser().parseFromString(await answer.text(), 'text/html');
    const files = [...page.querySelectorAll('link[href^="/assets/"]')];
    if (files.length === 0) throw new Error(location.href);
    await Promise.all(files.map(({ href }) => bring(href)));
  }
  const until = (load, then) => load().then(then, () => setTimeout(until, ${RETRY_MS}, load, then));

  const { signal } = window.untilStarted = new AbortController();
  let isLost = false;
  function onLost({ target, reason }) {
    // Our start scripts are inline. A script with an address was added by a browser extension, and may fail at each start.
    const isOurs = target.type === 'module' && !target.src;
    if (isLost || (!isOurs && !${FAILED_IMPORT_MESSAGE}.test(reason))) return;
    isLost = true;
    const isRepeated = performance.getEntriesByType('navigation')[0].type === 'reload';
    setTimeout(until, isRepeated ? ${REPEATED_RELOAD_DELAY_MS} : 0, bringStart, () => signal.aborted || location.reload());
  }
  addEventListener('error', onLost, { capture: true, signal });
  addEventListener('unhandledrejection', onLost, { signal });
  addEventListener('error', ({ target }) => {
    if (!target.matches?.('link[rel=stylesheet][href^="/assets/"]')) return;
    until(() => bring(target.href), () => target.setAttribute('href', target.getAttribute('href')));
  }, true);
})();`;
