// @vitest-environment jsdom
import { beforeEach, expect, test } from 'vitest';
import { deleteCookie, getCookie } from '~/foundation/config/cookieStore';
import { tokenStore } from './tokenStore';

beforeEach(() => tokenStore.clearTokens());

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
