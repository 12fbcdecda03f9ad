// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, cleanup, render, screen, waitFor } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { ensureUserRefetchOnReturn } from '~/account/payment/paymentWindow';
import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { fakeService } from '~/foundation/http/testing/fakeService';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import { UserProvider } from '~/foundation/shell/UserProvider';
import { TelegramConnect } from './TelegramConnect';

/**
 * Copied before a test runs, because `open` changes `appConfig` itself and the values have to be
 * put back after each test.
 */
const settings = { ...appConfig };
const browser = nativeBridge();

afterEach(() => {
  cleanup();
  localStorage.clear();
  Object.assign(appConfig, settings);
  setNativeBridge(browser);
});

/**
 * The settings and the fake service have to be in place before the render: the component reads the
 * bot name while it renders and requests the link in an effect as soon as it is mounted.
 */
async function open(link: string, query = '') {
  Object.assign(appConfig, { TELEGRAM_LOGIN_BOT: 'bot', SITE_URL: 'https://site.example' });
  fakeService({ 'GET /connect-telegram/link?isInternational=false': { link } });
  render(
    <MantineProvider>
      <MemoryRouter initialEntries={[`/profile${query}`]}>
        <UserProvider initialUser={{ id: 7 } as UserRecord}>
          <TelegramConnect />
        </UserProvider>
      </MemoryRouter>
    </MantineProvider>,
  );
  // Lets the answer to the link request arrive and render, because the button has no address until
  // then.
  await act(async () => {});
}

/**
 * The script element stays in the page here, since jsdom doesn't load external scripts by default.
 * So the test can read the data that Telegram's script would get.
 */
const widget = () => document.querySelector('script');
const toBot = () => screen.getByText('go_to_bot').closest('a');

// The separator depends on the page's query: without one, `user_id` follows a "?", and after
// `?utm_source=feed` it follows a "&".
test.each([
  ['', '?user_id=7'],
  ['?utm_source=feed', '?utm_source=feed&user_id=7'],
])('on a page with the query %j, Telegram sends the browser back with %j', async (query, back) => {
  await open('https://t.me/bot?start=1', query);
  expect(widget()?.dataset.authUrl).toBe(`https://site.example/api/user-sync/telegram${back}`);
  expect(toBot()?.getAttribute('href')).toBe('https://t.me/bot?start=1');
});

test('the phone app only offers the bot, and an unsafe link is not used', async () => {
  setNativeBridge(createFakeBridge());
  await open('javascript:alert(1)');
  expect(widget()).toBeNull();
  // `safeHref` drops the `javascript:` address, and React leaves out an attribute that is
  // undefined.
  expect(toBot()?.hasAttribute('href')).toBe(false);
});

test('after a payment the user is still refetched on return when the dialog has closed', async () => {
  ensureUserRefetchOnReturn();
  await open('https://t.me/bot?start=1');
  cleanup();
  // Set up after the unmount, so that this list doesn't contain the link request that `open`
  // caused.
  const { requests } = fakeService();
  window.dispatchEvent(new Event('focus'));
  await waitFor(() => expect(requests.map(({ call }) => call)).toEqual(['GET /user']));
});
