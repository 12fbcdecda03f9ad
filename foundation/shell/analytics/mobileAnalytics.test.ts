// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { getUser } from '~/foundation/api/userApi';
import { httpClient } from '~/foundation/http/httpClient';
import { HttpError } from '~/foundation/http/httpError';
import { type NativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import {
  trackAppDownload,
  trackFirstOpen,
  trackIfUpdated,
  trackSignUpCompleted,
  useMobileAnalytics,
} from './mobileAnalytics';

// Vitest moves this call above the imports, so `mobileAnalytics` gets the mocked `getUser` as
// well.
vi.mock('~/foundation/api/userApi', () => ({ getUser: vi.fn() }));

const post = vi.spyOn(httpClient, 'postData');
const stored = new Map<string, string>();
/**
 * `getInfo` reads this at each call, so a test can install another build between two reports.
 */
let build = '10';

function usePhone(isNative = true) {
  setNativeBridge({
    isNative,
    platform: isNative ? 'android' : 'web',
    preferences: {
      get: async (key) => stored.get(key) ?? null,
      set: async (key, value) => void stored.set(key, value),
      remove: async (key) => void stored.delete(key),
    },
    app: { getInfo: async () => ({ name: 'Tavrin', id: 'app.tavrin', version: '1.2', build }) },
  } as NativeBridge);
}

beforeEach(() => {
  stored.clear();
  build = '10';
  usePhone();
  // The reset also drops a rejection set by the preceding test. The mock must return a promise,
  // because the code under test calls `catch` on the result.
  post.mockReset().mockResolvedValue({});
  vi.mocked(getUser)
    .mockReset()
    .mockResolvedValue({ id: 7 } as UserRecord);
});

const app = { app_id: 'app.tavrin', app_version: '1.2', platform: 'android' };

test('the first start reports the installation once, and a newer build reports the update once', async () => {
  // The reports run one after another in this order. The first finds no stored build and only
  // stores 10, the second reports the installation and sets its flag, and the third stops at that
  // flag.
  await Promise.all([trackIfUpdated(), trackFirstOpen(), trackFirstOpen()]);
  build = '12';
  await Promise.all([trackIfUpdated(), trackIfUpdated()]);
  // 11 is lower than the stored 12, so nothing is reported.
  build = '11';
  await trackIfUpdated();

  expect(post.mock.calls).toEqual([
    ['/mobile/analytics', { distinctId: '7', event: 'Mobile App Installed', properties: { ...app, version_code: 10 } }],
    [
      '/mobile/analytics',
      {
        distinctId: '7',
        event: 'Mobile App Updated',
        properties: { ...app, from_version_code: 10, to_version_code: 12 },
      },
    ],
  ]);
});

test('a version that is downloaded twice is reported once for each kind of update', async () => {
  // A failed response is ignored and the version is still marked as reported. The second "apk"
  // call therefore finds 12 in the list, which leaves one request for "apk" and one for "live".
  post.mockRejectedValue(new HttpError(500, null));
  await Promise.all([trackAppDownload('apk', 12), trackAppDownload('apk', 12), trackAppDownload('live', 12)]);
  expect(post).toHaveBeenCalledTimes(2);
  expect(stored.get('mobile_apk_downloaded_tracked')).toBe('[12]');
});

test('a sign-up is reported only with the id of a user, never with that of a device', async () => {
  await trackSignUpCompleted('vk');
  expect(post.mock.lastCall).toEqual([
    '/mobile/analytics/signup',
    {
      distinctId: '7',
      event: 'Sign Up Completed',
      properties: { ...app, distribution_channel: 'apk', version_code: 10 },
      signup_method: 'vk',
    },
  ]);

  // Without a user, the id falls back to the device's UUID. Its hyphens fail the digits-only
  // check, so the count of requests stays at 1, although the new device id is stored.
  vi.mocked(getUser).mockRejectedValue(new HttpError(401, null));
  await trackSignUpCompleted('email');
  expect(post).toHaveBeenCalledTimes(1);
  expect(stored.get('mobile_device_id')).toMatch(/^[0-9a-f-]{36}$/);
});

test('a failure of the phone is logged and not thrown', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const failure = new Error('no storage');
  // Only the next read throws. It happens inside the async `preferences.get`, so it reaches
  // `report` as a rejection, which is logged there.
  vi.spyOn(stored, 'get').mockImplementationOnce(() => {
    throw failure;
  });
  await trackFirstOpen();
  expect(log).toHaveBeenCalledWith('[MobileAnalytics] Error tracking first open:', failure);
  log.mockRestore();
});

test('in a browser, the reports send no requests', async () => {
  usePhone(false);
  // Rendering the hook also calls `trackIfUpdated` in an effect, so the checks below cover that
  // report too.
  const { result } = renderHook(() => useMobileAnalytics());
  await result.current.trackFirstOpen();
  await result.current.trackSignUpCompleted('email');
  expect(post).not.toHaveBeenCalled();
  expect(getUser).not.toHaveBeenCalled();
  expect(stored.size).toBe(0);
});
