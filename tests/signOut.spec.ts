// After signing out, no window and no way back shows what belonged to the user.
import type { Page } from '@playwright/test';
import { findBrowser } from './browser';
import { expect, test } from './road';

// Pages that are left are kept for the way back, as every browser does unless a test forbids it.
test.use({
  launchOptions: { executablePath: findBrowser(), ignoreDefaultArgs: ['--disable-back-forward-cache'] },
});

/** Marks the document, to tell afterwards whether it is still the same. */
const mark = (page: Page) => page.evaluate(() => void Reflect.set(window, 'isMarked', true));
const isMarked = (page: Page) => page.evaluate(() => Reflect.get(window, 'isMarked') === true);

test('signing out closes the conversations in every window, and on the way back', async ({
  page,
  context,
  service,
}) => {
  const { email, password, user } = await service.createUser({ firstnameWeb: 'Ann' });
  await service.control('POST', '/chats', { userId: user.id });
  await page.goto(`/auth/sign-in?email=${encodeURIComponent(email)}`);
  await page.getByTestId('sign_in_form_password').fill(password);
  await page.getByTestId('sign_in_form_submit').click();
  await expect(page.getByText('Ann')).toBeVisible();

  const kept = await context.newPage();
  await kept.goto('/profile');
  await expect(kept.getByText('Ann').first()).toBeVisible();
  await kept.goto('/free-chat?source=iframe');
  await expect(kept.getByTestId('chat_input')).toBeVisible();
  await mark(kept);

  const other = await context.newPage();
  await other.goto('/chat');
  await expect(other.getByText('Ann')).toBeVisible();
  // A phone keeps a copy of the session, and its web view may lose the cookie: that is no sign-out.
  await mark(other);
  await other.evaluate(() => {
    localStorage.setItem('preference:token', /token=([^;]*)/.exec(document.cookie)?.[1] ?? '');
  });
  await context.clearCookies({ name: 'token' });
  await other.evaluate(() => document.dispatchEvent(new Event('visibilitychange', { bubbles: true })));
  await expect.poll(async () => (await context.cookies()).map(({ name }) => name)).toContain('token');
  expect(await isMarked(other)).toBe(true);
  await other.evaluate(() => localStorage.removeItem('preference:token'));

  // The answer gets lost, but the session has ended.
  await service.rule({ path: '/api/logout', cut: 0 });
  await page.getByRole('button', { name: 'menu' }).hover();
  await page.getByTestId('burger_menu_header_item_exit').click();
  await expect(page).toHaveURL(/\/auth\/sign-up$/);

  await expect(other).toHaveURL(/\/auth\/sign-up$/);
  expect(await isMarked(kept)).toBe(true);
  await kept.goBack();
  await expect(kept).toHaveURL(/\/auth\/sign-up$/);
});
