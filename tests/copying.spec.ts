// What of an answer leaves the page. Copied, letters and documents take its markup, and everything else the plain text.
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

/**
 * Has 60 characters, more than the 40 that the page shows of an address before it shortens it.
 */
const PLACE = 'https://hotel.example/a/long/way/to/the/rooms/above/the/lake';
const SOURCE = 'https://a.example/1';
/**
 * Holds pairs that are easily confused: [1] refers to the source at the end and is dropped from
 * copies, while [2011] is ordinary text and stays. The image tag must remain text. The long
 * formula has 100 terms, to test its width in print.
 */
const ANSWER = `## Plan

Stay at ${PLACE} <img src=x> [1].

Lake Ltd
12 Main Street

1. Pack
2. **Go** by $x^2$ [2011]
   - slowly

| a | b |
|---|---|
| 1 | 2 |

$$${'x + '.repeat(99)}x$$

${SOURCE}`;

/**
 * The copied link shows the complete address, although the page shortens it.
 */
const LINK = `<a href="${PLACE}">${PLACE}</a> &lt;img src=x&gt;`;
const ADDRESS = '<p dir="auto">Lake Ltd<br>12 Main Street</p>';
const GO = '<li value="2"><strong>Go</strong> by $x^2$ [2011]<ul dir="auto"><li>slowly</li></ul></li>';
const TABLE = '<thead><tr><th>a</th><th>b</th></tr></thead><tbody><tr><td>1</td><td>2</td></tr></tbody></table>';

/**
 * An empty clipboard gives undefined for both. A type that is missing from the item makes the read
 * fail, which the retries around the button catch.
 */
const readCopy = (page: Page) =>
  page.evaluate(async () => {
    const [item] = await navigator.clipboard.read();
    const read = async (type: string) => (await item?.getType(type))?.text();
    return { text: await read('text/plain'), html: await read('text/html') };
  });

test.beforeEach(async ({ page, signIn, service }) => {
  await signIn();
  // Requests made through the page share its cookies, so the chat belongs to the user who has just
  // signed in.
  const chat = await page.request.post('/api/message/context', { data: { title: 'Trip', chatModel: 'perplexity' } });
  await service.answer({ text: ANSWER });
  await page.goto(`/chat?chat_id=${(await chat.json()).id}`);
  await page.getByTestId('chat_input').fill('Where to?');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('article').last().locator('.katex-html').last()).toBeVisible();
});

test('an answer is copied as plain and as formatted text, with its button and from a selection', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const answer = page.getByRole('article').last();

  // Its code may be on its way.
  await expect(async () => {
    await answer.getByTestId('message_copy').click();
    const { text, html } = await readCopy(page);
    // The button copies the source text with its markup, such as the stars around Go. Only the
    // reference and the source's address are taken out.
    expect(text).toBe(ANSWER.replace(' [1]', '').replace(`\n\n${SOURCE}`, ''));
    expect(html).toContain(`<h2>Plan</h2><p dir="auto">Stay at ${LINK}.</p>${ADDRESS}`);
    expect(html).toContain(`<li value="1">Pack</li>${GO}`);
    expect(html).toContain(TABLE);
    // Nothing of the page's own styling, buttons or sources may get into the copy.
    expect(html).not.toMatch(/class=|<button|a\.example/);
  }).toPass();

  const start = await answer.getByText('Lake Ltd').boundingBox();
  const end = await answer.getByText('slowly').boundingBox();
  // Drags from just inside the first line of the address to just before the right edge of the last
  // list entry.
  await page.mouse.move(Number(start?.x) + 1, Number(start?.y) + 5);
  await page.mouse.down();
  await page.mouse.move(Number(end?.x) + Number(end?.width) - 1, Number(end?.y) + 10);
  await page.mouse.up();
  await page.keyboard.press('ControlOrMeta+C');
  const { text, html } = await readCopy(page);
  // Unlike the button, a selection gives Go without its stars, but keeps list numbers, indentation
  // and the formula's source.
  expect(text).toBe('Lake Ltd\n12 Main Street\n\n1. Pack\n2. Go by $x^2$ [2011]\n   - slowly');
  expect(html).toContain(`${ADDRESS}<ol dir="auto" start="1"><li value="1">Pack</li>${GO}</ol>`);
});

test('a printed answer shows its folded sources, and complete addresses and formulas', async ({ page }) => {
  const place = page.locator(`a[href="${PLACE}"]`);
  const source = page.getByRole('link', { name: SOURCE });
  // The inner text follows the styles in force, so it can differ between screen and print. The
  // default comparison would ignore them.
  await expect(place).toHaveText(`${PLACE.slice(0, 40)}...`, { useInnerText: true });
  await expect(source).toBeHidden();
  await page.emulateMedia({ media: 'print' });
  await expect(place).toHaveText(PLACE, { useInnerText: true });
  await expect(source).toBeVisible();
  const formula = page.locator('.katex-display > .katex');
  // Zero means that no part of the formula reaches beyond its box, where paper could not be
  // scrolled.
  expect(await formula.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);
});
