// @vitest-environment jsdom
import { act, cleanup, render, screen } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { deleteCookie, getCookie, setCookie } from '~/foundation/config/cookieStore';
import { HttpError } from '~/foundation/http/httpError';
import { tokenStore } from '~/foundation/http/tokenStore';
import { AuthGuard, authStateOf, redirectFor } from './AuthGuard';
import { selectedSubscriptionStore } from './selectedSubscription';
import { userStore } from './user';

/**
 * `vi.mock` runs before the imports, so its factory can only use a function that `vi.hoisted` has
 * made even earlier. The tests share this one mock. Those that count calls or set lasting answers
 * reset it first, so that nothing left over from an earlier test answers their requests.
 */
const getUser = vi.hoisted(() => vi.fn());
vi.mock('~/foundation/api/userApi', () => ({ getUser }));

// Unmounting runs the guard's effect cleanup, so a request still under way can no longer redirect.
// Stores, cookies, `localStorage` and the window's address are not reset here. A test that depends
// on them must set them itself.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

test.each([
  ['/', true, '/chat'],
  ['/auth/sign-in', true, '/chat'],
  ['/verify', true, '/chat'],
  ['/images', true, undefined],
  ['/', false, '/auth/sign-up'],
  ['/images', false, '/auth/sign-up'],
  ['/auth/sign-in', false, undefined],
])('%s redirects (signed in: %s) to %s', (path, isSignedIn, target) => {
  expect(redirectFor(path, isSignedIn)).toBe(target);
});

// With a token, the same status can mean different things. A 500 on '/chat' keeps a known user
// signed in but makes an unknown one wait, while a 503 on '/auth/sign-in' waits even for a known
// user. A 429 is below 500, so it is `isTransient` that turns it into 'retry'.
test.each([
  [200, '/chat', false, 'signedIn'],
  [200, '/auth/sign-in', false, 'signedIn'],
  [401, '/chat', true, 'signedOut'],
  [401, '/auth/sign-in', true, 'visitor'],
  [403, '/chat', true, 'staysSignedIn'],
  [403, '/chat', false, 'visitor'],
  [403, '/auth/sign-in', true, 'visitor'],
  [500, '/chat', true, 'staysSignedIn'],
  [500, '/chat', false, 'retry'],
  [500, '/auth/sign-in', false, 'retry'],
  [429, '/chat', false, 'retry'],
  [503, '/auth/sign-in', false, 'retry'],
  [503, '/auth/sign-in', true, 'retry'],
])('status %i on %s (user known before: %s) means %s', (status, path, isIn, authState) => {
  const user = status === 200 ? ({ id: 1 } as UserRecord) : new HttpError(status, { message: 'Sorry' });
  expect(authStateOf({ token: 'kept', user }, path, isIn)).toBe(authState);
});

// Both rules that use `isUserKnown` also require a token. Without one, the 401 ends the session,
// and the other failures reach the last line of `authStateOf`, where 503 is inconclusive and 403
// is not.
test.each([
  [401, 'signedOut'],
  [403, 'visitor'],
  [503, 'unknown'],
])('status %i without a token means %s, even if a user was known before', (status, standing) => {
  expect(authStateOf({ token: null, user: new HttpError(status, {}) }, '/chat', true)).toBe(standing);
});

// The check for 'retry' must come before the one for 'signedOut'. Otherwise this 401 would delete
// the token, although the response was not received completely.
test('a 401 with an incomplete body is retried', () => {
  expect(authStateOf({ token: 'kept', user: new HttpError(401, '', false) }, '/chat', false)).toBe('retry');
});

/**
 * The memory router has its own location, separate from `window.location`. The guard takes the
 * path from the router, but the query and hash from the window, so tests about URL parameters must
 * set both.
 */
function open(path: string) {
  const router = createMemoryRouter([{ path: '*', element: <AuthGuard>the page</AuthGuard> }], {
    initialEntries: [path],
  });
  render(<RouterProvider router={router} />);
  return router;
}

test('a page for visitors opens without a request', () => {
  getUser.mockReset();
  open('/share?token=1');
  expect(screen.getByText('the page')).toBeTruthy();
  expect(getUser).not.toHaveBeenCalled();
});

test('a response that arrives after the user has opened another page neither redirects nor signs out', async () => {
  const clearTokens = vi.spyOn(tokenStore, 'clearTokens').mockResolvedValue();
  let refuse = (_: HttpError) => {};
  getUser.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));
  getUser.mockResolvedValueOnce({ id: 1 } as UserRecord);
  const router = open('/images');
  await act(() => router.navigate('/profile'));
  // On '/images' this 401 would mean 'signedOut'. Leaving that page has set its effect's
  // `isLatest` to false, so `look` returns before it touches the tokens or the address.
  await act(async () => refuse(new HttpError(401, {})));
  expect(router.state.location.pathname).toBe('/profile');
  expect(screen.getByText('the page')).toBeTruthy();
  expect(clearTokens).not.toHaveBeenCalled();
});

test.each([
  [401, true],
  [404, true],
  [403, false],
  [500, false],
])('after status %i the token is deleted: %s', async (status, isGivenUp) => {
  const clearTokens = vi.spyOn(tokenStore, 'clearTokens').mockResolvedValue();
  getUser.mockReset();
  getUser.mockResolvedValue({ id: 1 } as UserRecord);
  // The failure answers just the first request. After a redirect to the sign-up page the guard
  // asks again, and that request succeeds.
  getUser.mockRejectedValueOnce(new HttpError(status, {}));
  open('/images');
  await act(async () => {});
  expect(clearTokens).toHaveBeenCalledTimes(isGivenUp ? 1 : 0);
});

// `clearTokens` is not mocked here, because the test needs its real effect on the cookie. The
// guard hands it the token read before the request, not the one that is present when the response
// arrives.
test.each([null, 'ended'])('a 401 for the session %s leaves a session that has begun meanwhile', async (refused) => {
  const setSession = (token: string | null) => (token ? setCookie('token', token) : deleteCookie('token'));
  setSession(refused);
  getUser.mockReset();
  let refuse = (_: HttpError) => {};
  getUser.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));
  getUser.mockResolvedValue({ id: 1 } as UserRecord);
  open('/images');
  // Lets the guard read the old token and send its request before the cookie changes. Without this
  // step, it could read 'new' already.
  await act(async () => {});
  // The user signs in in another browser tab.
  setSession('new');
  await act(async () => refuse(new HttpError(401, {})));
  expect(getCookie('token')).toBe('new');
  setSession(null);
});

test('a signed-in user stays signed in when the service responds with an error and a message', async () => {
  vi.spyOn(tokenStore, 'getToken').mockResolvedValue('kept');
  userStore.setState({ user: { id: 1 } as UserRecord });
  getUser.mockReset();
  getUser.mockRejectedValue(new HttpError(500, { message: 'Internal server error' }));
  const router = open('/images');
  await act(async () => {});
  expect(router.state.location.pathname).toBe('/images');
  expect(screen.getByText('the page')).toBeTruthy();
});

test.each([
  [403, true],
  [401, false],
])('after status %i a page still knows its user: %s', async (status, isKnown) => {
  vi.spyOn(tokenStore, 'getToken').mockResolvedValue('kept');
  userStore.setState({ user: { id: 1 } as UserRecord });
  getUser.mockReset();
  getUser.mockRejectedValue(new HttpError(status, {}));
  open('/images');
  await act(async () => {});
  expect(userStore.getState().user !== null).toBe(isKnown);
});

test('the sign-up page opens the chats when the user returns after a sign-in in another browser tab', async () => {
  vi.useFakeTimers();
  const comeBack = () => act(async () => void document.dispatchEvent(new Event('visibilitychange')));
  getUser.mockReset();
  getUser.mockRejectedValue(new HttpError(401, {}));
  const router = open('/auth/sign-up');
  await comeBack();
  // The one call comes from opening the page. The return adds none, because no new session has
  // appeared since.
  expect(getUser).toHaveBeenCalledOnce();

  // biome-ignore lint/suspicious/noDocumentCookie: sets the cookie as the service does.
  document.cookie = 'token=new; path=/';
  // With the token 'new', a 500 on an entry page means 'retry'. When the guard gives up, it sets
  // `session` to null, so the same cookie counts as unconfirmed and the next return asks again.
  getUser.mockRejectedValue(new HttpError(500, {}));
  await comeBack();
  // The sign-up page repeats the failed request for a minute at most. After two minutes, only the user's return starts
  // another request.
  await act(() => vi.advanceTimersByTimeAsync(2 * 60_000));
  getUser.mockResolvedValue({ id: 1 } as UserRecord);
  await comeBack();
  expect(router.state.location.pathname).toBe('/chat');
  // biome-ignore lint/suspicious/noDocumentCookie: deletes the cookie as the service does.
  document.cookie = 'token=; path=/; max-age=0';
  vi.useRealTimers();
});

test('a session cookie that the phone has lost is restored before the first request', async () => {
  const restore = vi.spyOn(tokenStore, 'getToken').mockResolvedValue('kept');
  getUser.mockReset();
  getUser.mockResolvedValueOnce({ id: 1 } as UserRecord);
  open('/images');
  await act(async () => {});
  // Vitest numbers the calls of its mocks in one common sequence that starts at 1. If `getUser`
  // was never called, the fallback 0 makes the comparison fail.
  expect(restore.mock.invocationCallOrder[0]).toBeLessThan(getUser.mock.invocationCallOrder[0] ?? 0);
});

test('the redirect to the sign-up keeps only the campaign in the address', async () => {
  window.history.replaceState(null, '', '/chat?chat_id=7&utm_source=ref_7');
  getUser.mockReset();
  getUser.mockRejectedValue(new HttpError(401, {}));
  const router = open('/chat');
  await act(async () => {});
  expect(router.state.location).toMatchObject({ pathname: '/auth/sign-up', search: '?utm_source=ref_7' });
});

// The invitation lives in a variable of the guard's module, so it outlasts the change of address
// but not a sign-in. The storage is emptied first because the guard also reads campaign parameters
// from there, and the test compares the whole query.
test('an invitation to a business account stays until somebody signs in, although links lose it and nothing stores it', async () => {
  localStorage.clear();
  window.history.replaceState(null, '', '/auth/sign-up?connectBusiness=abc');
  getUser.mockReset();
  getUser.mockRejectedValue(new HttpError(401, {}));
  const router = open('/auth/sign-up');
  await act(async () => {});
  window.history.replaceState(null, '', '/');
  await act(() => router.navigate('/'));
  expect(router.state.location).toMatchObject({ pathname: '/auth/sign-up', search: '?connectBusiness=abc' });
  expect(JSON.stringify([localStorage, sessionStorage])).not.toContain('abc');

  getUser.mockResolvedValueOnce({ id: 1 } as UserRecord);
  await act(() => router.navigate('/chat'));
  await act(() => router.navigate('/'));
  expect(router.state.location).toMatchObject({ pathname: '/auth/sign-up', search: '' });
});

test('a link that connects an account is not stored for the next visitor who signs up', async () => {
  window.history.replaceState(null, '', '/auth/sign-up?utm_source=sync_1');
  localStorage.setItem('utm_source', 'sync_1');
  getUser.mockReset();
  getUser.mockRejectedValue(new HttpError(401, {}));
  open('/auth/sign-up');
  await act(async () => {});
  expect(localStorage.getItem('utm_source')).toBe(null);
});

// A plan without a `userId` was chosen by a visitor and passes to whoever signs in. Here user 1
// signs in, so the plan of user 2 is dropped.
test.each([
  ['a visitor', undefined, 'pro'],
  ['the user', 1, 'pro'],
  ['an earlier user', 2, null],
])('a plan that %s has chosen by a link is kept only for the right user', async (_, userId, tariff) => {
  selectedSubscriptionStore.setState({ tariff: 'pro', period: 'long', userId });
  getUser.mockReset();
  getUser.mockResolvedValue({ id: 1 } as UserRecord);
  open('/images');
  await act(async () => {});
  expect(selectedSubscriptionStore.getState().tariff).toBe(tariff);
});

test.each([
  ['while offline', '/chat', new HttpError(500, {}, false), 'the page'],
  ['while the service fails', '/chat', new HttpError(500, 'Out of order'), 'the page'],
  ['ended by the service', '/chat', new HttpError(401, {}), '/auth/sign-up'],
  ['while offline', '/auth/sign-in', new HttpError(500, {}, false), '/auth/sign-in'],
])('a session (%s, on %s) ends only if the service says so', async (_, path, failure, seen) => {
  vi.useFakeTimers();
  vi.spyOn(tokenStore, 'getToken').mockResolvedValue('kept');
  vi.spyOn(tokenStore, 'clearTokens').mockResolvedValue();
  // A known user would stay signed in on '/chat' at once, and the guard would not wait.
  userStore.setState({ user: null });
  getUser.mockReset();
  getUser.mockRejectedValue(failure);
  const router = open(path);
  // `seen` holds either a path or the page's text. The text marks the cases in which the guard
  // still waits after ten minutes: the path is unchanged, and the page is not shown yet.
  const isWaitedFor = seen === 'the page';
  await act(() => vi.advanceTimersByTimeAsync(10 * 60_000));
  expect(router.state.location.pathname).toBe(isWaitedFor ? path : seen);
  expect(screen.queryByText('the page') === null).toBe(isWaitedFor);
  getUser.mockResolvedValue({ id: 1 } as UserRecord);
  // The service works again. For the waiting cases, the next attempt must come within 15 seconds,
  // so the pauses between attempts must not keep growing during a long failure.
  await act(() => vi.advanceTimersByTimeAsync(15_000));
  expect(screen.getByText('the page')).toBeTruthy();
  vi.useRealTimers();
});
