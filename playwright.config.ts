import { defineConfig } from '@playwright/test';
import { findBrowser } from './tests/browser';

export default defineConfig({
  testDir: 'tests',
  testMatch: '*.spec.ts',
  fullyParallel: true,
  workers: '75%',
  // In CI, a failed test runs a second time, because it may have timed out on a busy machine. If the second run
  // succeeds, the report lists the test as flaky.
  retries: process.env.CI ? 1 : 0,
  forbidOnly: Boolean(process.env.CI),
  timeout: 60_000,
  // Long, because a busy machine can be slow.
  expect: { timeout: 30_000 },
  reporter: 'list',
  use: {
    launchOptions: { executablePath: findBrowser() },
    // No compression. Each worker starts its own server, and compressing the client there can take longer than the
    // worker's tests.
    extraHTTPHeaders: { 'Accept-Encoding': 'identity' },
    // Endless animations would take a sixth of the processor's time, and Playwright can't click elements that move.
    // Colours can't be measured during a transition either.
    contextOptions: { reducedMotion: 'reduce' },
    locale: 'en-US',
    viewport: { width: 1440, height: 900 },
    testIdAttribute: 'data-test-id',
  },
});
