/*
 * Follows a visitor from the free chat or the entry pages to a signed-in chat, either by e-mail
 * and code or through a provider. Refused answers from the service or a click on the new-chat tab
 * bring up the sign-up dialog. The tests then check where the visitor's unsent text ends up: in
 * the composer of the tab that signed in, and not with a later user.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

const CODE = '123456';

/**
 * Leaves unsent text in the composer before it opens the dialog, so that callers can check whether
 * the text survives the sign-in. The focus check waits until the dialog can be used.
 */
async function openDialog(page: Page) {
  await page.goto('/free-chat');
  await page.getByTestId('chat_input').fill('A half-written question');
  await page.getByTestId('free_chat_tab_newChat').click();
  await expect(page.getByTestId('sign_up_form_email')).toBeFocused();
}

test('a visitor can sign up in the dialog, and then finds their unsent questions in the chat', async ({
  page,
  service,
}) => {
  await service.rule({ path: '/api/promo-chat/messages', status: 403, body: { type: 'PromoChatLimitReachedError' } });
  await page.goto('/free-chat');
  const words = page.getByTestId('chat_input');
  await words.fill('Why is the sky blue?');
  await words.press('Enter');
  await page.getByTestId('sign_up_form_email').fill('guest@tavrin.example');
  await page.getByTestId('sign_up_form_submit').click();
  // The policy isn't accepted yet, so this submission must not lead to the password step.
  await expect(page.getByTestId('sign_up_form_password')).toBeHidden();

  await page.getByTestId('sign_up_form_checkbox_is_policy_accepted').check();
  await page.getByTestId('sign_up_form_submit').click();
  await page.getByTestId('sign_up_form_password').fill('a long password');
  await page.getByTestId('sign_up_form_repeat_password').fill('a long password');
  // Closes the dialog halfway. Opening it again below must bring back the same step with the typed
  // passwords.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await words.fill('And the sea?');
  await page.getByTestId('free_chat_tab_newChat').click();
  await expect(page.getByTestId('sign_up_form_repeat_password')).toHaveValue('a long password');
  await page.getByTestId('sign_up_form_submit').click();
  await expect(page).toHaveURL(/\/free-chat/);
  await page.getByTestId('sign_up_form_confirmation_code').fill(CODE);
  await page.getByTestId('sign_up_form_submit_code').click();

  await expect(page).toHaveURL(/\/chat$/);
  await expect(page.getByTestId('sign_up_form_confirmation_code')).toBeHidden();
  // The code is filled in and then submitted with the button, which together must cause just one
  // verification.
  expect(await service.requests('/api/register/verify')).toHaveLength(1);
  // The refused question comes first and the unsent one second, each on its own line.
  await expect(words).toHaveValue('Why is the sky blue?\nAnd the sea?');
});

test('the browser tab that opens for the sign-up gets the refused question', async ({ page, service }) => {
  await service.rule({ path: '/api/promo-chat/messages', status: 403, body: { type: 'PromoChatLimitReachedError' } });
  await page.goto('/free-chat');
  await page.getByTestId('chat_input').fill('Why is the sky blue?');
  await page.getByTestId('chat_input').press('Enter');
  await expect(page.getByTestId('sign_up_form_email')).toBeFocused();
  await page.keyboard.press('Escape');
  // Starts listening before the click, and is awaited after it. Otherwise the tab could open
  // unnoticed.
  const opened = page.waitForEvent('popup');
  await page.getByTestId('error_register').click();
  const entry = await opened;
  await entry.getByTestId('sign_in_Google').click();
  await expect(entry).toHaveURL(/\/chat$/);
  await expect(entry.getByTestId('chat_input')).toHaveValue('Why is the sky blue?');

  // The refused question is now in the new browser tab, where the visitor has signed in. So when the old browser tab
  // opens the chat, its composer contains only "And the sea?". Otherwise that browser tab could send the refused
  // question again, or show it to the next user.
  await page.getByTestId('chat_input').fill('And the sea?');
  await page.goto('/chat');
  await expect(page.getByTestId('chat_input')).toHaveValue('And the sea?');
});

for (const provider of ['Google', 'Yandex']) {
  test(`a visitor can sign in with ${provider}, in the dialog and on the page`, async ({ page }) => {
    // The second sign-in belongs to another user, who must not see what the first user has written.
    for (const [open, words] of [
      [openDialog, 'A half-written question'],
      [() => page.goto('/auth/sign-in'), ''],
    ] as const) {
      // Ends the session of the first round but leaves the browser storage as it is, so text left
      // there by the first user would show up in the second round, which expects an empty
      // composer.
      await page.context().clearCookies({ name: 'token' });
      await open(page);
      await page.getByTestId(`sign_in_${provider}`).click();
      await expect(page).toHaveURL(/\/chat$/);
      await expect(page.getByRole('button', { name: 'menu' })).toHaveText('V');
      await expect(page.getByTestId('chat_input')).toHaveValue(words);
    }
  });
}

test('if a visitor clicks before the code of the dialog has loaded, the dialog opens as soon as it has', async ({
  page,
}) => {
  let bringCode = () => {};
  // The promise runs its callback at once, so bringCode already resolves it when the route below
  // is set up.
  const isPressed = new Promise<void>((resolve) => {
    bringCode = resolve;
  });
  // Must be set before the page is opened, or the code could load before the click.
  await page.route('**/assets/PageOverlays-*.js', async (route) => {
    await isPressed;
    await route.continue();
  });
  await page.goto('/free-chat');
  await page.getByTestId('free_chat_tab_newChat').click();
  bringCode();
  await expect(page.getByTestId('sign_up_form_email')).toBeFocused();
});

test('every provider that the page shows can be used', async ({ page }) => {
  await page.goto('/auth/sign-up');
  const providers = page.locator('[data-test-id^="sign_in_"]').and(page.getByRole('button'));
  // Waits for both buttons, because all() doesn't wait: on a page that is still empty, the loop
  // would check nothing.
  await expect(providers).toHaveCount(2);
  for (const provider of await providers.all()) await expect(provider).toBeEnabled();
});
