/*
 * Checks what surrounds the content of the pages: language, colour mode, user menu, column width,
 * notices, error pages and the order of loading. The tests drive a browser page and use `service`
 * to prepare data, replace responses and count requests. Cookies, routes, rules and init scripts
 * are set up before the visit they are meant to affect. Several tests reload the page after an
 * action, to prove that the browser has kept the result.
 */
import { expect, test } from './fixtures';

test.describe('the language', () => {
  test('is the one that the user chose', async ({ page }) => {
    await page.goto('/auth/sign-in');
    await expect(page.getByTestId('sign_in_form_submit')).toHaveText('Log in');
    await page.getByRole('button', { name: 'Select language' }).click();
    await page.getByTestId('language_selector_item_ru').click();
    await expect(page.getByTestId('sign_in_form_submit')).toHaveText('Войти');
    await expect(page).toHaveTitle(/Tavrin/);
  });

  test.describe('that has no translation', () => {
    test.use({ expectedError: /^Failed to load locale/ });

    test('is replaced by Russian', async ({ page, context, service }) => {
      // Set before the first visit, so that the page already starts with a language for which
      // there is no translation.
      await context.addCookies([{ name: 'lang', value: 'xx', url: service.address }]);
      // Starts listening before the visit, because a message logged during loading would otherwise
      // be missed.
      const logged = page.waitForEvent('console', (message) => message.text().startsWith('Failed to load locale'));
      await page.goto('/auth/sign-in');
      await logged;
      await expect(page.getByTestId('sign_in_form_submit')).toHaveText('Войти');
      // The replacement is also stored, so "ru" and not "xx" is what the browser remembers.
      expect(await page.evaluate(() => localStorage.getItem('lang'))).toBe('ru');
    });
  });
});

test('a page paints its spinner before any script runs', async ({ browser, service }) => {
  // Scripts can only be switched off when a browser context is created, so the test makes its own
  // page and closes it itself. Whatever is visible here comes from the HTML and CSS alone.
  const page = await browser.newPage({ javaScriptEnabled: false });
  await page.goto(`${service.address}/auth/sign-in`);
  await expect(page.getByRole('status')).toBeVisible();
  await page.close();
});

test('the colour mode follows the system until the user chooses one', async ({ page }) => {
  await page.emulateMedia({ colorScheme: 'dark' });
  // Reads the attribute once, without retrying, so the mode must already be right when the visit
  // or the click has ended.
  const mode = () => page.locator('html').getAttribute('data-mantine-color-scheme');
  await page.goto('/auth/sign-in');
  expect(await mode()).toBe('dark');
  await page.getByRole('button', { name: 'Switch to light mode' }).click();
  expect(await mode()).toBe('light');
  await page.reload();
  // The emulated system is still dark, so "light" can only come from the stored choice.
  expect(await mode()).toBe('light');
});

test.describe('the user menu', () => {
  test('is open after a click, although it already opens when the mouse is over its button', async ({
    page,
    signIn,
  }) => {
    await signIn();
    await page.goto('/chat');
    // A click first moves the mouse over the button, which opens the menu. If the press then
    // simply toggled it, the menu would be closed again.
    await page.getByRole('button', { name: 'menu' }).click();
    await expect(page.getByRole('menuitem', { name: 'Gallery' })).toBeVisible();
  });

  test.describe('on a phone', () => {
    // tap() throws an error in a context without touch support.
    test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

    test('opens by a tap and leads into the profile', async ({ page, signIn }) => {
      await signIn();
      await page.goto('/chat');
      await page.getByRole('button', { name: 'menu' }).tap();
      // "Profile" is a group: the first tap unfolds it, and only the row inside leads to another
      // page.
      await page.getByRole('menuitem', { name: 'Profile' }).tap();
      await page.getByTestId('burger_menu_header_item_profile_history').tap();
      await expect(page).toHaveURL(/\/profile\?tab=history$/);
      await expect(page.getByRole('menu')).toBeHidden();
    });

    test('keeps its rows in place when one gets the focus while their group opens', async ({ page, signIn }) => {
      await signIn();
      await page.goto('/chat');
      // Stops the animation when the group is one third open.
      const halted = '[data-expanded] { transition: grid-template-rows 9999s -3333s linear !important }';
      await page.addStyleTag({ content: halted });
      await page.getByRole('button', { name: 'menu' }).tap();
      const group = page.getByRole('menuitem', { name: 'Profile' });
      await group.tap();
      const row = page.getByTestId('burger_menu_header_item_profile_history');
      const distance = async () => {
        // Measures the row relative to its group, so a shift of the whole menu does not count.
        const [from, to] = [await group.boundingBox(), await row.boundingBox()];
        return from && to && to.y - from.y;
      };
      const before = await distance();
      // A browser scrolls a focused element into view. In a half-open group, which cuts off its
      // rows, that could push them upwards.
      await row.focus();
      await expect(row).toBeFocused();
      expect(await distance()).toBe(before);
    });
  });

  test('works by keyboard', async ({ page, signIn }) => {
    await signIn();
    await page.goto('/chat');
    const trigger = page.getByRole('button', { name: 'menu' });
    await trigger.press('Enter');
    // The entries must be there before the arrow key is pressed, or the key would have nothing to
    // move to.
    await expect(page.getByRole('menuitem')).not.toHaveCount(0);
    await page.keyboard.press('ArrowUp');
    await expect(page.getByTestId('burger_menu_header_item_exit')).toBeFocused();
    await page.keyboard.press('Escape');
    await expect(page.getByRole('menu')).toBeHidden();
    await expect(trigger).toBeFocused();
  });
});

test('the column keeps the width to which the user has dragged it', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/profile');
  const main = page.getByRole('main');
  const before = await main.boundingBox();
  // boundingBox() returns null for an element that is not visible. The check also lets TypeScript
  // use `before` below.
  if (!before) throw new Error('the page has no main part');
  // The place to grab is 3 pixels inside the right edge: with x = 200 and a width of 600, the
  // mouse goes to 797.
  const edge = before.x + before.width - 3;
  await page.mouse.move(edge, 400);
  await page.mouse.down();
  // Five steps send five mouse moves of 20 pixels each, like a real drag, instead of a single
  // jump.
  await page.mouse.move(edge + 100, 400, { steps: 5 });
  await page.mouse.up();
  await expect.poll(async () => (await main.boundingBox())?.width).toBe(before.width + 100);
  await page.reload();
  await expect.poll(async () => (await main.boundingBox())?.width).toBe(before.width + 100);
});

test('a new user without a plan sees a notice about free requests and then the price list, each only once', async ({
  page,
  signIn,
}) => {
  await signIn({ id: 2002, subscription: undefined });
  await page.goto('/images');
  // The order counts: each click waits for its own dialog, and the price list may open only after
  // the notice has been closed.
  for (const title of ['You have a renewable request limit.', 'Upgrade your plan']) {
    await page.getByRole('dialog', { name: title }).getByRole('button', { name: 'Close' }).click();
  }
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.reload();
  // On a page that is still empty, a count of zero dialogs would pass at once. The main part must
  // therefore be visible first.
  await expect(page.getByRole('main')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('browsers from early 2023 can open the sign-up page and the menu of a chat', async ({ page, service, signIn }) => {
  // Runs before the page's own scripts on each visit, so they find a browser without these
  // functions. URL.canParse is a static method, while the popover methods sit on the prototype of
  // the elements.
  await page.addInitScript(() => {
    Reflect.deleteProperty(URL, 'canParse');
    for (const method of ['showPopover', 'hidePopover']) Reflect.deleteProperty(HTMLElement.prototype, method);
  });
  await page.goto('/auth/sign-up');
  await expect(page.getByRole('textbox').first()).toBeVisible();

  const { user } = await signIn();
  await service.control('POST', '/chats', { userId: user.id });
  await page.goto('/chat');
  const menu = page.getByRole('menu', { name: 'Actions' });
  await page.getByRole('link', { name: 'Chat 1' }).hover();
  await page.getByRole('button', { name: 'Actions' }).click();
  await expect(menu).toBeVisible();
  // Closing and opening the menu again shows that both directions work without the browser's
  // popover methods.
  await page.keyboard.press('Escape');
  await expect(menu).toBeHidden();
  await page.getByRole('link', { name: 'Chat 1' }).hover();
  await page.getByRole('button', { name: 'Actions' }).click();
  await menu.getByRole('menuitem', { name: 'Rename' }).click();
  await expect(menu).toBeHidden();
  // The new field must keep the focus although the menu, which had it before, is closing.
  await expect(page.getByRole('textbox', { name: 'Rename' })).toBeFocused();
});

test('an invalid address shows an error', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/no-such-page');
  await expect(page.getByRole('heading', { name: '404' })).toBeVisible();
  await page.goto('/404?sync-accounts=false');
  await expect(page.getByRole('alert')).toHaveText('Account binding error');
});

// Needs a browser, because browsers know the date formats of fewer languages than Node.js does.
for (const [lang, date] of [
  ['tg', '05.12.2026'],
  ['kk', '05.12.2026'],
  ['es', '05/12/2026'],
] as const) {
  // The day and the month differ, so 05.12 cannot be confused with 12.05, and an hour after noon
  // tells 15:04 from 3:04. The time in the row has no offset, so JavaScript reads it as local
  // time, and the result does not depend on the time zone.
  test(`dates begin with the day, and times have 24 hours: ${lang}`, async ({ page, service, signIn }) => {
    await signIn();
    await page.context().addCookies([{ name: 'lang', value: lang, url: service.address }]);
    const rows = [{ createdAt: '2026-12-05T15:04:00', type: 'text', count: 1, source: 'SUB_REQUESTS' }];
    await service.rule({ path: '/api/user/requests-count', status: 200, body: { data: rows, hasMore: false } });
    await page.goto('/profile?tab=history');
    await expect(page.getByRole('cell', { name: date })).toBeVisible();
    await expect(page.getByRole('cell', { name: '15:04' })).toBeVisible();
  });
}

test('the first requests of a page are sent while its scripts are still loading, and only once', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  let letScriptsGo = () => {};
  // The function passed to a Promise runs at once, so letScriptsGo already releases the scripts
  // when the route below is set up.
  const held = new Promise<void>((resolve) => {
    letScriptsGo = resolve;
  });
  await page.route('**/assets/*.js', async (route) => {
    await held;
    await route.continue();
  });
  // Not awaited yet: the visit ends only after the scripts have loaded, and these wait for
  // letScriptsGo. Awaiting it here would block the test.
  const visit = page.goto('/chat');
  for (const path of ['/api/user', '/api/folder', '/api/message/contexts/undefined']) {
    await expect.poll(async () => (await service.requests(path)).length, path).toBe(1);
  }
  letScriptsGo();
  await visit;
  await expect(page.getByTestId('chat_input')).toBeVisible();
  // Counted again after the app has started. If its own code asked once more instead of using the
  // early response, there would be two.
  expect(await service.requests('/api/folder')).toHaveLength(1);
});

test('a user who comes back to the chats from another site sees chats that were begun in the meantime', async ({
  page,
  context,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  await expect(page.getByTestId('chat_input')).toBeVisible();
  await page.goto('about:blank');

  // A page of the same context shares its cookies, so the same user is signed in there.
  const other = await context.newPage();
  await other.goto('/chat');
  await other.getByTestId('chat_input').fill('Begun meanwhile');
  await other.getByTestId('chat_input').press('Enter');
  // Waits for a positive id, which shows that the chat has been created, before the first page
  // returns.
  await expect(other).toHaveURL(/chat_id=[1-9]/);

  await page.goBack();
  await expect(page.getByRole('link', { name: 'Begun meanwhile' })).toBeVisible();
});
