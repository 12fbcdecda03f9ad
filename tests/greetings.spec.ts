// Tests dialogs that open by themselves. They open one after the other, and never while the user is busy.
import { expect, test } from './fixtures';

test('a new user sees one dialog at a time, and one of them offers the plan from the link', async ({
  page,
  service,
  signIn,
}) => {
  test.slow();
  const newcomer = { subscription: undefined, createdAt: new Date().toISOString(), extraRequestsCount: 10 };
  // Creates users until one has an even id, because the price list opens by itself only for such users.
  while ((await signIn(newcomer)).user.id % 2 === 1);
  await service.rule({ path: '/api/payment', delayMs: 300 });
  await page.goto('/chat?promocode=GIFT-2026&tariff=premium&period=short');

  const waiting = [/GIFT-2026/, /subscribing to Premium/, /renewable request limit/, /joined the referral program/];
  while (waiting.length > 0) {
    const dialog = page.getByRole('dialog');
    await expect(dialog).toHaveCount(1);
    await expect(dialog).toHaveText(new RegExp(waiting.map(({ source }) => source).join('|')));
    const text = await dialog.innerText();
    const index = waiting.findIndex((words) => words.test(text));
    // The dialog reacts to the keyboard once it has the focus.
    await expect(dialog.locator(':focus')).toHaveCount(1);
    await page.keyboard.press('Escape');
    await expect(dialog.filter({ hasText: waiting[index] })).toHaveCount(0);
    waiting.splice(index, 1);
  }
});

test('a link can bring a single gift code, but not a thousand codes or a message', async ({ page, signIn }) => {
  await signIn();
  const codes = Array.from({ length: 1000 }, (_, index) => `CODE-${index}`);
  const others = ['\n', ' ', '-'].map((separator) => codes.join(separator));
  const addresses = ['evil.example/unblock', `evil.example/${'a'.repeat(40)}`, 'Your-account-is-blocked:evil.example'];
  for (const text of [...others, ...addresses, 'A'.repeat(1001)]) {
    await page.goto(`/chat?promocode=${encodeURIComponent(text)}`);
    await expect(page).toHaveURL(/\/chat$/);
  }
  const signed = `eyJhbGciOi.${'eyJwbGFuIjoi'.repeat(79)}.${'Kx-_9'.repeat(8)}`;
  for (const code of ['GIFT-2026', 'ab+c/d9Q==', signed]) {
    await page.goto(`/chat?promocode=${encodeURIComponent(code)}`);
    await expect(page.getByRole('dialog').getByRole('status')).toHaveText(code);
    expect(await page.evaluate(() => localStorage.getItem('preference:GIFT_PROMOCODE'))).toBe(code);
    await page.getByRole('dialog').getByRole('button', { name: 'Copy' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
});

test('a gift code from a link is stored even if the rest of the page fails to load', async ({ page, signIn }) => {
  await page.route('**/assets/**', (route) =>
    route.request().resourceType() === 'fetch' ? route.abort() : route.continue(),
  );
  await page.goto('/auth/sign-in?promocode=GIFT-2026');
  await expect(page).toHaveURL(/\/sign-in$/);
  await page.unroute('**/assets/**');
  await signIn();
  await page.goto('/chat');
  await expect(page.getByRole('dialog').getByRole('status')).toHaveText('GIFT-2026');
});

test('if the dialog for a chosen plan fails to load, the user can retry', async ({ page, signIn }) => {
  await signIn({ subscription: undefined });
  await page.route('**/HeaderNotices-*.js', (route) => route.abort());
  await page.goto('/chat?tariff=premium&period=short');
  const repeat = page.getByRole('button', { name: 'Repeat' });
  await expect(repeat).toBeVisible();
  await page.unroute('**/HeaderNotices-*.js');
  await repeat.click();
  await expect(page.getByRole('dialog')).toContainText('subscribing to Premium');
});

test('the price list does not open by itself after the user has opened it', async ({ page, signIn }) => {
  // Creates users until one has an even id, because the price list opens by itself only for such users.
  while ((await signIn({ subscription: undefined })).user.id % 2 === 1);
  await page.goto('/chat');
  // Types a text, because the price list doesn't open by itself soon after that. So only the click below opens it.
  await page.getByTestId('chat_input').pressSequentially('Hello');
  await page.getByTestId('bump_subscription').click();
  await expect(page.getByTestId('choose_plan_premium')).toBeVisible();
  await expect.poll(() => page.evaluate(() => localStorage.getItem('is_show_price'))).toBe('true');
});
