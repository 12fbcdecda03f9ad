// Tests several users in one browser: no user finds another user's data, and nothing is sent from the wrong account.
import type { Page } from '@playwright/test';
import { expect, type Service, test } from './fixtures';

// Slow, because each test signs in several times.
test.slow();

const WORDS = 'A letter to my doctor';

/** Marks the page, so that the test can later tell whether it has been reloaded. */
const mark = (page: Page) => page.evaluate(() => void Reflect.set(window, 'isMarked', true));
/**
 * A reload creates a new `window` without the property, so the answer is then false.
 */
const isMarked = (page: Page) => page.evaluate(() => Reflect.get(window, 'isMarked') === true);

const composer = (page: Page) => page.getByTestId('chat_input');

/** Lets the service end the session. The client then opens the sign-up page without a reload. */
async function endSession(page: Page, service: Service) {
  // The mark and the check of it below make sure that the page's memory survives, which is where
  // traces of the earlier user can remain.
  await mark(page);
  // Has no `times`, so requests to this path fail until `endRules` below. Without that call, the
  // next sign-in would meet the 401 too.
  await service.rule({ path: '/api/user', exact: true, status: 401 });
  await page.getByRole('button', { name: 'menu' }).hover();
  await page.getByTestId('burger_menu_header_item_gallery').click();
  await expect(page).toHaveURL(/\/auth\/sign-up$/);
  expect(await isMarked(page)).toBe(true);
  await service.endRules();
}

/**
 * Expects the sign-up page, where `endSession` leaves the browser, because it first follows the
 * link to the sign-in form.
 */
async function signInAs(page: Page, { email, password }: { email: string; password: string }) {
  await page.getByTestId('sign_in_form_link_sign_in').click();
  await page.getByTestId('sign_in_form_email').fill(email);
  await page.getByTestId('sign_in_form_password').fill(password);
  await page.getByTestId('sign_in_form_submit').click();
  await expect(page).toHaveURL(/\/chat/);
  // If a visitor has written a text for a picture, the studio opens.
  await expect(composer(page).or(page.getByTestId('studio_prompt'))).toBeVisible();
}

/**
 * Joins everything in both storages into one string, in which `default_width` with the value 700
 * reads "default_width":"700". A test can so search keys and values at once.
 */
const entries = (page: Page) => page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]));

test('after a session has ended, the same user finds their draft, and another user finds nothing of it', async ({
  page,
  service,
  signIn,
}) => {
  const ann = await signIn({ firstnameWeb: 'Ann' });
  const bob = await service.createUser({ firstnameWeb: 'Bob' });
  await page.goto('/chat');
  await composer(page).fill(WORDS);
  await page.evaluate(() => {
    // Four of the entries contain "Ann" and must be gone when Bob signs in. The width of 700 says
    // nothing about a person and must stay.
    localStorage.setItem('realtime_instructions', '"Call me Ann"');
    localStorage.setItem('unfinished_film_1', '{"prompt":"Ann dances"}');
    localStorage.setItem('free-chat-messages', '[{"text":"Ann asks"}]');
    localStorage.setItem('default_width', '700');
    sessionStorage.setItem('pending_video_gen_prompt', 'Ann sings');
  });

  await endSession(page, service);
  // Leaves an address in the sign-up form, which must be empty when the form appears again.
  await page.getByTestId('sign_up_form_email').fill('Ann@tavrin.example');
  await page.getByTestId('sign_up_form_submit').click();
  await page.getByRole('button', { name: 'Back' }).click();
  await signInAs(page, ann);
  await expect(composer(page)).toHaveValue(WORDS);
  expect(await isMarked(page)).toBe(true);
  expect(await entries(page)).toContain('Call me Ann');

  await endSession(page, service);
  await expect(page.getByTestId('sign_up_form_email')).toHaveValue('');
  // Stored while nobody is signed in, after Ann's session. It counts as hers: Bob must not see it,
  // but it appears again when she returns.
  await page.evaluate(() => localStorage.setItem('preference:GIFT_PROMOCODE', 'PAID-FOR'));
  await signInAs(page, bob);
  // Waits for Bob's page before the checks that something is absent, which a page that is still
  // loading would pass.
  await expect(page.getByText('Hello, Bob')).toBeVisible();
  await expect(composer(page)).toHaveValue('');
  await expect(page.getByText('PAID-FOR')).toHaveCount(0);
  expect(await isMarked(page)).toBe(false);
  expect(await entries(page)).not.toMatch(/Ann/);
  expect(await entries(page)).toContain('"default_width":"700"');

  await endSession(page, service);
  await signInAs(page, ann);
  await expect(page.getByText('PAID-FOR')).toBeVisible();
});

/** Replaces the session's cookie, as a sign-in in another browser tab does. */
const changeSession = (page: Page, service: Service, token: string) =>
  page.context().addCookies([{ name: 'token', value: token, url: service.address }]);

const signInAgain = async (service: Service, { email, password }: { email: string; password: string }) => {
  // Runs outside the browser, so the page's cookie stays as it is until `changeSession` puts the
  // new token there.
  const answer = await fetch(`${service.address}/api/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email, password }),
  });
  return ((await answer.json()) as { token: string }).token;
};

test('no question is sent in the name of another user who has signed in in another browser tab', async ({
  page,
  service,
  signIn,
}) => {
  const ann = await signIn({ firstnameWeb: 'Ann' });
  const bob = await service.createUser({ firstnameWeb: 'Bob' });
  await page.goto('/chat');
  await composer(page).fill(WORDS);
  await mark(page);

  // If the same user has signed in again in another browser tab, the page still sends the question.
  await changeSession(page, service, await signInAgain(service, ann));
  await composer(page).press('Enter');
  await expect(page.getByRole('article')).toHaveCount(2);
  expect(await isMarked(page)).toBe(true);

  await composer(page).fill(WORDS);
  // Forgets the question that Ann has rightly sent above. It has the same words, so it would
  // otherwise be found at the end.
  await service.control('DELETE', '/requests');
  // Delays the check of the user, so that a question sent without waiting for it would reach the
  // service before the page reloads.
  await service.rule({ path: '/api/user', exact: true, delayMs: 300 });
  await changeSession(page, service, bob.token);
  await composer(page).press('Enter');
  await expect(page.getByText('Hello, Bob')).toBeVisible();
  await expect(composer(page)).toHaveValue('');
  expect(await isMarked(page)).toBe(false);
  const sent = await service.requests('/api/message');
  // `JSON.stringify` gives undefined for a request without a body, hence the `?.`.
  expect(sent.filter(({ body }) => JSON.stringify(body)?.includes(WORDS))).toEqual([]);
});

test('an open browser tab reloads once after another user has signed in in a second one', async ({
  page,
  context,
  service,
  signIn,
}) => {
  await signIn({ firstnameWeb: 'Ann' });
  const bob = await service.createUser({ firstnameWeb: 'Bob' });
  await page.goto('/chat');
  await expect(page.getByText('Hello, Ann')).toBeVisible();
  // Starts after the first load, so it counts only reloads. Exactly one is right: none would leave
  // Ann's page open, and more could mean that the two tabs reload each other in turn.
  let loads = 0;
  page.on('load', () => {
    loads += 1;
  });
  await changeSession(page, service, bob.token);
  const other = await context.newPage();
  await other.goto('/chat');
  await expect(other.getByText('Hello, Bob')).toBeVisible();
  await expect(page.getByText('Hello, Bob')).toBeVisible();
  await expect(composer(page)).toBeVisible();
  expect(loads).toBe(1);
});

test('a page that cannot check who is signed in leaves no draft to another user', async ({
  page,
  context,
  service,
  signIn,
}) => {
  await signIn({ firstnameWeb: 'Ann' });
  const bob = await service.createUser({ firstnameWeb: 'Bob' });
  await page.goto('/chat');
  await expect(page.getByText('Hello, Ann')).toBeVisible();
  // Applies to this page only. The second tab shares the cookies and `localStorage`, but still
  // reaches the service.
  await page.route('**/api/**', (route) => route.abort());
  await changeSession(page, service, bob.token);
  const other = await context.newPage();
  await other.goto('/chat');
  await expect(other.getByText('Hello, Bob')).toBeVisible();

  await composer(page).fill(WORDS);
  // By default Playwright closes a page without its `beforeunload` handlers. They run here, as
  // when a user closes the tab, and so the page gets its chance to store the draft.
  await page.close({ runBeforeUnload: true });
  await other.reload();
  await expect(composer(other)).toBeVisible();
  expect(await entries(other)).not.toContain(WORDS);
  await expect(composer(other)).toHaveValue('');
});

test('a text from the free chat is kept after the sign-in, but not the models and the quantity of an earlier user', async ({
  page,
  service,
  signIn,
}) => {
  await signIn({ firstnameWeb: 'Ann' });
  const bob = await service.createUser({ firstnameWeb: 'Bob' });
  await page.goto('/chat?chat_id=-2');
  // Raises the quantity for the earlier user. At the end, a single picture and a single request
  // show that Bob starts with neither this quantity nor the two models.
  await page.getByRole('button', { name: '+1' }).click();
  await page.evaluate(() => {
    // Stores two lists of models, as the model picker does: one for making pictures, and one for editing them.
    for (const [flag, list] of [
      ['is_multi_model', 'models_list'],
      ['is_multi_model_edit', 'edit_models_list'],
    ]) {
      localStorage.setItem(flag as string, 'true');
      localStorage.setItem(list as string, '["FLUX","GPT_IMAGE_1_5"]');
    }
    sessionStorage.setItem('free-chat-words free-video', 'Ann dances');
  });
  await endSession(page, service);

  await page.goto('/free-chat?mode=video');
  await expect(composer(page)).toHaveValue('');
  await page.goto('/free-chat?mode=image');
  await composer(page).fill('A red fox');
  await page.goto('/auth/sign-up');
  await signInAs(page, bob);
  await expect(page.getByTestId('studio_prompt')).toHaveValue('A red fox');
  await page.getByTestId('studio_prompt').press('Enter');
  await expect(page.getByTestId('media_grid').getByRole('img', { name: 'A red fox' })).toHaveCount(1);
  expect(await service.requests('/api/image/generate')).toHaveLength(1);
  // The pattern also covers `edit_models_list`, which contains `models_list`.
  expect(await entries(page)).not.toMatch(/Ann|models_list/);
});
