// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { storageKeys } from '~/foundation/config/storageKeys';
import { checkSignedOut, getUser } from './userApi';

/**
 * Replaces the global `fetch`, so the real client code handles the response. Each call builds a
 * new `Response`, because a body can be read only once and the first test loads the user twice.
 */
const respond = (status: number, type: string, body: string) =>
  vi.stubGlobal('fetch', async () => new Response(body, { status, headers: { 'content-type': type } }));

beforeEach(() => localStorage.clear());

test.each([
  ['a maintenance page', 200, 'text/html', '<h1>Back soon</h1>'],
  ['an empty response', 200, 'text/plain', ''],
  ['a record without an id', 200, 'application/json', '{}'],
  ['the "404" of a proxy', 404, 'text/plain', '404 page not found'],
  ['a broken "404"', 404, 'application/json', ''],
])('%s instead of the user neither deletes a draft nor signs the user out', async (_name, status, type, body) => {
  localStorage.setItem(storageKeys.PAGE_OWNER, '7');
  localStorage.setItem(storageKeys.CHAT_INPUT_DRAFT, 'unsent words');
  respond(status, type, body);
  // The status is 502 even where the response had 200 or 404, so `checkSignedOut` doesn't take it
  // for the end of the session.
  await expect(getUser()).rejects.toMatchObject({ statusCode: 502 });
  expect(await checkSignedOut()).toBe(false);
  expect(localStorage.getItem(storageKeys.CHAT_INPUT_DRAFT)).toBe('unsent words');
});

// Unlike the two 404 cases above, this response has a JSON body that can be parsed.
test('the service itself can say that the account is closed', async () => {
  respond(404, 'application/json', '{"message":"No such user"}');
  expect(await checkSignedOut()).toBe(true);
});
