/*
 * Checks how a session begins, survives trouble and ends, as seen from the address and the content
 * of the page. Visitors go through the sign-up or sign-in forms; tests that need a session from
 * the start get it from the `signIn` fixture. Failures are staged with rules of the service, with
 * intercepted requests or with a cookie the service doesn't know. The tests separate two cases: a
 * failing service must leave the user signed in, while a refused session must turn the user into a
 * visitor.
 */
import { expect, test } from './fixtures';

/**
 * Both sign-ups enter this code and must end in the chat, so the service used by the tests has to
 * accept it for either address.
 */
const CODE = '123456';

test('a visitor who opens the chat page can sign up with a code, and then sees the chat page', async ({ page }) => {
  await page.goto('/chat');
  await expect(page).toHaveURL(/\/auth\/sign-up$/);

  await page.getByTestId('sign_up_form_email').fill('new@tavrin.example');
  await page.getByTestId('sign_up_form_submit').click();
  await page.getByTestId('sign_up_form_password').fill('a long password');
  await page.getByTestId('sign_up_form_submit').click();
  await page.getByTestId('sign_up_form_confirmation_code').fill(CODE);
  await page.getByTestId('sign_up_form_submit_code').click();

  await expect(page).toHaveURL(/\/chat$/);
  await expect(page.getByRole('button', { name: 'menu' })).toHaveText('N');
});

test('a visitor can sign up by keyboard, because the field of each step has the focus', async ({ page }) => {
  await page.goto('/auth/sign-up');
  // The keys complete the test ids, and their order is the order of the steps: `confirmation_code`
  // gives `sign_up_form_confirmation_code`.
  const answers = { email: 'keys@tavrin.example', password: 'a long password', confirmation_code: CODE };
  for (const [field, answer] of Object.entries(answers)) {
    // Must come before the typing, since `keyboard.type` writes into whatever has the focus and
    // would lose the text otherwise.
    await expect(page.getByTestId(`sign_up_form_${field}`)).toBeFocused();
    await page.keyboard.type(answer);
    await page.keyboard.press('Enter');
  }
  await expect(page).toHaveURL(/\/chat$/);
});

test('a user can sign in and sign out', async ({ page, service }) => {
  const { email, password } = await service.createUser({ firstnameWeb: 'Vera' });
  // Without the encoding, a `+` in an address would be read as a space.
  await page.goto(`/auth/sign-in?email=${encodeURIComponent(email)}`);
  await expect(page.getByTestId('sign_in_form_email')).toHaveValue(email);
  await page.getByTestId('sign_in_form_password').fill('not the password');
  await page.getByTestId('sign_in_form_submit').click();
  await expect(page.getByRole('alert')).toBeVisible();

  await page.getByTestId('sign_in_form_password').fill(password);
  await page.getByTestId('sign_in_form_submit').click();
  await expect(page).toHaveURL(/\/chat$/);
  await expect(page.getByText('Hello, Vera!')).toBeVisible();

  await page.getByRole('button', { name: 'menu' }).hover();
  await page.getByTestId('burger_menu_header_item_exit').click();
  await expect(page).toHaveURL(/\/auth\/sign-up$/);
  // Asks for the chat directly, to show that the session is over and that the sign-out did more
  // than change the page.
  await page.goto('/chat');
  await expect(page).toHaveURL(/\/auth\/sign-up$/);
});

test('the pages for signing in send a signed-in user to the chat', async ({ page, signIn }) => {
  await signIn();
  for (const path of ['/', '/auth/sign-in', '/verify']) {
    await page.goto(path);
    await expect(page).toHaveURL(/\/chat$/);
  }
});

test('an error of the service does not end the session', async ({ page, service, signIn }) => {
  await signIn();
  await service.rule({ path: '/api/user', exact: true, status: 500, body: { message: 'Broken' } });
  await page.goto('/chat');
  await expect(page.getByText('An error occurred, we are already fixing it')).toBeVisible();

  await service.endRules();
  // The page isn't reloaded after the rules end, so it has to ask the service again by itself.
  await expect(page.getByTestId('chat_input')).toBeVisible();
  await expect(page).toHaveURL(/\/chat$/);
});

test('the sign-up page does not open if the connection or the service fails for a moment', async ({ page, signIn }) => {
  await signIn();
  // Each request for the user takes one entry: the first is aborted, the next two get 502 and 503.
  // The fourth finds the list empty and goes through to the service. The error bodies are HTML, so
  // the client must also cope with an answer that isn't JSON.
  const failures = ['no line', 502, 503];
  await page.route('**/api/user', (route) => {
    const failure = failures.shift();
    if (failure === undefined) return route.continue();
    return typeof failure === 'number' ? route.fulfill({ status: failure, body: '<h1>Sorry</h1>' }) : route.abort();
  });
  await page.goto('/images');
  await expect(page.getByText("You haven't created any images yet")).toBeVisible();
  await expect(page).toHaveURL(/\/images$/);
});

test('the browser deletes a session that the service refuses, and the user becomes a visitor', async ({
  page,
  context,
  service,
}) => {
  // A visitor may not see the images and is sent to the sign-up, but may stay in the free chat.
  for (const [path, address] of [
    ['/images', /\/auth\/sign-up$/],
    ['/free-chat', /\/free-chat$/],
  ] as const) {
    // Set anew in each round, because the previous round ends with the cookie deleted.
    await context.addCookies([{ name: 'token', value: 'no-such-session', url: service.address }]);
    await page.goto(path);
    await expect.poll(async () => (await context.cookies()).map(({ name }) => name)).not.toContain('token');
    await expect(page).toHaveURL(address);
  }
  await expect(page.getByTestId('chat_input')).toBeVisible();
});

// `test.use` holds for a whole group, so the group keeps the expected error away from the other
// tests.
test.describe('after a refused sign-out', () => {
  test.use({ expectedError: /HttpError/ });

  test('the user is still signed in, and the failure is reported as an uncaught one', async ({
    page,
    service,
    signIn,
  }) => {
    await signIn();
    await service.rule({ path: '/api/logout', status: 500, body: { message: 'Not now' } });
    await page.goto('/chat');
    // Listening starts before the click, since an error thrown earlier than that would be missed.
    const uncaught = page.waitForEvent('pageerror');
    await page.getByRole('button', { name: 'menu' }).hover();
    await page.getByTestId('burger_menu_header_item_exit').click();
    expect((await uncaught).message).toBe('HttpError');
    // The reload makes the page ask for the user again, so staying in the chat shows that the
    // session still works.
    await page.reload();
    await expect(page).toHaveURL(/\/chat$/);
  });
});

test('a question that is sent after the end of the session is kept until the user has signed in again', async ({
  page,
  context,
  service,
  signIn,
}) => {
  const { token, email, password } = await signIn();
  await page.goto('/chat');
  await page.getByTestId('chat_input').fill('Tell me about ferns');
  // Ends the session from outside the browser. The page isn't told and the cookie stays, so the
  // client learns of it only when the question is refused.
  await fetch(`${service.address}/api/logout`, { method: 'POST', headers: { cookie: `token=${token}` } });
  await page.getByTestId('chat_input').press('Enter');

  // Signing in happens in a new tab, and the wait for it must begin before the click that opens
  // it. The first tab stays open and holds the question.
  const opened = context.waitForEvent('page');
  await page.getByTestId('error_login').first().click();
  const entry = await opened;
  await entry.getByTestId('sign_in_form_email').fill(email);
  await entry.getByTestId('sign_in_form_password').fill(password);
  await entry.getByTestId('sign_in_form_submit').click();
  await expect(entry).toHaveURL(/\/chat$/);
  await expect(page.getByTestId('chat_input')).toHaveValue('Tell me about ferns');
  await page.getByTestId('chat_input').press('Enter');
  // The wording of the answer doesn't matter; one letter or digit is enough to show that the
  // question got through.
  await expect(page.locator('[data-author="assistant"]').last()).toContainText(/\w/);
  await expect(page.getByTestId('error_login')).toBeHidden();
});
