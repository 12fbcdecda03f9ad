// @vitest-environment jsdom
import { beforeEach, expect, test } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { deleteCookie, getCookie } from '~/foundation/config/cookieStore';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import { tokenStore } from './tokenStore';

/**
 * Read before a test installs a fake bridge, so that `beforeEach` can put the original back.
 */
const browser = nativeBridge();
beforeEach(() => {
  setNativeBridge(browser);
  // Must come after the bridge is restored, because it clears the preferences of the current
  // bridge. Vitest waits for the returned promise.
  return tokenStore.clearTokens();
});

test('the token and its cookie are restored after the cookie was lost', async () => {
  expect(await tokenStore.getToken()).toBeNull();
  await tokenStore.setToken('secret');
  // Removes only the cookie. The copy in the preferences stays, and `getToken` sets the cookie
  // again from it.
  deleteCookie('token');
  expect(await tokenStore.getToken()).toBe('secret');
  expect(getCookie('token')).toBe('secret');
});

test('a cleared token is not restored', async () => {
  await tokenStore.setToken('secret');
  await tokenStore.clearTokens();
  expect(getCookie('token')).toBeNull();
  // Would return 'secret' if `clearTokens` had deleted the cookie but left the copy.
  expect(await tokenStore.getToken()).toBeNull();
});

test("on a phone, the cookie is set for the service's host, and restored after the phone has cleared its cookies", async () => {
  // The token is only in the preferences, so `getToken` finds no cookie and has to restore the
  // session.
  const bridge = createFakeBridge({ preferences: { token: 'secret' } });
  setNativeBridge(bridge);
  expect(await tokenStore.getToken()).toBe('secret');
  expect(bridge.phone.cookies).toEqual({ [appConfig.SITE_URL]: 'token=secret; path=/; SameSite=None; Secure' });
  await tokenStore.clearTokens();
  expect(bridge.phone.cookies).toEqual({});
});
