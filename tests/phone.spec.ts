// Tests the client in the phone app, with a fake for its native side.

import { expect, expectAnswer } from './fixtures';
import { test } from './phoneFixtures';
import { openPriceList, USER_WITHOUT_REQUESTS } from './priceList';

// Slow, because each test starts the phone app again.
test.slow();
// Runs all tests in one worker, because each worker has to build the pages first.
test.describe.configure({ mode: 'default' });
// tap() works only with 'hasTouch'.
test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

test('on an iPhone, the application keeps its language and its colour mode without cookies', async ({
  page,
  startPhone,
}) => {
  await startPhone('ios');
  await page.goto('/chat');
  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByText('Dark theme').click();
  // Closes the menu, so that the button for the language can be reached.
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Select language' }).click();
  await page.getByTestId('language_selector_item_de').click();
  // Waits until the language has changed before the reload. Otherwise the reload could interrupt
  // the change, and the test would say nothing about what is kept.
  await expect(page.locator('html')).toHaveAttribute('lang', 'de');
  await page.reload();
  await expect(page.locator('html')).toHaveAttribute('lang', 'de');
  await expect(page.locator('html')).toHaveAttribute('data-mantine-color-scheme', 'dark');
});

test('on an iPhone, the payment page opens in the browser, and the application stays open and learns the result', async ({
  page,
  context,
  startPhone,
}) => {
  await startPhone('ios', USER_WITHOUT_REQUESTS);
  // Responds with status 204, so that the client's page stays open. In the real application the page stays open, too,
  // because the phone's browser opens the payment page.
  await page.route('**/pay/**', (route) => route.fulfill({ status: 204 }));
  // Starts to wait long before the click that pays. The address of this request is the only way
  // for the test to find the bank's page.
  const handedOn = page.waitForRequest('**/pay/**');
  await openPriceList(page);
  // Clicks without a touch, like a screen reader.
  await page.getByRole('button', { name: '3 months' }).click();
  // Checks that the click without a touch has worked before the plan is chosen.
  await expect(page.getByRole('button', { name: '3 months' })).toHaveAttribute('aria-pressed', 'true');
  await page.getByTestId('choose_plan_premium').click();
  await page.getByTestId('payment_method_new_card').click();
  // This page plays the phone's browser. The route above belongs to the application's page only,
  // so the bank's page really loads here.
  const bank = await context.newPage();
  await bank.goto((await handedOn).url());
  await bank.getByRole('button', { name: /^Pay/ }).click();
  await bank.waitForURL(/profile/);
  await expect(page).toHaveURL(/\/chat$/);
  // Not 'focus', because the application may only get the focus with the next touch.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange', { bubbles: true })));
  await page.getByRole('button', { name: 'menu' }).click();
  await expect(page.getByText('Premium').first()).toBeVisible();
});

test('a user can delete messages in the application', async ({ page, service, startPhone }) => {
  await startPhone('android');
  await service.answer({ text: 'An answer' });
  await page.goto('/chat');
  await page.getByTestId('chat_input').fill('A question');
  await page.getByTestId('input_submit').click();
  await expectAnswer(page, 'An answer');
  const question = page.getByRole('article').filter({ hasText: 'A question' });
  await question.getByTestId('message_delete').click();
  await question.getByTestId('message_delete_confirm').click();
  // There were two articles, the question and its answer. Deleting the question must remove both.
  await expect(page.getByRole('article')).toHaveCount(0);
});

test('a user who has to sign in again on an iPhone comes back to their chat and their question', async ({
  page,
  service,
  startPhone,
}) => {
  const { token, email, password } = await startPhone('ios');
  const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token });
  await page.goto(`/chat?chat_id=${chatIds[0]}`);
  await page.getByTestId('chat_input').fill('Tell me about ferns');
  // Waits until the application has sent such a request while the user is still signed in. The
  // sign-in ends only after that.
  await expect.poll(() => service.requests('/api/mobile/analytics')).not.toHaveLength(0);
  // Ends the sign-in directly at the service. The application doesn't notice until it sends the
  // question.
  await fetch(`${service.address}/api/logout`, { method: 'POST', headers: { cookie: `token=${token}` } });
  await page.getByTestId('input_submit').click();
  await page.getByTestId('error_login').first().click();
  await page.getByTestId('sign_in_form_email').fill(email);
  await page.getByTestId('sign_in_form_password').fill(password);
  await page.getByTestId('sign_in_form_submit').click();
  // The end of the address is checked, too, so that chat 7 isn't mistaken for chat 71. The
  // question mark is escaped because it has a meaning of its own in a pattern.
  await expect(page).toHaveURL(new RegExp(`/chat\\?chat_id=${chatIds[0]}$`));
  await expect(page.getByRole('article').filter({ hasText: 'Tell me about ferns' })).toBeVisible();
  await service.answer({ text: 'They have no flowers' });
  // The question is kept but isn't sent again by itself. The answer has to be set before this
  // click.
  await page.getByTestId('error_repeat').click();
  await expectAnswer(page, 'They have no flowers');
});

test("Android's Back button leaves the application only if no dialog or menu is open", async ({ page, startPhone }) => {
  await startPhone('android');
  const pressBack = () => page.evaluate(() => window.fakePhone.pressBack());
  // The fake keeps a list of the calls to the native side, each with its name first. Leaving the
  // application is one of these calls, so the test can count it.
  const leavings = () =>
    page.evaluate(() => window.fakePhone.calls.filter(([name]) => name === 'App.minimizeApp').length);
  await page.goto('/chat');
  const list = page.getByRole('dialog', { name: 'Chat', exact: true });
  await page.getByRole('button', { name: 'Chat', exact: true }).click();
  await expect(list).toBeVisible();
  await pressBack();
  await expect(list).toBeHidden();

  const menu = page.getByRole('menu');
  const menuButton = page.getByRole('button', { name: 'menu' });
  // Presses Back before any timer of the opening menu has run, as it can happen on a busy phone.
  const wasOpen = await menuButton.evaluate(async (button: HTMLButtonElement) => {
    // Runs inside the page, because separate commands from the test would give the timers time to
    // run.
    button.click();
    // Lets the work that is already waiting in promises run, such as drawing the menu, but no
    // timers.
    await Promise.resolve();
    // Read before Back is pressed, to prove that the menu was already open at that moment.
    const { ariaExpanded } = button;
    window.fakePhone.pressBack();
    return ariaExpanded;
  });
  expect(wasOpen).toBe('true');
  await expect(menu).toBeHidden();
  // The menu is closed once with Back and once by a click elsewhere. Both ways must leave nothing
  // behind that would catch a later Back.
  for (const close of [pressBack, () => page.getByTestId('chat_input').click()]) {
    await menuButton.tap();
    await expect(menu).toBeVisible();
    await close();
    await expect(menu).toBeHidden();
  }
  // Back was pressed three times so far: for the list, for the opening menu and for the open menu.
  // Each time it had something to close.
  expect(await leavings()).toBe(0);
  // After the user has closed a menu by a tap elsewhere, the next Back leaves the application at once.
  await pressBack();
  // Polls, because the call to the native side can come a little after the key.
  await expect.poll(leavings).toBe(1);
});

test.describe("an answer's web page", () => {
  // The browser reports the blocked scripts as errors, and the test wants these errors.
  test.use({ expectedError: /Blocked script execution|Content Security Policy/ });

  for (const platform of ['ios', 'android'] as const) {
    test(`cannot control the ${platform} application`, async ({ page, service, startPhone }) => {
      await startPhone(platform);
      const call = {
        type: 'message',
        pluginId: 'Share',
        methodName: 'share',
        callbackId: "' + fakePhone.calls.push(['a script of the thief']) + '",
        options: { url: 'https://thief.example' },
      };
      // Android's bridge takes a text and the iPhone's takes an object. The text stands in single
      // quotes, so those inside it are escaped. With '?.', a missing bridge doesn't stop the
      // script before its last line, which would leave a visible trace.
      const script = `window.androidBridge?.postMessage('${JSON.stringify(call).replaceAll("'", "\\'")}');
      window.webkit?.messageHandlers.bridge.postMessage(${JSON.stringify(call)});
        document.write('Drawn by a script. ');`;
      const leaving = `${service.address}/api/user/leave-user`;
      // Tries three ways out of the page: the script, an image that loads by itself, and a link
      // that the user clicks.
      const html = `<script>${script}</script><img src="${leaving}"><a href="${leaving}"><h1>Salad</h1></a>`;
      await service.answer({ text: `\`\`\`html\n${html}\n\`\`\``, times: 1 });
      await page.goto('/chat');
      await page.getByTestId('chat_input').fill('A page about salads');
      await page.getByTestId('input_submit').click();
      // The closing tag is part of the text, so the answer is still shown as code and doesn't run
      // yet.
      await expect(page.getByText('Salad</h1>')).toBeVisible();
      await page.getByRole('button', { name: 'Run' }).click();
      const preview = page.frameLocator('iframe').frameLocator('iframe');
      // The text must be exactly 'Salad', so the script has drawn nothing. Without 'useInnerText',
      // the source of the script could count as text of the page.
      await expect(preview.locator('body')).toHaveText('Salad', { useInnerText: true });
      await preview.getByRole('link').click();
      // Waits until the click has had an effect. Only then does it mean something that the service
      // got no request.
      await expect(preview.locator('body')).not.toContainText('Salad');
      expect(await service.requests('/api/user/leave-user')).toEqual([]);
      // The application makes calls of its own, so the list needn't be empty. The word occurs only
      // in the message from the answer's page.
      expect(JSON.stringify(await page.evaluate(() => window.fakePhone.calls))).not.toContain('thief');
    });
  }
});
