// Measures fast scrolling with the mouse wheel through long lists, and how busy an untouched chat keeps the browser.
import type { Browser, Locator, Page } from '@playwright/test';
import type { Service } from '~/tests/fixtures';
import { fillWithChats, messagesOf, openLongChat, openPlainPage, openSignedInPage, waitUntilIdle } from './chatPage';
import { compareProcessorTime, readMetric, waitForFrame } from './processorTime';

const CHATS = 2000;
const MESSAGES = 1000;
const PICTURES = 2000;
const NOTCH = 100;
const NOTCHES = 15;

/**
 * Returns an action that turns the wheel notch by notch. After each notch, the action waits until the page is drawn, so
 * that the page is drawn equally often on every machine.
 */
async function prepareScrolling(list: Locator, direction: 1 | -1) {
  const page = list.page();
  const box = await list.boundingBox();
  if (!box) throw new Error('The list is not on screen.');
  // Moves the mouse before the measurement, because a user who turns the wheel already points at the list.
  await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2);
  await waitUntilIdle(page);
  const readTop = () => list.evaluate(({ scrollTop }) => scrollTop);
  const act = async () => {
    const before = await readTop();
    for (let notch = 0; notch < NOTCHES; notch += 1) {
      await page.mouse.wheel(0, direction * NOTCH);
      await waitForFrame(page);
    }
    const moved = Math.abs((await readTop()) - before);
    if (moved < (NOTCHES * NOTCH) / 2) throw new Error(`The list moved by ${moved} pixels only.`);
  };
  return { page, act };
}

/** Returns ratios: the processor time for scrolling our list, divided by that for a plain list with as many rows. */
async function compareScrolling(
  browser: Browser,
  list: Locator,
  rows: number,
  direction: 1 | -1 = 1,
): Promise<number[]> {
  const text = Array.from({ length: rows }, (_, row) => `<p>Row ${row} of a plain list</p>`).join('');
  const plain = await openPlainPage(browser, `<main style="height: 100vh; overflow: auto">${text}</main>`);
  const ratios = await compareProcessorTime(
    await prepareScrolling(list, direction),
    await prepareScrolling(plain.locator('main'), 1),
  );
  await plain.context().close();
  return ratios;
}

async function fetchAllChats(page: Page, service: Service): Promise<unknown[]> {
  const chats: unknown[] = [];
  while (chats.length < CHATS) {
    const data = { offset: chats.length };
    const answer = await page.request.post(`${service.address}/api/message/contexts`, { data });
    const part: { chats: unknown[] } = await answer.json();
    if (!part.chats?.length) throw new Error(`The service gave ${chats.length} chats only.`);
    chats.push(...part.chats);
  }
  return chats;
}

export async function measureChatList(browser: Browser, service: Service): Promise<number[]> {
  const { page, token } = await openSignedInPage(browser, service);
  await fillWithChats(service, token, CHATS, 0);
  const chats = await fetchAllChats(page, service);
  // Makes the service return all chats in one response. Otherwise the page would have to load more chats a hundred
  // times.
  await service.rule({ method: 'GET', path: '/api/message/contexts/', body: { chats, hasMoreChats: false } });
  await page.goto(`${service.address}/chat`);
  await page.getByText(`Chat ${CHATS}:`).waitFor();
  await waitUntilIdle(page);
  const list = page.locator(':has(> ul > [data-row])');
  const ratios = await compareScrolling(browser, list, CHATS);
  await service.endRules();
  await page.context().close();
  return ratios;
}

export async function measureMessages(browser: Browser, service: Service): Promise<number[]> {
  const page = await openLongChat(browser, service, MESSAGES);
  const ratios = await compareScrolling(browser, messagesOf(page), MESSAGES, -1);
  await page.context().close();
  return ratios;
}

const REST_SECONDS = 2;

/**
 * Returns how many times a second the browser recalculates styles while nobody touches the chat. A single animation can
 * keep the whole page busy.
 */
export async function measureIdleRestyling(browser: Browser, service: Service): Promise<number> {
  const page = await openLongChat(browser, service, 10);
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const before = await readMetric(session, 'RecalcStyleCount');
  await page.waitForTimeout(REST_SECONDS * 1000);
  const count = (await readMetric(session, 'RecalcStyleCount')) - before;
  await page.context().close();
  return count / REST_SECONDS;
}

/** The measurement fails above this number, because the gallery must only draw pictures on or close to the screen. */
const MOST_DRAWN = 150;

export async function measureGallery(browser: Browser, service: Service): Promise<number[]> {
  const { page } = await openSignedInPage(browser, service);
  const media = Array.from({ length: PICTURES }, (_, id) => ({
    id,
    mediaType: id % 10 === 0 ? 'video' : 'image',
    prompt: `Picture ${id} of a long gallery`,
    imageUrl: `/android-chrome-512x512.png?${id}`,
    imageUrl500px: `/android-chrome-512x512.png?${id}`,
    previewUrl: `/android-chrome-512x512.png?${id}`,
    imageGenerationType: 'Flux Ultra',
    isFavorite: id % 7 === 0,
  }));
  await service.rule({ method: 'GET', path: '/api/gallery', body: { media } });
  await page.goto(`${service.address}/images`);
  const tiles = page.locator('[data-test-id="gallery_tile"]');
  await tiles.first().waitFor();
  const ratios = await compareScrolling(browser, page.locator('main > :has([data-test-id="gallery_tile"])'), PICTURES);
  const drawn = await page.locator('main img').count();
  if (drawn > MOST_DRAWN) throw new Error(`The gallery holds ${drawn} pictures at once.`);
  await service.endRules();
  await page.context().close();
  return ratios;
}
