// Tests code that loads later, when the device may be offline or a new version may have replaced the files.
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from '@playwright/test';
import { expect, holdRequest, test } from './fixtures';

/**
 * A draft that is typed but not sent. Where a test finds it in the field again, the page has
 * neither reloaded nor dropped its state.
 */
const WORDS = 'Words that nobody wants to type again';

/**
 * Leaves the draft unsent and the field focused, so a test can press Enter right away to send it.
 * It doesn't wait for code that the page loads in advance, so a test that needs such code must
 * start waiting before it calls this.
 */
async function openChat(page: Page) {
  await page.goto('/chat');
  await page.getByTestId('chat_input').fill(WORDS);
}

const openSettings = (page: Page) => page.getByTestId('modal_settings_chat').click();
const openGallery = async (page: Page) => {
  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByRole('menuitem', { name: 'Gallery' }).click();
};

test.describe('on a connection that is not metered', () => {
  test.use({ isMetered: false });

  test('code that the user will probably need next is loaded before the device goes offline', async ({
    page,
    signIn,
  }) => {
    await signIn();
    // The chat page loads the code of other screens in advance, one part after the other. The settings come before the
    // profile.
    const nextPart = page.waitForRequest(/\/profile-[^/]*js$/);
    await openChat(page);
    // The request is enough here. The profile's own file may be cut off by going offline, because
    // only the settings are opened.
    await nextPart;
    await page.context().setOffline(true);
    await openSettings(page);
    await expect(page.getByRole('dialog').getByRole('heading').first()).toBeVisible();
  });

  test('a copy button also copies formatted text if the mouse was never over it', async ({
    page,
    context,
    service,
    signIn,
  }) => {
    // Without these permissions the browser could refuse to let the page read the clipboard back.
    await context.grantPermissions(['clipboard-read', 'clipboard-write']);
    await signIn();
    await service.answer({ text: '**Go**' });
    // Starts waiting before the page opens, because a response that came earlier would not be
    // noticed.
    const copying = page.waitForResponse(/\/copiedAnswer-[^/]*js$/);
    await openChat(page);
    await page.keyboard.press('Enter');
    // A response counts as received once its headers are there, so this also waits for the end of
    // the file.
    await (await copying).finished();
    // Each call clicks again. If an early click copied only plain text, the result is one type
    // instead of two, and the next try gets another chance.
    const copy = async () => {
      // Clicks without moving the mouse there, like a finger.
      await page.getByRole('article').last().getByTestId('message_copy').dispatchEvent('click');
      return page.evaluate(async () => (await navigator.clipboard.read())[0]?.types);
    };
    // Retries, because the code runs a moment after it has arrived.
    await expect.poll(copy).toEqual(['text/plain', 'text/html']);
  });
});

test.describe('offline for a moment', () => {
  test.use({ expectedError: /Failed to fetch/ });

  test('a dialog and a page each wait for the connection, and the draft is not lost', async ({ page, signIn }) => {
    await signIn();
    // Finds the menu's script by a text inside it, whatever the file is called. The menu must be
    // there before the connection goes, because the gallery is opened through it while offline.
    // The address is tested first, so the bodies of other kinds of files are not read.
    const menu = page.waitForResponse(
      async (response) => /\.js$/.test(response.url()) && (await response.text()).includes('menu_item_exit'),
    );
    await openChat(page);
    await (await menu).finished();
    const context = page.context();

    await context.setOffline(true);
    await openSettings(page);
    await expect(page.getByTestId('repeat_loading')).toBeVisible();
    // Nothing is clicked after this. The click made while offline must still lead to the dialog.
    await context.setOffline(false);
    await expect(page.getByRole('dialog')).toBeVisible();
    await page.keyboard.press('Escape');

    await context.setOffline(true);
    await openGallery(page);
    await expect(page.getByTestId('repeat_loading')).toBeVisible();
    // Until the gallery's code is there, the address and the draft must stay those of the chat.
    // The move to the images follows only when the connection returns, again without a second
    // click.
    await expect(page).toHaveURL(/\/chat/);
    await expect(page.getByTestId('chat_input')).toHaveValue(WORDS);
    await context.setOffline(false);
    await expect(page).toHaveURL(/\/images/);
  });

  test('a chat that is opened offline shows an error, and loads its messages when the connection is back', async ({
    page,
    service,
    signIn,
  }) => {
    const { token } = await signIn();
    // Makes two chats, of which only the first is opened. The two articles expected at the end are
    // that chat's messages, not the chats.
    const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token, count: 2 });
    await openChat(page);
    await page.context().setOffline(true);
    await page.getByTestId(`chat_row_${chatIds[0]}`).click();
    await expect(page.getByTestId('chat_error')).toContainText('Unknown error');
    await page.context().setOffline(false);
    await expect(page.getByRole('article')).toHaveCount(2);
  });

  test('a dialog opens if the connection is back before the page shows the failure', async ({ page, signIn }) => {
    await signIn();
    await openChat(page);
    // The connection comes back between the failure of the request and the message about it. The page itself must
    // simulate this, because a test can't hit that moment from outside.
    await page.evaluate(() => {
      // Keeps the real function, because the replacement below would otherwise call itself.
      const { fetch } = window;
      const comeBack = () => {
        // Removes the property that hides the browser's own value, so that onLine is true again.
        // This comes before the event, because listeners may read it at once.
        Reflect.deleteProperty(navigator, 'onLine');
        window.dispatchEvent(new Event('online'));
      };
      // Must be configurable, or comeBack could not delete it.
      Object.defineProperty(navigator, 'onLine', { value: false, configurable: true });
      window.fetch = async (address, options) => {
        if (navigator.onLine) return fetch(address, options);
        // The timer runs comeBack in a later task. The rejection below and the promise callbacks
        // that directly follow it therefore still see the page as offline. Requests for other
        // files fail too, but don't bring the connection back.
        if (/SettingsDialog.*js$/.test(String(address))) setTimeout(comeBack);
        throw new TypeError('Failed to fetch');
      };
    });
    await openSettings(page);
    await expect(page.getByRole('dialog')).toBeVisible();
  });
});

// This test makes the first request for each file fail, and the page retries only once. So the test never goes offline,
// because the retry could then fail, too.
test('a dialog opens even if the browser is online and the first requests for its code fail', async ({
  page,
  signIn,
}) => {
  await signIn();
  await openChat(page);
  // Addresses that have failed once. The first fetch of a file is aborted and noted here, and the
  // second finds its address and goes through.
  const lost = new Set<string>();
  await page.route('**/assets/**', (route) => {
    const address = route.request().url();
    // Only requests made with fetch are made to fail. Scripts that the browser loads through tags
    // or imports pass untouched.
    if (lost.has(address) || route.request().resourceType() !== 'fetch') return route.continue();
    lost.add(address);
    return route.abort();
  });
  await openSettings(page);
  await expect(page.getByRole('dialog')).toBeVisible();
  // Without this, the test would also pass if the dialog had needed no request at all, and so had
  // met no failure.
  expect(lost.size).toBeGreaterThan(0);
});

test('a dialog that failed to load is requested again when the user opens it again', async ({ page, signIn }) => {
  await signIn();
  await openChat(page);
  const files = /SubscriptionModal|SettingsDialog/;
  for (const opener of ['bump_subscription', 'modal_settings_chat']) {
    // The server answers here, but with an error, so the browser stays online and no returning
    // connection can trigger a retry.
    await page.route(files, (route) => route.fulfill({ status: 502 }));
    await page.getByTestId(opener).click();
    await expect(page.getByTestId('repeat_loading')).toBeVisible();
    await page.getByRole('alert').getByRole('button', { name: 'Close' }).click();
    // Has to come before the second click, which must send a new request instead of reusing the
    // failed result.
    await page.unroute(files);
    await page.getByTestId(opener).click();
    await expect(page.getByRole('dialog')).toBeVisible();
    await page.keyboard.press('Escape');
    // Waits until the dialog is gone, so that the next turn can't mistake it for its own.
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
});

test('a dialog that is still loading blocks nothing, and is cancelled when the user goes on', async ({
  page,
  signIn,
}) => {
  await signIn();
  await openChat(page);
  // The code stays held through all four turns, so the dialog can't open in between and hide a
  // missing cancellation.
  const letGo = await holdRequest(page, '/assets/SettingsDialog*');
  const sign = page.getByRole('status').filter({ hasText: 'Loading' });
  // Each way of going on must cancel the loading by itself. Going back must do no more than that:
  // the check after the loop still expects the chat and its draft.
  const ways = [
    () => page.getByTestId('chat_input').click(),
    () => page.keyboard.type('!'),
    () => page.keyboard.press('Escape'),
    () => page.goBack(),
  ];
  for (const goOn of ways) {
    await page.getByTestId('chat_input').focus();
    // An event without a real click leaves the focus in the field, so the typed character reaches
    // the draft.
    await page.getByTestId('modal_settings_chat').dispatchEvent('click');
    // Playwright also counts a fully transparent element as visible, so the opacity is what tells
    // that the sign can be seen.
    await expect(sign).toHaveCSS('opacity', '1');
    await goOn();
    await expect(sign).toHaveCount(0);
  }
  await expect(page.getByTestId('chat_input')).toHaveValue(`${WORDS}!`);
  letGo();
  await openSettings(page);
  await expect(page.getByRole('dialog')).toBeVisible();
});

test('a page whose first scripts fail to load starts by itself, but not before they are available', async ({
  page,
}) => {
  let isLost = true;
  let asked = 0;
  let starts = 0;
  // Counts how often a document was loaded, to tell a page that asks for its scripts again from
  // one that reloads.
  page.on('domcontentloaded', () => {
    starts += 1;
  });
  await page.route('**/assets/root-*.js', (route) => {
    asked += 1;
    return isLost ? route.fulfill({ status: 404 }) : route.continue();
  });
  await page.goto('/auth/sign-up?utm_source=train');
  // At least four requests have failed by now, and still there was only one start. So the page
  // keeps asking without reloading while the scripts are missing.
  await expect.poll(() => asked).toBeGreaterThan(3);
  expect(starts).toBe(1);
  isLost = false;
  await expect(page.getByTestId('sign_up_form_email')).toBeVisible();
  await expect(page).toHaveURL(/utm_source=train/);
});

test('a page that loses the connection while it starts waits until the connection is back', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  for (const path of ['/api/message/contexts', '/api/models-image', '/api/gallery']) {
    await service.rule({ path, cut: true, times: 4 });
  }
  // One counter for all text files and both pages together. It is compared before it is lowered,
  // so 3, 2 and 1 abort a request, and from 0 on everything passes.
  let textsLost = 3;
  await page.route('**/locales/**', (route) => (textsLost-- > 0 ? route.abort() : route.continue()));
  await page.goto('/chat');
  // Looks for the words themselves, because a field without its texts would not show that they
  // arrived after the failures.
  await expect(page.getByPlaceholder('Ask a question')).toBeVisible();
  await page.goto('/images');
  await expect(page.getByText("You haven't created any images yet")).toBeVisible();
  await expect(page).toHaveURL(/\/images/);
});

test('if a new version has replaced the files, the page reloads only when the user chooses to', async ({
  page,
  signIn,
}) => {
  await signIn();
  await openChat(page);
  // The chat already runs, so only code that it still has to load is missing.
  await page.route('**/assets/**', (route) => route.fulfill({ status: 404 }));

  await openSettings(page);
  await expect(page.getByTestId('reload_page').first()).toBeVisible();
  // The offer to reload must leave the page as it is. A reload without the user's choice could
  // cost the draft.
  await expect(page.getByTestId('chat_input')).toHaveValue(WORDS);

  // The files must be back before the reload, or the new page could not start either.
  await page.unroute('**/assets/**');
  await page.getByTestId('reload_page').first().click();
  await openSettings(page);
  await expect(page.getByRole('dialog')).toBeVisible();
});

test('a user who signs in after a new version has replaced the files notices nothing', async ({ page, service }) => {
  const { email, password } = await service.createUser();
  await page.goto('/auth/sign-in');
  await page.getByTestId('sign_in_form_email').fill(email);
  await page.getByTestId('sign_in_form_password').fill(password);
  let isOldPage = true;
  // Set only after the form is filled, because the sign-in page needs its own scripts first.
  await page.route('**/assets/**', (route) => (isOldPage ? route.fulfill({ status: 404 }) : route.continue()));
  // A request for a whole document stands for the new version, and from then on the files are
  // available. If the page needs a missing file, it can only get on by loading a document.
  page.on('request', (request) => {
    if (request.isNavigationRequest()) isOldPage = false;
  });
  await page.getByTestId('sign_in_form_submit').click();
  await expect(page.getByTestId('chat_input')).toBeVisible();
  await expect(page).toHaveURL(/\/chat$/);
});

test("in another site's frame, where storage is forbidden, the free chat works and keeps its colour mode", async ({
  page,
  service,
}) => {
  // Runs in each frame before the page's own scripts. The outer page returns early, so only the
  // inner one loses its storage.
  await page.addInitScript(() => {
    if (window === window.top) return;
    const get = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    // Reading the property itself throws, before any method such as getItem is reached. Code that
    // only guards the method calls would still fail.
    for (const name of ['localStorage', 'sessionStorage']) Object.defineProperty(window, name, { get });
  });
  // Gives the same page for every path. Port 0 lets the system choose a free port, which is read
  // back below.
  const host = createServer((_, answer) => {
    answer.setHeader('Content-Type', 'text/html');
    answer.end(`<iframe src="${service.address}/free-chat?source=iframe" width="800" height="800"></iframe>`);
  }).listen(0);
  // Uses another host name, because another port alone would still be the same site.
  const name = new URL(service.address).hostname === 'localhost' ? '127.0.0.1' : 'localhost';
  await page.goto(`http://${name}:${(host.address() as AddressInfo).port}`);
  const frame = page.frameLocator('iframe');

  await frame.getByRole('textbox').fill('Who is there?');
  await frame.getByRole('textbox').press('Enter');
  await expect(frame.locator('[data-message-id]')).toHaveCount(2);

  const shown = frame.locator('html');
  await frame.getByTestId('theme_toggle').click();
  await expect(shown).toHaveAttribute('data-mantine-color-scheme', 'dark');
  // Loads the outer page and the frame again. The dark mode must have been kept by something other
  // than the two forbidden storages.
  await page.reload();
  await expect(shown).toHaveAttribute('data-mantine-color-scheme', 'dark');
  host.close();
});
