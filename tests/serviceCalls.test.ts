// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { useConnectUserByToken, useLogin } from '~/account/auth/authApi';
import { useRecognizeImage } from '~/foundation/api/fileApi';
import { fetchTextModelGroups } from '~/models/modelsApi';
import { useStatEvent } from '~/plans/paymentApi';

const fetchFake = vi.fn<typeof fetch>();
// `mockReset` removes the recorded calls and the implementation, so the latter is set again for
// each test. It builds a new `Response` per call, because a body can be read only once.
beforeEach(() => {
  fetchFake.mockReset();
  fetchFake.mockImplementation(async () => Response.json({ modelsGroup: {} }));
  vi.stubGlobal('fetch', fetchFake);
});

/**
 * Keeps what follows `/api`, with the query: an address ending in `/api/models?x=1` gives
 * `/models?x=1`.
 */
const paths = () => fetchFake.mock.calls.map(([url]) => String(url).split('/api')[1]);
const body = () => fetchFake.mock.lastCall?.[1]?.body;

test('the sign-in sends only the email and the password from the form', async () => {
  const { result } = renderHook(useLogin);
  const form = { email: 'a@b.example', password: 'p', isAdvertisingAccepted: true };
  await act(() => result.current.mutate(form));
  // Compares the exact text, so an extra field such as `isAdvertisingAccepted` would fail the
  // test.
  expect(body()).toBe('{"email":"a@b.example","password":"p"}');
});

test('each picture is sent in its own field, and empty fields are left out', async () => {
  const { result } = renderHook(useRecognizeImage);
  const files = [new File(['1'], '1.png'), new File(['2'], '2.png')];
  await act(() => result.current.mutate({ mode: 'no_text', chatContextId: 5, lang: 'en', files, caption: '' }));
  // `caption` is empty and therefore missing, while `from` and `isInternational` are added by the
  // hook. `images` appears twice, once for each file.
  expect([...(body() as FormData).keys()]).toEqual([
    'mode',
    'chatContextId',
    'lang',
    'from',
    'isInternational',
    'images',
    'images',
  ]);
});

test('sorted model groups are requested only when they are needed, in the given language', async () => {
  expect(await fetchTextModelGroups('de')).toEqual({ textGroup: {} });
  expect(await fetchTextModelGroups('de', true)).toEqual({ textGroup: {}, textSortedGroup: {} });
  // The first call makes one request. The second, with `true`, makes two, the plain list and the
  // sorted one, which gives three paths in total.
  expect(paths()).toEqual(['/models', '/models', '/models?isSortedModels=true']);
  expect(new Headers(fetchFake.mock.lastCall?.[1]?.headers).get('accept-language')).toBe('de');
});

test('the token of an invitation cannot add parameters to the address', async () => {
  const { result } = renderHook(useConnectUserByToken);
  await act(() => result.current.mutate('a&b=c'));
  // `&` becomes `%26` and `=` becomes `%3D`, so the service reads a single `token` with the value
  // `a&b=c`.
  expect(paths()).toEqual(['/user/connect-user?token=a%26b%3Dc']);
});

test('the default event for the statistics is that the price list was opened', async () => {
  const { result } = renderHook(useStatEvent);
  // Called without an argument, so the event in the body comes from the hook itself.
  await act(() => result.current.mutate());
  expect(body()).toBe('{"event":"subscription.web.view"}');
});
