// Measures how long a new user waits for the chat on a slow connection. Compares this time with a bare download of as
// many bytes on the same connection.
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Browser, CDPSession, Page } from '@playwright/test';
import type { Service } from '~/tests/fixtures';
import { composerOf, openSignedInPage } from './chatPage';

const LINE = { offline: false, latency: 400, downloadThroughput: 125_000, uploadThroughput: 125_000 };
const LONGEST_MS = 60_000;

async function slowDown(page: Page): Promise<CDPSession> {
  const session = await page.context().newCDPSession(page);
  await session.send('Network.enable');
  await session.send('Network.emulateNetworkConditions', LINE);
  return session;
}

/** Returns how long it takes until the composer appears, and how many bytes have arrived by then. */
async function visit(browser: Browser, service: Service) {
  const { page } = await openSignedInPage(browser, service);
  const session = await slowDown(page);
  let bytes = 0;
  session.on('Network.dataReceived', ({ encodedDataLength }) => {
    bytes += encodedDataLength;
  });
  const start = performance.now();
  await page.goto(`${service.address}/chat`, { waitUntil: 'commit' });
  await composerOf(page).waitFor({ timeout: LONGEST_MS });
  const ms = performance.now() - start;
  await page.context().close();
  return { ms, bytes };
}

/** Returns how long it takes to download one file of this size, without using it. */
async function download(browser: Browser, bytes: number): Promise<number> {
  const server = createServer((request, answer) => answer.end(request.url === '/file' ? randomBytes(bytes) : ''));
  server.listen(0);
  await once(server, 'listening');
  const page = await browser.newPage();
  await page.goto(`http://localhost:${(server.address() as AddressInfo).port}`);
  await slowDown(page);
  const ms = await page.evaluate(async () => {
    const start = performance.now();
    await (await fetch('/file')).arrayBuffer();
    return performance.now() - start;
  });
  await page.close();
  server.close();
  return ms;
}

export async function measureFirstVisit(browser: Browser, service: Service): Promise<number> {
  const { ms, bytes } = await visit(browser, service);
  return ms / (await download(browser, bytes));
}
