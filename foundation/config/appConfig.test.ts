import { expect, test, vi } from 'vitest';

test("chats that a phone shares are found on the service's site, not on the phone's own host", async () => {
  vi.stubGlobal('window', { location: { origin: 'https://localhost' } });
  vi.stubEnv('VITE_SITE_URL', 'https://tavrin.example');
  const { appConfig } = await import('./appConfig');
  expect(appConfig.SHARE_BASE_URL).toBe('https://tavrin.example');
  vi.unstubAllEnvs();
});
