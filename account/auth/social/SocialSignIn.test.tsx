// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { MemoryRouter, useLocation } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { fakeService } from '~/foundation/http/testing/fakeService';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import type { FakePhone } from '~/foundation/native/testing/fakePhone';
import { replaceUser } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { SocialSignIn } from './SocialSignIn';

/**
 * Replaced once for the whole file, so calls pile up from test to test until `beforeEach` clears
 * them. `mockClear` drops the calls but keeps the empty return value.
 */
const errorToast = vi.spyOn(toasts, 'errorToast').mockReturnValue('');
/**
 * The tests write straight into the shared `appConfig`, so `afterEach` copies these values back.
 */
const settings = { ...appConfig };
const browser = nativeBridge();

beforeEach(() => {
  errorToast.mockClear();
  localStorage.clear();
});
// Unmounting also removes Google's script from the page. `window.google` has to go too, because
// `GoogleOneTap` adds no script while it exists, and the next test would find none.
afterEach(() => {
  cleanup();
  Object.assign(appConfig, settings);
  setNativeBridge(browser);
  delete window.google;
});

/**
 * An `output` element has the role `status`, so the tests read the router's current path with
 * `getByRole('status')`.
 */
const Address = () => <output>{useLocation().pathname}</output>;

/**
 * The query goes to the router only; `window.location` stays as it is. Waiting for the dynamic
 * imports inside `act` lets the lazily loaded parts render before a test looks for them.
 */
async function open(query = '') {
  render(
    <MemoryRouter initialEntries={[`/auth/sign-in${query}`]}>
      <SocialSignIn />
      <Address />
    </MemoryRouter>,
  );
  await act(() => vi.dynamicImportSettled());
}

const providers = () => screen.getAllByRole('button').map((button) => button.dataset.testId);
/**
 * Searches the whole document, because `GoogleOneTap` appends its script to the body, outside the
 * rendered component.
 */
const scripts = () => [...document.querySelectorAll('script')];
const EVERYTHING = { VK_APP_ID: '7', GOOGLE_CLIENT_ID: 'client', TELEGRAM_LOGIN_BOT: 'bot' };

// With all settings, the two scripts are Google's prompt and Telegram's button. The source
// `sync_1` removes both and VK but leaves Yandex, while the international site also loses Yandex.
test.each([
  ['to a site without settings', {}, '', ['sign_in_Google', 'sign_in_Yandex'], 0],
  ['to a site with all settings', EVERYTHING, '', ['sign_in_Google', 'sign_in_VK', 'sign_in_Yandex'], 2],
  ['who wants to connect an account', EVERYTHING, '?utm_source=sync_1', ['sign_in_Google', 'sign_in_Yandex'], 0],
  ['to the international site', { ...EVERYTHING, IS_INTERNATIONAL: true }, '', ['sign_in_Google'], 0],
])('a visitor %s is offered only what works', async (_, changes, query, buttons, scriptCount) => {
  Object.assign(appConfig, changes);
  await open(query);
  expect(providers()).toEqual(buttons);
  expect(scripts()).toHaveLength(scriptCount);
});

test("Telegram's button gets the address to return to, with the campaign", async () => {
  Object.assign(appConfig, { TELEGRAM_LOGIN_BOT: 'bot' });
  await open('?utm_source=feed');
  const { telegramLogin, authUrl } = scripts()[0]?.dataset ?? {};
  expect(telegramLogin).toBe('bot');
  expect(authUrl).toMatch(/\/api\/oauth2\/redirect\/telegram\?utm_source=feed$/);
});

// The router is at the sign-in page, but `window.location` holds the secret link, which is what a
// script in the page would read.
test('Telegram gets the address of the sign-up instead of the secret link of a shared chat', async () => {
  Object.assign(appConfig, { TELEGRAM_LOGIN_BOT: 'bot', SITE_URL: 'https://site.example' });
  window.history.replaceState(null, '', '/share?token=secret');
  const create = vi.spyOn(document, 'createElement');
  await open('?utm_source=feed');
  // This script is outside the page, as the check of `isConnected` below shows, so `scripts()`
  // can't find it. The spy on `createElement` catches it instead.
  const created = create.mock.results.map(({ value }) => value as Element);
  const script = created.find((element) => element.matches('[src*="telegram"]')) as Element;

  // Like Telegram's script, puts a frame beside itself, with the page's address. In the page, the frame would load.
  const frame = document.createElement('iframe');
  frame.src = `https://telegram.example/?return_to=${encodeURIComponent(window.location.href)}`;
  script.before(frame);
  expect(frame.isConnected).toBe(false);
  // The load event is the signal to move the frame into the page. By then its `return_to` must
  // hold the sign-up address with the campaign, not `/share?token=secret`.
  fireEvent.load(script);
  const address = new URL(document.querySelector('iframe')?.src ?? '').searchParams.get('return_to');
  expect(address).toBe('https://site.example/auth/sign-up?utm_source=feed');
  // `afterEach` undoes neither the spy nor the changed address, so the test does it itself.
  create.mockRestore();
  window.history.replaceState(null, '', '/');
});

test("Google's prompt signs the user in, and appears only once", async () => {
  Object.assign(appConfig, { GOOGLE_CLIENT_ID: 'client' });
  const { requests } = fakeService({ 'POST /oauth2/redirect/google-onetap': { redirectPath: '/chat' } });
  await open('?utm_source=feed');
  const identity = { initialize: vi.fn(), prompt: vi.fn(), cancel: vi.fn() };
  // Set only after the component has mounted, because an existing `window.google` would keep it
  // from adding the script whose load event is fired next.
  window.google = { accounts: { id: identity } };
  fireEvent.load(scripts()[0] as HTMLScriptElement);
  expect(identity.prompt).toHaveBeenCalledOnce();

  const [{ client_id, callback }] = identity.initialize.mock.lastCall ?? [];
  expect(client_id).toBe('client');
  // An answer without a credential shows the error and sends nothing, so the list of requests
  // below has a single entry.
  await act(() => callback({}));
  expect(errorToast).toHaveBeenCalledWith('unknown_error_repeat');
  await act(() => callback({ credential: 'signed' }));
  expect(requests).toEqual([
    { call: 'POST /oauth2/redirect/google-onetap', body: { credential: 'signed', utmSource: 'feed' } },
  ]);
  expect(screen.getByRole('status').textContent).toBe('/chat');

  // `window.google` is still set at this point, as it is after a real visit, so the second mount
  // adds no script.
  cleanup();
  await open();
  expect(scripts()).toHaveLength(0);
});

test("Google's prompt stays open on the next page, but closes when the user signs in another way", async () => {
  Object.assign(appConfig, { GOOGLE_CLIENT_ID: 'client' });
  await open();
  const identity = { initialize: vi.fn(), prompt: vi.fn(), cancel: vi.fn() };
  window.google = { accounts: { id: identity } };
  fireEvent.load(scripts()[0] as HTMLScriptElement);
  // Unmounting removes the script but not the subscription to the user store, so the later
  // `replaceUser` still closes the prompt.
  cleanup();
  expect(identity.cancel).not.toHaveBeenCalled();
  replaceUser({ id: 7 } as UserRecord);
  expect(identity.cancel).toHaveBeenCalledOnce();
});

/**
 * Returns a function, so the rejected promise comes into being only when the sheet is opened,
 * where the sign-in can catch it.
 */
const refuse = (message: string) => () => Promise.reject(new Error(message));
const answerWithoutToken = () => ({ result: { responseType: 'online', idToken: null } });

// Without an answer of its own, a row uses the fake phone's default, which yields the token
// `chosen account`. The two platforms word a closed sheet differently, and neither wording may
// show a toast.
test.each<[string, FakePhone['platform'], (() => unknown) | undefined, string, string[]]>([
  ['signs the user in', 'android', undefined, '/chat', []],
  ['signs the user in', 'ios', undefined, '/chat', []],
  ['returns no token', 'android', answerWithoutToken, '/auth/sign-in', []],
  ['is closed', 'android', refuse('Google Sign-In cancelled by user'), '/auth/sign-in', []],
  ['is closed', 'ios', refuse('The user canceled the sign-in flow.'), '/auth/sign-in', []],
  ['fails', 'android', refuse('Google Sign-In failed: 7'), '/auth/sign-in', ['unknown_error_repeat']],
])("the phone's Google sheet %s on %s", async (_, platform, answer, destination, messages) => {
  const bridge = createFakeBridge({ platform });
  if (answer) bridge.phone.methods['SocialLogin.login'] = answer;
  setNativeBridge(bridge);
  // The spy outlives each row, so `mockReset` discards the calls of the row before.
  const log = vi.spyOn(console, 'error').mockReset().mockReturnValue();
  const hasAccount = destination === '/chat';
  // A missing token ends the sign-in without an error. A closed sheet rejects, so it is logged
  // once although the user sees no message.
  const isRefused = !hasAccount && answer !== answerWithoutToken;
  const service = fakeService({ 'POST /login/google-native': { token: 'session', user: { id: 5 } } });
  await open();
  expect(providers()).toEqual(['sign_in_Google']);
  fireEvent.click(screen.getByRole('button'));
  // When the sheet rejects, the path never changes from `/auth/sign-in`, so the logged error is
  // what shows that the attempt is over.
  await waitFor(() => {
    expect(screen.getByRole('status').textContent).toBe(destination);
    expect(log).toHaveBeenCalledTimes(isRefused ? 1 : 0);
  });
  expect(errorToast.mock.calls.flat()).toEqual(messages);
  expect(service.sent('POST /login/google-native')).toEqual(hasAccount ? [{ idToken: 'chosen account' }] : []);
  expect(bridge.phone.preferences.token).toBe(hasAccount ? 'session' : undefined);
});
