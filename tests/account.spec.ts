/*
 * Drives the profile page, the chat and the onboarding questions in a real browser, against a test
 * service whose responses a test can replace, delay or cut off. Typically a test signs a user in,
 * sets a rule or holds a request just before the action that it should hit, and then compares what
 * the page shows with the requests that the service has recorded. Rules with `times` run out, so
 * that later requests get the normal response again.
 */
import { expect, holdRequest, test } from './fixtures';

/**
 * The 1500 is also the highest limit for a member in the first test, where a typed 2000 becomes
 * 1500.
 */
const OWNER = { subscription: { type: 'business', leftAnswersCount: 1500 } };
const NOBODY = { subscription: undefined };

test('a business owner can invite, limit and remove members, and looking at a limit changes nothing', async ({
  page,
  service,
  signIn,
}) => {
  const { email, user } = await service.createUser(NOBODY);
  await signIn(OWNER);
  // The first request fails because the service is restarting.
  await service.rule({ path: '/api/user/business/', status: 503, body: {}, times: 1 });
  await page.goto('/profile?tab=business');
  await page.getByRole('button', { name: 'Add an account' }).click();
  const dialog = page.getByRole('dialog');
  const field = dialog.getByRole('textbox');
  await expect(field).toBeFocused();
  await field.fill('adal');
  await expect(dialog.getByTestId('input_form_error_message')).toHaveText('Invalid email or Telegram username');
  await field.fill(email);
  await dialog.getByRole('button', { name: 'Send invitation' }).click();
  await expect(dialog).toHaveCount(0);

  const limit = page.getByRole('textbox', { name: `Limit: ${email}` });
  // Focus and blur without typing must send nothing. The check of the recorded requests below
  // proves it, because it would find a third entry.
  await limit.focus();
  await limit.blur();
  await limit.fill('2000');
  await expect(limit).toHaveValue('1500');
  await service.rule({ path: '/api/user/business-limit', cut: 0, times: 1 });
  await limit.press('Enter');
  await expect(page.getByText('Data saved successfully').first()).toBeVisible();
  const sent = await service.requests('/api/user/business-limit');
  const saved = { userId: user.id, limitAnswersCount: 1500 };
  // The client has sent the request twice, because the first response was lost.
  expect(sent.map(({ body }) => body)).toEqual([saved, saved]);

  await limit.fill('20');
  await limit.press('Enter');
  // By default `toHaveText` compares `textContent`, which includes text that CSS hides.
  // `useInnerText` compares only the rendered text, so the cell must show 20 and nothing else.
  await expect(page.getByRole('row').filter({ hasText: email }).getByRole('cell').nth(3)).toHaveText('20', {
    useInnerText: true,
  });

  // The click selects the old number, so that the new one replaces it.
  await limit.click();
  // Unlike `fill`, typing keeps what is in the field unless it is selected. With the caret behind
  // the old number, 20 would grow to 20700 instead of becoming 700.
  await page.keyboard.type('700');
  await expect(limit).toHaveValue('700');

  await service.rule({ path: '/api/user/business-limit', status: 409, body: { message: 'Not now' }, times: 1 });
  // An empty limit is sent when the field loses focus. The service refuses it, and the field must
  // stay empty instead of jumping back to the old number.
  await limit.fill('');
  await limit.blur();
  await expect(page.getByText('Not now')).toBeVisible();
  await expect(limit).toHaveValue('');

  await page.getByRole('button', { name: `Unlink: ${email}` }).click();
  await dialog.getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByText('No connected accounts')).toBeVisible();
});

test('a late response to one invitation leaves the form for the next one unchanged', async ({ page, signIn }) => {
  await signIn(OWNER);
  await page.goto('/profile?tab=business');
  const add = page.getByRole('button', { name: 'Add an account' });
  const field = page.getByRole('dialog').getByRole('textbox');
  // Must be set up before the form is sent. The request then waits until `letGo` is called, while
  // the user closes the form and opens it again.
  const letGo = await holdRequest(page, '/api/user/connect-user');
  await add.click();
  await field.fill('ann@tavrin.example');
  await field.press('Enter');
  await page.keyboard.press('Escape');
  await expect(field).toHaveCount(0);

  await add.click();
  await field.fill('bob@tav');
  letGo();
  await expect(page.getByText('ann@tavrin.example has been sent').first()).toBeVisible();
  // The message above shows that the late response has been handled. A handler that clears or
  // closes the form would have changed the field by now.
  await expect(field).toHaveValue('bob@tav');
  await expect(field).toBeFocused();
});

test('a member of a business account sees who pays, and can leave the account', async ({ page, service, signIn }) => {
  const telegramUsername = 'mila_tests';
  const { token } = await service.createUser({ ...NOBODY, telegramUsername });
  // The address contains an HTML tag, and the page must show it letter for letter as text, not
  // turn it into an image.
  await signIn({ ...OWNER, email: '<img src=x onerror=alert(1)>@tavrin.example' });
  // `page.request` shares its cookies with the page, so this invitation is sent as the owner. It
  // has to precede the next line, which replaces the owner's cookie with the member's.
  await page.request.post('/api/user/connect-user', { data: { identifier: telegramUsername } });
  await page.context().addCookies([{ name: 'token', value: token, url: service.address }]);

  await page.goto('/profile?tab=business');
  await expect(page.getByText('managed by <img src=x onerror=alert(1)>@tavrin.example')).toBeVisible();
  await page.getByRole('button', { name: 'Get out of control' }).click();
  // The service carries out the request, but the response is lost.
  await service.rule({ path: '/api/user/leave-user', cut: 0, times: 1 });
  await page.getByRole('dialog').getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByText('Data saved successfully').first()).toBeVisible();
  await expect(page.getByText('managed by')).toBeHidden();
});

test('a member without requests left is told to ask the owner, and sees no offer to buy', async ({
  page,
  service,
  signIn,
}) => {
  const owner = await service.createUser(OWNER);
  const { email, user } = await signIn({ ...NOBODY, telegramId: '100' });
  // Calls the service from the test process with the owner's token, so that the browser stays
  // signed in as the member.
  const asOwner = (path: string, body: object) =>
    fetch(`${service.address}/api/user/${path}`, {
      method: 'POST',
      headers: { cookie: `token=${owner.token}`, 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
  await asOwner('connect-user', { identifier: email });
  await asOwner('business-limit', { userId: user.id, limitAnswersCount: 0 });

  await page.goto('/chat');
  await page.getByTestId('chat_input').fill('How do tides work?');
  await page.keyboard.press('Enter');
  const failure = page.getByTestId('chat_error');
  await expect(failure).toContainText('Ask for more');
  await expect(page.getByTestId('bump_subscription')).toHaveCount(0);

  await asOwner('business-limit', { userId: user.id, limitAnswersCount: 5 });
  // The limit was raised outside the page. This event imitates the user's return to the tab, which
  // gives the page an occasion to look again. It bubbles, so that listeners on `window` hear it
  // too.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange', { bubbles: true })));
  await failure.getByTestId('error_repeat').click();
  await expect(page.getByRole('article')).toHaveCount(2);
});

test('the history shows the last of two periods that the user chooses quickly, and undoes a refused choice', async ({
  page,
  service,
  signIn,
}) => {
  const entry = { createdAt: '2026-12-24T10:00:00Z', type: 'realtime', source: 'EXTRA_REQUESTS' };
  // Builds a response with a single entry. The test tells the responses apart by `count`: 7 for
  // the first load, 1 and 30 for the two periods, 31 for the next page.
  const pageOf = (count: number, hasMore = false) => ({ data: [{ ...entry, count }], hasMore });
  await signIn();
  await service.rule({ method: 'GET', path: '/api/user/requests-count', body: pageOf(7) });
  await page.goto('/profile?tab=history');
  const counts = page.getByRole('row').getByRole('cell').nth(3);
  await expect(counts).toHaveText('7');
  await expect(page.getByRole('cell', { name: 'Voice assistant' })).toBeVisible();

  const choose = async (period: string) => {
    await page.getByRole('button', { name: /^(The last|Last) / }).click();
    await page.getByRole('menuitemradio', { name: period }).click();
  };
  const post = { method: 'POST', path: '/api/user/requests-count', times: 1 };
  // The service applies the newest rule first.
  await service.rule({ ...post, body: pageOf(30, true) });
  // So the first choice gets this rule and waits 1.5 seconds for the count 1, while the second
  // choice gets 30 at once.
  await service.rule({ ...post, body: pageOf(1), delayMs: 1500 });
  // Starts to listen before the click, since the response could otherwise be missed. A GET request
  // has no body, so `postDataJSON()` gives null, and `?.` lets it pass as no match.
  const lateAnswer = page.waitForResponse((response) => response.request().postDataJSON()?.period === 1);
  await choose('Last 24 hours');
  await choose('The last 30 days');
  await expect(counts).toHaveText('30');
  await lateAnswer;
  // The first check passes before the late response arrives. Only this repetition shows that the
  // count 1 doesn't overwrite 30.
  await expect(counts).toHaveText('30');

  await service.rule({ ...post, status: 500, body: { message: 'Busy' } });
  await choose('Last 90 days');
  await expect(page.getByText('Busy')).toBeVisible();
  await expect(page.getByRole('button', { name: 'The last 30 days' })).toBeVisible();

  await service.rule({ ...post, body: pageOf(31) });
  await page.getByRole('button', { name: 'Load more' }).click();
  await expect(page.getByRole('row')).toHaveCount(3);
  const bodies = (await service.requests('/api/user/requests-count')).map(({ body }) => body);
  // Skips the GET request of the first load. The last body belongs to "Load more": it asks for 30
  // days, not the refused 90, and its offset 1 is the number of entries already shown.
  expect(bodies.slice(1)).toEqual([
    { period: 1, limit: 200 },
    { period: 30, limit: 200 },
    { period: 90, limit: 200 },
    { period: 30, offset: 1 },
  ]);
});

test('the referral link can be copied, and is requested again if it failed to load', async ({
  page,
  context,
  service,
  signIn,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const { user } = await signIn();
  await service.rule({ path: '/api/user/referrer', status: 500, body: {}, times: 2 });
  await page.goto('/profile?tab=referral');
  const copy = page.getByRole('button', { name: 'Copy' });
  await page.getByRole('main').getByRole('button', { name: 'Reload' }).click();
  // Waits until both failures are used up, one by the first load and one by "Reload". Otherwise
  // the return to the tab could still meet the second one.
  await expect.poll(async () => (await service.requests('/api/user/referrer')).length).toBe(2);
  await page.getByTestId('profile_tab_history').click();
  await page.getByTestId('profile_tab_referral').click();
  const readCopy = () => page.evaluate(() => navigator.clipboard.readText());
  await copy.click();
  await expect.poll(readCopy).toContain(`utm_source=ref_${user.id}`);

  // Imitates a frame in a page of another site, where the browser forbids our page to use the clipboard.
  await page.evaluate(async () => {
    // Empties the clipboard, so that the link from the first copy can't satisfy the check below.
    // This must happen before the next line replaces `writeText`.
    await navigator.clipboard.writeText('');
    navigator.clipboard.writeText = () => Promise.reject(new DOMException('Not allowed', 'NotAllowedError'));
  });
  await copy.click();
  await expect.poll(readCopy).toContain(`utm_source=ref_${user.id}`);
});

test('a user can connect a drive on the page of its provider, and disconnect it', async ({ page }) => {
  // Only the demo account can connect online storage such as Google Drive.
  await page.request.post('/api/login', { data: { email: 'demo@tavrin.example', password: 'tavrin-demo' } });
  await page.goto('/profile');
  await page.getByRole('button', { name: 'Connect: Google Drive' }).click();
  await page.getByRole('button', { name: 'Allow' }).click();
  await expect(page).toHaveURL(/\/profile$/);
  await expect(page.getByText('Google Drive has been successfully connected!').first()).toBeVisible();
  await expect(page.getByRole('switch', { name: 'Chosen files' })).toBeChecked();
  await expect(page.getByRole('switch', { name: 'All files' })).not.toBeChecked();
  await page.getByRole('button', { name: 'Disable all' }).click();
  await expect(page.getByText('Connected as')).toBeHidden();
});

test('the text of a new user is saved if they close the onboarding questions', async ({ page, service, signIn }) => {
  await signIn({ id: 20_003 });
  await page.goto('/chat');
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('button', { name: "Let's go" }).click();
  await dialog.getByRole('checkbox', { name: 'Work' }).click();
  await dialog.getByRole('button', { name: 'Next' }).click();
  for (const name of ['just starting', 'Short', 'Friendly']) await dialog.getByRole('button', { name }).click();
  await dialog.getByRole('textbox').fill('I repair bicycles');
  await page.keyboard.press('Escape');
  await expect(dialog).toHaveCount(0);
  await expect
    .poll(async () => (await service.requests('/api/onboarding')).at(-1)?.body)
    .toEqual({ onboardingAboutUser: 'I repair bicycles' });
});

test('a new user sees the onboarding questions once, and no text is lost when saving fails', async ({
  page,
  service,
  signIn,
}) => {
  // Only users with an odd id see the onboarding questions.
  await signIn({ id: 20_001 });
  await page.goto('/chat');
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('button', { name: "Let's go" }).click();
  await expect(dialog.getByRole('button', { name: 'Next' })).toBeDisabled();
  await dialog.getByRole('checkbox', { name: 'Study' }).click();
  await dialog.getByRole('checkbox', { name: 'Work' }).click();
  await dialog.getByRole('button', { name: 'Next' }).click();
  await dialog.getByRole('button', { name: 'just starting' }).click();
  await dialog.getByRole('button', { name: 'Short' }).click();
  await dialog.getByRole('button', { name: 'Friendly' }).click();

  await dialog.getByRole('textbox').fill('I teach physics');
  // Waits until the earlier answers are saved, so that the service refuses only the answer "I teach physics".
  await expect.poll(() => service.requests('/api/user/update')).toHaveLength(4);
  await service.rule({ path: '/api/user/update', status: 500, body: { message: 'Busy' }, times: 1 });
  await dialog.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByText('Busy').first()).toBeVisible();
  await expect(dialog.getByRole('textbox')).toHaveValue('I teach physics');
  await dialog.getByRole('button', { name: 'Next' }).click();
  await dialog.getByRole('button', { name: 'Done' }).click();

  // Demands exactly four items in this order. The answer "Short" reads "briefly" here, and "just
  // starting" has no item of its own.
  await expect(dialog.getByRole('listitem')).toHaveText([/study, work/, /friendly/, /briefly/, /I teach physics/]);
  await dialog.getByRole('button', { name: 'Start chatting' }).click();
  await expect(dialog).toHaveCount(0);

  await page.reload();
  await expect(page.getByRole('button', { name: 'menu' })).toBeVisible();
  // Counts the requests from before and after the reload, so a questionnaire that starts again and
  // reports it would push the number above seven.
  expect(await service.requests('/api/onboarding')).toHaveLength(7);
});
