// Measures a long answer that grows in a chat with many messages, while the user types the next question. For
// comparison, react-markdown draws the same answer on another page at the same time.
import type { Browser, Page } from '@playwright/test';
import type { Service } from '~/tests/fixtures';
import { composerOf, messagesOf, openLongChat, waitUntilIdle } from './chatPage';
import { busyMs, FRAME_MS, longestMs, recordAnswer } from './mainThread';
import { openRival } from './rival';

const MESSAGES_BEFORE = 200;
const PIECES = 4000;
const PAUSE_MS = 5;
const SAMPLES = 20;
const LETTERS = [...'abcdefgh', 'Space'];
const LONGEST_ANSWER_MS = 120_000;
/**
 * How long the client's work is measured after a piece of the answer has arrived. The client draws the piece in the
 * next frame. Work for other pieces in this time is measured, too, so the client can look slower than it is, but not
 * faster.
 */
const AFTER_PIECE_MS = 2 * FRAME_MS;

interface StreamFigures {
  /** Main-thread time while the last quarter of the answer arrived, divided by the time for the first quarter. */
  lastToFirst: number;
  /**
   * Mean duration of the ten longest main-thread tasks, divided by the time in which react-markdown draws the whole
   * answer once.
   */
  longest: number;
  /**
   * Main-thread time after a new piece of the answer, divided by the time in which react-markdown draws the answer up
   * to that piece.
   */
  shareOfRival: number;
}

/** Tells whether an answer is still growing, because the button for sending is disabled until its end. */
const isAnswering = (page: Page) => page.locator('[data-test-id="input_submit"]').isDisabled();

export async function measureStream(browser: Browser, service: Service, answer: string): Promise<StreamFigures> {
  const rival = await openRival(browser);
  const page = await openLongChat(browser, service, MESSAGES_BEFORE);
  await service.answer({ text: answer, pieces: PIECES, pieceMs: PAUSE_MS, times: 1 });
  const latest = Date.now() + LONGEST_ANSWER_MS;
  const rivalMs: number[] = [];

  const { tasks, arrivals } = await recordAnswer(page, async () => {
    await composerOf(page).fill('Tell me everything');
    await composerOf(page).press('Enter');
    while (rivalMs.length < SAMPLES || (await isAnswering(page))) {
      if (Date.now() > latest) throw new Error('The answer did not end.');
      await page.keyboard.press(LETTERS[rivalMs.length % LETTERS.length] as string);
      const share = Math.min(1, (rivalMs.length + 1) / SAMPLES);
      rivalMs.push(await rival.drawMs(answer.slice(0, Math.round(answer.length * share))));
    }
    await waitUntilIdle(page);
  });
  const lastHeading = answer.match(/Section \d+$/gm)?.at(-1) ?? '';
  if (!(await messagesOf(page).innerText()).includes(lastHeading)) throw new Error('The answer is not whole.');
  await Promise.all([rival.close(), page.context().close()]);

  const [start = 0, end = 0] = [arrivals[0], arrivals.at(-1)];
  const quarter = (end - start) / 4;
  const sampledMs = Array.from({ length: SAMPLES }, (_, index) => {
    const at = arrivals[Math.floor(((index + 1) * (arrivals.length - 1)) / SAMPLES)] ?? 0;
    return busyMs(tasks, at, at + AFTER_PIECE_MS);
  });
  return {
    lastToFirst: busyMs(tasks, end - quarter, end) / busyMs(tasks, start, start + quarter),
    longest: longestMs(tasks.filter(({ atMs }) => atMs >= start && atMs <= end)) / (rivalMs[SAMPLES - 1] ?? 0),
    shareOfRival: sum(sampledMs) / sum(rivalMs.slice(0, SAMPLES)),
  };
}

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);
