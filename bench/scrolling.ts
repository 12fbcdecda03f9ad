// Long lists under a fast wheel.
import type { Browser, Locator, Page } from '@playwright/test';
import type { Service } from '../tests/road';
import { fillWithChats, messagesOf, openVisit, waitForRest } from './chatPage';
import { FRAME_MS, recordMainThread } from './mainThread';

const CHATS = 2000;
const MESSAGES = 1000;
const DISTANCE = 15_000;
/** More than three screens: as fast as one can still look for something. */
const PIXELS_PER_SECOND = 3000;

/** Tasks that alone take longer than a frame has: each of them drops one. */
async function countLongTasks(page: Page, list: Locator, distance: number): Promise<number> {
  const box = await list.boundingBox();
  if (!box) throw new Error('The list is not on screen.');
  const middle = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  // Whoever turns the wheel already points at the list.
  await page.mouse.move(middle.x, middle.y);
  await waitForRest(page);
  const session = await page.context().newCDPSession(page);
  const before = await list.evaluate(({ scrollTop }) => scrollTop);
  const { tasks } = await recordMainThread(page, () =>
    session.send('Input.synthesizeScrollGesture', {
      ...middle,
      yDistance: distance,
      speed: PIXELS_PER_SECOND,
      gestureSourceType: 'mouse',
    }),
  );
  const moved = Math.abs((await list.evaluate(({ scrollTop }) => scrollTop)) - before);
  if (moved < DISTANCE / 2) throw new Error(`The list moved by ${moved} pixels only.`);
  return tasks.filter(({ ms }) => ms > FRAME_MS).length;
}

async function fetchAllChats(page: Page, service: Service): Promise<unknown[]> {
  const chats: unknown[] = [];
  while (chats.length < CHATS) {
    const data = { offset: chats.length, takeCount: 100 };
    const answer = await page.request.post(`${service.address}/api/message/contexts`, { data });
    const part: { chats: unknown[] } = await answer.json();
    if (!part.chats?.length) throw new Error(`The service gave ${chats.length} chats only.`);
    chats.push(...part.chats);
  }
  return chats;
}

export async function measureChatList(browser: Browser, service: Service): Promise<number> {
  const { page, token } = await openVisit(browser, service);
  await fillWithChats(service, token, CHATS, 0);
  const chats = await fetchAllChats(page, service);
  // All at once, where a user would have pressed for more a hundred times.
  await service.rule({ method: 'GET', path: '/api/message/contexts/', body: { chats, hasMoreChats: false } });
  await page.goto(`${service.address}/chat`);
  await page.getByText(`Chat ${CHATS}:`).waitFor();
  await waitForRest(page);
  const list = page.locator(':has(> ul > [data-row])');
  const count = await countLongTasks(page, list, -DISTANCE);
  await service.endRules();
  await page.context().close();
  return count;
}

export async function measureMessages(browser: Browser, service: Service): Promise<number> {
  const { page, token } = await openVisit(browser, service);
  const [chatId] = await fillWithChats(service, token, 1, MESSAGES);
  await page.goto(`${service.address}/chat?chat_id=${chatId}`);
  await messagesOf(page)
    .getByText(`Question ${MESSAGES / 2}:`)
    .waitFor();
  await waitForRest(page);
  const count = await countLongTasks(page, messagesOf(page), DISTANCE);
  await page.context().close();
  return count;
}

const PICTURES = 2000;
/** What a screen and its surroundings need. */
const MOST_DRAWN = 150;

export async function measureGallery(browser: Browser, service: Service): Promise<number> {
  const { page } = await openVisit(browser, service);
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
  const count = await countLongTasks(page, page.locator('main > .custom-scrollbar'), -DISTANCE);
  const drawn = await page.locator('main img').count();
  if (drawn > MOST_DRAWN) throw new Error(`The gallery holds ${drawn} pictures at once.`);
  await service.endRules();
  await page.context().close();
  return count;
}
