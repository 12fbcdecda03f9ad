import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

/**
 * Replaces the script that Telegram serves to its web apps, and records what the page requests from Telegram. Like the
 * real script, it reads the data behind the "#" of the address when it starts, and stores the data for the browser tab.
 */
const TELEGRAM_SCRIPT = `
  const found = location.hash.slice(1) || sessionStorage.getItem('__telegram__initParams') || '';
  sessionStorage.setItem('__telegram__initParams', found);
  const launch = new URLSearchParams(found);
  const version = launch.get('tgWebAppVersion') || '6.0';
  const numberOf = (text) => text.split('.').reduce((sum, part) => sum * 1000 + Number(part), 0);
  const isVersionAtLeast = (wanted) => numberOf(version) >= numberOf(wanted);
  const asked = (window.askedOfTelegram = []);
  const note = (name) => (...values) => asked.push([name, ...values].join(' '));
  window.Telegram = {
    WebApp: {
      initData: launch.get('tgWebAppData') || '',
      initDataUnsafe: { user: { id: 7 } },
      isVersionAtLeast,
      ready: note('ready'),
      expand: note('expand'),
      close: note('close'),
      disableVerticalSwipes: note('disableVerticalSwipes'),
      setHeaderColor(color) {
        if (!isVersionAtLeast('6.1')) return;
        if (!isVersionAtLeast('6.9')) throw Error('WebAppHeaderColorKeyInvalid');
        note('setHeaderColor')(color);
      },
      setBackgroundColor: note('setBackgroundColor'),
    },
  };
`;

/**
 * Describes how Telegram starts the app. Without a version, the launch claims 8.0, which is new
 * enough for a header colour of our own.
 */
interface Launch {
  version?: string;
  /** Telegram's site sends the script only after this promise has resolved. */
  answers?: Promise<unknown>;
}

/**
 * Sets the route before opening the page, or the real script could be requested. Returns once the
 * navigation is committed, when the page may still be loading, so callers have to wait for what
 * they need.
 */
const openInTelegram = async (page: Page, path: string, { version = '8.0', answers }: Launch = {}) => {
  await page.route('https://telegram.org/js/telegram-web-app.js', async (route) => {
    await answers;
    await route.fulfill({ contentType: 'text/javascript', body: TELEGRAM_SCRIPT });
  });
  await page.goto(`${path}#tgWebAppData=signed&tgWebAppVersion=${version}&tgWebAppPlatform=ios`, {
    // Not 'load', because that event waits for the script, too.
    waitUntil: 'commit',
  });
};

/**
 * Gives undefined until the script has run, and starts afresh with each new document.
 */
const asked = (page: Page) => page.evaluate(() => Reflect.get(window, 'askedOfTelegram') as string[]);

test("Telegram's frame gets our colours, and the menu doesn't offer to sign out", async ({ page, signIn }) => {
  await signIn();
  // The script arrives only after the client has changed the address.
  await openInTelegram(page, '/', { answers: page.waitForURL(/\/chat/, { waitUntil: 'commit' }) });
  // Further notes and another order are accepted, since only these three entries matter.
  await expect.poll(() => asked(page)).toEqual(expect.arrayContaining(['ready', 'expand', 'setHeaderColor #dfeae7']));

  await page.getByRole('button', { name: 'menu' }).click();
  await expect(page.getByTestId('burger_menu_header_item_chat')).toBeVisible();
  await expect(page.getByTestId('burger_menu_header_item_exit')).toHaveCount(0);
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: 'Switch to dark mode' }).click();
  await expect.poll(() => asked(page)).toContain('setHeaderColor #314F48');
});

test('the free chat works inside Telegram', async ({ page }) => {
  await openInTelegram(page, '/free-chat');
  await expect.poll(() => asked(page)).toContain('ready');
  await page.getByTestId('chat_input').fill('Hello from Telegram');
  await page.getByTestId('chat_input').press('Enter');
  await expect(page.getByRole('article')).toHaveCount(2);
});

test('in Telegram, the bot offers the plan, and the web app closes', async ({ page, service, signIn }) => {
  // The same id as that of the user in the script, 7.
  await signIn({ telegramId: '7' });
  await openInTelegram(page, '/chat');
  // Waits for the script, because only the script can close the web app.
  await expect.poll(() => asked(page)).toContain('ready');
  await page.getByTestId('bump_subscription').click();
  await expect.poll(() => asked(page)).toContain('close');
  const offers = await service.requests('/api/payment/offer');
  expect(offers.map(({ body }) => body)).toEqual([{ isInternational: false }]);
});

test('in Telegram, a link that names a plan opens the bill for this plan', async ({ page, service, signIn }) => {
  await signIn({ telegramId: '7', subscription: undefined });
  await openInTelegram(page, '/chat?tariff=premium&period=long');
  await expect(page.getByRole('dialog')).toContainText('5 346 ₽');
  // The plan in the address opens a bill within the page, so no offer may be requested from the
  // bot.
  expect(await service.requests('/api/payment/offer')).toEqual([]);
});

test('plans are still paid in Telegram if its site cannot be reached', async ({ page, service, signIn }) => {
  await signIn({ telegramId: '7' });
  // The promise never resolves, so the script never arrives. The offer must still be requested,
  // without waiting for Telegram.
  await openInTelegram(page, '/chat', { answers: new Promise(() => {}) });
  await page.getByTestId('bump_subscription').click();
  await expect.poll(() => service.requests('/api/payment/offer')).toHaveLength(1);
  await expect(page.getByRole('dialog')).toBeHidden();
});

test('an older Telegram that does not accept our header colour keeps its own', async ({ page, signIn }) => {
  await signIn();
  // The script turns 6.7 into 6 * 1000 + 7 = 6007. That is above 6001 for 6.1 but below 6009 for
  // 6.9, so setHeaderColor() throws. The background colour must be set all the same, and the chat
  // must appear.
  await openInTelegram(page, '/chat', { version: '6.7' });
  await expect.poll(() => asked(page)).toContain('setBackgroundColor #f8f8f8');
  await expect(page.getByTestId('chat_input')).toBeVisible();
});

test('the next page in the same browser tab still runs in Telegram, but a new browser tab does not', async ({
  page,
  context,
  signIn,
}) => {
  await signIn();
  await openInTelegram(page, '/chat');
  await expect.poll(() => asked(page)).toContain('ready');
  // This address has no launch data. The script takes them from the session storage, which lasts
  // as long as the tab.
  await page.goto('/images');
  await expect.poll(() => asked(page)).toContain('ready');

  // A new tab starts with an empty session storage, so the menu offers to sign out as in a plain
  // browser.
  const plain = await context.newPage();
  await plain.goto('/chat');
  await plain.getByRole('button', { name: 'menu' }).click();
  await expect(plain.getByTestId('burger_menu_header_item_exit')).toBeVisible();
});
