import { gzipSync } from 'node:zlib';
import type { Page, Response } from '@playwright/test';
import { waitForRest } from './chatPage';

/**
 * Kilobytes of compressed script that a page has fetched once it rests, whatever it fetched them for. Only what a page
 * fetches ahead for others doesn't count: the line is a metered one, where it doesn't.
 */
export async function measureScripts(page: Page, address: string): Promise<number> {
  await page.addInitScript(() => Object.defineProperty(navigator, 'connection', { value: { saveData: true } }));
  const responses: Response[] = [];
  page.on('response', (response) => responses.push(response));
  await page.goto(address);
  await waitForRest(page);
  const scripts = responses.filter((response) => /javascript/.test(response.headers()['content-type'] ?? ''));
  // What is fetched first and run afterwards comes from the browser's own store the second time.
  const files = new Map(scripts.map((script) => [script.url(), script]));
  const sizes = await Promise.all(
    [...files.values()].map(async (script) => gzipSync(await script.body(), { level: 9 }).length),
  );
  if (sizes.length === 0) throw new Error(`${address} fetched no script.`);
  return sizes.reduce((sum, size) => sum + size, 0) / 1000;
}
