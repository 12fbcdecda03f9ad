// Measures the processor time for typing into a long question below a long chat, compared with a plain text field.
import type { Browser, Locator } from '@playwright/test';
import type { Service } from '~/tests/fixtures';
import { composerOf, openLongChat, openPlainPage } from './chatPage';
import { compareProcessorTime, waitForFrame } from './processorTime';

const MESSAGES = 200;
/**
 * The sentence has 31 characters with its space, so the question is 4,960 characters long.
 */
const QUESTION = 'What a careful question it is. '.repeat(160);
const LETTERS = 'and so on ';

/**
 * Fills the field and moves the cursor to the end before the stopwatches exist, so this
 * preparation isn't part of the measured time. Each call of `act` adds ten more characters to the
 * field.
 */
async function startTyping(field: Locator) {
  const page = field.page();
  await field.fill(QUESTION);
  await field.press('End');
  const act = async () => {
    for (const letter of LETTERS) {
      await page.keyboard.press(letter === ' ' ? 'Space' : letter);
      // Makes the page draw after each letter. Otherwise several letters could share one frame,
      // and the work per letter would vary.
      await waitForFrame(page);
    }
  };
  return { page, act };
}

export async function measureTyping(browser: Browser, service: Service): Promise<number[]> {
  const page = await openLongChat(browser, service, MESSAGES);
  const plain = await openPlainPage(browser, '<textarea rows="8" cols="80"></textarea>');
  const ratios = await compareProcessorTime(
    await startTyping(composerOf(page)),
    await startTyping(plain.locator('textarea')),
  );
  await Promise.all([page.context().close(), plain.context().close()]);
  return ratios;
}
