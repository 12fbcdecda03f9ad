// Tests one account on two devices: each shows what the other one has done when the user comes back to it.
import type { Page } from '@playwright/test';
import { expect, type Service, test } from './fixtures';

/** Returns a function that sends requests as another device of the same user. */
const otherDevice = (service: Service, token: string) => async (method: string, path: string, body: object) => {
  // The token goes along as a cookie, just as `signIn` gives it to the page, so the service takes
  // both for the same user.
  const headers = { 'Content-Type': 'application/json', Cookie: `token=${token}` };
  const answer = await fetch(`${service.address}/api${path}`, { method, headers, body: JSON.stringify(body) });
  // Stops the test here if the service refuses a change. Otherwise a later expectation would time
  // out without showing the cause.
  expect(answer.ok).toBe(true);
  return answer.text();
};

const row = (page: Page, id: number) => page.getByTestId(`chat_row_${id}`);
/**
 * The pattern leaves out row 0 and rows with negative ids. Only the first four rows are read, and
 * each is cut at its first colon, so that "Chat 18: text" would give "Chat 18".
 */
const listed = (page: Page) =>
  page
    .getByTestId(/^chat_row_[1-9]\d*$/)
    .evaluateAll((rows) => rows.slice(0, 4).map(({ textContent }) => textContent?.split(':')[0]));

/** Moves the mouse after two minutes, like a user who comes back to the page. */
async function comeBack(page: Page, x: number, y: number) {
  // This works only after `page.clock.install()`. The jump makes timers that are due fire at most
  // once.
  await page.clock.fastForward(2 * 60_000);
  await page.mouse.move(x, y);
}

test('the list shows what another device has done, but moves nothing while the user moves the mouse over it', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token, count: 20 });
  // The newest chat comes first here: `deleted` is Chat 20, `renamed` Chat 19, `pinned` Chat 18,
  // `moved` Chat 17 and `open` Chat 16. The zeros only satisfy the type checker.
  const [deleted = 0, renamed = 0, pinned = 0, moved = 0, open = 0] = chatIds.toReversed();
  // Must come before the page loads, so that the page's own timers run on the controlled clock.
  await page.clock.install();
  await page.goto(`/chat?chat_id=${open}`);
  await expect(row(page, open)).toBeVisible();
  await page.getByTestId('chat_input').fill('Half a thought');

  const tell = otherDevice(service, token);
  const change = (chatId: number, changes: object) =>
    tell('POST', '/message/change-context-model', { chatId, ...changes });
  const folder = JSON.parse(await tell('POST', '/folder', { name: 'Work' }));
  await change(moved, { folderId: folder.id });
  await change(pinned, { isPinned: true });
  await change(renamed, { title: 'Renamed' });
  await tell('DELETE', '/message/context', { chatId: [deleted] });
  await tell('POST', '/message/context', { title: 'Begun', chatModel: 'gpt-4.1-mini' });

  // The place is measured before any refresh, while the row of Chat 18 is still third in the list.
  const { x = 0, y = 0 } = (await row(page, pinned).boundingBox()) ?? {};
  // From here on, the page's time stands still except for the seconds that `goOn` lets pass. A
  // slow machine therefore can't create a pause between two mouse moves.
  await page.clock.pauseAt(Date.now() + 2 * 60_000);
  let step = 0;
  const goOn = async () => {
    step += 1;
    // Switches between x + 1 and x, so each step is a real movement but stays over the same row.
    await page.mouse.move(x + (step % 2), y);
    await page.clock.runFor(1000);
    return listed(page);
  };
  // The new title shows that a refresh has arrived. Without this wait, the next check could pass
  // on a list that has not been refreshed at all.
  await expect.poll(goOn).toContain('Renamed');
  // Only the title has changed. Chat 20 is still there, Chat 18 isn't at the top, Chat 17 hasn't
  // left for its folder and "Begun" is missing.
  for (const _ of [1, 2, 3]) expect(await goOn()).toEqual(['Chat 20', 'Renamed', 'Chat 18', 'Chat 17']);
  // Time runs again but the mouse rests, so the held changes may now move the rows.
  await page.clock.resume();
  await expect.poll(() => listed(page)).toEqual(['Chat 18', 'Begun', 'Renamed', 'Chat 16']);
  // The 20 chats lose the deleted one and the one moved to this folder, and gain "Begun", which
  // makes the 19 rows counted next.
  await expect(page.getByRole('button', { name: 'Work' })).toBeVisible();
  // A refresh loads only the first page of the list. The chats of the later pages stay in the list.
  await expect(page.getByTestId(/^chat_row_[1-9]\d*$/)).toHaveCount(19);
  await expect(page.getByTestId('chat_input')).toHaveValue('Half a thought');
});

test('a chat shows what was asked and deleted on another device, and does not scroll', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  const chats = { token, count: 1, messages: 6 };
  const { chatIds } = await service.control<{ chatIds: [number] }>('POST', '/chats', chats);
  const [chatId] = chatIds;
  await page.clock.install();
  await page.goto(`/chat?chat_id=${chatId}`);
  const messages = page.getByRole('article');
  await expect(messages).toHaveCount(6);
  const composer = page.getByTestId('chat_input');
  await composer.fill('Half a thought');

  const tell = otherDevice(service, token);
  // The three seconds of work leave time to see the question without its answer.
  await service.answer({ text: 'Answered elsewhere', jobMs: 3000 });
  // Not awaited yet, because the page has to come back while the answer is still outstanding.
  const answer = tell('POST', '/message', { chatId, text: 'Asked elsewhere' });
  // Waits until the service has the question. If the page came back earlier, its refresh could
  // miss it.
  await expect.poll(() => service.requests('/api/message')).toContainEqual(expect.objectContaining({ method: 'POST' }));
  await comeBack(page, 700, 300);
  await expect(messages).toHaveCount(7);
  await answer;
  // No mouse movement this time: the page has to fetch the finished answer by its own timers.
  await page.clock.fastForward(10_000);
  await expect(messages.last()).toContainText('Answered elsewhere');
  // Index 5 is the last of the six original messages. It stays in view, while the question and the
  // answer are added below it, as messages seven and eight.
  await expect(messages.nth(5)).toBeInViewport();
  await expect(messages.last()).not.toBeInViewport();
  await expect(page.getByTestId('scroll_down')).toHaveAccessibleName('You have a new message');

  // `page.request` shares the cookies of the page, so this request is signed in too.
  const stored = JSON.parse(await (await page.request.get(`/api/message/chat/${chatId}`)).text());
  // Removes two from the middle of the eight messages, which leaves six.
  await tell('DELETE', '/message/', { chatId, messageIds: [stored[2].id, stored[3].id] });
  await comeBack(page, 720, 320);
  await expect(messages).toHaveCount(6);

  // A chat that was deleted on another device stays open until the user leaves it.
  await tell('DELETE', '/message/context', { chatId: [chatId] });
  await comeBack(page, 700, 300);
  await expect(composer).toHaveValue('Half a thought');
  await expect(messages).toHaveCount(6);
  // Leaving the chat is what removes its row. The unsent text has to survive this as well.
  await page.getByTestId('chat_row_0').click();
  await expect(composer).toHaveValue('Half a thought');
  await expect(row(page, chatId)).toBeHidden();
});
