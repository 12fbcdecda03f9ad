// @vitest-environment jsdom
import { act, render, waitFor } from '@testing-library/react';
import { createBrowserRouter, RouterProvider } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { AddressWriter } from '~/foundation/shell/address/address';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { useFinishVkSignIn } from './vkReturn';

/**
 * The spy lasts for the whole file and stands in for the real toast, so a test can count error
 * messages without rendering them.
 */
const errorToast = vi.spyOn(toasts, 'errorToast').mockReturnValue('');

/**
 * The keys hold the method and the path, because `fakeService` looks up its answers by them and
 * the recorded `call` values are compared with them.
 */
const START = 'GET /vk/oauth2';
const FINISH = 'POST /vk/oauth2/redirect/';

beforeEach(() => {
  // Without this, calls would add up across tests and the exact counts below would fail.
  // `mockClear` keeps the return value set above.
  errorToast.mockClear();
  localStorage.clear();
});

function SignUpPage() {
  useFinishVkSignIn();
  return <AddressWriter />;
}

/**
 * `state=s` equals the `vk_state` that each row stores. The row that replaces it with `state=x`
 * therefore looks like a sign-in started elsewhere.
 */
const RETURN = '?code=c&device_id=d&state=s';

interface VkReturn {
  query: string;
  /** The service refuses the sign-in. */
  isRefused?: boolean;
  /**
   * The calls expected in this order; if left out, the row expects no request at all.
   */
  requests?: string[];
  /** The address to which the user comes. */
  destination: string;
  errors?: number;
}

test.each<[string, VkReturn]>([
  ['without parameters from VK, no request is sent', { query: '', destination: '/auth/sign-up' }],
  [
    'incomplete parameters from VK are ignored',
    { query: '?code=c&device_id=d', destination: '/auth/sign-up?code=c&device_id=d' },
  ],
  ['with all parameters from VK, the user is signed in', { query: RETURN, requests: [FINISH], destination: '/chat' }],
  [
    'after a refusal, the parameters are removed',
    { query: RETURN, isRefused: true, requests: [FINISH], destination: '/auth/sign-up', errors: 1 },
  ],
  [
    "parameters that belong to somebody else's sign-in are refused without a request",
    { query: RETURN.replace('state=s', 'state=x'), destination: '/auth/sign-up', errors: 1 },
  ],
  [
    'while the user connects an account, parameters from VK are ignored',
    { query: `${RETURN}&utm_source=sync_1`, destination: `/auth/sign-up${RETURN}&utm_source=sync_1` },
  ],
])('%s', async (_, { query, isRefused, requests: expected = [], destination, errors = 0 }) => {
  // The client stores this value when the sign-in starts.
  localStorage.setItem('vk_state', 's');
  // The address must be set before `createBrowserRouter` runs, because the router reads its first
  // location when it is created.
  window.history.replaceState(null, '', `/auth/sign-up${query}`);
  const { requests } = fakeService({ [FINISH]: isRefused ? errorResponse(400) : { redirectPath: '/chat' } });
  // The `*` route matches `/chat` too, so the move after a successful sign-in still finds a route.
  await act(
    async () => void render(<RouterProvider router={createBrowserRouter([{ path: '*', Component: SignUpPage }])} />),
  );
  // The query is compared too: after a refusal nothing may follow `/auth/sign-up`, while
  // incomplete parameters must stay in place.
  await waitFor(() => expect(window.location.pathname + window.location.search).toBe(destination));
  expect(requests.map(({ call }) => call)).toEqual(expected);
  expect(errorToast).toHaveBeenCalledTimes(errors);
});

test('two clicks use the same data for VK, and a failed sign-in can be tried again', async () => {
  const assign = vi.fn();
  // The copy keeps the other location fields but records `assign`, so the test can read the
  // address without leaving the page.
  vi.stubGlobal('location', { ...window.location, assign });
  const { goToVk } = await import('./vkSignIn');
  vi.spyOn(console, 'error').mockReturnValue();
  fakeService({ [START]: errorResponse(503) });
  // The 503 rejects the shared promise. `goToVk` then drops it, which lets the next click send a
  // new request.
  await goToVk();
  expect(errorToast).toHaveBeenCalledOnce();

  const { requests } = fakeService({ [START]: { state: 'abc', code_challenge: 'xyz' } });
  // The first call stores its promise before it waits, so the second call finds that promise and
  // only one request goes out.
  await Promise.all([goToVk(), goToVk()]);
  expect(requests).toHaveLength(1);
  expect(localStorage.getItem('vk_state')).toBe('abc');
  const [address] = assign.mock.lastCall ?? [];
  // `toMatchObject` ignores the other parameters, such as `scope`. Only the end of `redirect_uri`
  // is checked, because its start comes from the configuration.
  expect(Object.fromEntries(new URL(address).searchParams)).toMatchObject({
    state: 'abc',
    code_challenge: 'xyz',
    redirect_uri: expect.stringMatching(/\/auth\/sign-up$/),
  });
});
