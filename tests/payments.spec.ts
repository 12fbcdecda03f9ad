// Tests payments with a slow bank, lost responses and impatient users. None of them must make a user pay twice.
import type { Page } from '@playwright/test';
import { expect, holdRequest, type Service, test, withholdResponse } from './fixtures';
import { choosePlan, openPriceList, USER_WITHOUT_REQUESTS } from './priceList';

/**
 * The tests count the recorded requests to this path to find out how often a payment was
 * attempted. saveCard pays through another path, so its purchase isn't in these counts.
 */
const COMPLETE = '/api/payment/subscription/complete';
const BUY_REQUESTS = '/api/payment/extra-requests/init';

// Slow, because each test has many steps.
test.slow();

/**
 * A locator searches the page anew each time it is used. It can therefore be made before a dialog
 * opens, and a count of 0 shows that the dialog is gone.
 */
const dialog = (page: Page) => page.getByRole('dialog');

/** Makes a first payment, which saves the card. From then on, a single click pays with this card. */
async function saveCard(service: Service, token: string) {
  // This fetch runs in Node and doesn't share the cookies of the browser, so the token has to be
  // sent by hand.
  const cookie = `token=${token}`;
  // The body of the response is the address of the bank's page. The next request sends the form of
  // that page, so no browser is needed to pay.
  const bill = await fetch(service.address + BUY_REQUESTS, {
    method: 'POST',
    headers: { cookie, 'content-type': 'application/json' },
    body: JSON.stringify({ email: 'ann@tavrin.example', price: 149, payload: 'new_card' }),
  });
  // URLSearchParams makes fetch send the data as a form. Without 'manual', fetch would also follow
  // a redirect after the payment and load a page that nobody reads.
  await fetch(await bill.text(), {
    method: 'POST',
    body: new URLSearchParams({ outcome: 'paid' }),
    redirect: 'manual',
  });
}

/** Opens the payment for a plan, and returns the button that pays with the saved card. */
async function chooseSaved(page: Page, period = 'long') {
  await openPriceList(page);
  await choosePlan(page, 'premium', period);
  const card = page.getByTestId('payment_method_card_4242');
  // A click would wait for this by itself, but not every caller clicks next. One reads the
  // recorded init request at once, and another only needs the page to have reached this step.
  await expect(card).toBeEnabled();
  return card;
}

test('a closed dialog opens again with the running payment, whose result is found even if the response is lost', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn(USER_WITHOUT_REQUESTS);
  await saveCard(service, token);
  await openPriceList(page);
  await choosePlan(page, 'premium', 'long');
  // The request is held before the click, so that the payment is still running while the dialog is
  // closed and opened again.
  const letGo = await holdRequest(page, COMPLETE);
  await service.rule({ path: COMPLETE, cut: 0 });
  // Starts to wait before the click, because a request that is sent before the waiting starts
  // would be missed.
  const sent = page.waitForRequest(`**${COMPLETE}`);
  await page.getByTestId('payment_method_card_4242').click();
  // Escape may only come after the request. Otherwise the dialog could close before there is a
  // running payment to return to.
  await sent;
  await page.keyboard.press('Escape');
  await expect(dialog(page)).toHaveCount(0);

  await page.getByTestId('bump_subscription').click();
  await expect(dialog(page)).toContainText('Your payment is being processed');
  await expect(dialog(page)).toContainText('Premium');
  // The request goes on only after the reopened dialog has shown the running payment. If it went
  // on earlier, the payment could end before that text was seen.
  letGo();
  // The response to the payment is lost, so the page has to learn the result in another way. The
  // match is exact because longer texts can contain the same word, and first() allows the text to
  // occur more than once.
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  await expect(dialog(page)).toHaveCount(0);
  // One request shows that the client didn't send the payment again when it got no response.
  expect(await service.requests(COMPLETE)).toHaveLength(1);
  await page.getByTestId('bump_subscription').click();
  await expect(page.getByTestId('choose_plan_premium')).toHaveAttribute('aria-disabled', 'true');
});

test('a user who buys a plan from an open chat stays in that chat', async ({ page, service, signIn }) => {
  const { token } = await signIn(USER_WITHOUT_REQUESTS);
  await saveCard(service, token);
  await page.goto('/chat');
  await page.getByTestId('chat_input').fill('How do tides work?');
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/chat_id=\d+/);
  // The address is read only after it has the chat's id. It is compared as a whole later, so an
  // address without the id would make the test fail.
  const address = page.url();

  await page.getByTestId('bump_subscription').click();
  await choosePlan(page, 'premium', 'long');
  await page.getByTestId('payment_method_card_4242').click();
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  await expect(dialog(page)).toHaveCount(0);
  expect(page.url()).toBe(address);
  // The same address alone doesn't prove that the chat is still shown, so its content is checked,
  // too.
  await expect(page.getByRole('article').first()).toContainText('tides');
});

test('a payment continues after a reload, and the user cannot pay twice in the meantime', async ({
  page,
  context,
  service,
  signIn,
}) => {
  const { token } = await signIn(USER_WITHOUT_REQUESTS);
  await saveCard(service, token);
  const other = await context.newPage();
  // Here, 'window' is a Playwright page and not the browser's global object. Both tabs reach the
  // enabled button before the payment starts, so the button that is disabled later must have been
  // changed by the payment in the first tab.
  for (const window of [page, other]) {
    await openPriceList(window);
    await choosePlan(window, 'premium', 'long');
    await expect(window.getByTestId('payment_method_card_4242')).toBeEnabled();
  }
  // The returned function isn't needed, because this request is not let go. The test later sends
  // the same order itself.
  await holdRequest(page, COMPLETE);
  const sent = page.waitForRequest(`**${COMPLETE}`);
  await page.getByTestId('payment_method_card_4242').click();
  // Keeps the body of the held request, which names the order. The request after the reload must
  // pay for exactly this order.
  const order = (await sent).postData();
  await expect(other.getByTestId('payment_method_card_4242')).toBeDisabled();
  await other.close();

  // The reload discards what the page had in memory. What the dialog says next must come from
  // something that outlives the page.
  await page.reload();
  await page.getByTestId('bump_subscription').click();
  await expect(dialog(page)).toContainText('Your payment is being processed');
  // The test has held back the request that pays. The service gets this request only now, as if the bank was slow.
  await fetch(service.address + COMPLETE, {
    method: 'POST',
    headers: { cookie: `token=${token}`, 'content-type': 'application/json' },
    body: order,
  });
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  await expect(dialog(page)).toHaveCount(0);
  await page.reload();
  await page.getByTestId('bump_subscription').click();
  // After the payment is finished, the memory of it must not block further purchases. Another plan
  // can be bought again.
  await expect(page.getByTestId('choose_plan_zezir')).toBeEnabled();
});

test('if the response to a promo code is lost, the dialog shows no wrong price', async ({ page, service, signIn }) => {
  await signIn(USER_WITHOUT_REQUESTS);
  await openPriceList(page);
  await choosePlan(page, 'premium', 'short');
  const code = page.getByPlaceholder('Promo');
  await code.fill('TAVRIN10');
  // Only the first response is lost. The second click on the button for the same code gets its
  // response.
  await service.rule({ path: '/api/payment/subscription/promocode', cut: 0, times: 1 });
  await page.getByRole('button', { name: 'Apply' }).click();
  // The first init request comes from choosing the plan, and the second follows the lost response.
  // The page shows no sign of this that the test could wait for, so it polls the recorded
  // requests.
  await expect.poll(() => service.requests('/api/payment/subscription/init')).toHaveLength(2);
  await expect(code).toHaveValue('TAVRIN10');
  await page.getByRole('button', { name: 'Apply' }).click();
  await expect(dialog(page).getByRole('status')).toContainText('10');
});

test('a promo code that the user has only typed is checked before they pay', async ({ page, service, signIn }) => {
  const { token } = await signIn(USER_WITHOUT_REQUESTS);
  await saveCard(service, token);
  const card = await chooseSaved(page);
  const code = page.getByPlaceholder('Promo');
  await code.fill('WRONG');
  // This click must check the typed code first. Since the code is wrong, the user sees a message
  // and nothing is paid.
  await card.click();
  await expect(page.getByText('There is no such promo code.').first()).toBeVisible();
  await code.fill('TAVRIN10');
  // Uses the keyboard, because press() puts the focus on the button first. The check of the focus
  // below depends on this.
  await card.press('Enter');
  // The code takes 10 % off: 5 346 less 534.6 is 4 811.4, which is shown as 4 811.
  await expect(card).toContainText('4 811 ₽');
  // While the promo code was checked, the focused button was disabled. The focus must still be in the dialog, for users
  // with a keyboard.
  await expect(dialog(page).locator(':focus')).toHaveCount(1);
  // The user chooses another period, for which the promo code isn't applied yet. The first click on the card applies
  // the promo code and doesn't pay. The second click pays.
  await page.getByRole('button', { name: 'Back' }).click();
  // The period is 'long' once more, so the same two prices appear again: first 5 346 without the
  // code, then 4 811 with it.
  await page.getByTestId('subscription_button_long').click();
  await expect(card).toContainText('5 346 ₽');
  await card.click();
  await expect(card).toContainText('4 811 ₽');
  // Until now the button was used three times, twice by a click and once with Enter. Each time
  // there was a code to check, so no payment may have been sent.
  expect(await service.requests(COMPLETE)).toHaveLength(0);
  await card.click();
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
});

test('the user cannot change the options of a purchase while the service prepares the payment', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(USER_WITHOUT_REQUESTS);
  await openPriceList(page);
  await page.getByRole('button', { name: '3 months' }).click();
  // Held after the period is chosen and before the plan is clicked, because the click on the plan
  // makes the client send this request.
  const letGo = await holdRequest(page, '/api/payment/subscription/init');
  await page.getByTestId('choose_plan_premium').click();
  await expect(page.getByRole('button', { name: 'as a gift' })).toBeDisabled();
  await expect(page.getByRole('button', { name: '1 year' })).toBeDisabled();
  letGo();
  await expect(dialog(page)).toContainText('2 823 ₽');
  // The first recorded request shows what was really ordered: 'medium' is the period of the button
  // '3 months'. toMatchObject ignores the other fields of the body.
  const [draft] = await service.requests('/api/payment/subscription/init');
  expect(draft?.body).toMatchObject({ purpose: 'SUBSCRIPTION', subscriptionPeriodType: 'medium' });
});

test('the chat stays open if the user closes the empty browser tab for the payment', async ({ page, signIn }) => {
  await signIn(USER_WITHOUT_REQUESTS);
  await openPriceList(page);
  await choosePlan(page, 'premium', 'short');
  // While this request is held, the client has no result to lead the new tab to the bank with. The
  // tab is still empty when the user closes it.
  const letGo = await holdRequest(page, COMPLETE);
  const opened = page.waitForEvent('popup');
  await page.getByTestId('payment_method_new_card').click();
  await (await opened).close();
  letGo();
  await expect(page.getByText('There was an error with the payment').first()).toBeVisible();
  // The page must not go to the bank itself in place of the closed tab.
  await expect(page).toHaveURL(/\/chat$/);
});

test('the chat page shows a gift code until the user has copied it, or has closed it twice', async ({
  page,
  service,
  signIn,
}) => {
  // This user sees the offer to connect Telegram each time the chat page loads.
  const { token } = await signIn({ ...USER_WITHOUT_REQUESTS, telegramId: null });
  await saveCard(service, token);
  await page.goto('/profile');
  await page.getByTestId('bump_subscription').click();
  await page.getByRole('button', { name: 'as a gift' }).click();
  await choosePlan(page, 'premium', 'short');
  await page.getByTestId('payment_method_card_4242').click();
  const code = dialog(page).getByRole('status');
  // A function, because the button is clicked in several dialogs, one after the other.
  const close = () => dialog(page).getByRole('button', { name: 'Close' }).click();
  const offer = dialog(page).filter({ hasText: 'Connect Telegram' });
  // Waits for the code before it is read below. A generated code has 36 letters, digits,
  // underscores or hyphens, so 'ANOTHER' can't match.
  await expect(code).toHaveText(/^[\w-]{36}$/);
  const bought = await code.innerText();

  // Waits until the dialog has the focus, because it doesn't react to the keyboard before.
  await expect(dialog(page).locator(':focus')).toHaveCount(1);
  // This closes the dialog of the purchase and isn't one of the two closings in the test's name.
  // The chat page still shows the code on the next two loads, and it is closed on each of them.
  await page.keyboard.press('Escape');
  await expect(offer).toBeVisible();
  // After the payment for another gift, the payment page leads the user to this address, which has that gift's code.
  await page.goto('/chat?promocode=ANOTHER');
  // The code that was bought first is shown first, and the one from the address has to wait until
  // it is closed.
  await expect(code).toHaveText(bought);
  await close();
  await expect(code).toHaveText('ANOTHER');
  // After copying, closing once is enough: 'ANOTHER' doesn't appear again after the reload.
  await dialog(page).getByRole('button', { name: 'Copy' }).click();
  await close();
  await expect(offer).toBeVisible();

  await page.reload();
  await expect(code).toHaveText(bought);
  await close();
  await expect(offer).toBeVisible();
  await page.reload();
  // On the earlier loads the offer came after the gift codes. Now it comes with no code before it,
  // because the first was closed twice and the second was copied.
  await expect(offer).toBeVisible();
});

test('a gift code that arrives while nobody is signed in is shown after the sign-in', async ({ page, signIn }) => {
  // First, another user is signed in to this browser.
  await signIn();
  await page.goto('/chat');
  await expect(page.getByTestId('chat_input')).toBeVisible();
  // Removes only the token. What the first user's visit has left in the browser's storage stays
  // there.
  await page.context().clearCookies({ name: 'token' });
  await page.goto('/chat?promocode=GIFT-1');
  // The address now ends with 'sign-up' and has lost the code. The client must have kept the code
  // elsewhere, because the later visit to the chat page doesn't pass it either.
  await expect(page).toHaveURL(/sign-up$/);
  await signIn();
  await page.goto('/chat');
  await expect(dialog(page).getByRole('status')).toHaveText('GIFT-1');
});

test('the user has to type the email address for receipts only once', async ({ page, signIn }) => {
  await signIn({ ...USER_WITHOUT_REQUESTS, email: null });
  await openPriceList(page);
  await choosePlan(page, 'premium', 'short');
  await page.getByPlaceholder('Email').fill('me@example.org');
  // Without 'exact', Playwright would also accept a button whose name only contains this word.
  await page.getByRole('button', { name: 'Continue', exact: true }).click();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'Back' }).click();
  // Another plan is a new purchase, so this checks that the typed address isn't tied to the first
  // one.
  await choosePlan(page, 'zezir', 'short');
  await expect(page.getByPlaceholder('Email')).toHaveValue('me@example.org');
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

  test('the price list still shows the chosen plan when the user goes back to it', async ({ page, signIn }) => {
    await signIn(USER_WITHOUT_REQUESTS);
    await openPriceList(page);
    await page.getByRole('button', { name: 'Pro 🚀' }).click();
    await page.getByTestId('choose_plan_zezir').click();
    await page.getByRole('button', { name: 'Back' }).click();
    // Nothing is clicked between going back and this check, so the list itself has to remember the
    // choice that was made with the button 'Pro 🚀'.
    await expect(page.getByTestId('choose_plan_zezir')).toBeVisible();
  });

  test('the chosen package of requests is in view, and the buttons say what they buy', async ({
    page,
    service,
    signIn,
  }) => {
    const { token } = await signIn(USER_WITHOUT_REQUESTS);
    await saveCard(service, token);
    await page.goto('/profile?tab=requests');
    await page.getByRole('button', { name: 'Purchase requests' }).click();
    const saved = page.getByTestId('payment_method_card_4242');
    await expect(saved).toContainText('2 500 requests for 990 ₽');
    // Finds the label around the checked radio button. The position is relative to the visible
    // part of the page.
    const chosen = await page.locator('label', { has: page.getByRole('radio', { checked: true }) }).boundingBox();
    const button = await saved.boundingBox();
    // The label's lower edge must be above the button's upper edge. If the label starts at 500 and
    // is 60 high, the button has to start below 560.
    expect((chosen?.y ?? 0) + (chosen?.height ?? 0)).toBeLessThan(button?.y ?? 0);

    // Has no 'times', so the rule isn't limited to one response. The page has to learn the result
    // in another way.
    await service.rule({ path: BUY_REQUESTS, cut: 0 });
    const letGo = await holdRequest(page, BUY_REQUESTS);
    await saved.click();
    await expect(page.getByRole('radio').first()).toBeDisabled();
    letGo();
    await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
    // 2 750 is the package of 2 500 and 250 requests from before. If the package had been bought
    // twice, the number would be 5 250.
    await expect(page.getByRole('definition').filter({ hasText: '2 750' })).toBeVisible();
  });
});

test('a user who leaves a business account sees their own requests, and no offers', async ({
  page,
  service,
  signIn,
}) => {
  const owner = await service.createUser({ subscription: { type: 'business' } });
  const member = await signIn({ subscription: undefined });
  // Runs before the page's own scripts on each load. Without it, the introduction could open a
  // dialog and spoil the last check.
  await page.addInitScript(() => localStorage.setItem('is_show_onboarding', 'false'));
  // The owner adds the member with the owner's token, directly at the service. This has to happen
  // before the page loads, so that it shows the member's business tab.
  await fetch(`${service.address}/api/user/connect-user`, {
    method: 'POST',
    headers: { cookie: `token=${owner.token}`, 'content-type': 'application/json' },
    body: JSON.stringify({ identifier: member.email, isInternational: false }),
  });
  await page.goto('/profile?tab=business');
  await page.getByRole('button', { name: 'Get out of control' }).click();
  await dialog(page).getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByTestId('profile_requests_left')).toHaveText('450');
  // Waits until the page has loaded. Before that, a count of 0 dialogs would prove nothing.
  await page.getByTestId('bump_subscription').waitFor();
  await expect(dialog(page)).toHaveCount(0);
});

test('another browser tab with the same payment learns its result, and can only pay after a refusal', async ({
  page,
  context,
  service,
  signIn,
}) => {
  const { token } = await signIn(USER_WITHOUT_REQUESTS);
  await saveCard(service, token);
  const other = await context.newPage();
  const card = await chooseSaved(page);
  const otherCard = await chooseSaved(other);

  // Refuses only the first payment. The second one, from the other tab, is handled as usual.
  await service.rule({ path: COMPLETE, status: 402, body: { message: 'The card is blocked' }, times: 1 });
  await card.click();
  await expect(page.getByText('The card is blocked').first()).toBeVisible();
  await expect(otherCard).toBeEnabled();

  const letGo = await holdRequest(other, COMPLETE);
  // The returned button isn't needed, because 'card' is a locator and finds the new button as
  // well. This tab has to show the purchase again before the other tab pays.
  await chooseSaved(page);
  await otherCard.click();
  await expect(card).toBeDisabled();
  letGo();
  // This is the tab that did not pay. It has to learn the result from elsewhere.
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  await expect(dialog(page)).toHaveCount(0);
  await page.getByTestId('bump_subscription').click();
  await expect(page.getByTestId('choose_plan_premium')).toHaveAttribute('aria-disabled', 'true');
});

test('a user who has paid in another browser tab and comes back to the same purchase sees that it is paid', async ({
  page,
  context,
  signIn,
}) => {
  await signIn(USER_WITHOUT_REQUESTS);
  const other = await context.newPage();
  for (const window of [page, other]) {
    await openPriceList(window);
    await choosePlan(window, 'premium', 'long');
  }
  const opened = other.waitForEvent('popup');
  await other.getByTestId('payment_method_new_card').click();
  const bank = await opened;
  await bank.getByRole('button', { name: /^Pay/ }).click();
  // The bank leads the user back only after the payment, so the result exists before the first tab
  // asks for it.
  await bank.waitForURL(/profile/);
  // The test sends the event itself, so it doesn't depend on whether the browser gives the tab the
  // focus. Inside evaluate(), 'window' is the browser's object.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  await expect(dialog(page)).toHaveCount(0);
});

/** Buys a plan on another device. The page doesn't learn about it. */
async function buyOnOtherDevice(page: Page, token: string, order: object) {
  // Sends requests past the page's scripts, so the page notices nothing.
  const onPhone = (path: string, data: object) =>
    page.request.post(`/api/payment/subscription/${path}`, { data, headers: { cookie: `token=${token}` } });
  const { paymentDraftId } = await (await onPhone('init', order)).json();
  // 'card_4242' is the card that saveCard has saved, so saveCard must run first. A failed purchase
  // is reported here and not as a puzzling error later in the test.
  expect((await onPhone('complete', { paymentDraftId, payload: 'card_4242' })).ok()).toBe(true);
}

/** Buys a plan on the user's phone, and waits until the page on the laptop has loaded the user's new data. */
async function buyOnPhone(page: Page, token: string, order: object) {
  await buyOnOtherDevice(page, token, order);
  // Starts to wait after the purchase and before the event, so that the response includes the new
  // plan and can't be missed.
  const isTold = page.waitForResponse('**/api/user');
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await isTold;
}

for (const { place, account } of [
  { place: 'the plan was still for sale', account: {} },
  { place: 'they were asked for an e-mail address', account: { email: null } },
]) {
  test(`a user who has bought the plan on a phone sees that on the laptop, where ${place}`, async ({
    page,
    service,
    signIn,
  }) => {
    const { token } = await signIn({ ...USER_WITHOUT_REQUESTS, ...account });
    await saveCard(service, token);
    await openPriceList(page);
    await choosePlan(page, 'premium', 'short');
    const address = page.getByPlaceholder('Email');
    // The page shows either the field for the address or the button for paying, depending on the
    // account. isVisible() below doesn't wait, so one of them has to be there first.
    await expect(address.or(page.getByTestId('payment_method_card_4242'))).toBeEnabled();
    const isAsked = await address.isVisible();
    // Takes the order that the page itself has prepared, so that the phone buys exactly the same
    // plan.
    const [asked] = await service.requests('/api/payment/subscription/init');
    await buyOnPhone(page, token, { ...asked?.body });
    // With a known address, the page finds out by itself that the plan is paid. Otherwise the user
    // first sends the address and must then see the same result.
    if (isAsked) {
      await address.fill('me@example.org');
      await address.press('Enter');
    }
    await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
    await expect(dialog(page)).toHaveCount(0);
  });
}

for (const subscriptionType of ['premium', 'business']) {
  test(`a page that does not know yet that the user has bought the ${subscriptionType} plan on a phone does not sell it again`, async ({
    page,
    service,
    signIn,
  }) => {
    const { token } = await signIn(USER_WITHOUT_REQUESTS);
    await saveCard(service, token);
    const card = await chooseSaved(page);
    const [asked] = await service.requests('/api/payment/subscription/init');
    // The type comes last and replaces the one in the copied order. For 'business', the phone
    // therefore buys another plan than the one that the page offers. The page gets no 'focus'
    // event, so it keeps its old data until the click.
    await buyOnOtherDevice(page, token, { ...asked?.body, subscriptionType });
    // The service is restarting, so the client has to request the user's data twice.
    await service.rule({ path: '/api/user', exact: true, status: 503, body: {}, times: 1 });
    await card.click();
    await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
    // Checks only that the button for paying is gone, and not that all dialogs are closed. The owner of a business plan
    // now sees a dialog for adding members.
    await expect(card).toHaveCount(0);
    // The one request is the phone's. The click on the laptop has sent none.
    expect(await service.requests(COMPLETE)).toHaveLength(1);
  });
}

/**
 * For tests in which the phone buys before the page has prepared an order that could be copied.
 * The plan and the period are those that these tests then choose on the page.
 */
const PRO_ORDER = {
  email: 'ann@tavrin.example',
  subscriptionType: 'zezir',
  subscriptionPeriodType: 'short',
  purchaseType: 'NEW',
  paymentType: 'TINKOFF_BANK_CARD',
  purpose: 'SUBSCRIPTION',
};

test('a plan that was bought on a phone is not sold again to a user who then opens the price list on a laptop', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn(USER_WITHOUT_REQUESTS);
  await saveCard(service, token);
  await page.goto('/chat');
  const upgrade = page.getByTestId('bump_subscription');
  // The page must have loaded before the purchase, so that it starts with the old data.
  await upgrade.waitFor();
  await buyOnOtherDevice(page, token, PRO_ORDER);
  const isTold = page.waitForResponse('**/api/user');
  await upgrade.click();
  // The plan is chosen only after the opened price list has received the new data.
  await isTold;
  await choosePlan(page, 'zezir', 'short');
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  await expect(dialog(page)).toHaveCount(0);
});

test('a plan that was bought on a phone is not sold again to a user who is still choosing its period', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn(USER_WITHOUT_REQUESTS);
  await saveCard(service, token);
  await openPriceList(page);
  await page.getByTestId('choose_plan_zezir').click();
  const period = page.getByTestId('subscription_button_short');
  // Makes sure that the user is at the choice of the period when the phone buys the plan.
  await expect(period).toBeEnabled();
  await buyOnPhone(page, token, PRO_ORDER);
  await period.click();
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  await expect(dialog(page)).toHaveCount(0);

  // The user has seen that the plan is paid, and can still buy the same plan again.
  await page.getByTestId('bump_subscription').click();
  await choosePlan(page, 'zezir', 'short');
  await expect(page.getByTestId('payment_method_card_4242')).toBeEnabled();
});

test('a user who keeps clicking during a payment cannot go back, and buys nothing more', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn(USER_WITHOUT_REQUESTS);
  await saveCard(service, token);
  const card = await chooseSaved(page);
  const letGo = await holdRequest(page, COMPLETE);
  await card.click();
  await expect(page.getByRole('button', { name: 'Back' })).toBeDisabled();
  // Measures the button while it is still there. The clicks below go to this point and so hit
  // whatever takes the button's place.
  const { x, y, width, height } = (await card.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  letGo();
  // The mouse doesn't wait for an enabled button, as a locator's click would. The loop ends when
  // the dialog closes, so the request must be let go before it.
  while (await dialog(page).isVisible()) await page.mouse.click(x + width / 2, y + height / 2);
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  expect(await service.requests(COMPLETE)).toHaveLength(1);
});

test('if the page reloads during the payment of a gift, it says at once that the result is unknown', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn(USER_WITHOUT_REQUESTS);
  await saveCard(service, token);
  await openPriceList(page);
  await page.getByRole('button', { name: 'as a gift' }).click();
  await choosePlan(page, 'premium', 'short');
  await withholdResponse(page, COMPLETE);
  const sent = page.waitForRequest(`**${COMPLETE}`);
  await page.getByTestId('payment_method_card_4242').click();
  await sent;
  await page.reload();
  // Nothing was clicked since the reload, so the page shows this message by itself.
  await expect(page.getByText("Couldn't verify the payment").first()).toBeVisible();

  // The page reloads once more. A click while the dialog is still loading must not dismiss the message about the
  // payment.
  const letGo = await holdRequest(page, '/assets/SubscriptionModal*.js');
  const isAsked = page.waitForRequest('**/assets/SubscriptionModal*.js');
  await page.reload();
  // The dialog's code has been requested but is still held back, so the next click surely comes
  // while the dialog is loading.
  await isAsked;
  await page.getByTestId('chat_input').click();
  letGo();
  await expect(dialog(page)).toContainText("Couldn't verify the payment");
});
