/*
 * Checks that `SHARE_BASE_URL` falls back to the configured site, not to the page's origin.
 */
import { expect, test, vi } from 'vitest';

test("links to chats shared from a phone lead to the service's site, not to the phone's own host", async () => {
  vi.stubGlobal('window', { location: { origin: 'https://localhost' } });
  vi.stubEnv('VITE_SITE_URL', 'https://tavrin.example');
  // Imported after the stubs, because the module reads both values while it loads.
  const { appConfig } = await import('./appConfig');
  expect(appConfig.SHARE_BASE_URL).toBe('https://tavrin.example');
  vi.unstubAllEnvs();
});
