/*
 * Drives the picture studio in a real browser and checks that orders, drafts and attached photos
 * survive reloads, chat changes, lost responses and a second browser tab. The small helpers at the
 * top work on the composer and the media grid, while the service fixture scripts failures or
 * delays and lists the requests that arrived. A typical test sets such a rule, submits a prompt,
 * waits for the tiles and then counts requests, because a picture ordered twice would look right
 * on the screen. Rules and waits for events must be set up before the action that they concern, or
 * they miss it.
 */
import type { Page } from '@playwright/test';
import { countStoredFiles, expect, holdRequest, PHOTO, test } from './fixtures';

/**
 * The studio is opened as a chat with the id -2, and the chat list shows it as the row
 * "chat_row_-2".
 */
const STUDIO = '/chat?chat_id=-2';

const field = (page: Page) => page.getByTestId('studio_prompt');
const grid = (page: Page) => page.getByTestId('media_grid');
/**
 * With a string, the name must match as a whole, including upper and lower case. Playwright
 * ignores "exact" for a regular expression. A prompt ordered several times gives several matches,
 * so tests count them with toHaveCount().
 */
const picture = (page: Page, prompt: string | RegExp) => grid(page).getByRole('button', { name: prompt, exact: true });

/**
 * Returns as soon as the button is clicked, not when the picture is ready. Callers must wait for a
 * tile, a message or a request themselves before they go on.
 */
async function describe(page: Page, prompt: string) {
  await field(page).fill(prompt);
  await page.getByTestId('input_submit').click();
}

/**
 * Starts to wait for the file chooser before the click that opens it, because the event could
 * otherwise pass unnoticed. Several files go into one chooser, as when trying on clothes.
 */
async function attach(page: Page, ...files: (typeof PHOTO)[]) {
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('add_photo').first().click();
  await (await chooser).setFiles(files);
}

test('ordered pictures are finished while another chat is open, and are still there after a reload', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  // Both orders must still be unfinished when the test leaves the studio. They are held until
  // letGo() is called from the other chat.
  const letGo = await holdRequest(page, '/api/image/generate');
  await page.goto(STUDIO);
  // The studio shows samples until the user has pictures.
  await expect(grid(page).getByRole('button').first()).toBeVisible();
  // The quantity starts at 1, so one click makes it 2. That gives two progress bars, two pictures
  // and, because each picture is a request of its own, two requests at the end.
  await page.getByRole('button', { name: '+1' }).click();
  await describe(page, 'A lighthouse by the sea');
  await expect(grid(page).getByRole('progressbar')).toHaveCount(2);
  await expect(field(page)).toHaveValue('');
  await expect(field(page)).toBeFocused();

  // Typed after the order was sent, so this is a new draft. It must outlast the change of chat as
  // well as the reload, and the finished order must not clear it.
  await field(page).fill('A thought for later');
  await page.getByRole('link', { name: 'New chat' }).click();
  await expect(page.getByTestId('chat_input')).toBeVisible();
  letGo();
  await page.getByRole('link', { name: /Create an image/ }).click();
  await expect(field(page)).toHaveValue('A thought for later');
  await expect(picture(page, 'A lighthouse by the sea')).toHaveCount(2);

  await page.reload();
  await expect(picture(page, 'A lighthouse by the sea')).toHaveCount(2);
  await expect(field(page)).toHaveValue('A thought for later');
  // Still two requests after the reload, so the pictures came back from storage and were not
  // ordered again.
  expect(await service.requests('/api/image/generate')).toHaveLength(2);
});

test('a picture that the user wants to use again is attached, and the text field has the focus', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto(STUDIO);
  await grid(page).getByRole('button').first().click();
  await page.getByRole('button', { name: 'Use image' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByRole('button', { name: /^used-image/ })).toBeVisible();
  await expect(field(page)).toBeFocused();
});

test('photos that a picture has replaced in the composer survive a reload, and come back when the user cancels', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto(STUDIO);
  await attach(page, PHOTO);
  // A locator is looked up anew at each check. The same constant can therefore show that the photo
  // is there, then gone, then back again after the reload.
  const own = page.getByRole('button', { name: PHOTO.name }).first();
  await expect(own).toBeVisible();
  await grid(page).getByRole('button').first().click();
  await page.getByRole('dialog').getByRole('button', { name: 'Bring a photo to life' }).click();
  await expect(page.getByRole('button', { name: /^used-image/ }).first()).toBeVisible();
  await expect(own).toHaveCount(0);
  // Two files must be stored: the user's own photo, which is no longer visible, and the picture
  // that replaced it. Storing goes on in the background, so the test polls before it reloads. An
  // earlier reload could interrupt the writing.
  await expect.poll(() => countStoredFiles(page)).toBe(2);
  await page.reload();
  await expect(page.getByRole('button', { name: /^used-image/ }).first()).toBeVisible();
  await page.getByRole('button', { name: /^Cancel: / }).click();
  await expect(own).toBeVisible();
});

test('after a refusal, the text and the photo are back, and the next attempt edits the photo', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  // An order with a photo goes to this path, not to the one for orders with text alone. With
  // "times: 1", only the first attempt is refused and the second gets through.
  await service.rule({ path: '/api/file/recognize', status: 403, body: { message: 'No requests left' }, times: 1 });
  await page.goto(STUDIO);
  await attach(page, PHOTO);
  await describe(page, 'Make it winter');
  await expect(page.getByText('No requests left')).toBeVisible();
  await expect(field(page)).toHaveValue('Make it winter');

  // Submits again without touching the composer. The request goes to the editing path only if the
  // refusal brought back the photo together with the text.
  await page.getByTestId('input_submit').click();
  await expect(picture(page, 'Make it winter')).toBeVisible();
  await expect(page.getByRole('button', { name: `Delete: ${PHOTO.name}` })).toBeHidden();
});

test('a picture is paid only once, even if the response is lost or the page reloads', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(STUDIO);
  // This rule has no "times", so it stays in force until endRules(). The picture must show up and
  // the progress bar must go, although the order never gets its response.
  await service.rule({ method: 'POST', path: '/api/image/generate', cut: 0 });
  await describe(page, 'A lost kite');
  await expect(picture(page, 'A lost kite')).toBeVisible();
  await expect(grid(page).getByRole('progressbar')).toHaveCount(0);
  await expect(field(page)).toHaveValue('');

  // Removes the rule that loses responses, so that the next order meets only the delay.
  await service.endRules();
  await service.rule({ method: 'POST', path: '/api/image/generate', delayMs: 4000 });
  await describe(page, 'A slow snail');
  // One request for each prompt makes two. The test waits until the second has reached the
  // service, because only then does the reload fall between the order and its response, which
  // takes four seconds.
  await expect.poll(() => service.requests('/api/image/generate')).toHaveLength(2);
  await page.reload();
  await expect(picture(page, 'A lost kite')).toBeVisible();
  await expect(picture(page, 'A slow snail')).toBeVisible({ timeout: 20_000 });
  // Still two, so the reloaded page found the slow picture without ordering it a second time.
  expect(await service.requests('/api/image/generate')).toHaveLength(2);
});

test('pictures whose responses were lost block nothing after a minute, and only the user can order them again', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(STUDIO);
  await expect(field(page)).toBeVisible();
  await service.rule({ path: '/api/image/generate', status: 502, body: 'Bad gateway' });
  await page.clock.install();
  // Runs for the counts 1, 2 and 3. Three clicks raise the quantity from 1 to 4, which is the "×
  // 4" expected below.
  for (let count = 1; count < 4; count += 1) await page.getByRole('button', { name: '+1' }).click();
  await describe(page, 'A lost kite');
  // Lists the texts of all orders that have reached the service, whether the studio or the test
  // itself sent them.
  const orders = async () => (await service.requests('/api/image/generate')).map(({ body }) => body?.text);
  const waiting = page.getByTestId('refused_requests');
  // Moves the page's clock ahead by ten seconds per attempt and then checks. The page thus lives
  // through more than a minute while the test takes much less. The short timeout of the inner
  // check matters: a long one would slow down each attempt.
  const runUntil = (isReached: () => Promise<void>) =>
    expect(async () => {
      await page.clock.runFor(10_000);
      await isReached();
    }).toPass({ intervals: [100] });
  await runUntil(() => expect(waiting).toContainText('A lost kite × 4', { timeout: 100 }));
  // Leaves out the first letter to match both "Error" and "error", because the comparison heeds
  // upper and lower case.
  await expect(waiting).not.toContainText('rror');
  await expect(grid(page).getByRole('progressbar')).toHaveCount(0);
  await expect(field(page)).toHaveValue('');

  await service.endRules();
  await page.reload();
  await expect(waiting).toContainText('A lost kite × 4');
  // The service works again, and the quantity is still 4 after the reload. The new order must give
  // four red balloons, while the count of requests for the lost kite stays at 4, since the user
  // hasn't asked for them again.
  await describe(page, 'A red balloon');
  await expect(picture(page, 'A red balloon')).toHaveCount(4);
  expect((await orders()).filter((text) => text === 'A lost kite')).toHaveLength(4);

  // Simulates that the service has made one of the four pictures after all. "Repeat" must then order only the other
  // three.
  const data = { text: 'A lost kite', generationType: 'FLUX', version: 'schnell', isImprovedPrompt: false };
  expect((await page.request.post('/api/image/generate', { data })).ok()).toBe(true);
  await waiting.getByRole('button', { name: 'Repeat' }).click();
  await expect(picture(page, 'A lost kite')).toHaveCount(4);
  await expect(waiting).toHaveCount(0);
  // Four orders whose responses were lost, one sent by the test, and three from "Repeat" make
  // eight. The grid still shows four kites, 1 + 3.
  expect((await orders()).filter((text) => text === 'A lost kite')).toHaveLength(4 + 1 + 3);
});

test('if the page reloads while it orders three pictures, none is lost and none is ordered twice', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(STUDIO);
  await page.getByRole('button', { name: '+1' }).click();
  await page.getByRole('button', { name: '+1' }).click();
  await attach(page, PHOTO);
  await describe(page, 'Make it winter');
  // Waits until the first picture is ordered, and the others aren't yet. Then the user leaves the page.
  while ((await service.requests('/api/file/recognize')).length === 0);
  // viewportSize() returns null if the browser has no fixed viewport, hence the fallback. The size
  // is needed later to get back to the wide layout.
  const wide = page.viewportSize() ?? { width: 1440, height: 900 };
  // The user opens the chat page at the width of a phone, where the page doesn't show the studio. The page must still
  // order the other pictures.
  await page.setViewportSize({ width: 390, height: 844 });
  await page.goto('/chat');
  // The first order left before the page was closed, so the phone layout has to send the other
  // two: 1 + 2 = 3.
  await expect.poll(() => service.requests('/api/file/recognize')).toHaveLength(3);
  await page.setViewportSize(wide);
  await page.getByTestId('chat_row_-2').click();
  await expect(picture(page, 'Make it winter')).toHaveCount(3, { timeout: 50_000 });
  await expect(grid(page).getByRole('progressbar')).toHaveCount(0);
  await expect(field(page)).toHaveValue('');
  // Counted again once all three pictures are done. An order repeated late, when the studio opens,
  // would make this 4.
  expect(await service.requests('/api/file/recognize')).toHaveLength(3);
});

test('two browser tabs with the studio have separate drafts, each with its text and photo', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto(STUDIO);
  await attach(page, PHOTO);
  await field(page).fill('Make it winter');
  // A page in the same context shares the cookies and the local storage, so the user is signed in
  // here, too. Only the session storage is separate for each tab.
  const other = await page.context().newPage();
  await other.goto(STUDIO);
  await expect(field(other)).toHaveValue('');
  await attach(other, { ...PHOTO, name: 'coat.png' });
  await field(other).fill('Make it red');
  // Both drafts are complete before either tab reloads. If the tabs shared one draft, the first
  // would now come back with the text or photo of the second.
  for (const [window, words, photo] of [
    [page, 'Make it winter', PHOTO.name],
    [other, 'Make it red', 'coat.png'],
  ] as const) {
    await window.reload();
    await expect(field(window)).toHaveValue(words);
    await expect(window.getByRole('button', { name: photo }).first()).toBeVisible();
  }
});

test('each browser tab orders the quantity and the aspect ratio that it shows', async ({ page, service, signIn }) => {
  await signIn();
  await page.goto(STUDIO);
  const choose = async (window: Page, shape: string) => {
    await window.getByRole('button', { name: /^Aspect ratio/ }).click();
    await window.getByRole('menuitemradio', { name: shape, exact: true }).click();
    await expect(window.getByRole('button', { name: `Aspect ratio: ${shape}` })).toBeVisible();
  };
  await choose(page, '1:1');
  const other = await page.context().newPage();
  await other.goto(STUDIO);
  await other.getByRole('button', { name: '+1' }).click();
  // Starts to wait before the choice that causes the response. Once it has arrived, the user's
  // saved settings come from the other tab, and the first tab must still order what it shows
  // itself.
  const isSaved = other.waitForResponse(/user\/update/);
  await choose(other, '9:16');
  await isSaved;

  await expect(page.getByTestId('image_quantity')).toHaveText('1');
  await describe(page, 'A fox');
  // Accepts one picture or more. A check for exactly one could pass while a second is still being
  // made, so the number is tested by the requests after all progress bars are gone.
  await expect(picture(page, 'A fox')).not.toHaveCount(0);
  await expect(grid(page).getByRole('progressbar')).toHaveCount(0);
  expect(await service.requests('/api/image/generate')).toHaveLength(1);
  const gallery = await page.request.post('/api/gallery', { data: { offset: 0, takeCount: 1, isImage: true } });
  expect((await gallery.json()).media[0]).toMatchObject({ prompt: 'A fox', aspectRatio: '1:1' });
});

test('each change in the model picker counts for the next picture, even if the user only closes the picker', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(STUDIO);
  const models = page.getByTestId('chat_model_switcher_button');
  const usualModel = await models.innerText();
  await models.click();
  // Matches only boxes that aren't ticked. After the first click that box drops out of the list,
  // so the same line clicked again ticks the next one.
  const boxes = page.getByRole('dialog').getByRole('checkbox', { checked: false });
  await boxes.first().click();
  await boxes.first().click();
  await page.keyboard.press('Escape');
  await expect(models).toHaveText('Multi Model');

  await models.click();
  await page.getByRole('button', { name: 'Reset' }).click();
  await page.keyboard.press('Escape');
  await expect(models).toHaveText(usualModel);
  await describe(page, 'A lighthouse by the sea');
  // After the reset, one model is left, so one picture and one request are expected. Leftovers of
  // the earlier choice would raise both numbers.
  await expect(picture(page, 'A lighthouse by the sea')).toHaveCount(1);
  expect(await service.requests('/api/image/generate')).toHaveLength(1);
});

test('a new picture from another browser tab does not move the pictures that the user is looking at', async ({
  page,
  signIn,
}) => {
  await signIn();
  // Orders directly from the service, without the composer, which is quicker for filling the
  // gallery.
  const make = async (text: string) => {
    const data = { text, generationType: 'FLUX', version: 'schnell', isImprovedPrompt: false };
    expect((await page.request.post('/api/image/generate', { data })).ok()).toBe(true);
  };
  await make('The oldest');
  // "The oldest" is awaited first, so the 30 others are surely newer and push it far down the
  // grid. Their own order doesn't matter, and they can run at once.
  await Promise.all(Array.from({ length: 30 }, () => make('Another')));
  await page.goto(STUDIO);
  // The mouse wheel scrolls whatever is under the pointer, so the pointer must rest on the grid
  // first.
  await grid(page).hover();
  await expect(async () => {
    await page.mouse.wheel(0, 3000);
    await expect(picture(page, 'The oldest')).toBeInViewport({ timeout: 500 });
  }).toPass();

  const other = await page.context().newPage();
  await other.goto(STUDIO);
  // The first tab must have received the renewed gallery before the last check. Otherwise the old
  // picture would be in view merely because nothing had changed yet.
  const isRenewed = page.waitForResponse('**/api/gallery');
  await describe(other, 'A fox');
  await isRenewed;
  await expect(picture(other, 'A fox')).toBeVisible();
  await expect(picture(page, 'The oldest')).toBeInViewport();
});

test('a refused request only appears in its own browser tab, until that tab is closed', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(STUDIO);
  await service.rule({ path: '/api/image/generate', status: 403, body: { message: 'Not now' } });
  const letGo = await holdRequest(page, '/api/image/generate');
  await describe(page, 'A fox');
  // Fills the field while the order is still held. The refused text then can't go back into the
  // composer without replacing the new one, so it is expected in the list of refused requests.
  await field(page).fill('A hare');
  letGo();
  const waiting = (window: Page) => window.getByTestId('refused_requests').getByText('A fox');
  await expect(waiting(page)).toBeVisible();
  await page.reload();
  await expect(waiting(page)).toBeVisible();
  await expect(page.getByTestId('refused_requests')).toContainText('Not now');

  const other = await page.context().newPage();
  await other.clock.install();
  await other.goto(STUDIO);
  await expect(field(other)).toBeVisible();
  // While the first browser tab is open, the second one must not show the refused request, even after two minutes. That
  // is much longer than any reload takes.
  for (let look = 0; look < 12; look += 1) {
    // Twelve looks of 10,000 ms make 120,000 ms, the two minutes named above. The clock moves only
    // timers, so the lock query after it adds a real round trip to the browser between the jumps.
    await other.clock.runFor(10_000);
    await other.evaluate(() => navigator.locks.query());
  }
  await expect(waiting(other)).toHaveCount(0);
  // From here on, the tab that owned the request is gone, and the remaining one must take it over.
  await page.close();
  await expect(async () => {
    await other.clock.runFor(10_000);
    await expect(waiting(other)).toBeVisible({ timeout: 100 });
  }).toPass();
});

test('a user can try on clothes with two photos and without a text', async ({ page, signIn }) => {
  await signIn();
  await page.goto(STUDIO);
  await page.getByRole('button', { name: 'Actions' }).last().click();
  await page.getByRole('menuitem', { name: /Try on clothes/ }).click();
  await attach(page, PHOTO, { ...PHOTO, name: 'coat.png' });
  // This action needs no prompt, so the field is hidden and the order is sent without text. The
  // finished picture bears the name of the action instead.
  await expect(field(page)).toBeHidden();
  await page.getByTestId('input_submit').click();
  await expect(grid(page).getByRole('button', { name: 'Try on clothes' })).toBeVisible();
});

test('a photo that the user has chosen for a film survives a reload, even if it is too large for session storage', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  // The script runs before the page's own scripts in each document of this tab, so it also applies
  // after the reload. It refuses values that start with "data:" and passes the others to the real
  // method.
  await page.addInitScript(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (value.startsWith('data:')) throw new DOMException('full', 'QuotaExceededError');
      setItem.call(this, key, value);
    };
  });
  // Holds back the code of the film screen. The film can't be ordered before the reload, so the
  // photo has to survive until letGo() is called.
  const letGo = await holdRequest(page, '/assets/VideoScreen*');
  await page.goto(STUDIO);
  await attach(page, PHOTO);
  await page.getByRole('button', { name: 'Actions' }).last().click();
  await page.getByRole('menuitem', { name: /Bring a photo to life/ }).click();
  await describe(page, 'It purrs');
  await expect(page).toHaveURL(/chat_id=-5/);
  // Another browser tab deletes stored photos that seem unused. It must not delete this one.
  const other = await page.context().newPage();
  await other.goto('/chat');
  await expect(other.getByTestId('chat_input')).toBeVisible();
  await page.reload();
  letGo();
  await expect
    .poll(async () => (await service.requests('/api/video')).filter(({ method }) => method === 'POST'))
    .toMatchObject([{ headers: { 'content-type': expect.stringMatching(/^multipart/) } }]);
});

test('a link can repeat a picture only once, and cannot run a script', async ({ page, service, signIn }) => {
  await signIn();
  await page.goto(STUDIO);
  await describe(page, 'A fox');
  await expect(picture(page, 'A fox')).toBeVisible();
  const [{ id }] = await page.evaluate(async () => {
    const request = { method: 'POST', body: '{"offset":0,"takeCount":1}' };
    return (await (await fetch('/api/gallery', request)).json()).media;
  });

  // The link names no chat. It opens the studio, where the picture is being made.
  await page.goto(`/chat?button_type=repeat&button_id=${id}`);
  await page.getByRole('dialog').getByRole('button', { name: 'Yes' }).click();
  // The address has lost its button parameters once the user agreed. The reload below therefore
  // repeats nothing, and one request remains the total.
  await expect(page).toHaveURL(STUDIO);
  await expect(picture(page, 'A fox')).toHaveCount(2);
  await page.reload();
  await expect(picture(page, 'A fox')).toHaveCount(2);
  expect(await service.requests('/api/image/regenerate')).toHaveLength(1);

  const script = encodeURIComponent('javascript:alert(1)');
  await page.goto(`/chat?url=${script}`);
  await expect(page).toHaveURL('/chat');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // The counterpart to the script: an ordinary address in the same parameter does open a dialog.
  // The missing dialog above is thus due to the kind of link.
  await page.goto(`/chat?url=${encodeURIComponent('/api/showcase/images/flux_pro.jpg')}`);
  await expect(page.getByRole('dialog').locator('img')).toBeVisible();
});

test('a link can open a picture that the user wants to animate, edit or ask about, but orders nothing', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto(STUDIO);
  await describe(page, 'A fox');
  await expect(picture(page, 'A fox')).toBeVisible();
  const [{ id, imageUrl }] = await page.evaluate(async () => {
    const request = { method: 'POST', body: '{"offset":0,"takeCount":1}' };
    return (await (await fetch('/api/gallery', request)).json()).media;
  });

  await page.goto(`/chat?button_type=animate_photo&button_id=${id}`);
  await expect(page.getByText('The following image will be used')).toBeVisible();
  await page.goto(`/chat?button_type=edit_photo&button_id=${id}`);
  await expect(page.getByRole('dialog').getByPlaceholder('What should be done with the image?')).toBeVisible();
  expect(await service.requests('/api/image/regenerate')).toHaveLength(0);

  await page.goto(`/chat?url=${encodeURIComponent(imageUrl)}`);
  await page.getByRole('dialog').getByRole('textbox').fill('Which animal is it?');
  await page.getByRole('dialog').getByRole('button', { name: 'Send' }).click();
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText('The photo:');
});

test.describe('a link to a file that may be no picture', () => {
  test.use({ expectedError: /^Error fetching image/ });

  test('attaches the file if the browser can draw it, and otherwise leaves the attached photo', async ({
    page,
    signIn,
  }) => {
    await signIn();
    // Both files are served with this neutral type and the same status, so only their content
    // tells the picture from the text.
    const contentType = 'application/octet-stream';
    await page.route(
      ({ pathname }) => pathname === '/a-picture',
      (route) => route.fulfill({ body: PHOTO.buffer, contentType }),
    );
    await page.route(
      ({ pathname }) => pathname === '/no-picture',
      (route) => route.fulfill({ body: 'Not found', contentType }),
    );
    const attached = page.getByRole('button', { name: /^image/ }).first();
    await page.goto(`${STUDIO}&url=/a-picture`);
    await expect(attached).toBeVisible();
    await page.goto(`${STUDIO}&url=/no-picture`);
    await expect(page.getByText('Error uploading')).toBeVisible();
    await expect(attached).toBeVisible();
  });
});

test('the studio makes the picture if a message in a chat asks for one', async ({ page, service, signIn }) => {
  await signIn({ settings: { isStreamingActive: true } });
  const refusal = { type: 'ImageIntentError', message: 'A green whale' };
  // The service answers with a picture prompt instead of a reply. The tile bears "A green whale"
  // from this answer, not the words that the user typed. The rule has no "times", so it also meets
  // the second question.
  await service.rule({ path: '/api/message/streaming', status: 400, body: refusal });
  await page.goto('/chat');
  const ask = async () => {
    await page.getByTestId('chat_input').fill('Draw a green whale');
    await page.getByTestId('chat_input').press('Enter');
  };
  await ask();
  await expect(picture(page, 'A green whale')).toBeVisible();

  await service.rule({ path: '/api/image/generate', status: 500, body: { message: 'The model is asleep' } });
  await page.getByRole('link', { name: 'New chat' }).click();
  await ask();
  await expect(page.getByText('The model is asleep')).toBeVisible();
  await expect(field(page)).toHaveValue('A green whale');
});

test('if a message in a chat asks to change its photo, the studio or the film tab gets the photo', async ({
  page,
  service,
  signIn,
}) => {
  await signIn({ settings: { isStreamingActive: true } });
  // The chat's question and the studio's edit use the same path. "times: 1" refuses the question
  // and lets the edit pass, which makes two requests for the first photo.
  const refuse = (type: string) =>
    service.rule({ path: '/api/file/recognize', status: 400, body: { type, message: 'It snows' }, times: 1 });
  const ask = async () => {
    await page.getByTestId('attach_file').setInputFiles(PHOTO);
    await expect(page.locator('form').getByRole('img', { name: PHOTO.name })).toBeVisible();
    await page.getByTestId('chat_input').fill('Let it snow');
    await page.getByTestId('chat_input').press('Enter');
  };
  await page.goto('/chat');
  await refuse('ImageIntentError');
  await ask();
  await expect(picture(page, 'It snows')).toBeVisible();
  expect(await service.requests('/api/file/recognize')).toHaveLength(2);

  await page.getByRole('link', { name: 'New chat' }).click();
  await refuse('VideoIntentError');
  await ask();
  await expect(page).toHaveURL(/chat_id=-5/);
  await expect
    .poll(async () => (await service.requests('/api/video')).filter(({ method }) => method === 'POST'))
    .toMatchObject([{ headers: { 'content-type': expect.stringMatching(/^multipart/) } }]);
});

test('the user can restore one of two deleted pictures', async ({ page, signIn }) => {
  await signIn();
  await page.goto(STUDIO);
  for (const prompt of ['One', 'Two']) {
    await describe(page, prompt);
    await expect(picture(page, prompt)).toBeVisible();
    await picture(page, prompt).click();
    await page.getByTestId('media_detail').getByRole('button', { name: 'Delete' }).click();
  }
  // The pictures were deleted in the order One, Two. The last undo button belongs to Two, so only
  // that one may return, even after the reload.
  await page.getByTestId('undo_deletion').last().click();
  await expect(picture(page, 'One')).toBeHidden();
  await page.reload();
  await expect(picture(page, 'Two')).toBeVisible();
  await expect(picture(page, 'One')).toBeHidden();
});
