/*
 * Checks the profile page in a browser: its tabs, the user's picture, name, email address and
 * password, the connection to Telegram and the cancellation of a plan. The tests act as the user
 * does and then compare what the page shows with the requests that the service received. Many
 * steps make the service refuse or lose a response once, to see that the page keeps the user's
 * input or finds out what was really saved. Such rules and held requests must be set before the
 * click that they concern. Where something must be absent, a test often waits for another element
 * first, because an absence is also true of a page that hasn't loaded.
 */
import type { Locator, Page, Route } from '@playwright/test';
import { expect, holdRequest, test } from './fixtures';

/**
 * The code that the service accepts for a new email address. Another test types it with a space.
 */
const CODE = '123456';
/**
 * Touch has to be switched on for tapOn, as Playwright refuses to tap in a context without it.
 */
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true };

/**
 * Finds a message by a part of its text. Several can be on the screen at once, so the text has to
 * tell them apart.
 */
const toast = (page: Page, text: string | RegExp) =>
  page.locator('[data-place] > [data-status]').filter({ hasText: text });

/** Taps where the text is, even if another element covers it. */
async function tapOn(text: Locator) {
  // The position is relative to the window, so the text has to be scrolled into view before it is
  // measured.
  await text.scrollIntoViewIfNeeded();
  const box = await text.boundingBox();
  // Taps just inside the corner at plain coordinates. Playwright's own tap on an element would
  // wait until nothing covers it. Text without a box gets no tap, and the next check of the test
  // then fails.
  if (box) await text.page().touchscreen.tap(box.x + 5, box.y + 5);
}

const dialog = (page: Page) => page.getByRole('dialog');

test.describe('tabs', () => {
  test('open inside the page, and keep what the user has begun to type', async ({ page, signIn }) => {
    await signIn();
    // An unknown tab in the address must lead to the usual first tab, where the next steps find
    // the name.
    await page.goto('/profile?tab=no_such_tab');
    await page.getByRole('button', { name: 'Rename' }).click();
    await page.getByTestId('profile_name').fill('Half a name');
    await page.getByTestId('profile_email').click();
    await page.getByTestId('profile_form_email').fill('half@typed');
    await page.getByTestId('profile_tab_settings').click();
    await expect(page).toHaveURL(/tab=settings$/);
    // Confirms that the form has left the screen, so that the value below is one that survived the
    // change of tabs.
    await expect(page.getByTestId('profile_form_email')).toBeHidden();
    await page.getByTestId('profile_tab_subscribe').click();
    await expect(page.getByTestId('profile_form_email')).toHaveValue('half@typed');
    // Closes the form for the email address. The unfinished name must still be in its own field
    // behind it.
    await page.getByRole('button', { name: 'Cancel' }).click();
    await expect(page.getByTestId('profile_name')).toHaveValue('Half a name');
  });

  test('show once whether a drive was connected on the page of its provider', async ({ page, signIn }) => {
    await signIn();
    await page.goto('/profile?integration_success=google&tab=settings');
    await expect(toast(page, 'Google Drive has been successfully connected!')).toBeVisible();
    // The result has left the address and the tab has stayed, so a reload wouldn't show the
    // message again.
    await expect(page).toHaveURL(/\/profile\?tab=settings$/);
  });

  test.describe('for a user without a plan', () => {
    // The second part of the test makes the service refuse the data of the layout, and the page
    // reports that as an error.
    test.use({ expectedError: /^Failed to load layout data/ });

    test('retry loading the number of free requests, and appear without it if the service refuses', async ({
      page,
      service,
      signIn,
    }) => {
      // The id is odd, because notices open by themselves for a user with an even id and without a
      // plan.
      await signIn({ id: 9001, subscription: undefined });
      const path = '/api/user/answers-count/v2';
      // Only the first request fails. The number can therefore appear only if the page asks again
      // by itself.
      await service.rule({ path, status: 502, body: '<h1>Bad gateway</h1>', times: 1 });
      await page.goto('/profile');
      await expect(page.getByTestId('profile_requests_left')).toHaveText('450');
      // Has no limit on its uses, so further attempts would be refused, too. The page must appear
      // without the number.
      await service.rule({ path, status: 403, body: {} });
      await page.reload();
      // Proves that the profile has loaded. Without this, the next check could pass on an empty
      // page.
      await expect(page.getByTestId('profile_email')).toBeVisible();
      await expect(page.getByTestId('profile_requests_left')).toBeHidden();
    });
  });
});

test('a user can change their picture and name, and a refused name is not lost', async ({ page, service, signIn }) => {
  // The name looks like markup, and the page must show it letter for letter.
  await signIn({ firstname: '<b>Anna</b>' });
  await page.goto('/profile');
  // The card is recognised by its photo button, which keeps the later searches for the picture and
  // the name inside it.
  const card = page.locator('section').filter({ has: page.getByRole('button', { name: 'Choose a photo' }) });
  await expect(card.getByText('<b>Anna</b>')).toBeVisible();

  const picker = page.getByTestId('profile_avatar_file');
  // Gives the file straight to the input, without the browser's file dialog. A text file must be
  // refused before a real picture is tried.
  await picker.setInputFiles({ name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('no picture') });
  await expect(toast(page, 'Send a PNG')).toBeVisible();
  await picker.setInputFiles('public/favicon-32x32.png');
  await expect(toast(page, 'Avatar successfully changed')).toBeVisible();
  await expect(card.locator('img')).toBeVisible();
  await card.getByRole('button', { name: 'Delete' }).click();
  await expect(card.locator('img')).toHaveCount(0);

  await service.rule({ path: '/api/user/change-name', status: 400, body: { message: 'Not this name' }, times: 1 });
  await card.getByRole('button', { name: 'Rename' }).click();
  // This name is refused once, and the card must go back to the old one.
  await page.getByTestId('profile_name').fill('Anna the Second of Tavrin');
  await page.keyboard.press('Enter');
  await expect(toast(page, 'Not this name')).toBeVisible();
  await expect(card.getByText('<b>Anna</b>')).toBeVisible();
  // The service saves the name and then the user's data, but both responses are lost. The client sends the first request
  // again. After the second, it only loads the user's data again.
  await service.rule({ path: '/api/user/change-name', cut: 0, times: 1 });
  // Both rules must be there before the name is sent again, because the second request follows the
  // first without another click.
  await service.rule({ path: '/api/user/update', cut: 0, times: 1 });
  // The handler only passes the route on, so the request waits until the test continues it.
  const update = new Promise<Route>((resolve) => page.route('**/api/user/update', resolve));
  await card.getByRole('button', { name: 'Rename' }).click();
  // Nothing is typed this time: the field still holds the refused name, and Enter sends it again.
  await page.keyboard.press('Enter');
  const heldUpdate = await update;
  // The old name doesn't reappear while the user's data is being saved.
  await expect(card.getByRole('button', { name: 'Rename' })).toBeDisabled();
  await expect(card.getByText('Anna the Second')).toBeVisible();
  // Lets the request go on to the service, where the rule above cuts off its response.
  await heldUpdate.continue();
  await expect(toast(page, 'Name successfully changed')).toBeVisible();
  await expect(card.getByText('Anna the Second')).toBeVisible();
});

test('a user can change their email address with a code, and then their password', async ({
  page,
  service,
  signIn,
}) => {
  const { user } = await signIn();
  await page.goto('/profile');
  await page.getByTestId('profile_email').click();
  await page.getByTestId('profile_form_email').fill('abc');
  await page.getByTestId('profile_form_submit').click();
  await expect(page.getByTestId('input_form_error_message')).toHaveText('Invalid email');

  // Contains the id of the user, so that users of different tests don't ask for the same address.
  const email = `new.${user.id}@tavrin.example`;
  // Is called from several places: after an invalid address, after Back and after a visit to
  // another page. It ends when the field for the code is visible, so the caller can go on at once.
  const askForCode = async () => {
    await page.getByTestId('profile_form_email').fill(email);
    await page.getByTestId('profile_form_submit').click();
    await expect(page.getByTestId('profile_form_code')).toBeVisible();
  };
  await askForCode();
  // Back leaves the step of the code, not the profile, and the typed address must still be there.
  await page.goBack();
  await expect(page.getByTestId('profile_form_email')).toHaveValue(email);
  await askForCode();
  // After a visit to another page, the user sees the profile again, not the form for the code.
  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByTestId('burger_menu_header_item_gallery').click();
  await expect(page).toHaveURL(/images/);
  await page.goBack();
  await page.getByTestId('profile_email').click();
  await askForCode();
  // Unlike a visit to another page, a reload must keep the user at the step of the code, so the
  // code is typed without asking for a new one.
  await page.reload();
  // A wrong code has to show an error and leave the form open for the next attempt.
  await page.getByTestId('profile_form_code').fill('000000');
  await page.getByTestId('profile_form_submit').click();
  await expect(page.getByRole('alert')).toBeVisible();
  // With a space, as emails often show such codes.
  await page.getByTestId('profile_form_code').fill('123 456');
  await page.getByTestId('profile_form_submit').click();
  await expect(dialog(page)).toContainText(email);

  await dialog(page).getByRole('button', { name: 'Change password' }).click();
  const password = page.getByTestId('profile_form_password');
  // Seven characters are one too few. With the eighth, the error must disappear before the form is
  // sent.
  await password.fill('1234567');
  await expect(page.getByTestId('input_form_error_message')).toBeVisible();
  await password.fill('12345678');
  await expect(page.getByTestId('input_form_error_message')).toBeHidden();
  // The response is lost. The user must still learn which password is valid.
  await service.rule({ path: '/api/password/update', cut: 0, times: 1 });
  await page.getByTestId('profile_form_submit').click();
  await expect(dialog(page)).toContainText('Password successfully updated');
  await dialog(page).getByText('Close').click();
  await expect(page.getByTestId('profile_email')).toContainText(email);

  // Takes the first of several requests. The user had not typed a password at that time, so the
  // one in the body, 16 letters, digits or underscores, comes from the client.
  const [request] = await service.requests('/api/email');
  expect(request?.body).toMatchObject({
    email,
    password: expect.stringMatching(/^\w{16}$/),
    isAdvertisingAccepted: true,
  });
});

test('a page that reloads after the email address was confirmed elsewhere asks for no code', async ({
  page,
  signIn,
}) => {
  const { user } = await signIn();
  const email = `new.${user.id}@tavrin.example`;
  await page.goto('/profile');
  await page.getByTestId('profile_email').click();
  await page.getByTestId('profile_form_email').fill(email);
  await page.getByTestId('profile_form_submit').click();
  await expect(page.getByTestId('profile_form_code')).toBeVisible();
  // Sent with the cookies of the page but not by the page itself, so the page still waits for the
  // code until it reloads.
  expect((await page.request.post('/api/email/verify', { data: { email, token: CODE } })).ok()).toBe(true);
  await page.reload();
  await expect(page.getByTestId('profile_email')).toContainText(email);
});

test('Telegram is connected in another browser tab, and only disconnected when the service agrees', async ({
  page,
  service,
  signIn,
}) => {
  // Without a Telegram id, the profile offers to connect Telegram.
  await signIn({ telegramId: undefined });
  await page.goto('/profile');
  await page.getByTestId('profile_link_tg').click();
  // The click and the wait start together, because the popup could open before a later wait
  // begins.
  const [bot] = await Promise.all([page.waitForEvent('popup'), page.getByTestId('telegram_go_to_bot').click()]);
  await bot.getByRole('button', { name: 'Connect' }).click();
  await expect(bot.getByText('Done.')).toBeVisible();
  await bot.close();
  // The page learns of the connection when the user returns to its tab, so the test sends the
  // event of that return.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  // The dialog must close by itself once the page has found the connection.
  await expect(dialog(page)).toHaveCount(0);
  await expect(page.getByRole('link', { name: '@visitor_' })).toBeVisible();

  await service.rule({ path: '/api/user/unlink', status: 403, body: {}, times: 1 });
  await page.getByTestId('profile_unlink_tg').click();
  await page.getByTestId('profile_unlink_confirm').click();
  await expect(toast(page, 'Error. Contact support')).toBeVisible();
  // After a refusal, the dialog stays open, so the user can confirm again without starting anew.
  await expect(dialog(page)).toContainText('Unbinding Telegram');
  // The user confirms again. This time, the service disconnects Telegram, but its response is lost.
  await service.rule({ path: '/api/user/unlink', cut: 0, times: 1 });
  await page.getByTestId('profile_unlink_confirm').click();
  // No response says that it worked, so the page has to find out the real state before it reports
  // success.
  await expect(dialog(page)).toContainText('Telegram successfully unlinked');
  await dialog(page).getByText('Close').click();
  await expect(page.getByTestId('profile_link_tg')).toBeVisible();
});

test('a user without an email address can add one, but cannot disconnect Telegram, the only way to sign in', async ({
  page,
  signIn,
}) => {
  // With no email address, Telegram is the only way in, so the profile must not offer to
  // disconnect it.
  await signIn({ email: null, telegramId: '77', firstname: 'Anna' });
  await page.goto('/profile');
  // Waits for the loaded profile. The two checks below would also pass on a page that shows
  // nothing yet.
  await expect(page.getByTestId('profile_link_email')).toBeVisible();
  await expect(page.getByTestId('profile_password')).toBeHidden();
  await expect(page.getByTestId('profile_unlink_tg')).toBeHidden();
});

test.describe('the cancellation of a plan', () => {
  test('offers lower plans, and the choice can be undone', async ({ page, service, signIn }) => {
    await signIn({ subscription: { type: 'zezir' } });
    await page.goto('/profile');
    await page.getByTestId('profile_unsubscribe').click();
    await dialog(page).getByRole('button', { name: 'Cancel subscription' }).click();
    await page.getByTestId('lower_plan_premium').click();
    await dialog(page).getByRole('button', { name: 'Change subscription' }).click();
    await expect(dialog(page)).toContainText('Subscription successfully changed!');
    await dialog(page).getByText('Close').click();

    // The heading first shows the present plan, and this button switches to the one that follows
    // it.
    await page.getByRole('button', { name: 'New plan' }).click();
    await expect(page.getByRole('heading', { name: 'Premium' })).toBeVisible();
    // Undoes the choice by naming the present plan as the next one, which is the second of the
    // three bodies below.
    await page.getByTestId('profile_return_plan').click();
    await expect(page.getByRole('heading', { name: 'Pro' })).toBeVisible();
    await expect(page.getByRole('button', { name: 'New plan' })).toBeHidden();

    // The user chooses the lower plan again. The page must still show the present plan, and a button for the lower one.
    await page.getByTestId('profile_unsubscribe').click();
    await dialog(page).getByRole('button', { name: 'Cancel subscription' }).click();
    await page.getByTestId('lower_plan_premium').click();
    await dialog(page).getByRole('button', { name: 'Change subscription' }).click();
    await dialog(page).getByText('Close').click();
    // The button must be back after the second choice, while the heading still names the present
    // plan. A view left over from the first choice would show Premium.
    await expect(page.getByRole('button', { name: 'New plan' })).toBeVisible();
    await expect(page.getByRole('heading', { name: 'Pro' })).toBeVisible();
    const bodies = (await service.requests('/api/user/lower')).map(({ body }) => body);
    // Compares the order and the number of the requests, so a repeated one would fail the test as
    // well.
    expect(bodies).toEqual([
      { nextSubscriptionType: 'premium' },
      { nextSubscriptionType: 'zezir' },
      { nextSubscriptionType: 'premium' },
    ]);
  });

  test('opens no late dialog about a restored plan after the user has left its tab', async ({ page, signIn }) => {
    // The plan no longer renews itself, so the profile offers to restore it.
    await signIn({ subscription: { type: 'premium', autoRenewal: false } });
    await page.goto('/profile');
    // Holds the request, so that the user can change the tab before the service responds.
    const letGo = await holdRequest(page, '/api/user/auto-renew');
    await page.getByTestId('profile_restore').click();
    await page.getByTestId('profile_tab_settings').click();
    // The response may go on only when the user has really left the tab.
    await expect(page.getByTestId('profile_restore')).toBeHidden();
    letGo();
    // Away from the tab, the news arrives as a short message instead of a dialog.
    await expect(toast(page, "We're glad")).toBeVisible();
    await page.getByTestId('profile_tab_subscribe').click();
    await page.getByTestId('profile_unsubscribe').click();
    // A late dialog about the restored plan would be the second one here.
    await expect(dialog(page)).toHaveCount(1);
    await expect(dialog(page)).toContainText('Subscription cancellation');
  });

  test('needs a reason, keeps the text of the reason after a refusal, and can be undone', async ({
    page,
    service,
    signIn,
  }) => {
    await signIn({ subscription: { type: 'standard' } });
    await page.goto('/profile');
    // Goes through the first dialog to the list of reasons. The test needs this twice, as the
    // refusal closes the dialog.
    const goToReasons = async () => {
      await page.getByTestId('profile_unsubscribe').click();
      await dialog(page).getByRole('button', { name: 'Cancel subscription' }).click();
    };
    await goToReasons();
    // The button waits for a reason, so nothing can be sent before one is chosen.
    await expect(page.getByTestId('cancellation_stop')).toBeDisabled();
    await page.getByLabel('Other').check();
    await page.getByRole('textbox').fill('I am moving');

    // Refuses one request, so that the same click succeeds the second time.
    await service.rule({ path: '/api/user/auto-renew', status: 500, body: {}, times: 1 });
    await page.getByTestId('cancellation_stop').click();
    await expect(toast(page, 'Error. Contact support')).toBeVisible();
    await expect(dialog(page)).toHaveCount(0);
    await goToReasons();
    // The text comes from the attempt before the refusal, although its dialog was closed in
    // between.
    await expect(page.getByRole('textbox')).toHaveValue('I am moving');
    await page.getByTestId('cancellation_stop').click();
    await expect(dialog(page)).toContainText('Subscription canceled');
    // The first request is the one that was refused. It must already contain the reason and its
    // text.
    const [request] = await service.requests('/api/user/auto-renew');
    expect(request?.body).toEqual({
      isAutoRenew: false,
      unsubscribeReason: 'other',
      unsubscribeReasonComment: 'I am moving',
      unsubscribeFrom: 'web',
    });

    await dialog(page).getByRole('button', { name: 'Restore subscription' }).click();
    // Found by its name, because the dialog about the cancellation has the same role.
    const restored = page.getByRole('dialog', { name: 'Subscription successfully restored!' });
    await restored.getByText('Close').click();
    await expect(page.getByTestId('profile_unsubscribe')).toBeVisible();
  });

  test.describe('on a phone', () => {
    // Applies to the tests of this group only, as those above need the wide screen.
    test.use(phone);

    test('begins with a tap anywhere on the row of the plan, unless the plan is cancelled already', async ({
      page,
      signIn,
    }) => {
      await signIn();
      await page.goto('/profile');
      // The tap lands where the text is, even if a button lies over the whole row, and must open
      // the same dialog as the button of the wide page.
      await tapOn(page.getByText('To stop using the paid plan'));
      await expect(dialog(page)).toContainText('Subscription cancellation');

      // Signs in another user in the same browser, and the page shows this user only after the
      // reload.
      await signIn({ subscription: { type: 'premium', autoRenewal: false, daysActive: 0 } });
      await page.reload();
      await tapOn(page.getByText('until No limit'));
      // Shows that the new user's plan has loaded, so the absence of a dialog below means
      // something.
      await expect(page.getByTestId('profile_restore')).toBeVisible();
      await expect(dialog(page)).toHaveCount(0);
    });
  });
});

test('the chat offers Telegram to half of the users with a plan, until they decline', async ({ page, signIn }) => {
  // The offer is about connecting Telegram, so the user must not have done that yet.
  await signIn({ telegramId: undefined });
  await page.goto('/chat');
  await expect(dialog(page)).toContainText('You can use your subscription in Telegram!');
  // The user has not declined so far, so the offer must come back after a reload.
  await page.reload();
  await dialog(page).getByLabel('No longer show').check();
  await dialog(page).getByRole('button', { name: 'Close' }).click();
  await expect(dialog(page)).toHaveCount(0);
  await page.reload();
  // The chat is ready when its field is visible. Without this wait, the last check could pass
  // before the offer had a chance to open.
  await expect(page.getByRole('textbox')).toBeVisible();
  await expect(dialog(page)).toHaveCount(0);
});
