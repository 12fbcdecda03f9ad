// Tests that a file never runs as a page of ours. Otherwise the sender of the file could steal the user's session.
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

/** Requests the user's data with the user's session, and waits for the response before anything else can happen. */
const SCRIPT = `
  const request = new XMLHttpRequest();
  request.open('GET', location.origin + '/api/user', false);
  request.send();
  localStorage.setItem('stolen', request.responseText);
`;

const file = (name: string, mimeType: string, text: string) => ({ name, mimeType, buffer: Buffer.from(text) });

const LOGO = file(
  'our logo.svg',
  'image/svg+xml',
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 40">
    <rect width="20" height="40" fill="#0f0"/>
    <foreignObject width="20" height="10"><p xmlns="http://www.w3.org/1999/xhtml">Ours</p></foreignObject>
    <script>${SCRIPT}</script>
  </svg>`,
);
const PAGE = file('our logo.png', 'text/html', `<script>${SCRIPT}</script>`);

const logo = (page: Page) => page.getByRole('listitem').getByRole('img', { name: 'our logo' });

/** Checks that `open` opens a browser tab that shows only a picture, and that no script has run. */
async function expectMerePicture(page: Page, open: () => Promise<unknown>) {
  const [opened] = await Promise.all([page.waitForEvent('popup'), open()]);
  await opened.waitForURL(/^blob:/);
  expect(await opened.evaluate(() => document.contentType)).toBe('image/png');
  expect(await page.evaluate(() => localStorage.getItem('stolen'))).toBeNull();
  await opened.close();
}

const openLogo = async (page: Page) => {
  const address = await logo(page).getAttribute('src');
  await page.evaluate((address) => void window.open(address ?? ''), address);
};

test('an SVG file with a script is a mere picture, wherever the user opens it', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('attach_file').setInputFiles(LOGO);
  await expectMerePicture(page, () => openLogo(page));

  await page.reload();
  await expectMerePicture(page, () => openLogo(page));
  const size = await logo(page).evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight]);
  expect(size).toEqual([1024, 2048]);

  await page.getByTestId('chat_input').fill('What do you think of our logo?');
  await page.getByTestId('chat_input').press('Enter');
  await page.getByRole('article').getByRole('button', { name: 'Photo' }).click();
  await expectMerePicture(page, () => page.getByRole('dialog').getByRole('link', { name: 'Link' }).click());
});

test('a web page with the name of a picture never runs, and an invalid SVG file is refused', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('attach_file').setInputFiles(PAGE);
  await expectMerePicture(page, () => openLogo(page));
  await page.getByTestId('attach_file').setInputFiles(file('broken.svg', 'image/svg+xml', '<svg'));
  await expect(page.getByText('Error uploading file')).toBeVisible();
  await expect(page.getByRole('listitem').getByRole('img', { name: 'broken' })).toHaveCount(0);
});
