// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { currentLanguage, startLanguage, translate } from './language';

test('on an iPhone, where a file that the application lacks counts as lost, an unknown language gives way at once', async () => {
  vi.stubEnv('VITE_SITE_URL', 'https://tavrin.example');
  vi.stubGlobal('fetch', async (address: string) => {
    if (!address.endsWith('/ru.json')) throw new TypeError('Load failed');
    return new Response('{"common":{"close":"Закрыть"}}');
  });
  await startLanguage('it');
  expect(currentLanguage()).toBe('ru');
  expect(translate('common:close')).toBe('Закрыть');
});
