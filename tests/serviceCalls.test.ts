// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { useConnectUserByToken, useLogin } from '~/account/auth/authApi';
import { useRecognizeImage } from '~/foundation/api/fileApi';
import { fetchTextModelGroups } from '~/models/modelsApi';
import { useStatEvent } from '~/plans/paymentApi';

const fetchFake = vi.fn<typeof fetch>();
beforeEach(() => {
  fetchFake.mockReset();
  fetchFake.mockImplementation(async () => Response.json({ modelsGroup: {} }));
  vi.stubGlobal('fetch', fetchFake);
});

const paths = () => fetchFake.mock.calls.map(([url]) => String(url).split('/api')[1]);
const body = () => fetchFake.mock.lastCall?.[1]?.body;

test('signing in sends the credentials and nothing else of the form', async () => {
  const { result } = renderHook(useLogin);
  const form = { email: 'a@b.example', password: 'p', isAdvertisingAccepted: true };
  await act(() => result.current.mutate(form));
  expect(body()).toBe('{"email":"a@b.example","password":"p"}');
});

test('pictures travel one field each, and empty fields stay at home', async () => {
  const { result } = renderHook(useRecognizeImage);
  const files = [new File(['1'], '1.png'), new File(['2'], '2.png')];
  await act(() => result.current.mutate({ mode: 'no_text', chatContextId: 5, lang: 'en', files, caption: '' }));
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

test('sorted groups are asked for only when they are wanted, in the given language', async () => {
  expect(await fetchTextModelGroups('de')).toEqual({ textGroup: {} });
  expect(await fetchTextModelGroups('de', true)).toEqual({ textGroup: {}, textSortedGroup: {} });
  expect(paths()).toEqual(['/models', '/models', '/models?isSortedModels=true']);
  expect(new Headers(fetchFake.mock.lastCall?.[1]?.headers).get('accept-language')).toBe('de');
});

test('an invitation cannot add to the query', async () => {
  const { result } = renderHook(useConnectUserByToken);
  await act(() => result.current.mutate('a&b=c'));
  expect(paths()).toEqual(['/user/connect-user?token=a%26b%3Dc']);
});

test('opening the price list is the event that statistics take for granted', async () => {
  const { result } = renderHook(useStatEvent);
  await act(() => result.current.mutate());
  expect(body()).toBe('{"event":"subscription.web.view"}');
});
