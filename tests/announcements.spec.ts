// Tests word for word what a screen reader announces by itself.
import { expect, holdRequest, recordAnnouncements, test } from './fixtures';

const ANSWER = '## A **short** guide\n\nFirst `this`, then [that](https://example.com).\n\n- **One**\n- Two';
const HEARD = 'A short guide\nFirst this, then that.\nOne\nTwo';

test('a screen reader announces each answer once, complete and as plain text, but only in the open chat', async ({
  page,
  context,
  service,
  signIn,
}) => {
  await signIn({ settings: { isStreamingActive: true } });
  await context.grantPermissions(['clipboard-write']);
  const said = await recordAnnouncements(page);
  const field = page.getByTestId('chat_input');
  const ask = async (text: string) => {
    await field.fill(text);
    await field.press('Enter');
  };
  await service.answer({ text: ANSWER, pieces: 20, pieceMs: 50, times: 1 });
  await page.goto('/chat');
  const begin = await holdRequest(page, '/api/message/streaming');
  await ask('Guide me');
  await ask('And now?');
  await expect.poll(() => said).toHaveLength(2);
  begin();
  await expect.poll(() => said).toEqual(['Thinking', 'Wait for the answer to the previous message', HEARD]);

  await page.getByTestId('message_copy').last().click();
  await expect.poll(() => said.at(-1)).toBe('Copied!');

  // The connection breaks off. Half of the answer stays on the screen until the service has the complete answer.
  await service.answer({ text: 'One two three four', pieces: 4, pieceMs: 100, cutAfter: 2, times: 1 });
  await ask('Count');
  await expect.poll(() => said.slice(4)).toEqual(['Thinking', 'One two three four']);

  // An answer in another chat isn't announced. The list of chats marks that chat instead.
  await service.answer({ text: 'Unheard', times: 1 });
  const goOn = await holdRequest(page, '/api/message/streaming');
  await ask('Who is there?');
  await page.getByRole('link', { name: 'New chat' }).click();
  goOn();
  const row = page.getByRole('link', { name: 'Guide me' });
  await expect(row.getByRole('img')).toBeVisible();
  await row.click();
  await expect(page.getByText('Unheard')).toBeVisible();
  await service.answer({ text: 'Heard', times: 1 });
  await ask('And now?');
  // Ignores 'Thinking', because the page announces the same text only once within a second. So the number of these
  // announcements depends on the speed of the test.
  await expect.poll(() => said.slice(6).filter((text) => text !== 'Thinking')).toEqual(['Heard']);
});
