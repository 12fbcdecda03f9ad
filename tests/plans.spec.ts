/*
 * Drives the payment dialogs in a browser and checks both what the page shows and which requests
 * reached the service. A typical test signs a user in, opens the price list, chooses a plan with
 * its period and presses a payment method, which opens the bank's page as a popup. The popup and
 * the first page are separate, so a test ends its work in the popup and then sends a focus event
 * before it expects the new state. Rules for the service and held requests have to be set before
 * the click that causes the request, while the recorded request bodies are compared at the end.
 */
import type { Page } from '@playwright/test';
import { expect, holdRequest, test } from './fixtures';
import { choosePlan, openPriceList, USER_WITHOUT_REQUESTS } from './priceList';

/**
 * Matches all dialogs that are open, so a count of 0 means that none is left. A text check on it
 * fails while two are open, because Playwright then finds more than one element.
 */
const dialog = (page: Page) => page.getByRole('dialog');

async function pressAndFollow(page: Page, method: string) {
  // The wait begins before the click, because a popup that opens before anyone waits for it would
  // be missed.
  const opened = page.waitForEvent('popup');
  await page.getByTestId(`payment_method_${method}`).click();
  return opened;
}

/** Sends the event that the page gets when the user comes back to its browser tab. */
const comeBack = (page: Page) => page.evaluate(() => window.dispatchEvent(new Event('focus')));

/**
 * Reads the plan from the menu and closes the menu again, so that the caller's next click meets
 * the page itself.
 */
async function expectPlan(page: Page, plan: string) {
  await page.getByRole('button', { name: 'menu' }).click();
  await expect(page.getByText(plan).first()).toBeVisible();
  await page.keyboard.press('Escape');
}

test('a user can buy a plan with a promo code on the payment page, and the next plan with the saved card', async ({
  page,
  service,
  signIn,
}) => {
  // Triples the time limit, as this test goes through two complete purchases.
  test.slow();
  const { email } = await signIn(USER_WITHOUT_REQUESTS);
  await openPriceList(page);
  await choosePlan(page, 'premium', 'yearly');
  await expect(dialog(page)).toContainText('9 504 ₽');
  await page.getByPlaceholder('Promo code').fill('WRONG');
  await page.keyboard.press('Enter');
  await expect(page.getByText('There is no such promo code.').first()).toBeVisible();
  // Replaces the wrong code in the same field. The valid one takes a tenth off: 9504 * 0.9 =
  // 8553.6, which the dialog shows rounded as 8 554.
  await page.getByPlaceholder('Promo code').fill('TAVRIN10');
  await page.keyboard.press('Enter');
  await expect(dialog(page)).toContainText('8 554 ₽');

  const bank = await pressAndFollow(page, 'new_card');
  // The bank's page must ask for the reduced price. It separates thousands with a comma, the
  // dialog with a space.
  await expect(bank.getByRole('heading')).toContainText('8,554');
  // Without an opener, the bank's page has no handle on the page of the chat and cannot navigate
  // it.
  expect(await bank.evaluate(() => window.opener)).toBeNull();
  await expect(dialog(page)).toHaveCount(0);
  await bank.getByRole('button', { name: /^Pay/ }).click();
  // The bank leads to the profile after the payment. Closing the popup before that could interrupt
  // the purchase.
  await bank.waitForURL(/profile/);
  await bank.close();
  await comeBack(page);
  await expectPlan(page, 'Premium');

  // The second purchase starts from Premium, so that plan can no longer be chosen.
  await page.getByTestId('bump_subscription').click();
  await expect(page.getByTestId('choose_plan_premium')).toHaveAttribute('aria-disabled', 'true');
  // This id belongs to the plan that the page calls Pro. No period is chosen here, yet the second
  // body below must still say 'yearly'.
  await page.getByTestId('choose_plan_zezir').click();
  // A saved card needs no page of the bank, so this click waits for no popup.
  await page.getByTestId('payment_method_card_4242').click();
  await expect(page.getByText('Paid').first()).toBeVisible();
  await expectPlan(page, 'Pro');
  const drafts = await service.requests('/api/payment/subscription/init');
  // Exactly two requests are allowed, so neither the promo codes nor the second look at the price
  // list may have created another one.
  expect(drafts.map(({ body }) => [body?.purchaseType, body?.subscriptionPeriodType, body?.email])).toEqual([
    ['NEW', 'yearly', email],
    ['UPGRADE', 'yearly', email],
  ]);
});

test('the plan does not change after a refusal, an invalid response or a closed payment page', async ({
  page,
  service,
  signIn,
}) => {
  test.slow();
  await signIn(USER_WITHOUT_REQUESTS);
  const complete = '/api/payment/subscription/complete';
  // In the first round the service refuses and its own message is shown. In the second it
  // succeeds, but its body is a script instead of the address of a payment page, so the page must
  // show a general error and not open it.
  for (const [answer, text] of [
    [{ status: 402, body: { message: 'The card is blocked' } }, 'The card is blocked'],
    [{ body: 'javascript:alert(1)' }, 'There was an error with the payment'],
  ] as const) {
    // The rule serves one request only, so it is used up before the next round and before the
    // payment after the loop.
    await service.rule({ path: complete, ...answer, times: 1 });
    await openPriceList(page);
    await choosePlan(page, 'premium', 'short');
    // The popup opens before the result of the request is known, so the page has to close it again
    // after a failure.
    const blank = await pressAndFollow(page, 'new_card');
    await expect(page.getByText(text).first()).toBeVisible();
    // isClosed() answers at once and doesn't wait, hence the polling.
    await expect.poll(() => blank.isClosed()).toBe(true);
    await expect(dialog(page)).toHaveCount(0);
  }

  await openPriceList(page);
  await choosePlan(page, 'premium', 'short');
  // This time the service gives a valid address, and it is the bank that refuses. The user then
  // closes the popup without having paid.
  const bank = await pressAndFollow(page, 'new_sbp');
  await bank.getByRole('button', { name: 'refusal' }).click();
  await expect(bank.getByText('The bank refused the payment')).toBeVisible();
  await bank.close();
  await comeBack(page);
  // Standard is the plan with which the user was signed in.
  await expectPlan(page, 'Standard');
});

test('a link with a plan opens its payment, and a user without an email address can skip the receipt', async ({
  page,
  service,
  signIn,
}) => {
  // An odd id, because a user with an even id and without a plan sees notices that open by themselves.
  await signIn({ id: 7001, email: '', subscription: undefined });
  // Init scripts run before the page's own scripts, so the setting is already there when the chat
  // starts.
  await page.addInitScript(() => localStorage.setItem('is_show_onboarding', 'false'));
  const letGo = await holdRequest(page, '/assets/SubscriptionModal*.js');
  // Registered before the navigation, because the page may ask for the script of the dialog while
  // goto is still waiting.
  const isAsked = page.waitForRequest('**/assets/SubscriptionModal*.js');
  await page.goto('/chat?tariff=pro&period=long');
  await isAsked;
  // The user clicks into the chat while the script of the dialog is held back. The dialog must
  // still open when the script arrives.
  await page.getByTestId('chat_input').click();
  letGo();
  await expect(dialog(page)).toContainText('enter your email');
  // After this step the dialog goes on to the payment, and Back returns to the question about the
  // email address.
  await page.getByRole('button', { name: 'Skip', exact: true }).click();
  await expect(dialog(page)).toContainText('Pro');
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByPlaceholder('Email').fill('me@example.org');
  await page.getByRole('button', { name: 'Continue', exact: true }).click();
  await expect(page.getByTestId('payment_method_new_card')).toBeVisible();
  const drafts = await service.requests('/api/payment/subscription/init');
  // Each arrival at the payment creates a request: the first with a support address in place of
  // the missing one, the second with the typed address. In both, 'pro' from the link has become
  // 'zezir', and the period is unchanged.
  expect(drafts.map(({ body }) => body)).toMatchObject([
    { subscriptionType: 'zezir', subscriptionPeriodType: 'long', email: expect.stringContaining('support') },
    { subscriptionType: 'zezir', subscriptionPeriodType: 'long', email: 'me@example.org' },
  ]);
});

test('the buyer of a gift sees its code, and the next purchase is no gift again', async ({ page, service, signIn }) => {
  await signIn(USER_WITHOUT_REQUESTS);
  await openPriceList(page);
  await page.getByRole('button', { name: 'as a gift' }).click();
  await choosePlan(page, 'premium', 'short');
  await expect(page.getByPlaceholder('Promo code')).toBeHidden();
  // For a gift, the response carries a code instead of the address of a payment page. The rule
  // must exist before the payment method is pressed.
  await service.rule({ path: '/api/payment/subscription/complete', body: { token: 'GIFT-FOR-ADA' }, times: 1 });
  await pressAndFollow(page, 'new_card');
  await expect(dialog(page)).toContainText('GIFT-FOR-ADA');
  await page.keyboard.press('Escape');
  const [draft] = await service.requests('/api/payment/subscription/init');
  // The purchase counts as new although the buyer has a plan, because the gift is not an upgrade
  // of that plan.
  expect(draft?.body).toMatchObject({ purpose: 'SUBSCRIPTION_GIFT', purchaseType: 'NEW' });

  // Opens the price list again without a reload, so a choice of gift that was kept in the page
  // would show here.
  await page.getByTestId('bump_subscription').click();
  await expect(dialog(page)).toContainText('Upgrade your plan');
});

/** The button under a refused question. The header has another button with the same test id. */
const raisePlan = (page: Page) => page.getByRole('main').getByTestId('bump_subscription');

test('a question that exceeds the plan leads to the price list', async ({ page, service, signIn }) => {
  // With streaming on, the question goes to the path for which the rule below is set.
  await signIn({ ...USER_WITHOUT_REQUESTS, settings: { isStreamingActive: true } });
  await page.goto('/chat');
  const refusal = { message: 'No requests left', type: 'SubscriptionNotLeftAnswerCountError' };
  // Has no limit on its uses, so a repeated question would be refused as well.
  await service.rule({ path: '/api/message/streaming', status: 403, body: refusal });
  await page.getByTestId('chat_input').fill('One more question');
  await page.getByTestId('chat_input').press('Enter');
  await raisePlan(page).first().click();
  await expect(page.getByTestId('choose_plan_premium')).toBeVisible();
});

test('on a low screen, the user can scroll to every row and every button of the price list', async ({
  page,
  signIn,
}) => {
  await page.setViewportSize({ width: 780, height: 439 });
  await signIn(USER_WITHOUT_REQUESTS);
  await openPriceList(page);
  const button = page.getByTestId('choose_plan_business');
  await button.scrollIntoViewIfNeeded();
  // A ratio of 1 demands the whole button, not just an edge of it.
  await expect(button).toBeInViewport({ ratio: 1 });
  const row = page.getByRole('row', { name: 'Maximum message length' });
  await row.getByRole('cell').last().scrollIntoViewIfNeeded();
  // Checks that nothing covers the cell.
  await row.getByRole('cell').last().click({ trial: true });
  // The names of the plans must stay in view after scrolling down to a row, or the user couldn't
  // tell to which plan a cell belongs.
  await expect(page.getByRole('columnheader', { name: 'Business' })).toBeInViewport({ ratio: 1 });
});

test('a user can buy a package of requests from the price list, and Escape closes one dialog at a time', async ({
  page,
  service,
  signIn,
}) => {
  await signIn({ ...USER_WITHOUT_REQUESTS, email: '' });
  await openPriceList(page);
  await page.getByRole('button', { name: 'additional requests' }).click();
  // One package is chosen from the start, so the dialog can't be without a choice.
  await expect(page.getByRole('radio', { checked: true })).toHaveCount(1);
  await page.keyboard.press('Escape');
  // The dialog that remains is the price list, from which the next step opens the packages again.
  await expect(dialog(page)).toHaveCount(1);

  await page.getByRole('button', { name: 'additional requests' }).click();
  await page.getByText('5 000').click();
  const bank = await pressAndFollow(page, 'new_card');
  await bank.getByRole('button', { name: /^Pay/ }).click();
  await bank.waitForURL(/profile/);
  // Runs in the popup, which has returned to the profile by now, so the relative address and the
  // user's cookies lead to the same service.
  const count = await bank.evaluate(async () => (await (await fetch('/api/user')).json()).extraRequestsCount);
  expect(count).toBe(5000);
  const [payment] = await service.requests('/api/payment/extra-requests/init');
  expect(payment?.body).toMatchObject({
    price: 1790,
    payload: 'new_card',
    email: expect.stringContaining('support'),
  });
});

test('a question that failed without requests can be repeated after the user has bought some on another device', async ({
  page,
  signIn,
}) => {
  // No rule is needed for the refusal: the user has no answers left, so the service itself refuses
  // the question.
  await signIn({ ...USER_WITHOUT_REQUESTS, settings: { isStreamingActive: true } });
  await page.goto('/chat');
  await page.getByTestId('chat_input').fill('Tell me about ferns');
  await page.getByTestId('chat_input').press('Enter');
  await expect(raisePlan(page)).toBeVisible();

  // Buys requests on another device, so the page doesn't learn about it yet.
  const order = { email: 'ann@tavrin.example', price: 1790, payload: 'new_card' };
  // Shares the cookies of the page, so the service books the purchase for the same user, but the
  // page sees nothing of it. The response is the address that completes the payment when it is
  // posted to.
  const bank = await page.request.post('/api/payment/extra-requests/init', { data: order });
  expect((await page.request.post(await bank.text())).ok()).toBe(true);
  // Until the focus event, the page still believes that no requests are left and offers no
  // repetition.
  await expect(page.getByTestId('error_repeat')).toBeHidden();
  await comeBack(page);
  await page.getByTestId('error_repeat').click();
  await expect(page.locator('[data-author="assistant"]')).toBeVisible();
});

test('a user can only buy an allowed amount of assistant tokens', async ({ page, service, signIn }) => {
  const { email } = await signIn({ assistantToken: 0 });
  await page.goto('/chat?default_filter=assistant');
  await page.getByRole('button', { name: 'Add tokens' }).click();
  const amount = page.getByRole('spinbutton', { name: 'Amount' });
  await expect(amount).toBeFocused();
  // The proposed amount is selected, so the typed amount replaces it.
  await page.keyboard.type('700');
  await expect(amount).toHaveValue('700');
  await amount.selectText();
  // The digits come from three scripts, Persian, Arabic and Bengali, and must become 800.
  await page.keyboard.type('۸٠০');
  await expect(amount).toHaveValue('800');
  // 499 is too low, so the button is disabled. 100001 is too high and is cut to 100000 in the
  // field instead.
  await amount.fill('499');
  await expect(page.getByRole('button', { name: 'Add', exact: true })).toBeDisabled();
  await amount.fill('100001');
  await expect(amount).toHaveValue('100000');
  await amount.fill('600');
  await amount.press('Enter');
  // The payment is a link here and has no test id of the kind that pressAndFollow needs, so the
  // wait for the popup is repeated.
  const opened = page.waitForEvent('popup');
  await page.getByRole('link', { name: 'Pay by card' }).click();
  const bank = await opened;
  await bank.getByRole('button', { name: /^Pay/ }).click();
  await bank.waitForURL(/profile/);
  await comeBack(page);
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // The user began with 0 tokens, so 600 has bought ten tokens for each unit of the amount.
  await expect(page.getByText('6 000')).toBeVisible();
  const [payment] = await service.requests('/api/payment/assistant-subscription/init');
  expect(payment?.body).toMatchObject({ amount: 600, email });
});

test('the user cannot choose another lower plan while the service saves the first choice', async ({
  page,
  service,
  signIn,
}) => {
  await signIn({ subscription: { type: 'business' } });
  await page.goto('/profile');
  await page.getByTestId('profile_unsubscribe').click();
  await dialog(page).getByRole('button', { name: 'Cancel subscription' }).click();
  await page.getByTestId('lower_plan_premium').click();
  // Holds the request so that the state between the click and the response lasts long enough to be
  // checked.
  const letGo = await holdRequest(page, '/api/user/lower');
  await dialog(page).getByRole('button', { name: 'Change subscription' }).click();
  await expect(page.getByTestId('lower_plan_standard')).toBeDisabled();
  await expect(dialog(page).getByRole('button', { name: 'Cancel subscription' })).toBeDisabled();
  letGo();
  await expect(dialog(page)).toContainText('Premium');
  await expect(dialog(page)).toContainText('Subscription successfully changed!');
  // A second choice during the wait would have left a second request here.
  expect(await service.requests('/api/user/lower')).toHaveLength(1);
});
