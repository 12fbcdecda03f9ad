// @vitest-environment jsdom
import { act, render, waitFor } from '@testing-library/react';
import { createBrowserRouter, RouterProvider } from 'react-router';
import { beforeEach, expect, test } from 'vitest';
import { AddressWriter, setQueryParams, useQueryParamState } from './address';

let router: ReturnType<typeof createBrowserRouter>;
/**
 * The promise is created once for the whole file, so after the test about the loading page has
 * resolved it, /profile loads without a wait in every later test. That test must therefore run
 * before the others that open /profile.
 */
let bringProfile: () => void;
const profileCode = new Promise<object>((resolve) => {
  bringProfile = () => resolve({});
});
let chat: ReturnType<typeof useQueryParamState>;

function Screen() {
  chat = useQueryParamState('chat_id', '0');
  return <AddressWriter />;
}

beforeEach(() => {
  // The address must be set before the router is created, because the router takes its first
  // location from it.
  window.history.replaceState(null, '', '/chat?chat_id=-2#end');
  const profile = { path: '/profile', lazy: () => profileCode, element: <AddressWriter /> };
  router = createBrowserRouter([profile, { path: '*', element: <Screen /> }]);
  render(<RouterProvider router={router} />);
});

test('a query parameter works as state with a default value', async () => {
  expect(chat[0]).toBe('-2');
  // An empty value removes `chat_id` from the query, so the hook falls back to its default '0',
  // while the fragment #end stays.
  await act(async () => chat[1](''));
  expect(chat[0]).toBe('0');
  expect(window.location.href).toMatch(/\/chat#end$/);
});

test('two changes in one handler do not undo each other', async () => {
  await act(async () => {
    setQueryParams({ chat_id: '7', folder_id: '3' });
    // This call starts from the query that the first one has just written, so `chat_id` survives
    // although the router may not show it yet.
    setQueryParams({ default_filter: 'site', folder_id: null });
  });
  expect(window.location.search).toBe('?chat_id=7&default_filter=site');
  expect(chat[0]).toBe('7');
});

test('a change while the next page is loading belongs to the page that the user is leaving', async () => {
  await act(async () => void router.navigate('/profile'));
  await act(async () => setQueryParams({ chat_id: '7' }));
  // The query was written past the router, so the hook still returns the old value.
  expect(chat[0]).toBe('-2');
  await act(async () => bringProfile());
  expect(window.location.pathname).toBe('/profile');

  await act(async () => void router.navigate(-1));
  // Going back makes the router read the address of the old history entry, which holds the written
  // 7.
  await waitFor(() => expect(chat[0]).toBe('7'));
});

test.each([
  ['the router has just started to open', () => void router.navigate('/profile?tab=plan')],
  ["has loaded but isn't drawn yet", () => router.navigate('/profile?tab=plan')],
])('a change does not reach the address of the next page, which %s', async (_, leave) => {
  // This callback opens the page /profile, and then changes `chat_id`. React draws /profile only after the callback has
  // ended, so `chat_id` changes before that.
  await act(async () => {
    bringProfile();
    // The first case returns nothing, so the wait ends almost at once. The second waits for the
    // router, whose location is then /profile while /chat is still drawn.
    await leave();
    setQueryParams({ chat_id: '7' });
  });
  await waitFor(() => expect(window.location.href).toMatch(/\/profile\?tab=plan$/));
});
