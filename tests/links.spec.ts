// Tests links from other sites to our pages. Anybody can write such a link.
import { createServer, type RequestListener, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, PHOTO, type Service, test } from './fixtures';

const STUDIO = '/chat?chat_id=-2';
const FILMS = '/chat?chat_id=-5';

/** Opens another site. It has another host name, because another port alone would still be the same site. */
function openSite({ address }: Service, answer: RequestListener): string {
  const site = createServer(answer).listen(0).unref();
  const name = new URL(address).hostname === 'localhost' ? '127.0.0.1' : 'localhost';
  return `http://${name}:${(site.address() as AddressInfo).port}`;
}

const openPage = (service: Service, html: string): string =>
  openSite(service, (_, answer) => answer.setHeader('Content-Type', 'text/html').end(html));

test.describe('a link that costs requests', () => {
  test.beforeEach(async ({ page, signIn }) => {
    await signIn();
    const data = { text: 'A fox', generationType: 'FLUX', version: 'schnell', isImprovedPrompt: false };
    const answer = await page.request.post('/api/image/generate', { data });
    const [{ buttonMessageId }] = await answer.json();
    spending = `${STUDIO}&button_type=repeat&button_id=${buttonMessageId}`;
  });
  let spending: string;

  test('asks first', async ({ page, service }) => {
    const site = openPage(service, `<a href="${service.address}${spending}">A gift</a>`);
    const question = page.getByRole('dialog', { name: 'Image generation' });
    for (const answer of ['No', 'Yes']) {
      await page.goto(site);
      await page.getByRole('link').click();
      await expect(question).toBeVisible();
      expect(await service.requests('/api/image/regenerate')).toHaveLength(0);
      await question.getByRole('button', { name: answer }).click();
      await expect(question).toBeHidden();
    }
    await expect.poll(() => service.requests('/api/image/regenerate')).toHaveLength(1);
  });

  test("does nothing in another page's frame", async ({ page, service }) => {
    // The page around the frame is on our own site. On another site, the frame would have no session, and a deployed
    // client lets only a few sites show this page in a frame.
    await page.route('**/frame', (route) =>
      route.fulfill({ contentType: 'text/html', body: `<iframe src="${spending}" width="900" height="700"></iframe>` }),
    );
    await page.goto('/frame');
    const frame = page.frameLocator('iframe');
    await expect(frame.getByRole('button', { name: 'A fox', exact: true })).toHaveCount(1);
    await expect(frame.getByRole('dialog')).toHaveCount(0);
    expect(await service.requests('/api/image/regenerate')).toHaveLength(0);
  });
});

test.describe('a link to a fake picture', () => {
  test.use({ expectedError: /blocked by CORS policy/ });
  /** A request to this path ends the user's membership in a business plan. */
  const LEAVE = '/api/user/leave-user';
  /**
   * Returns a URL on another site that seems to be a picture. The first `pictures` requests get a real picture. All
   * later requests are redirected to `LEAVE`.
   */
  const sendsOn = (service: Service, pictures = 0) => {
    let asked = 0;
    const send = (answer: ServerResponse) => {
      asked += 1;
      answer.setHeader('Access-Control-Allow-Origin', '*').setHeader('Cache-Control', 'no-store');
      if (asked <= pictures) answer.setHeader('Content-Type', PHOTO.mimeType).end(PHOTO.buffer);
      else answer.writeHead(302, { Location: service.address + LEAVE }).end();
    };
    return `${openSite(service, (_, answer) => send(answer))}/picture.png`;
  };

  test.beforeEach(async ({ service, signIn }) => {
    const owner = await service.createUser({ subscription: { type: 'business' } });
    const { email } = await signIn({ subscription: undefined });
    const headers = { Cookie: `token=${owner.token}`, 'Content-Type': 'application/json' };
    const body = JSON.stringify({ identifier: email });
    const answer = await fetch(`${service.address}/api/user/connect-user`, { method: 'POST', headers, body });
    expect(answer.ok).toBe(true);
  });

  test.afterEach(async ({ page }) => {
    const user = await (await page.request.get('/api/user')).json();
    expect(user.subscription).toMatchObject({ type: 'business', isDependentUser: true });
  });

  for (const [place, link] of [
    ['studio', `${STUDIO}&url=`],
    ["chat's viewer", '/chat?url='],
    ["films' viewer", `${FILMS}&url=`],
    ['film tab', `${FILMS}&image_url=`],
  ]) {
    for (const way of ['directly', 'by way of another site']) {
      test(`cannot make the browser call the service in the user's name, in the ${place}, ${way}`, async ({
        page,
        service,
      }) => {
        const address = way === 'directly' ? LEAVE : sendsOn(service);
        await page.goto(link + encodeURIComponent(address));
        await expect(page.getByText('Error uploading')).toBeVisible();
      });
    }
  }

  test("in the news cannot make the browser call the service in the user's name", async ({ page, service }) => {
    const pictures = [LEAVE, service.address + LEAVE, sendsOn(service), '/api/news/folders/cover.svg'];
    const items = pictures.map((url) => `<item><title>News</title><enclosure url="${url}"/></item>`);
    const body = `<rss><channel>${items.join('')}</channel></rss>`;
    await page.route('**/rss.xml', (route) => route.fulfill({ contentType: 'text/xml', body }));
    await page.setViewportSize({ width: 1600, height: 1600 });
    const blocked = page.waitForEvent('console', (message) => message.text().includes('CORS policy'));
    await page.goto('/chat');
    await expect(page.locator('aside img').last()).toHaveJSProperty('complete', true);
    await blocked;
  });

  test('is still harmless if the other site has sent a real picture at first', async ({ page, service }) => {
    await page.goto(`${FILMS}&image_url=${encodeURIComponent(sendsOn(service, 1))}`);
    const attached = page.getByRole('button', { name: 'Delete: image.png' });
    await expect(attached).toBeVisible();
    await page.reload();
    await expect(attached).toBeVisible();
  });
});

test('a site that has opened our page cannot later replace it with a page of its own', async ({ page, service }) => {
  await page.goto(openPage(service, '<title>Sign in to Tavrin</title>'));
  const address = `${service.address}/auth/sign-in`;
  const open = async (address: string) => {
    const opening = page.waitForEvent('popup');
    const opened = await page.evaluateHandle((address) => window.open(address, 'ours'), address);
    return { opened, tab: await opening };
  };
  const { opened, tab } = await open(address);
  await expect(tab.getByTestId('sign_in_Google')).toBeVisible();
  await opened.evaluate((ours) => ours?.location.replace('/'));
  // The other site opens a page under the same window name as before. This must not replace our page, but open a new
  // browser tab.
  const { tab: another } = await open('/');
  await expect(another).toHaveTitle('Sign in to Tavrin');
  expect(await opened.evaluate((ours) => ours?.closed)).toBe(true);
  expect(tab.url()).toBe(address);
});
