// A long answer grows in a chat that already holds many messages, while the user types the next question.
import type { Browser, Page } from '@playwright/test';
import type { Service } from '../tests/road';
import { composerOf, fillWithChats, messagesOf, openVisit, waitForRest } from './chatPage';
import { busyMs, FRAME_MS, longestMs, recordMainThread } from './mainThread';

const MESSAGES_BEFORE = 200;
const PIECES = 4000;
const PAUSE_MS = 5;
const LETTER_EVERY_MS = 300;
const LETTERS = [...'abcdefgh', 'Space'];
const LONGEST_ANSWER_MS = 120_000;
/** A piece is drawn with the next frame. Work for its neighbours in these two frames counts against us. */
const AFTER_PIECE_MS = 2 * FRAME_MS;

interface StreamFigures {
  /** Main-thread time while the last quarter arrived, against the first. */
  lastToFirst: number;
  longestTaskMs: number;
  /** From the slowest key press to the frame that shows its letter. */
  slowestLetterMs: number;
  /** Main-thread time after the sampled pieces alone. */
  sampledMs: number;
}

/** The browser itself tells how long after a key press the next frame was shown. It leaves out what took under 16 ms. */
const watchLetters = (page: Page) =>
  page.evaluate(() => {
    const durations: number[] = [];
    Object.assign(window, { letterDurations: durations });
    new PerformanceObserver((list) => {
      for (const { name, duration } of list.getEntries()) if (name === 'keydown') durations.push(duration);
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
  });

const readLetters = (page: Page) =>
  page.evaluate(() => (window as unknown as { letterDurations: number[] }).letterDurations);

/** The button for sending rests while an answer grows. */
const isAnswering = (page: Page) => page.locator('[data-test-id="input_submit"]').isDisabled();

async function typeWhileAnswering(page: Page): Promise<void> {
  const latest = Date.now() + LONGEST_ANSWER_MS;
  for (let count = 0; await isAnswering(page); count += 1) {
    if (Date.now() > latest) throw new Error(`The answer did not end: ${(await readMessages(page)).slice(-200)}`);
    await page.keyboard.press(LETTERS[count % LETTERS.length] as string);
    await page.waitForTimeout(LETTER_EVERY_MS);
  }
}

const readMessages = (page: Page) => messagesOf(page).innerText();

export async function measureStream(
  browser: Browser,
  service: Service,
  answer: string,
  samples: number,
): Promise<StreamFigures> {
  const { page, token } = await openVisit(browser, service);
  const [chatId] = await fillWithChats(service, token, 1, MESSAGES_BEFORE);
  await service.answer({ text: answer, pieces: PIECES, pieceMs: PAUSE_MS, times: 1 });
  await page.goto(`${service.address}/chat?chat_id=${chatId}`);
  await messagesOf(page)
    .getByText(`Question ${MESSAGES_BEFORE / 2}:`)
    .waitFor();
  await waitForRest(page);
  await watchLetters(page);

  const { tasks, arrivalsOf } = await recordMainThread(page, async () => {
    await composerOf(page).fill('Tell me everything');
    await composerOf(page).press('Enter');
    await typeWhileAnswering(page);
    await waitForRest(page);
  });
  const lastHeading = answer.match(/Section \d+$/gm)?.at(-1) ?? '';
  if (!(await readMessages(page)).includes(lastHeading)) throw new Error('The answer is not whole.');

  const arrivals = arrivalsOf('/message/streaming');
  const [start = 0, end = 0] = [arrivals[0], arrivals.at(-1)];
  const quarter = (end - start) / 4;
  const letters = await readLetters(page);
  await page.context().close();

  const sampled = Array.from({ length: samples }, (_, index) => {
    const at = arrivals[Math.floor(((index + 1) * (arrivals.length - 1)) / samples)] ?? 0;
    return busyMs(tasks, at, at + AFTER_PIECE_MS);
  });
  return {
    lastToFirst: busyMs(tasks, end - quarter, end) / busyMs(tasks, start, start + quarter),
    longestTaskMs: longestMs(tasks.filter(({ atMs }) => atMs >= start && atMs <= end)),
    slowestLetterMs: Math.max(16, ...letters),
    sampledMs: sampled.reduce((sum, ms) => sum + ms, 0),
  };
}
