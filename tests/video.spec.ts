/*
 * Drives the film tab of the chat in a browser and checks that one wish leads to one order,
 * whatever goes wrong in between. A test typically sends a prompt with `describe` and then
 * compares two views: what the page shows, through the locators, and what the service has
 * received, through `orders`. Rules on the service and held or withheld requests create the
 * failures, and reloads show what the page has kept. Films take time, so tests that install the
 * page's clock use `runUntilShown` to skip the waiting.
 */
import type { Locator, Page } from '@playwright/test';
import { countStoredFiles, expect, holdRequest, PHOTO, type Service, test, withholdResponse } from './fixtures';

/**
 * Tests append further parameters with `&`, so this address must keep its question mark.
 */
const TAB = '/chat?chat_id=-5';
const MINUTE_MS = 60_000;

const field = (page: Page) => page.getByTestId('chat_input');
const conversation = (page: Page) => page.getByRole('region', { name: 'Chat' });
const film = (page: Page) => conversation(page).locator('[data-author=assistant] video');
const ring = (page: Page) => conversation(page).getByRole('progressbar');
/**
 * Compares the path exactly, because the list also holds other requests, such as the DELETE that
 * the deletion test reads from it. A request to `/api/video/regenerate` doesn't count as an order
 * either.
 */
const orders = async (service: Service) =>
  (await service.requests('/api/video')).filter(({ method, path }) => method === 'POST' && path === '/api/video');

/**
 * Returns only once the page has stored one more file. Callers reload or navigate right
 * afterwards, and without the wait the photo could be lost before it is stored.
 */
async function attach(page: Page, name: string) {
  // Must be counted before the upload. Otherwise the new file could already be included, and the
  // poll would wait for growth that doesn't come.
  const before = await countStoredFiles(page);
  await page.getByTestId('attach_file').setInputFiles({ ...PHOTO, name });
  await expect.poll(() => countStoredFiles(page)).toBeGreaterThan(before);
}
const attached = (page: Page, name: string) => page.getByRole('img', { name });
/** Tells whether an order contains a photo from the user's device. Only such orders are sent as forms. */
const hasPhoto = ({ headers }: { headers: Record<string, string> }) =>
  headers['content-type']?.startsWith('multipart/form-data') ?? false;

/**
 * Returns right after the key press, without waiting for a request. Callers have to poll for the
 * order or for a change on the page.
 */
async function describe(page: Page, prompt: string) {
  await field(page).fill(prompt);
  await field(page).press('Enter');
}

/** Advances the page's clock until the element appears, because the page polls for films only now and then. */
const runUntilShown = (page: Page, awaited: Locator, count = 1) =>
  expect(async () => {
    // One attempt advances the page by a minute, and the next follows after 100 ms of real time.
    // If the element appears at the third attempt, the page has gone through three minutes. The
    // clock must be installed before.
    await page.clock.runFor(MINUTE_MS);
    // Reads the count once instead of using an expectation that retries. A retrying one would use
    // up real time while the page's clock hardly moves.
    expect(await awaited.count()).toBe(count);
    expect(await awaited.last().isVisible()).toBe(true);
  }).toPass({ intervals: [100] });

test('the page still waits for a film after a reload, and the user can order another one like it', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.clock.install();
  await page.goto(TAB);
  await describe(page, 'A boat leaves the harbour');
  await expect(ring(page)).toBeVisible();
  // The slash at the end leaves out the order itself, so this waits until the page has asked for
  // the film once. The reload then happens while the film is still awaited.
  await expect.poll(() => service.requests('/api/video/')).toHaveLength(1);

  await page.reload();
  await expect(conversation(page)).toContainText('A boat leaves the harbour');
  // 4 is the highest ready state of a media element: enough data has loaded to play. A video
  // element with a broken address would not get there.
  await expect(film(page)).toHaveJSProperty('readyState', 4);
  await expect(ring(page)).toHaveCount(0);
  expect(await orders(service)).toHaveLength(1);

  await page.getByRole('button', { name: 'Repeat' }).click();
  await expect(ring(page)).toBeVisible();
  // Leaves the film tab while the second film is in progress. The page has to notice its
  // completion from another chat, where the image in the tab's link is the sign to wait for.
  await page.getByRole('link', { name: 'New chat' }).click();
  await expect.poll(() => service.requests('/api/video/regenerate')).toHaveLength(1);
  await runUntilShown(page, page.getByRole('link', { name: /Create a video/ }).getByRole('img'));
  await page.getByRole('link', { name: /Create a video/ }).click();
  await expect(film(page)).toHaveCount(2);
});

test('the page finds a film whose response was lost, and does not order it twice', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(TAB);
  await expect(field(page)).toBeVisible();
  // The order arrives at the service, but its response is cut off, so the page can't tell from it
  // whether a film is being made. Ordering again would make a second film.
  await service.rule({ method: 'POST', path: '/api/video', exact: true, cut: 0 });
  // Fails one poll only. Later polls get the regular answer, so the film can still appear.
  await service.rule({ method: 'GET', path: '/api/video/', status: 503, times: 1 });
  await page.clock.install();
  await describe(page, 'Snow falls on the lake');
  await expect.poll(() => service.requests('/api/video/')).toHaveLength(1);
  await expect(ring(page)).toBeVisible();
  // The page goes on waiting after a single poll has failed.
  await runUntilShown(page, film(page));
  expect(await orders(service)).toHaveLength(1);
});

test('a film is not lost if the page reloads before the service has responded to the order', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(TAB);
  await service.rule({ method: 'POST', path: '/api/video', exact: true, delayMs: 6000 });
  await describe(page, 'A train in the snow');
  // The reload must come after the order has arrived and before the 6 seconds of delay are over.
  // Polling the service's own record hits this gap, while waiting for something on the page might
  // not.
  await expect.poll(() => orders(service)).toHaveLength(1);
  await page.reload();
  await expect(conversation(page)).toContainText('A train in the snow');
  // This test doesn't install the page's clock, so the delay and the polls pass in real time and
  // need a longer limit.
  await expect.poll(() => service.requests('/api/video/'), { timeout: 30_000 }).not.toHaveLength(0);
  // The film may be ready by now or still in progress, and both are right. `first()` is needed
  // because a locator that matches two elements would make the expectation fail.
  await expect(ring(page).or(film(page)).first()).toBeVisible();
  expect(await orders(service)).toHaveLength(1);
});

test('after a refusal, the user sees the reason, and the text is back in the composer', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await service.rule({ method: 'POST', path: '/api/video', status: 403, body: { message: 'Not today.' } });
  await page.goto(TAB);
  await describe(page, 'A city in the rain');
  await expect(conversation(page)).toContainText('Not today.');
  // This refusal has reached the page and the composer is empty, so the text can return there. The
  // tests below cover the other cases: a withheld response, and a composer that already holds the
  // next draft.
  await expect(field(page)).toHaveValue('A city in the rain');
});

test('a link can attach a picture but orders nothing, and the user can remove the picture', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  const picture = `${service.address}/api/showcase/images/qwen_lora.jpg`;
  await page.goto(`${TAB}&image_url=${encodeURIComponent(picture)}&button_id=7`);
  await expect(page.getByText('The following image will be used')).toBeVisible();
  // The page removes `image_url` and `button_id` from its address once it has read them.
  await expect(page).toHaveURL(/\?chat_id=-5$/);
  await expect(field(page)).toHaveValue('Revive the photo');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect(page).toHaveURL(/chat_id=-2/);

  await page.getByRole('link', { name: /Create a video/ }).click();
  await describe(page, 'Waves at night');
  await expect.poll(() => orders(service)).toHaveLength(1);
  // `promt` is how the request spells this field. The type `text-to-video` shows that nothing is
  // left of the picture that was cancelled above.
  expect((await orders(service))[0]?.body).toMatchObject({ promt: 'Waves at night', generationType: 'text-to-video' });

  await page.goto(`${TAB}&image_url=${encodeURIComponent(picture)}`);
  await expect(field(page)).toHaveValue('Revive the photo');
  await field(page).press('Enter');
  await expect.poll(() => orders(service)).toHaveLength(2);
  // The list of orders grows through the whole test, so index 1 is the order made from the link.
  // Its type follows from the attached picture.
  expect((await orders(service))[1]?.body).toMatchObject({ imageUrl: picture, generationType: 'image-to-video' });
});

test('two films that are deleted right after each other can be restored separately', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(TAB);
  await page.clock.install();
  for (const prompt of ['Stars over a planet', 'Rain in the city']) await describe(page, prompt);
  await expect.poll(() => service.requests('/api/video/')).toHaveLength(2);
  await runUntilShown(page, film(page), 2);

  // The second pass still uses index 1, so a deleted film has to keep its place in the list as
  // long as it can be restored.
  for (const place of [0, 1]) {
    await film(page).nth(place).hover();
    await page.getByTestId('delete_media').nth(place).click();
  }
  await page.getByTestId('undo_deletion').first().click();
  // Lets the time for undoing run out. The first film was restored, so a single deletion reaches
  // the service, and `Stars over a planet` remains.
  await page.clock.runFor(5000);
  await expect(film(page)).toHaveCount(1);
  await expect(conversation(page)).toContainText('Stars over a planet');
  await expect
    .poll(async () => (await service.requests('/api/video')).filter(({ method }) => method === 'DELETE'))
    .toHaveLength(1);
});

test('a film whose order did not reach the service before a reload waits with its photo until the user repeats it', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(TAB);
  await attach(page, 'cat.png');
  await field(page).fill('The cat yawns');
  await page.reload();
  await expect(attached(page, 'cat.png')).toBeVisible();
  await expect(field(page)).toHaveValue('The cat yawns');

  // The service refuses the first order, but the page doesn't learn of it because the response is
  // withheld. With `times: 1`, the repeated order below is accepted.
  await service.rule({ method: 'POST', path: '/api/video', exact: true, status: 403, times: 1 });
  await withholdResponse(page, '/api/video');
  await field(page).press('Enter');
  // The reload has to wait until the order has reached the service. Otherwise there might be one
  // recorded order at the end instead of two.
  await expect.poll(() => orders(service)).toHaveLength(1);
  await page.clock.install();
  await page.reload();
  await expect(conversation(page)).toContainText('The cat yawns');
  const repeat = conversation(page).getByRole('button', { name: 'Repeat' });
  await runUntilShown(page, repeat);
  // The service may have accepted the order, so the text doesn't return to the composer. In the composer, the text
  // would look as if it had never been sent.
  await expect(field(page)).toHaveValue('');
  await expect(ring(page)).toHaveCount(0);
  // Another reload before the repeat shows that the entry and its photo are kept even after the
  // page has given up waiting.
  await page.reload();
  await repeat.click();
  await expect.poll(async () => (await orders(service)).map(hasPhoto)).toEqual([true, true]);
  await runUntilShown(page, film(page));
  await expect(conversation(page).getByText('The cat yawns')).toHaveCount(1);
  expect(await orders(service)).toHaveLength(2);
});

test('a refused film does not mix with the next draft: it stays in the chat, where the user can repeat it', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(TAB);
  await service.rule({ method: 'POST', path: '/api/video', exact: true, status: 403, times: 1 });
  // Holds the order until the next photo is attached. The refusal then meets a composer that is in
  // use again, and putting the old text there would join it to the wrong photo.
  const letGo = await holdRequest(page, '/api/video');
  await attach(page, 'cat.png');
  await describe(page, 'The cat yawns');
  await attach(page, 'dog.png');
  letGo();
  const repeat = conversation(page).getByRole('button', { name: 'Repeat' });
  await expect(repeat).toBeVisible();
  await expect(field(page)).toHaveValue('');
  await page.reload();
  await expect(conversation(page)).toContainText('The cat yawns');
  await expect(attached(page, 'dog.png')).toBeVisible();

  await repeat.click();
  await expect(ring(page)).toBeVisible();
  // Both orders contain a photo, although `dog.png` stays in the composer. The repeat therefore
  // uses the photo kept with the refused film.
  await expect.poll(async () => (await orders(service)).map(hasPhoto)).toEqual([true, true]);
  await expect(attached(page, 'dog.png')).toBeVisible();
  await expect(repeat).toHaveCount(0);
});

// The first two ways put a new text into the composer and add either a photo or another model. The
// third changes nothing, so a repeat would lack the picture again.
for (const wayOn of ['a photo', 'another model', 'an empty composer']) {
  test(`a film that was refused because it needs a picture can be repeated with ${wayOn}`, async ({
    page,
    service,
    signIn,
  }) => {
    const { user } = await signIn();
    const model = 'kling-o1/standard';
    const order = { id: 'left', userId: user.id, windowId: 'own', orderedAt: 1, prompt: 'A dog runs', duration: '5' };
    const failure = { statusCode: 400, payload: { message: 'No picture' } };
    // Init scripts run before the page's own scripts, so they must be registered before `goto`.
    // The value starts with the `windowId` of the order, which marks the film as ordered in this
    // browser tab.
    await page.addInitScript(() => sessionStorage.setItem('window_id', 'own 1'));
    // The function runs in the browser and can't see the variables of the test, so the order is
    // passed as an argument. The key ends with the order's `id`.
    await page.addInitScript((waiting) => localStorage.setItem('unfinished_film_left', JSON.stringify(waiting)), {
      ...order,
      photos: [],
      model,
      chosenModel: model,
      failure,
      isWaiting: true,
    });
    await page.goto(TAB);
    await page.getByTestId('chat_model_switcher_button').click();
    await page.getByTestId(`model_switcher_${wayOn === 'another model' ? 'veo-3.1/fast' : model}`).click();
    if (wayOn !== 'an empty composer') await field(page).fill('Rain at night');
    if (wayOn === 'a photo') await attach(page, 'dog.png');

    const repeat = conversation(page).getByRole('button', { name: 'Repeat' });
    await repeat.click();
    await expect(repeat).toHaveCount(0);
    // Nothing is sent in this case: the text goes back to the composer, where the user can add
    // what is missing. The checks below apply to the other two ways.
    if (wayOn === 'an empty composer') return expect(field(page)).toHaveValue('A dog runs');
    // Gives `[true]` for a photo and `[false]` for another model, so there is exactly one order in
    // both cases.
    await expect.poll(async () => (await orders(service)).map(hasPhoto)).toEqual([wayOn === 'a photo']);
    await expect(conversation(page).getByText('A dog runs')).toHaveCount(1);
    await expect(field(page)).toHaveValue('Rain at night');
  });
}

test('the attached photo comes back after the user cancels the animation of a picture', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  const picture = `${service.address}/api/showcase/images/qwen_lora.jpg`;
  await page.goto(TAB);
  await attach(page, 'cat.png');
  await page.goto(`${TAB}&image_url=${encodeURIComponent(picture)}`);
  await expect(page.getByText('The following image will be used')).toBeVisible();
  // The photo has to outlast the reload even though the picture from the link has taken its place
  // in the composer.
  await page.reload();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('link', { name: /Create a video/ }).click();
  await expect(attached(page, 'cat.png')).toBeVisible();
});

test('a double press orders one film, and none from the photo that returns to the composer', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  const picture = `${service.address}/api/showcase/images/qwen_lora.jpg`;
  await page.goto(TAB);
  await attach(page, 'cat.png');
  await page.goto(`${TAB}&image_url=${encodeURIComponent(picture)}`);
  await expect(page.getByText('The following image will be used')).toBeVisible();
  // Both clicks happen inside the page, a microtask apart. Separate clicks by Playwright would
  // leave the page much more time to react in between.
  await page.getByTestId('input_submit').evaluate(async (button: HTMLElement) => {
    button.click();
    await null; // Lets React render the composer.
    button.click();
  });
  await expect(attached(page, 'cat.png')).toBeVisible();
  await expect.poll(() => orders(service)).toHaveLength(1);
});

test('the user can animate a picture that a link has opened in the film tab', async ({ page, service, signIn }) => {
  await signIn();
  const picture = `${service.address}/api/showcase/images/qwen_lora.jpg`;
  await page.goto(`${TAB}&url=${encodeURIComponent(picture)}`);
  const words = page.getByRole('dialog').getByPlaceholder('How to bring an image to life?');
  await words.fill('The wind rises');
  await words.press('Enter');
  await expect.poll(() => orders(service)).toHaveLength(1);
  expect((await orders(service))[0]?.body).toMatchObject({ promt: 'The wind rises', imageUrl: picture });
  await expect(ring(page)).toBeVisible();
});

test('each browser tab has its own draft for the next film', async ({ page, context, service, signIn }) => {
  await signIn();
  await page.goto(TAB);
  await attach(page, 'cat.png');
  await field(page).fill('The cat yawns');
  // A page in the same context shares cookies and local storage with the first one, but not
  // session storage. So films can appear in both tabs while drafts stay apart.
  const other = await context.newPage();
  await other.goto(TAB);
  await expect(field(other)).toHaveValue('');
  await describe(other, 'A dog barks');
  await expect.poll(() => orders(service)).toHaveLength(1);
  await expect(conversation(page)).toContainText('A dog barks');
  await other.close();
  await page.reload();
  await expect(field(page)).toHaveValue('The cat yawns');
  await expect(attached(page, 'cat.png')).toBeVisible();
});

test('a film is only ordered with the settings that the user has chosen', async ({ page, service, signIn }) => {
  await signIn();
  await page.goto(TAB);
  // Without `exact`, the rule also covers `/api/user/update`, where the chosen duration is saved.
  await service.rule({ method: 'POST', path: '/api/user', status: 500, body: { message: 'Later.' } });
  await page.getByRole('button', { name: 'Video settings' }).click();
  const letGo = await holdRequest(page, '/api/user/update');
  await page.getByTestId('video_modal_settings_duration_10').click();
  await page.keyboard.press('Escape');
  // The order is placed while the new duration is still being saved. When saving fails, the film
  // must wait in the chat instead of being ordered with the old duration.
  await describe(page, 'A long road');
  letGo();
  await expect(page.getByText('Later.').first()).toBeVisible();
  await expect(conversation(page)).toContainText('A long road');
  await conversation(page).getByRole('button', { name: 'Repeat' }).click();
  // A single order in total shows that the first attempt was not sent.
  await expect.poll(() => orders(service)).toHaveLength(1);
  expect((await orders(service))[0]?.body).toMatchObject({ duration: '10' });
});

for (const [what, tab, place, path] of [
  ['film', TAB, 'chat_input', '/api/video'],
  ['picture', '/chat?chat_id=-2', 'studio_prompt', '/api/image/generate'],
] as const) {
  test(`a ${what} that is ordered after the end of the session is made once the user has signed in again`, async ({
    page,
    service,
    signIn,
  }) => {
    const { token, email, password } = await signIn();
    await page.goto(tab);
    await expect(page.getByTestId(place)).toBeVisible();
    // Ends the session from outside the browser. The page isn't told and keeps its cookie, so it
    // finds out only when it sends the order.
    await fetch(`${service.address}/api/logout`, { method: 'POST', headers: { cookie: `token=${token}` } });
    await page.getByTestId(place).fill('A boat at night');
    await page.getByTestId(place).press('Enter');
    await expect(page.getByTestId('error_login')).toBeVisible();
    await expect(page.getByRole('progressbar')).toBeVisible();

    // Requests made through `page.request` share their cookies with the page. The page gets a
    // valid session without a reload, and must then send the waiting order by itself.
    await page.request.post('/api/login', { data: { email, password } });
    await expect(page.getByTestId('error_login')).toBeHidden();
    await expect.poll(() => service.requests(path)).not.toHaveLength(0);
    await expect(page.getByTestId(place)).toHaveValue('');
  });
}

test('a film that fails late can be repeated in its own browser tab, and other tabs show the new attempt', async ({
  page,
  context,
  service,
  signIn,
}) => {
  await signIn();
  const other = await context.newPage();
  for (const window of [page, other]) {
    await window.clock.install();
    await window.goto(TAB);
  }
  await describe(page, 'A boat on a river');
  await expect(ring(other)).toBeVisible();
  await field(page).fill('A thought for later');
  // Has no `times`, so each poll reports a failure until `endRules` is called. That must happen
  // before the repeat, or the new attempt would fail as well.
  await service.rule({ path: '/api/video/', status: 200, body: { videoUrl: null, status: 'FAILED' } });
  const repeat = page.getByRole('button', { name: 'Repeat' });
  await runUntilShown(page, repeat);
  await runUntilShown(other, other.getByText('Unknown error'));

  await page.reload();
  await service.endRules();
  await repeat.click();
  await expect(ring(other)).toBeVisible();
  // The progress ring appears before the order is sent, so the test must wait for the order, too.
  await expect.poll(() => orders(service)).toHaveLength(2);
  await expect(field(page)).toHaveValue('A thought for later');
});
