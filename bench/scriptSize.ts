import { gzipSync } from 'node:zlib';
import type { Page, Response } from '@playwright/test';
import { waitForRest } from './chatPage';

/** Kilobytes of compressed script that a page has fetched once it rests, whatever it fetched them for. */
export async function measureScripts(page: Page, address: string): Promise<number> {
  const responses: Response[] = [];
  page.on('response', (response) => responses.push(response));
  await page.goto(address);
  await waitForRest(page);
  const scripts = responses.filter((response) => /javascript/.test(response.headers()['content-type'] ?? ''));
  const sizes = await Promise.all(scripts.map(async (script) => gzipSync(await script.body(), { level: 9 }).length));
  if (sizes.length === 0) throw new Error(`${address} fetched no script.`);
  return sizes.reduce((sum, size) => sum + size, 0) / 1000;
}
