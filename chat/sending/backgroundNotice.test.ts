// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { notifyAnswerInBackground } from './backgroundNotice';

const iconAddress = () => document.querySelector('link')?.getAttribute('href');

afterEach(() => vi.restoreAllMocks());

test.each([
  ['granted', 'granted', 1, '/favicon-notify.ico'],
  ['default', 'granted', 1, '/favicon-notify.ico'],
  ['default', 'denied', 0, '/favicon.ico'],
  ['denied', 'denied', 0, '/favicon.ico'],
])('a notice needs permission: %s, then %s', async (permission, answer, count, icon) => {
  document.head.innerHTML = '<link rel="icon" href="/favicon.ico">';
  vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  const shown: unknown[] = [];
  const Notice = class {
    static permission = permission;
    static requestPermission = async () => answer;
    constructor(...notice: unknown[]) {
      shown.push(notice);
    }
  };
  vi.stubGlobal('Notification', Notice);

  await notifyAnswerInBackground('News', 'a'.repeat(150));
  expect(shown).toHaveLength(count);
  expect(iconAddress()).toBe(icon);
  if (count) expect(shown[0]).toMatchObject(['News', { body: `${'a'.repeat(100)}...` }]);
  window.dispatchEvent(new Event('focus'));
  expect(iconAddress()).toBe('/favicon.ico');
});

test('a user who looks at the page needs no notice', async () => {
  document.head.innerHTML = '<link rel="icon" href="/favicon.ico">';
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  await notifyAnswerInBackground('News', 'text');
  expect(iconAddress()).toBe('/favicon.ico');
});
