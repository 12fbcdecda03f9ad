// Anybody can write a link to our pages, on a site of his own.
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, type Service, test } from './road';

const STUDIO = '/chat?chat_id=-2';
const FILMS = '/chat?chat_id=-5';

/** Another site than the service's, not just another port. */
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
    // On our own site: elsewhere neither the page nor the session would be there.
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
