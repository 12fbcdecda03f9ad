// A script of the start that gets lost takes all others along, and nobody is there to try again. So this stands in the
// document's head: once everything can be had, the page loads anew, where nobody has typed anything yet. A stylesheet is
// just asked for again.
import { FAILED_IMPORT_MESSAGE } from './codeFiles';

declare global {
  interface Window {
    /** Aborted once the page has come alive: from then on it looks after itself. */
    untilStarted?: AbortController;
  }
}

const AGAIN_AFTER_MS = 3000;
/** After a start like this one: something else than the line may keep the scripts from running. */
const LATER_MS = 15_000;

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
  const until = (load, then) => load().then(then, () => setTimeout(until, ${AGAIN_AFTER_MS}, load, then));

  const { signal } = window.untilStarted = new AbortController();
  let isLost = false;
  function onLost({ target, reason }) {
    // Our start scripts are inline. A script with an address was added by a browser extension, and may fail at each start.
    const isOurs = target.type === 'module' && !target.src;
    if (isLost || (!isOurs && !${FAILED_IMPORT_MESSAGE}.test(reason))) return;
    isLost = true;
    const isRepeated = performance.getEntriesByType('navigation')[0].type === 'reload';
    setTimeout(until, isRepeated ? ${LATER_MS} : 0, bringStart, () => signal.aborted || location.reload());
  }
  addEventListener('error', onLost, { capture: true, signal });
  addEventListener('unhandledrejection', onLost, { signal });
  addEventListener('error', ({ target }) => {
    if (!target.matches?.('link[rel=stylesheet][href^="/assets/"]')) return;
    until(() => bring(target.href), () => target.setAttribute('href', target.getAttribute('href')));
  }, true);
})();`;
