// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { BrowserRouter } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { toasts } from '~/foundation/ui/toasts';
import { fakeService } from './fakeService';
import { useVkReturn } from './vkReturn';

const errorToast = vi.spyOn(toasts, 'errorToast').mockReturnValue('');

const START = '/vk/oauth2';
const FINISH = '/vk/oauth2/redirect/';

beforeEach(() => {
  // The spy is shared by the tests in this file, so its call count has to start at zero for each
  // one.
  errorToast.mockClear();
  localStorage.clear();
});

// Each row gives a name, the query, the refusals by path, the expected request paths and the final
// path. A row without refusals expects no error toast.
test.each([
  ['a plain visit asks for nothing', '', {}, [], '/auth/sign-up'],
  ['half a return counts as a plain visit', '?code=c&device_id=d', {}, [], '/auth/sign-up'],
  ['a return is finished', '?code=c&device_id=d&state=s', {}, [FINISH], '/chat'],
  ['a refused return stays', '?code=c&device_id=d&state=s', { [FINISH]: { status: 400 } }, [FINISH], '/auth/sign-up'],
  ['a visit that binds accounts has no VK', '?code=c&device_id=d&state=s&utm_source=sync_1', {}, [], '/auth/sign-up'],
])('%s', async (_, query, refusals, paths, destination) => {
  // `BrowserRouter` and the hook both read the address when they start, so it has to be in place
  // before the render.
  window.history.replaceState(null, '', `/auth/sign-up${query}`);
  // The second argument overrides the normal answer: a row with a status of 400 for the finish
  // path gets a refusal instead of `/chat`.
  const { requests } = fakeService({ [FINISH]: { redirectPath: '/chat' } }, refusals);
  const wrapper = ({ children }: { children: ReactNode }) => <BrowserRouter>{children}</BrowserRouter>;
  await act(async () => void renderHook(useVkReturn, { wrapper }));
  // The request, the sign-up report and the navigation follow one another asynchronously. The
  // pause gives them time to finish, and gives an unwanted request time to show up.
  await act(() => new Promise((resolve) => setTimeout(resolve, 20)));
  expect(requests.map(({ path }) => path)).toEqual(paths);
  expect(window.location.pathname).toBe(destination);
  // One refused path means one toast: `{}` gives 0, and the row with the 400 gives 1.
  expect(errorToast).toHaveBeenCalledTimes(Object.keys(refusals).length);
});

test('two presses leave for VK with the same start data; a failed one can be tried again', async () => {
  const assign = vi.fn();
  vi.stubGlobal('location', { ...window.location, assign });
  const { goToVk } = await import('./vkSignIn');
  vi.spyOn(console, 'error').mockReturnValue();
  fakeService({}, { [START]: { status: 503 } });
  await goToVk();
  expect(errorToast).toHaveBeenCalledOnce();

  const { requests } = fakeService({ [START]: { state: 'abc', code_challenge: 'xyz' } });
  // Both calls start before either has finished, which is how a quick double press behaves.
  await Promise.all([goToVk(), goToVk()]);
  expect(requests).toHaveLength(1);
  // If `assign` was never called, `address` is undefined and `new URL` throws, so the test fails
  // here.
  const [address] = assign.mock.lastCall ?? [];
  expect(Object.fromEntries(new URL(address).searchParams)).toMatchObject({
    state: 'abc',
    code_challenge: 'xyz',
    redirect_uri: expect.stringMatching(/\/auth\/sign-up$/),
  });
});
