// The ground of every browser test: the built client with a service of its own, which the test can steer,
// and a page that must end without an uncaught error.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { test as base, expect, type Locator, type Page } from '@playwright/test';

export { expect };

/** The smallest picture there is. */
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

/** What the service answers next, and how it arrives. */
interface Answer {
  text?: string;
  questions?: string[];
  pieces?: number;
  pieceMs?: number;
  /** Breaks off after so many pieces. */
  cutAfter?: number;
  /** How long the service works on a whole answer. */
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

  /** Makes the service late, refuse or break off. */
  rule = (rule: Rule) => this.control('POST', '/rules', rule);
  answer = (answer: Answer) => this.control('POST', '/answers', answer);
  endRules = () => this.control('DELETE', '/rules');
  /** With a plan and Telegram, unless the record says otherwise: nobody greets such a user with notices. */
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

/** The browser itself says so in the console when an answer is a refusal. That is no error of the page. */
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
  /** A console error that belongs to the test. */
  expectedError: RegExp | undefined;
  /** On a metered line, as here unless a test says otherwise, no page fetches code before it is asked for. */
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
      // Behind dialogs it takes a fifth of the processor's time, and nobody looks here.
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

/** All that a screen reader says by itself from the next page on, in its order. */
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
 * Enter from somebody who has seen where the focus went. At a machine's pace it would be the end of the press before, unless
 * another key comes between them.
 */
export async function pressEnterDeliberately(page: Page, place?: Locator) {
  await place?.focus();
  await page.keyboard.press('Shift');
  await page.keyboard.press('Enter');
}

/** The last words of an answer are there before the service has ended it, and until then a chat takes nothing new. */
export async function expectAnswer(place: Page | Locator, text: string) {
  await expect(place.getByRole('article').last()).toContainText(text);
  await expect(place.getByTestId('input_submit')).toBeEnabled();
}

/** Reloads, and stays when the browser asks. */
export async function reloadAndStay(page: Page) {
  const question = page.waitForEvent('dialog');
  // The page answers only when the question is.
  const reload = page.evaluate(() => location.reload());
  await (await question).dismiss();
  await reload;
}

/** Marks the page that is open. What it returns leads there past everything opened since: Back alone closes a dialog first. */
export async function markHistoryPosition(page: Page): Promise<() => Promise<void>> {
  const place = await page.evaluate(() => history.length);
  return () => page.evaluate((place) => history.go(place - history.length), place);
}

/** Holds the next request to the path until it is let go: on a busy machine any delay may be over too soon. */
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
 * The service gets what the open page sends to the path, and that page waits for the answer in vain. Not by a route:
 * that would turn the browser's cache off for the reloads that follow.
 */
export const withholdResponse = (page: Page, path: string) =>
  page.evaluate((path) => {
    const { fetch } = window;
    window.fetch = (address, options) => {
      const answer = fetch(address, options);
      return String(address).endsWith(path) ? new Promise(() => answer.catch(() => {})) : answer;
    };
  }, path);

/** How many photos and documents the browser keeps. */
export const countStoredFiles = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const opening = indexedDB.open('photos');
        // Making the database is the page's business.
        opening.onupgradeneeded = () => opening.transaction?.abort();
        opening.onerror = () => resolve(0);
        opening.onsuccess = () => {
          const counting = opening.result.transaction('photos').objectStore('photos').count();
          counting.onsuccess = () => resolve(counting.result);
        };
      }),
  );
