// Opens the built client in a real browser, with a user who is signed in to the demo service.
import type { Browser, Page } from '@playwright/test';
import type { Service } from '~/tests/fixtures';

const VIEW = { width: 1440, height: 900 };

/** Opens an empty page in a new browser profile with a new user, so that no run is faster because of an earlier one. */
export async function openSignedInPage(browser: Browser, service: Service): Promise<{ page: Page; token: string }> {
  const { token } = await service.createUser({ subscription: { type: 'zezir' } });
  const context = await browser.newContext({ viewport: VIEW });
  const cookies = { token, lang: 'en' };
  await context.addCookies(Object.entries(cookies).map(([name, value]) => ({ name, value, url: service.address })));
  return { page: await context.newPage(), token };
}

/** Opens a page for comparison, which contains none of our code. */
export async function openPlainPage(browser: Browser, body: string): Promise<Page> {
  const context = await browser.newContext({ viewport: VIEW });
  const page = await context.newPage();
  await page.setContent(`<!doctype html><html><body>${body}</body></html>`);
  return page;
}

export async function fillWithChats(service: Service, token: string, count: number, messages: number) {
  const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token, count, messages });
  return chatIds;
}

export const messagesOf = (page: Page) => page.locator('[data-scroller]');
export const composerOf = (page: Page) => page.locator('[data-test-id="chat_input"]');

const idleMs = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        requestIdleCallback((deadline) => resolve(deadline.timeRemaining()), { timeout: 1000 });
      }),
  );

const MAX_IDLE_WAIT_MS = 10_000;

/**
 * Waits until the page has loaded everything, also what it only loads when idle, and its main thread has been idle for
 * a second. It waits for ten seconds at most, because on a busy machine the main thread may never seem idle.
 */
export async function waitUntilIdle(page: Page): Promise<void> {
  await page.waitForLoadState('networkidle');
  const end = Date.now() + MAX_IDLE_WAIT_MS;
  for (let quietLooks = 0; quietLooks < 10 && Date.now() < end; quietLooks += 1) {
    if ((await idleMs(page)) < 5) quietLooks = 0;
    await page.waitForTimeout(100);
  }
}

export async function openLongChat(browser: Browser, service: Service, messages: number): Promise<Page> {
  const { page, token } = await openSignedInPage(browser, service);
  const [chatId] = await fillWithChats(service, token, 1, messages);
  await page.goto(`${service.address}/chat?chat_id=${chatId}`);
  await messagesOf(page)
    .getByText(`Question ${messages / 2}:`)
    .waitFor();
  await waitUntilIdle(page);
  return page;
}
