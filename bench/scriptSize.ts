// Measures how much script a page loads at its start. The benchmark and a browser test use the same limits.
import { gzipSync } from 'node:zlib';
import type { Page, Response } from '@playwright/test';
import { waitUntilIdle } from './chatPage';

export const SCRIPT_LIMITS_KB = { signIn: 175, chat: 247 };

/**
 * Code that loads after a timer of at least this length isn't counted, because users can already work with the page by
 * then.
 */
const IGNORED_TIMER_MS = 2000;

/**
 * Returns how many kilobytes of compressed script a page loads at its start, including scripts that it only preloads.
 */
export async function measureScripts(page: Page, address: string): Promise<number> {
  const content = `{
    const { setTimeout } = window;
    window.setTimeout = (run, ms, ...rest) => (ms >= ${IGNORED_TIMER_MS} ? 0 : setTimeout(run, ms, ...rest));
  }`;
  await page.addInitScript({ content });
  const responses: Response[] = [];
  page.on('response', (response) => responses.push(response));
  await page.goto(address);
  await waitUntilIdle(page);
  const scripts = responses.filter((response) => /javascript/.test(response.headers()['content-type'] ?? ''));
  // Counts each file once. A file that is preloaded and run later comes from the browser's cache the second time.
  const files = new Map(scripts.map((script) => [script.url(), script]));
  const sizes = await Promise.all(
    [...files.values()].map(async (script) => gzipSync(await script.body(), { level: 9 }).length),
  );
  if (sizes.length === 0) throw new Error(`${address} fetched no script.`);
  return sizes.reduce((sum, size) => sum + size, 0) / 1000;
}
