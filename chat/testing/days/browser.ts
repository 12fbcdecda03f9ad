// A fake browser for tests, without a screen. Each of its pages has its own modules, timers and requests. The browser's
// storage outlives the pages.
import { createRequire } from 'node:module';
import { compileFunction } from 'node:vm';
import * as React from 'react';
import { build, type Rolldown } from 'vite';
import { createFakeUpload, type UploadingFetch } from '~/foundation/http/testing/fakeUpload';
import type { Clock } from './clock';

type PageCode = typeof import('./dayPage');

/**
 * Three levels above this file, without the slash at the end: a file in `/x/chat/testing/days/`
 * gives `/x`, so the alias turns `~/foundation` into `/x/foundation`.
 */
const root = new URL('../../..', import.meta.url).pathname.replace(/\/$/, '');

/**
 * Bundles the modules of a page into one function, because this loads them ten times faster than importing them again
 * for each page.
 */
async function bundlePage(): Promise<string> {
  // With `write: false`, the code stays in memory. Without code splitting, it is a single chunk,
  // which `compileFunction` needs because it takes one text.
  const bundle = (await build({
    root,
    configFile: false,
    logLevel: 'error',
    define: { __LOCALES_VERSION__: '"test"' },
    resolve: { alias: { '~': root } },
    build: {
      write: false,
      ssr: `${root}/chat/testing/days/dayPage.ts`,
      rolldownOptions: { output: { format: 'cjs', codeSplitting: false } },
    },
  })) as Rolldown.RolldownOutput;
  return bundle.output[0].code;
}

/**
 * These names become parameters of the compiled bundle, so inside it they hide Node's own globals.
 * A name missing here would reach the real one, such as a timer that ignores the fake clock.
 * Packages loaded through `require` still see the real globals.
 */
const GLOBALS = [
  'window',
  'document',
  'navigator',
  'localStorage',
  'sessionStorage',
  'indexedDB',
  'fetch',
  'XMLHttpRequest',
  'Date',
  'setTimeout',
  'clearTimeout',
  'setInterval',
  'clearInterval',
  'requestAnimationFrame',
  'cancelAnimationFrame',
  'BroadcastChannel',
  'console',
] as const;

/**
 * Requires a value for each name, so a name added to `GLOBALS` doesn't compile until `openPage`
 * supplies it.
 */
type Globals = Record<(typeof GLOBALS)[number], unknown>;

/**
 * Bundled and compiled once, when this module loads. Each call of `runPage` then runs the module
 * bodies anew, which gives each page fresh module state.
 */
const code = await bundlePage();
const runPage = compileFunction(code, ['require', 'module', 'exports', ...GLOBALS], { filename: 'page of the day' });
const requireHere = createRequire(import.meta.url);

/**
 * The page's own modules win over installed ones. Node caches the latter, so pages share them. The
 * values must follow the order of `GLOBALS`, because they are passed by position.
 */
function loadPage(globals: Globals, modules: Record<string, unknown>): PageCode {
  const module = { exports: {} };
  const requireOwn = (name: string) => modules[name] ?? requireHere(name);
  runPage(requireOwn, module, module.exports, ...GLOBALS.map((name) => globals[name]));
  return module.exports as PageCode;
}

/**
 * Entries are the object's own properties, so `Object.keys` lists them without the methods.
 * `hasOwn` makes `getItem('setItem')` return null rather than the inherited method.
 */
class FakeStorage {
  [key: string]: unknown;
  getItem(key: string) {
    return Object.hasOwn(this, key) ? this[key] : null;
  }
  setItem(key: string, value: string) {
    this[key] = value;
  }
  removeItem(key: string) {
    delete this[key];
  }
}

/** Creates a fake of the browser's database, with only the functions that photos need. */
function createDatabases() {
  const stores = new Map<string, Map<string, unknown>>();
  const answer = (result: unknown) => {
    const request: { result: unknown; onsuccess?: () => void; onupgradeneeded?: () => void } = { result };
    // The caller sets its handlers only after it has received the request, so they must run later.
    // On opening, `onupgradeneeded` fires each time, not just the first, which does no harm
    // because `createObjectStore` does nothing.
    queueMicrotask(() => {
      request.onupgradeneeded?.();
      request.onsuccess?.();
    });
    return request;
  };
  return {
    open(name: string) {
      const files = stores.get(name) ?? new Map<string, unknown>();
      stores.set(name, files);
      const store = {
        get: (key: string) => answer(files.get(key)),
        // `set` returns the map, which is truthy, so the result is the key, as with a real `put`.
        put: (file: unknown, key: string) => answer(files.set(key, file) && key),
        delete: (key: string) => answer(void files.delete(key)),
        getAllKeys: () => answer([...files.keys()]),
      };
      return answer({ createObjectStore: () => {}, transaction: () => ({ objectStore: () => store }) });
    },
  };
}

/**
 * Grants each request at once, without waiting for a holder of the same name. `query` lists a name
 * while `use` runs, and `finally` removes it even if `use` throws.
 */
function createLocks() {
  const held = new Set<string>();
  return {
    async request(name: string, use: () => unknown) {
      held.add(name);
      try {
        return await use();
      } finally {
        held.delete(name);
      }
    },
    query: async () => ({ held: [...held].map((name) => ({ name })) }),
  };
}

/**
 * Returns the modules "react" and "react-router" for a page. React is the real one, with two hooks replaced. The router
 * is a fake with only the functions that the address needs. Navigation takes no time.
 */
function createRouter(location: { pathname: string; search: string }) {
  // `goTo` changes this one object instead of replacing it, so the router, `window.location` and
  // the browser's `location` agree.
  const router = { state: { location, navigation: {}, blockers: new Map() } };
  const goTo = ({ search }: { search: string }) => {
    location.search = search;
  };
  return {
    react: { ...React, useContext: () => ({ router }), useLayoutEffect: (effect: () => void) => effect() },
    'react-router': { useNavigate: () => goTo, useLocation: () => location, UNSAFE_DataRouterContext: {} },
  };
}

interface BrowserOptions {
  clock: Clock;
  createFetch: (isThere: () => boolean) => UploadingFetch;
  note: (text: string) => void;
}

export type Page = ReturnType<ReturnType<typeof createBrowser>['openPage']>;

export function createBrowser({ clock, createFetch, note }: BrowserOptions) {
  // Created once per browser, not per page: what one page stores, the next one finds.
  const kept = { localStorage: new FakeStorage(), sessionStorage: new FakeStorage(), indexedDB: createDatabases() };
  const location = { pathname: '/chat', search: '', hash: '', href: '', origin: 'https://tavrin.test' };

  function openPage() {
    let isThere = true;
    const { end: endTimers, ...timers } = clock.createTimers();
    const window = Object.assign(new EventTarget(), {
      location,
      history: { state: null, pushState() {}, replaceState() {} },
      document: {},
    });
    const complain = (...words: unknown[]) => note(`  the page complains: ${words.map(String).join(' ')}`);
    const fetch = createFetch(() => isThere);
    const globals = {
      ...kept,
      ...timers,
      window,
      document: {
        cookie: 'token=session; lang=en',
        hidden: false,
        hasFocus: () => true,
        documentElement: {},
        querySelector: () => null,
        querySelectorAll: () => [],
        createElement: () => ({ setAttribute() {}, append() {}, remove() {} }),
        body: { append() {} },
      },
      navigator: { userAgent: 'Chrome', language: 'en', onLine: true, locks: createLocks() },
      Date: clock.Date,
      fetch,
      XMLHttpRequest: createFakeUpload(fetch),
      // Frames are timers of the fake clock, 16 ms ahead. They share its ids, so `clearTimeout`
      // can cancel them.
      requestAnimationFrame: (run: () => void) => timers.setTimeout(run, 16),
      cancelAnimationFrame: timers.clearTimeout,
      BroadcastChannel: undefined,
      console: { ...console, error: complain, warn: complain },
    };
    return {
      ...loadPage(globals, createRouter(location)),
      /** Ends the page. With `isTold: false`, the page gets no "pagehide" event before, as can happen on phones. */
      end({ isTold = true } = {}) {
        // The event comes first, while the page still has its timers and can receive responses, so
        // its handlers can save something. After `endTimers`, even timers that the page adds later
        // never run.
        if (isTold) window.dispatchEvent(new Event('pagehide'));
        isThere = false;
        endTimers();
      },
      /** The user returns to the device. */
      comeBack: () => void window.dispatchEvent(new Event('focus')),
      setOnline(isOnline: boolean) {
        // Set before the event, so that listeners already read the new value. This changes only
        // what the page is told, not whether its requests get through.
        globals.navigator.onLine = isOnline;
        window.dispatchEvent(new Event(isOnline ? 'online' : 'offline'));
      },
    };
  }

  return { openPage, location };
}
