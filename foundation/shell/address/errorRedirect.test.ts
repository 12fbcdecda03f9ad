// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { HttpError } from '~/foundation/http/httpError';
import { resolveErrorRedirect } from './errorRedirect';

test.each([
  [401, '/auth/sign-in', ''],
  [403, '/500', 'token=t'],
  [503, '/500', 'token=t'],
])('only status 401 ends the session: %i', async (status, target, cookie) => {
  // biome-ignore lint/suspicious/noDocumentCookie: what a signed-in user has
  document.cookie = 'token=t; path=/';
  expect(await resolveErrorRedirect(new HttpError(status, {}))).toBe(target);
  // The cookie is set anew for each row, because the 401 row deletes it. The tokens are cleared
  // before the function returns, so the cookie can be checked here.
  expect(document.cookie).toBe(cookie);
});
