// How much script a page fetches to begin: each kilobyte is waited for on every first visit. It grows unseen, a line at a time.
import { measureScripts, SCRIPT_LIMITS_KB } from '../bench/scriptSize';
import { expect, test } from './fixtures';

test('the sign-in page and the chat start with little script', async ({ page, service, signIn }) => {
  expect(await measureScripts(page, `${service.address}/auth/sign-in`)).toBeLessThanOrEqual(SCRIPT_LIMITS_KB.signIn);
  await signIn();
  expect(await measureScripts(page, `${service.address}/chat`)).toBeLessThanOrEqual(SCRIPT_LIMITS_KB.chat);
});
