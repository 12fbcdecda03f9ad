// Tests pages that the browser keeps in its back/forward cache after the user has left them. Playwright turns this
// cache off by default.
import type { Page } from '@playwright/test';
import { findBrowser } from './browser';
import { expect, test } from './fixtures';

test.use({ launchOptions: { executablePath: findBrowser(), ignoreDefaultArgs: ['--disable-back-forward-cache'] } });

const composer = (page: Page) => page.getByTestId('chat_input');

// Tests both ways in which Back can show a page. With `navigator.locks`, Chromium may remove the page from the cache
// when another page requests a lock that the page holds, and then Back loads the page again. Without `navigator.locks`,
// Back shows the page from the cache.
for (const withOrWithout of ['with', 'without']) {
  test(`${withOrWithout} locks, a new tab takes over the draft of a page that was left, and Back does not duplicate it`, async ({
    page,
    context,
    signIn,
  }) => {
    await signIn();
    if (withOrWithout === 'without')
      await context.addInitScript(() => Object.defineProperty(navigator, 'locks', { value: undefined }));
    const open = async (window: Page) => {
      await window.goto('/chat');
      await expect(window.getByTestId('chat_row_0')).toBeVisible();
      return window;
    };
    const leave = () => page.goto('/manifest.json');
    const comeBack = () => page.goBack({ waitUntil: 'commit' });
    await open(page);
    await composer(page).fill('Half a thought');
    await leave();
    await comeBack();
    await expect(composer(page)).toHaveValue('Half a thought');
    const whileItLives = await open(await context.newPage());

    await leave();
    const afterItLeft = await open(await context.newPage());
    await expect(composer(afterItLeft)).toHaveValue('Half a thought');
    await expect(composer(whileItLives)).toHaveValue('');
    await comeBack();
    await expect(page.getByTestId('chat_row_0')).toBeVisible();
    await expect(composer(page)).toHaveValue('');
    expect((await page.evaluate(() => JSON.stringify(localStorage))).match(/Half a thought/g)).toHaveLength(1);
  });
}
