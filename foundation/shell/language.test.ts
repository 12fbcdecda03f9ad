// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { currentLanguage, loadLanguage, translate } from './language';

test('an iPhone loads the default language at once if the application does not contain the requested one', async () => {
  // With this variable set, `asLost` passes the `TypeError` on unchanged, so `loadLanguage` turns
  // to the default language instead of retrying without limit.
  vi.stubEnv('VITE_SITE_URL', 'https://tavrin.example');
  vi.stubGlobal('fetch', async (address: string) => {
    if (!address.endsWith('/ru.json')) throw new TypeError('Load failed');
    return new Response('{"common":{"close":"Закрыть"}}');
  });
  await loadLanguage('it');
  expect(currentLanguage()).toBe('ru');
  expect(translate('common:close')).toBe('Закрыть');
});

test('during a deployment, the client waits for the texts in the language of the user', async () => {
  vi.useFakeTimers();
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(navigator, 'language', 'get').mockReturnValue('ky-KY');
  let isInPlace = false;
  // The text is the language code cut from the address: "/ky.json" gives "ky". So the last check
  // shows which catalogue was loaded.
  vi.stubGlobal('fetch', async (address: string) =>
    isInPlace ? new Response(`{"common":{"close":"${address.slice(-7, -5)}"}}`) : new Response('', { status: 404 }),
  );
  const start = loadLanguage();
  await vi.advanceTimersByTimeAsync(120_000);
  isInPlace = true;
  // Covers one full `NEXT_TRY_MS` pause. The new attempt calls `loadLanguage` without a code, so
  // it chooses "ky" again, not the default.
  await vi.advanceTimersByTimeAsync(3000);
  await start;
  expect(translate('common:close')).toBe('ky');
  logged.mockRestore();
  vi.useRealTimers();
});
