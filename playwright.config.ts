import { defineConfig } from '@playwright/test';
import { findBrowser } from './tests/browser';

export default defineConfig({
  testDir: 'tests',
  testMatch: '*.spec.ts',
  fullyParallel: true,
  workers: '75%',
  // On a machine that is kept busy a road may miss its time; the report still names it as flaky.
  retries: process.env.CI ? 1 : 0,
  forbidOnly: Boolean(process.env.CI),
  timeout: 60_000,
  // A busy machine may take its time.
  expect: { timeout: 30_000 },
  reporter: 'list',
  use: {
    launchOptions: { executablePath: findBrowser() },
    // Compressing the client anew for each worker would take longer than the tests of some.
    extraHTTPHeaders: { 'Accept-Encoding': 'identity' },
    // Drawing what never rests takes a sixth of the processor's time, and can't be pressed. Nor does a colour on its way
    // stand still to be measured.
    contextOptions: { reducedMotion: 'reduce' },
    locale: 'en-US',
    viewport: { width: 1440, height: 900 },
    testIdAttribute: 'data-test-id',
  },
});
