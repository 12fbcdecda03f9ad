// Tests what a sign-out hides, deletes and keeps, in all browser tabs.
import type { Page } from '@playwright/test';
import { findBrowser } from './browser';
import { countStoredFiles, expect, holdRequest, PHOTO, test } from './fixtures';

// Turns on the back/forward cache, in which browsers keep pages that the user has left. Playwright turns this cache off
// by default.
test.use({
  launchOptions: { executablePath: findBrowser(), ignoreDefaultArgs: ['--disable-back-forward-cache'] },
});

// Slow, because each test opens several browser tabs.
test.slow();

/** Sets a mark that a reload removes, so that the test can later tell whether the page has reloaded. */
const mark = (page: Page) => page.evaluate(() => void Reflect.set(window, 'isMarked', true));
const isMarked = (page: Page) => page.evaluate(() => Reflect.get(window, 'isMarked') === true);

async function signOut(page: Page) {
  await page.getByRole('button', { name: 'menu' }).hover();
  await page.getByTestId('burger_menu_header_item_exit').click();
  await expect(page).toHaveURL(/\/auth\/sign-up$/);
}

/** Signs in as the same user or as another one. */
async function signInAgain(page: Page, { email, password }: { email: string; password: string }) {
  await page.goto(`/auth/sign-in?email=${encodeURIComponent(email)}`);
  await page.getByTestId('sign_in_form_password').fill(password);
  await page.getByTestId('sign_in_form_submit').click();
  await expect(page).toHaveURL(/\/chat/);
}

const composer = (page: Page) => page.getByTestId('chat_input');

/** Returns the stored texts and the number of stored photos, which anybody could read with the developer tools. */
const readBrowser = async (page: Page) => ({
  words: await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }])),
  photos: await countStoredFiles(page),
});

test('a sign-out closes the chats in every browser tab, and Back does not show them again', async ({
  page,
  context,
  service,
}) => {
  const { email, password, user } = await service.createUser({ firstnameWeb: 'Ann' });
  await service.control('POST', '/chats', { userId: user.id });
  await page.goto(`/auth/sign-in?email=${encodeURIComponent(email)}`);
  await page.getByTestId('sign_in_form_password').fill(password);
  await page.getByTestId('sign_in_form_submit').click();
  await expect(page.getByText('Hello, Ann!')).toBeVisible();

  const kept = await context.newPage();
  await kept.goto('/profile');
  await expect(kept.getByText('Ann').first()).toBeVisible();
  await kept.goto('/free-chat?source=iframe');
  await expect(kept.getByTestId('chat_input')).toBeVisible();
  await mark(kept);

  const other = await context.newPage();
  await other.goto('/chat');
  await expect(other.getByText('Hello, Ann!')).toBeVisible();
  // Simulates the phone app, which stores a copy of the session, because its web view may lose the cookie. In the phone
  // app, a lost cookie doesn't sign the user out.
  await mark(other);
  await other.evaluate(() => {
    localStorage.setItem('preference:token', /token=([^;]*)/.exec(document.cookie)?.[1] ?? '');
  });
  await context.clearCookies({ name: 'token' });
  await other.evaluate(() => document.dispatchEvent(new Event('visibilitychange', { bubbles: true })));
  await expect.poll(async () => (await context.cookies()).map(({ name }) => name)).toContain('token');
  expect(await isMarked(other)).toBe(true);
  await other.evaluate(() => localStorage.removeItem('preference:token'));

  // The response is lost, but the session has ended.
  await service.rule({ path: '/api/logout', cut: 0 });
  await signOut(page);

  await expect(other).toHaveURL(/\/auth\/sign-up$/);
  expect(await isMarked(kept)).toBe(true);
  await kept.goBack();
  await expect(kept).toHaveURL(/\/auth\/sign-up$/);
});

test('chats and messages that were deleted just before the sign-out stay deleted', async ({
  page,
  context,
  service,
  signIn,
}) => {
  const ann = await signIn();
  await service.control('POST', '/chats', { token: ann.token, count: 2 });
  await page.goto('/chat');
  const rows = page.getByTestId(/^chat_row_[1-9]/);
  await expect(rows).toHaveCount(2);
  await rows.first().click();
  await expect(page).toHaveURL(/chat_id=[1-9]/);
  const chatId = new URL(page.url()).searchParams.get('chat_id');

  // The service handles the deletions late, and would refuse them after the sign-out. So the sign-out must wait.
  await service.rule({ method: 'DELETE', path: '/api/message', delayMs: 1000 });
  const remove = page.getByRole('article').last().getByRole('button', { name: 'Delete' });
  await remove.click();
  await remove.click();
  await rows.last().hover();
  await rows.last().locator('..').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByTestId('undo_deletion')).toBeVisible();
  await signOut(page);

  await signInAgain(page, ann);
  expect(await (await page.request.get(`/api/message/chat/${chatId}`)).json()).toEqual([]);
  // Checks the chats in another browser tab, because the first one hides deleted chats until the service has responded.
  const other = await context.newPage();
  await other.goto('/chat');
  await expect(other.getByTestId(/^chat_row_[1-9]/)).toHaveCount(1);
});

test('a sign-out deletes the drafts in every browser tab, but not a sent question and its photo', async ({
  page,
  context,
  service,
  signIn,
}) => {
  const ann = await signIn();
  await service.control('POST', '/chats', { token: ann.token, count: 1 });
  await page.goto('/chat');
  await page.getByTestId(/^chat_row_[1-9]/).click();
  await expect(page).toHaveURL(/chat_id=[1-9]/);
  const chat = page.url();
  const write = async (window: Page, words: string) => {
    await window.getByTestId('attach_file').setInputFiles({ ...PHOTO, name: `${words}.png` });
    await expect(window.locator('form').getByRole('img')).toBeVisible();
    await composer(window).fill(words);
  };
  await service.rule({ path: '/api/file/recognize', delayMs: 60_000 });
  await write(page, 'Which fern is this?');
  await composer(page).press('Enter');
  await expect.poll(() => service.requests('/api/file/recognize')).toHaveLength(1);
  await composer(page).fill('A letter to my doctor');
  const other = await context.newPage();
  await other.goto('/chat');
  await write(other, 'My passport');
  await expect.poll(async () => (await readBrowser(other)).photos).toBe(2);
  // Each time that a browser tab stores something, the others check the session, and reload if it has ended. The browser
  // tab that signs out must not reload before it has deleted the drafts.
  await other.evaluate(() => void setInterval(() => localStorage.setItem('default_width', String(Math.random())), 1));

  // Signs out on a page that shows no chat.
  const profile = await context.newPage();
  await profile.goto('/profile');
  await signOut(profile);
  for (const window of [page, other]) {
    await expect(window).toHaveURL(/\/auth\/sign-up$/);
    // The page that opens after the sign-out may still be finishing the deletion.
    await expect(async () => {
      const left = await readBrowser(window);
      expect(left.words).not.toMatch(/doctor|passport/);
      expect(left.words).toContain('Which fern is this?');
      expect(left.photos).toBe(1);
    }).toPass();
  }

  await signInAgain(page, ann);
  await page.goto(chat);
  await expect(page.getByRole('article').filter({ hasText: 'Which fern is this?' })).toBeVisible();
  await expect(composer(page)).toHaveValue('');
  await composer(page).fill('I am back');
  await page.reload();
  await expect(composer(page)).toHaveValue('I am back');
});

test('a user who closes the browser tab right after "Logout" is signed out, and leaves no draft behind', async ({
  page,
  context,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  await service.control('POST', '/chats', { token, count: 1 });
  await page.goto('/chat');
  await page.getByTestId('attach_file').setInputFiles(PHOTO);
  await expect(page.locator('form').getByRole('img')).toBeVisible();
  await composer(page).fill('A letter to my doctor');
  await expect.poll(async () => (await readBrowser(page)).words).toContain('doctor');
  // The sign-out waits for a deletion, and the user closes the tab before both are done.
  await service.rule({ path: '/api/', delayMs: 1000 });
  const row = page.getByTestId(/^chat_row_[1-9]/);
  await row.hover();
  await row.locator('..').getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'menu' }).hover();
  await page.getByTestId('burger_menu_header_item_exit').click();
  await page.close({ runBeforeUnload: true });
  await expect.poll(async () => (await context.cookies()).map(({ name }) => name)).not.toContain('token');

  await service.endRules();
  const next = await context.newPage();
  await next.goto('/');
  await expect(next).toHaveURL(/\/auth\/sign-up$/);
  await expect.poll(async () => (await readBrowser(next)).photos).toBe(0);
  expect((await readBrowser(next)).words).not.toContain('doctor');
});

test('"Logout" on a page of an earlier user keeps the drafts of the user who has signed in since', async ({
  page,
  context,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  await expect(composer(page)).toBeVisible();
  // The page can't find out yet that there is another user.
  const letGo = await holdRequest(page, '/api/user');
  await signIn({ firstnameWeb: 'Ben' });
  const other = await context.newPage();
  await other.goto('/chat');
  await composer(other).fill('A letter to my doctor');
  await expect.poll(async () => (await readBrowser(other)).words).toContain('doctor');

  await page.getByRole('button', { name: 'menu' }).hover();
  await page.getByTestId('burger_menu_header_item_exit').click();
  letGo();
  await expect(page.getByText('Hello, Ben!')).toBeVisible();
  expect((await readBrowser(other)).words).toContain('doctor');
});
