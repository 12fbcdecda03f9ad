// What every browser test needs: the built client, a demo service that the test controls, and a page that fails the
// test if it reports an unexpected error.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { test as base, expect, type Locator, type Page } from '@playwright/test';

export { expect };

/** A picture of a single pixel. */
export const PHOTO = {
  name: 'cat.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
};

interface Rule {
  method?: string;
  path: string;
  exact?: boolean;
  delayMs?: number;
  status?: number;
  body?: unknown;
  cut?: true | number;
  times?: number;
}

/** What the demo service answers to the next questions, and how the answer arrives. */
interface Answer {
  text?: string;
  questions?: string[];
  pieces?: number;
  pieceMs?: number;
  /** Drops the connection after this number of pieces. */
  cutAfter?: number;
  /** How long the service works on an answer that isn't streamed. */
  jobMs?: number;
  times?: number;
}

interface RecordedRequest {
  method: string;
  path: string;
  headers: Record<string, string>;
  body: Record<string, unknown> | null;
}

interface TestUser {
  token: string;
  email: string;
  password: string;
  user: { id: number };
}

export class Service {
  constructor(readonly address: string) {}

  async control<Answer>(method: string, path: string, body?: unknown): Promise<Answer> {
    const answer = await fetch(`${this.address}/control${path}`, {
      method,
      headers: { 'Content-Type': 'application/json' },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    if (!answer.ok) throw new Error(`${method} /control${path}: ${answer.status} ${await answer.text()}`);
    return answer.json() as Promise<Answer>;
  }

  /** Makes the service delay, replace or cut off its responses. */
  rule = (rule: Rule) => this.control('POST', '/rules', rule);
  answer = (answer: Answer) => this.control('POST', '/answers', answer);
  endRules = () => this.control('DELETE', '/rules');
  /** Creates a user with a plan and Telegram, so that no notice opens by itself. `record` adds or replaces fields. */
  createUser = (record: object = {}) =>
    this.control<TestUser>('POST', '/users', { subscription: { type: 'premium' }, telegramId: '100', ...record });
  requests = (path: string) => this.control<RecordedRequest[]>('GET', `/requests?path=${encodeURIComponent(path)}`);

  async reset() {
    await this.endRules();
    await this.control('DELETE', '/requests');
  }
}

export async function startService(): Promise<{ service: Service; stop: () => Promise<unknown> }> {
  const server = spawn(process.execPath, ['--import', 'tsx', 'service/main.ts'], {
    env: { ...process.env, CONTROL: '1', PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  for await (const line of createInterface(server.stdout)) {
    const address = /http:\/\/\S+/.exec(line)?.[0];
    if (!address) continue;
    const stop = () => {
      server.kill();
      return once(server, 'exit');
    };
    return { service: new Service(address), stop };
  }
  throw new Error('The service ended before it listened.');
}

/**
 * Recognises the message that the browser itself logs for a response with an error status. It isn't an error in the
 * page's code.
 */
const isRefusal = (text: string) => text.startsWith('Failed to load resource');

function watchErrors(page: Page): string[] {
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(error.stack ?? error.message));
  page.on('console', (message) => {
    if (message.type() === 'error' && !isRefusal(message.text())) errors.push(message.text());
  });
  return errors;
}

interface Fixtures {
  service: Service;
  /** Matches errors that the test causes on purpose. */
  expectedError: RegExp | undefined;
  /** Simulates a metered connection, on which pages don't prefetch code. On, unless a test turns it off. */
  isMetered: boolean;
  signIn: (record?: object) => Promise<TestUser>;
}

export const test = base.extend<Fixtures, { workerService: Service }>({
  workerService: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the fixture's needs from this pattern.
    async ({}, use) => {
      const { service, stop } = await startService();
      await use(service);
      await stop();
    },
    { scope: 'worker' },
  ],
  service: async ({ workerService }, use) => {
    await workerService.reset();
    await use(workerService);
  },
  baseURL: async ({ workerService }, use) => use(workerService.address),
  expectedError: [undefined, { option: true }],
  isMetered: [true, { option: true }],
  context: async ({ context, isMetered }, use) => {
    await context.addInitScript((saveData) => {
      Object.defineProperty(navigator, 'connection', { value: { saveData } });
      // Removes the blur behind dialogs, because it takes a fifth of the processor's time and no test needs it.
      const unblurred = new CSSStyleSheet();
      unblurred.replaceSync('* { backdrop-filter: none !important }');
      document.adoptedStyleSheets = [unblurred];
    }, isMetered);
    await use(context);
  },
  page: async ({ page, service, expectedError }, use) => {
    const errors = watchErrors(page);
    await page.context().addCookies([{ name: 'lang', value: 'en', url: service.address }]);
    await use(page);
    expect(errors.filter((error) => !expectedError?.test(error))).toEqual([]);
  },
  signIn: async ({ page, service }, use) => {
    await use(async (record) => {
      const ready = await service.createUser(record);
      await page.context().addCookies([{ name: 'token', value: ready.token, url: service.address }]);
      return ready;
    });
  },
});

/** Returns a list that collects, in order, what a screen reader announces after the next page load. */
export async function recordAnnouncements(page: Page) {
  const said: string[] = [];
  await page.exposeFunction('hear', (text: string) => said.push(text));
  await page.addInitScript(() => {
    const { hear } = window as unknown as { hear: (text: string | null) => void };
    new MutationObserver((changes) => {
      for (const { target, addedNodes } of changes) {
        if (!(target as Element).matches?.('[aria-live], [role=status]')) continue;
        for (const node of addedNodes) hear(node.textContent);
      }
    }).observe(document, { childList: true, subtree: true });
  });
  return said;
}

/**
 * Presses Enter like a user who has seen where the focus is now. A test presses so fast that the client would block
 * Enter as an accidental repeat of the press before. Another key between the two prevents that.
 */
export async function pressEnterDeliberately(page: Page, place?: Locator) {
  await place?.focus();
  await page.keyboard.press('Shift');
  await page.keyboard.press('Enter');
}

/** Waits for the whole answer. The chat accepts the next question only after the service has ended the answer. */
export async function expectAnswer(place: Page | Locator, text: string) {
  await expect(place.getByRole('article').last()).toContainText(text);
  await expect(place.getByTestId('input_submit')).toBeEnabled();
}

/** Tries to reload the page, and chooses to stay when the browser asks whether to leave. */
export async function reloadAndStay(page: Page) {
  const question = page.waitForEvent('dialog');
  // This call ends only after the browser's dialog is closed, so it can't be awaited before.
  const reload = page.evaluate(() => location.reload());
  await (await question).dismiss();
  await reload;
}

/**
 * Remembers the current position in the browser's history. Returns a function that goes back there in one step, because
 * Back alone would first close an open dialog.
 */
export async function markHistoryPosition(page: Page): Promise<() => Promise<void>> {
  const place = await page.evaluate(() => history.length);
  return () => page.evaluate((place) => history.go(place - history.length), place);
}

/**
 * Holds requests to the path until the returned function is called. A fixed delay could end too early on a busy
 * machine.
 */
export async function holdRequest(page: Page, path: string) {
  let letGo = () => {};
  const held = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  await page.route(`**${path}`, async (route) => {
    await held;
    await route.continue();
  });
  return letGo;
}

/**
 * Withholds the responses from this path until the next reload. The service still gets the requests. Not done with
 * `page.route`, because that would turn off the browser's cache for the reloads that follow.
 */
export const withholdResponse = (page: Page, path: string) =>
  page.evaluate((path) => {
    const { fetch } = window;
    window.fetch = (address, options) => {
      const answer = fetch(address, options);
      return String(address).endsWith(path) ? new Promise(() => answer.catch(() => {})) : answer;
    };
  }, path);

/** Returns how many photos and documents are stored in the browser's database. */
export const countStoredFiles = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const opening = indexedDB.open('photos');
        // `open` creates the database if there is none. This is cancelled here, because the page couldn't use a
        // database without its object store.
        opening.onupgradeneeded = () => opening.transaction?.abort();
        opening.onerror = () => resolve(0);
        opening.onsuccess = () => {
          const counting = opening.result.transaction('photos').objectStore('photos').count();
          counting.onsuccess = () => resolve(counting.result);
        };
      }),
  );
