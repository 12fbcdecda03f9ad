// @vitest-environment jsdom
import { beforeEach, expect, test } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { deleteCookie, getCookie } from '~/foundation/config/cookieStore';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import { tokenStore } from './tokenStore';

const browser = nativeBridge();
beforeEach(() => {
  setNativeBridge(browser);
  return tokenStore.clearTokens();
});

test('a token whose cookie was lost comes back, cookie and all', async () => {
  expect(await tokenStore.getToken()).toBeNull();
  await tokenStore.setToken('secret');
  deleteCookie('token');
  expect(await tokenStore.getToken()).toBe('secret');
  expect(getCookie('token')).toBe('secret');
});

test('a cleared token does not come back', async () => {
  await tokenStore.setToken('secret');
  await tokenStore.clearTokens();
  expect(getCookie('token')).toBeNull();
  expect(await tokenStore.getToken()).toBeNull();
});

test("on a phone the session reaches the service's host, and is back there after the phone has cleared its cookies", async () => {
  const bridge = createFakeBridge({ preferences: { token: 'secret' } });
  setNativeBridge(bridge);
  expect(await tokenStore.getToken()).toBe('secret');
  expect(bridge.phone.cookies).toEqual({ [appConfig.SITE_URL]: 'token=secret; path=/; SameSite=None; Secure' });
  await tokenStore.clearTokens();
  expect(bridge.phone.cookies).toEqual({});
});
