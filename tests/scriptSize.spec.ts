// Limits how much script the browser loads before a page can be used. On a first visit, the user waits for each
// kilobyte, and without this test the size would grow unnoticed.
import { measureScripts, SCRIPT_LIMITS_KB } from '../bench/scriptSize';
import { expect, test } from './fixtures';

test('the sign-in page and the chat start with little script', async ({ page, service, signIn }) => {
  expect(await measureScripts(page, `${service.address}/auth/sign-in`)).toBeLessThanOrEqual(SCRIPT_LIMITS_KB.signIn);
  await signIn();
  expect(await measureScripts(page, `${service.address}/chat`)).toBeLessThanOrEqual(SCRIPT_LIMITS_KB.chat);
});
