// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { BrowserRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { toasts } from '~/foundation/ui/toasts';
import { fakeService } from './fakeService';
import { useVkSignIn } from './vkSignIn';

Object.assign(appConfig, { VK_APP_ID: '7' });
vi.spyOn(toasts, 'errorToast').mockReturnValue('');

const START = '/vk/oauth2';
const FINISH = '/vk/oauth2/redirect/';

test.each([
  ['a plain visit gets start data', '', 200, [START], '/auth/sign-up'],
  ['half a return counts as a plain visit', '?code=c&device_id=d', 200, [START], '/auth/sign-up'],
  ['a return is finished and asks for nothing new', '?code=c&device_id=d&state=s', 200, [FINISH], '/chat'],
  [
    'a refused return leaves VK ready for another try',
    '?code=c&device_id=d&state=s',
    400,
    [FINISH, START],
    '/auth/sign-up',
  ],
  ['a visit that binds accounts has no VK', '?utm_source=sync_1', 200, [], '/auth/sign-up'],
])('%s', async (_, query, status, paths, destination) => {
  localStorage.clear();
  window.history.replaceState(null, '', `/auth/sign-up${query}`);
  const { requests } = fakeService(
    { [FINISH]: { redirectPath: '/chat' } },
    status === 200 ? {} : { [FINISH]: { status } },
  );
  const wrapper = ({ children }: { children: ReactNode }) => <BrowserRouter>{children}</BrowserRouter>;
  await act(async () => void renderHook(useVkSignIn, { wrapper }));
  await vi.waitFor(() => expect(requests.map(({ path }) => path)).toEqual(paths));
  await vi.waitFor(() => expect(window.location.pathname).toBe(destination));
});
