/*
 * Tests the gallery at /images and its viewer: searching, paging, downloading, repeating, deleting
 * and swiping. The tests find a tile or an open viewer by the prompt of its picture, so prompts
 * serve as keys. Pictures are usually ordered directly through the API, which needs a signed-in
 * user, and the page is opened or reloaded afterwards to show them. With `service`, the tests
 * replace responses and count requests, and with holdRequest they keep a response back until a
 * chosen moment.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page, Route } from '@playwright/test';
import { expect, holdRequest, PHOTO, type Service, test } from './fixtures';

const tiles = (page: Page) => page.getByTestId('gallery_tile');
/**
 * Finds a tile by the button that carries the prompt. Names match by part, so a prompt contained
 * in another one would find both tiles.
 */
const tile = (page: Page, prompt: string) => tiles(page).filter({ has: page.getByRole('button', { name: prompt }) });
const viewer = (page: Page, prompt: string) => page.getByRole('dialog', { name: prompt });
const asked = (service: Service) => service.requests('/api/gallery');
/**
 * Filters by method, because requests of other kinds to the same path must not count as deletions.
 */
const deletions = async (service: Service) =>
  (await service.requests('/api/image')).filter(({ method }) => method === 'DELETE');

/** Makes one picture after the other, so that the first prompt belongs to the oldest picture. */
async function makePictures(page: Page, prompts: string[]) {
  for (const text of prompts) {
    const data = { text, generationType: 'FLUX', version: 'schnell', isImprovedPrompt: false };
    // page.request shares the cookies of the page, so the pictures belong to the user who signed
    // in before. The check below stops the test early if an order was refused.
    const answer = await page.request.post('/api/image/generate', { data });
    expect(answer.ok()).toBe(true);
  }
}

test('pictures and films can be found by kind, by star and by text', async ({ page, service, signIn }) => {
  await signIn();
  await page.goto('/images');
  await expect(page.getByText("You haven't created any images yet")).toBeVisible();
  await makePictures(page, ['A red boat', 'A white cat', 'A cat at sea']);
  await page.request.post('/api/video', {
    data: { promt: 'A storm', modelVersion: 'seedance-v1/lite', duration: '5' },
  });
  await page.reload();
  // Three pictures and one film. The film is still being made, which is why its tile has a
  // progress bar.
  await expect(tiles(page)).toHaveCount(4);
  await expect(tile(page, 'A storm').getByRole('progressbar')).toBeVisible();

  await tile(page, 'A red boat').hover();
  await tile(page, 'A red boat').getByRole('button', { name: '⭐' }).click();
  // Waits until the star is set before the list is filtered by it.
  await expect(tile(page, 'A red boat').getByRole('button', { name: '⭐', pressed: true })).toBeVisible();
  // Limited to the header, because the star on each tile has the same name as the filter.
  await page.locator('header').getByRole('button', { name: '⭐' }).click();
  await expect(tiles(page)).toHaveCount(1);
  // Taking the star away while the filter is on removes the tile from the list, and nothing is
  // left.
  await tile(page, 'A red boat').getByRole('button', { name: '⭐' }).click();
  await expect(page.getByRole('main').getByText('Nothing found')).toBeVisible();
  await page.locator('header').getByRole('button', { name: '⭐' }).click();

  const search = page.getByRole('searchbox');
  await search.fill('ca');
  await search.press('Enter');
  await search.fill('cat');
  await search.press('Enter');
  await expect(tiles(page)).toHaveCount(2);
  await page.getByRole('button', { name: 'Video', exact: true }).click();
  await expect(page.getByRole('main').getByText('Nothing found')).toBeVisible();
  // The last request shows that the search text stays when the kind changes, that the list begins
  // again at offset 0, and that the star filter is no longer sent.
  expect((await asked(service)).at(-1)?.body).toEqual({ offset: 0, takeCount: 20, isVideo: true, prompt: 'cat' });
  // Clearing the field starts a new search without Enter. The filter for films is still on, so
  // only "A storm" is shown.
  await search.fill('');
  await expect(tiles(page)).toHaveCount(1);
});

test('if the service cannot send the gallery, the error page opens', async ({ page, service, signIn }) => {
  await signIn();
  // Set before the visit, so that the first request of the gallery already fails.
  await service.rule({ method: 'GET', path: '/api/gallery', status: 500 });
  await page.goto('/images');
  await expect(page).toHaveURL(/\/500$/);
});

test('the viewer also shows the next page of the gallery, and begins again after the last picture', async ({
  page,
  signIn,
}) => {
  await signIn();
  // The gallery asks for 20 entries at a time and shows the newest first. Of 22 pictures, the
  // first page therefore holds 22 down to 3, and 2 and 1 are left for the next page.
  const prompts = Array.from({ length: 22 }, (_, index) => `Picture ${index + 1}`);
  await makePictures(page, prompts);
  await page.goto('/images');
  await tile(page, 'Picture 22').getByRole('button', { name: 'Picture 22' }).click();
  await expect(viewer(page, 'Picture 22')).toBeVisible();
  // Going back from the first picture leads to the last one loaded so far: 22 - 20 + 1 = 3.
  await page.keyboard.press('ArrowLeft');
  await expect(viewer(page, 'Picture 3')).toBeVisible();
  // Picture 2 is not in the first page, so this step makes the viewer use the next one.
  await page.keyboard.press('ArrowRight');
  await expect(viewer(page, 'Picture 2')).toBeVisible();
  await page.getByRole('button', { name: 'Next' }).first().click();
  await expect(viewer(page, 'Picture 1')).toBeVisible();
  // Picture 1 is the oldest, and no further page follows, so the viewer returns to the newest.
  await page.keyboard.press('ArrowRight');
  await expect(viewer(page, 'Picture 22')).toBeVisible();

  // The wait begins before the click, because the download may start at once. It is awaited only
  // afterwards.
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Download' }).click();
  expect((await download).suggestedFilename()).toMatch(/^image-\d+\.svg/);
});

test.describe('on a host that sends its CORS headers only to requests with an origin', () => {
  test.use({ expectedError: /blocked by CORS policy/ });

  test('a picture that the page already shows can be downloaded', async ({ page, service, signIn }) => {
    // An ordinary image element sends no Origin header, so the browser caches a response without
    // the CORS header for an hour. A script that then reads the same address can be given this
    // cached copy, and the browser blocks it. The download has to work all the same.
    const host = createServer(({ headers }, answer) => {
      if (headers.origin) answer.setHeader('Access-Control-Allow-Origin', '*');
      answer.setHeader('Cache-Control', 'max-age=3600');
      answer.setHeader('Content-Type', 'image/png');
      answer.end(PHOTO.buffer);
    }).listen(0);
    // Port 0 lets the system choose a free port, which address() then tells.
    const imageUrl = `http://localhost:${(host.address() as AddressInfo).port}/cat.png`;
    const media = [{ id: 1, mediaType: 'image', prompt: 'A white cat', imageUrl }];
    await service.rule({ path: '/api/gallery', body: { media } });
    await signIn();
    await page.goto('/images');
    await tile(page, 'A white cat').getByRole('button', { name: 'A white cat' }).click();
    const download = page.waitForEvent('download');
    await viewer(page, 'A white cat').getByRole('button', { name: 'Download' }).click();
    expect((await download).suggestedFilename()).toBe('image-1.png');
    // An open server would keep its port and could keep the process running.
    host.close();
  });
});

for (const place of ['/images', '/chat?chat_id=-2']) {
  test(`on a slow connection, the viewer shows the right picture, and its buttons do not move: ${place}`, async ({
    page,
    signIn,
  }) => {
    await signIn();
    await makePictures(page, ['A red boat', 'A white cat']);
    const { media } = await (await page.request.get('/api/gallery')).json();
    // The newest picture comes first, so the cat, made last, is the first entry.
    const [cat, boat] = media as { imageUrl: string }[];
    // Both pictures are held before the visit, so that neither can load early.
    const bringCat = await holdRequest(page, String(cat?.imageUrl));
    const bringBoat = await holdRequest(page, String(boat?.imageUrl));
    await page.goto(place);
    await page.getByRole('button', { name: 'A white cat' }).first().click();
    const download = viewer(page, 'A white cat').getByRole('button', { name: 'Download' });
    await expect(download).toBeVisible();
    const before = await download.boundingBox();
    // Unlike a locator, a handle stays tied to this one element. That makes it possible to ask
    // later whether the element has been removed.
    const white = await viewer(page, 'A white cat').getByRole('img', { name: 'A white cat' }).elementHandle();
    bringCat();
    // naturalWidth is 0 until the picture has loaded. Only then does comparing the position of the
    // button show whether loading moves it.
    await expect.poll(() => white?.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
    expect(await download.boundingBox()).toEqual(before);

    await page.keyboard.press('ArrowRight');
    await expect(viewer(page, 'A red boat')).toBeVisible();
    // The picture of the boat needs a new element. In the old one, the browser would show the cat until the boat has
    // loaded.
    expect(await white?.evaluate((image) => image.isConnected)).toBe(false);
    // The boat's own file is still held. The viewer must meanwhile show a picture that has
    // finished loading from another address.
    const copy = viewer(page, 'A red boat').locator('img').first();
    await expect(copy).toHaveJSProperty('complete', true);
    await expect(copy).not.toHaveAttribute('src', String(boat?.imageUrl));
    bringBoat();
  });
}

test("a picture's buttons open the tab that carries out the action", async ({ page, service, signIn }) => {
  await signIn();
  await makePictures(page, ['A heron']);
  await page.goto('/images');
  await tile(page, 'A heron').getByRole('button', { name: 'A heron' }).click();
  await viewer(page, 'A heron').getByRole('button', { name: 'Revive' }).click();
  await expect(page.getByText('The following image will be used')).toBeVisible();
  await page.goBack();
  await tile(page, 'A heron').getByRole('button', { name: 'A heron' }).click();
  await viewer(page, 'A heron').getByRole('button', { name: 'Repeat' }).click();
  // The original and its repetition.
  await expect(page.getByTestId('media_grid').locator('img')).toHaveCount(2);
  expect(await service.requests('/api/image/regenerate')).toHaveLength(1);
});

test("a picture's button orders only once, even if the user opens another tab and comes back", async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await makePictures(page, ['A heron']);
  await page.goto('/images');
  await tile(page, 'A heron').getByRole('button', { name: 'A heron' }).click();
  await viewer(page, 'A heron').getByRole('button', { name: 'Repeat' }).click();
  const pictures = page.getByTestId('media_grid').locator('img');
  await expect(pictures).toHaveCount(2);
  await page.getByRole('link', { name: /Create a video/ }).click();
  await expect(page).toHaveURL('/chat?chat_id=-5');
  await page.goBack();
  // Another order after the return gives a wrongly repeated task the chance to show up: there
  // would then be four pictures instead of three, and a second request below.
  await page.getByTestId('studio_prompt').fill('A fox');
  await page.getByTestId('input_submit').click();
  await expect(pictures).toHaveCount(3);
  expect(await service.requests('/api/image/regenerate')).toHaveLength(1);
});

test('a user who opens another chat before the picture is ordered stays in that chat', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await makePictures(page, ['A heron']);
  await page.goto('/images');
  // Holds the script that carries out the task, so the user can leave after pressing "Repeat" but
  // before the order is sent.
  const letGo = await holdRequest(page, '/assets/carryOutTask-*.js');
  await tile(page, 'A heron').getByRole('button', { name: 'A heron' }).click();
  await viewer(page, 'A heron').getByRole('button', { name: 'Repeat' }).click();
  await page.getByRole('link', { name: /Create a video/ }).click();
  await expect(page).toHaveURL('/chat?chat_id=-5');
  letGo();
  // The order still goes out although the user has left. The address is checked only after that,
  // when the task has had its chance to change it.
  await expect.poll(() => service.requests('/api/image/regenerate')).toHaveLength(1);
  await expect(page).toHaveURL('/chat?chat_id=-5');
});

test('each deletion can be undone separately, and a picture comes back if its deletion fails', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await makePictures(page, ['One', 'Two', 'Three']);
  await page.goto('/images');
  await expect(tiles(page)).toHaveCount(3);
  // Installed after the tiles have loaded. From here on, runFor() moves the page's timers forward,
  // so the test need not really wait for the deletions.
  await page.clock.install();
  const remove = async (prompt: string) => {
    await tile(page, prompt).hover();
    await tile(page, prompt).getByRole('button', { name: 'Delete' }).click();
  };
  await remove('One');
  await remove('Two');
  // The first undo button belongs to "One", which was removed first. "Two" must still be deleted.
  await page.getByTestId('undo_deletion').first().click();
  await page.clock.runFor(5000);
  await expect(tiles(page)).toHaveCount(2);
  await expect(tile(page, 'One')).toBeVisible();
  // Only "Two" leads to a request: an undone deletion is never sent to the service.
  expect(await deletions(service)).toHaveLength(1);
  // Right after the others have moved, "Delete" ignores presses.
  await page.clock.runFor(1000);

  await service.rule({ method: 'DELETE', path: '/api/image', status: 500, body: { message: 'Not now.' } });
  await remove('Three');
  await page.clock.runFor(5000);
  await expect(page.getByRole('alert')).toContainText('Not now.');
  // "One" and "Three" remain, as the failed deletion has brought "Three" back.
  await expect(tiles(page)).toHaveCount(2);

  await service.endRules();
  // The service deletes the picture, but the whole response is lost, even its status. The picture must not come back.
  const loseAnswer = async (route: Route) => {
    // The request really reaches the service, so the picture is gone there. The abort then looks
    // like a broken connection to the page.
    await route.fetch();
    await route.abort();
  };
  await page.route('**/api/image', loseAnswer, { times: 1 });
  await remove('Three');
  await page.clock.runFor(5000);
  await expect(tiles(page)).toHaveCount(1);
});

test('a late response to an earlier search changes nothing', async ({ page, service, signIn }) => {
  await signIn();
  await makePictures(page, ['A fox', 'A hen']);
  await page.goto('/images');
  await expect(tiles(page)).toHaveCount(2);
  // Delays only the first search by 1.5 seconds, so the response for "fox" arrives after the one
  // for "hen".
  await service.rule({ method: 'POST', path: '/api/gallery', delayMs: 1500, times: 1 });
  const search = page.getByRole('searchbox');
  // Recognises the response by the text in its request, and is set up before the search so that it
  // cannot be missed.
  const late = page.waitForResponse((response) => response.request().postData()?.includes('fox') ?? false);
  await search.fill('fox');
  await search.press('Enter');
  await search.fill('hen');
  await search.press('Enter');
  await expect(tile(page, 'A hen')).toBeVisible();
  // Without this wait, the checks below could pass before the late response has arrived and had a
  // chance to replace the list.
  await late;
  await expect(tile(page, 'A fox')).toHaveCount(0);
  await expect(tile(page, 'A hen')).toBeVisible();
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

  test('the user can swipe from one picture to the next', async ({ page, signIn }) => {
    await signIn();
    await makePictures(page, ['First', 'Second']);
    await page.goto('/images');
    await tile(page, 'Second').getByRole('button', { name: 'Second' }).tap();
    const picture = viewer(page, 'Second').getByRole('img', { name: 'Second' });
    await expect(picture).toBeVisible();
    // Playwright's own touchscreen can only tap, so the swipes are sent through the DevTools
    // protocol, which exists only in Chromium.
    const session = await page.context().newCDPSession(page);
    const swipe = async (toX: number, toY: number) => {
      const [x, y] = [260, 300];
      await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
      // Moves in three parts, as a finger does. For a swipe to x = 120, the points lie at 218, 176
      // and 120.
      for (const share of [0.3, 0.6, 1]) {
        const point = { x: x + (toX - x) * share, y: y + (toY - y) * share };
        await session.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [point] });
      }
      await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    };
    // Neither gesture may change the picture: the first goes only 30 pixels to the left, and the
    // second goes 100 upwards but just 10 sideways.
    await swipe(230, 300);
    await swipe(250, 200);
    await expect(viewer(page, 'Second')).toBeVisible();
    // 140 pixels to the left, without any vertical movement, count as a swipe to the next, older
    // picture.
    await swipe(120, 300);
    await expect(viewer(page, 'First')).toBeVisible();
  });
});
