// Measures the page's longest tasks while six models answer the same question at the same time, side by side.
import type { Browser, Page } from '@playwright/test';
import type { Service } from '~/tests/fixtures';
import { openSignedInPage, waitUntilIdle } from './chatPage';
import { longestMs, recordAnswer } from './mainThread';
import { median } from './processorTime';
import { openRival } from './rival';

const MODELS = 6;
const PIECES = 400;
const PAUSE_MS = 20;

const windowOf = (page: Page) => page.getByRole('dialog', { name: 'Use multiple models' });
const firstField = (page: Page) => windowOf(page).locator('[data-test-id="chat_input"]');

/**
 * Resolves when all six answers are complete. After each answer, the page sends a request for the chat's messages, so
 * this function counts these requests. It doesn't search the page for the answers' texts, because that would keep the
 * page busy.
 */
function sixAnswers(page: Page): Promise<void> {
  let count = 0;
  return new Promise((resolve) => {
    page.on('request', (request) => {
      if (/\/message\/chat\/\d+$/.test(request.url())) count += 1;
      if (count === MODELS) resolve();
    });
  });
}

async function openSixModels(page: Page): Promise<void> {
  await page.locator('[data-test-id="chat_model_switcher_button"]').first().click();
  const picker = page.getByRole('dialog');
  const boxes = picker.getByRole('checkbox');
  await boxes.first().waitFor();
  for (let place = 0; (await picker.getByRole('checkbox', { checked: true }).count()) < MODELS; place += 1) {
    await boxes.nth(place).check();
  }
  await picker.getByRole('button', { name: 'Apply' }).click();
  await firstField(page).waitFor();
}

/**
 * Lets six models answer at the same time. Returns the mean duration of the page's ten longest tasks, divided by the
 * time that react-markdown needs to draw one whole answer.
 */
export async function measureSixStreams(browser: Browser, service: Service, answer: string): Promise<number> {
  const rival = await openRival(browser);
  const { page } = await openSignedInPage(browser, service);
  await service.answer({ text: answer, pieces: PIECES, pieceMs: PAUSE_MS, times: MODELS });
  await page.goto(`${service.address}/chat`);
  await openSixModels(page);
  await waitUntilIdle(page);

  const rivalMs: number[] = [];
  const { tasks, arrivals } = await recordAnswer(page, async () => {
    let areWhole = false;
    const answered = sixAnswers(page).then(() => {
      areWhole = true;
    });
    await firstField(page).fill('Tell me everything');
    await page.keyboard.press('Enter');
    while (!areWhole) {
      rivalMs.push(await rival.drawMs(answer));
      await rival.drawMs('');
    }
    await answered;
    await waitUntilIdle(page);
  });
  const ends = await windowOf(page)
    .getByText(answer.match(/Section \d+$/gm)?.at(-1) ?? '', { exact: true })
    .count();
  if (ends !== MODELS) throw new Error(`Only ${ends} answers are whole.`);
  await Promise.all([rival.close(), page.context().close()]);
  const [start = 0] = arrivals;
  return longestMs(tasks.filter(({ atMs }) => atMs >= start)) / median(rivalMs);
}
