/*
 * Tests the dialog in which one question goes to several models and each of them answers in a pane
 * of its own. A test ticks models with openWindow and sends the question with askAll from a field
 * that all models share. Once the chats are created, a pane with its own field for each model
 * takes the place of that shared field. Several tests stop or refuse the requests that create the
 * chats, to check that text typed in between isn't lost. Such rules and holds must be in place
 * before the question is sent.
 */
import type { Page } from '@playwright/test';
import { expect, expectAnswer, holdRequest, markHistoryPosition, test, withholdResponse } from './fixtures';

const STREAMED = { settings: { isStreamingActive: true } };

const panesWindow = (page: Page) => page.getByRole('dialog', { name: 'Use multiple models' });
/**
 * A region counts as a pane only if it has a field for text. The locator is evaluated anew at each
 * use, so its count follows the panes that are added or closed.
 */
const panes = (page: Page) =>
  panesWindow(page)
    .getByRole('region')
    .filter({ has: page.getByTestId('chat_input') });
/**
 * The child selector skips the buttons inside the panes, which have close and delete buttons of
 * their own.
 */
const cross = (page: Page) => panesWindow(page).locator('> button').first();

/**
 * Ticks models from the top until `count` of them are ticked. The loop counts ticked boxes, not
 * its own steps, because some may be ticked from the start, and check() leaves those as they are.
 * If only the first is ticked and `count` is 2, place 0 changes nothing and place 1 ends the loop.
 */
async function openWindow(page: Page, count: number) {
  await page.getByTestId('chat_model_switcher_button').click();
  const picker = page.getByRole('dialog', { name: 'Selection of models for chat' });
  for (let place = 0; (await picker.getByRole('checkbox', { checked: true }).count()) < count; place += 1) {
    await picker.getByRole('checkbox').nth(place).check();
  }
  await picker.getByRole('button', { name: 'Apply' }).click();
}

/**
 * Works only while the dialog has a single field. With several panes the locator would match
 * several fields, and fill would throw. It also puts the focus in the field, so Enter goes there.
 */
async function askAll(page: Page, text: string) {
  await panesWindow(page).getByTestId('chat_input').fill(text);
  await page.keyboard.press('Enter');
}

test('three models answer one question: one answer fails, and each chat can be continued or opened separately', async ({
  page,
  service,
  signIn,
}) => {
  test.slow();
  await signIn(STREAMED);
  await service.answer({ text: 'A first answer' });
  // Only one of the three requests fails, and which one is left open. So the panes are found by
  // their text, not by their position.
  await service.rule({ path: '/api/message/streaming', status: 500, body: { message: 'Out of order' }, times: 1 });
  await page.goto('/chat');
  await openWindow(page, 3);
  await askAll(page, 'Why is the sky blue?');

  await expect(panes(page)).toHaveCount(3);
  const answered = panes(page).filter({ hasText: 'A first answer' });
  const failed = panes(page).filter({ hasText: 'Out of order' });
  await expect(answered).toHaveCount(2);
  await expect(failed).toHaveCount(1);
  await failed.getByRole('button', { name: 'Repeat' }).click();
  await expect(answered).toHaveCount(3);

  await service.answer({ text: 'A second answer' });
  const first = panes(page).first();
  await expectAnswer(first, 'A first answer');
  await first.getByTestId('chat_input').fill('And at night?');
  await first.getByTestId('chat_input').press('Enter');
  await expect(first).toContainText('And at night?');
  // A question from a pane's own field goes to that pane alone, unlike the first one.
  await expect(panes(page).filter({ hasText: 'And at night?' })).toHaveCount(1);

  await first.getByRole('link', { name: 'Open the chat' }).click();
  await expect(panesWindow(page)).toBeHidden();
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText('And at night?');
  await expect(page.getByTestId('chat_input')).toBeFocused();
  await page.reload();
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText('And at night?');
  // Each model has a chat of its own, so the same question is listed three times.
  await expect(page.getByRole('link', { name: 'Why is the sky blue?' })).toHaveCount(3);
});

test('a question that all models refuse is not lost', async ({ page, service, signIn }) => {
  await signIn(STREAMED);
  await page.goto('/chat');
  await openWindow(page, 2);
  await service.rule({
    path: '/api/message/context',
    exact: true,
    method: 'POST',
    status: 403,
    body: { message: 'No' },
  });
  await askAll(page, 'A long thought');
  await expect(panesWindow(page).getByTestId('chat_input')).toHaveValue('A long thought');
});

test('a user without a default model asks only the models that they have chosen', async ({ page, signIn }) => {
  await signIn({ ...STREAMED, currentChatModelWeb: '' });
  await page.goto('/chat');
  await openWindow(page, 2);
  await expect(panesWindow(page).getByRole('listitem')).toHaveCount(2);
});

test('text that was typed for several models is in the chat after their dialog has closed', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await page.goto('/chat');
  // The dialog has a field with the same test id, so this one is looked up in the main part of the
  // page.
  const field = page.getByRole('main').getByTestId('chat_input');
  await field.fill('Before');
  await openWindow(page, 2);
  const path = '/api/message/context';
  await service.rule({ path, exact: true, method: 'POST', status: 403, body: { message: 'No' } });
  // The refusal is held back until letGo, so that it comes after the dialog has closed.
  const letGo = await holdRequest(page, path);
  await askAll(page, 'Refused later');
  await panesWindow(page).getByTestId('chat_input').fill('Not sent');
  await cross(page).click();
  // Each text that comes back goes on a line above what the field already holds. The unsent text
  // comes first, and the refused question is put above it later.
  await expect(field).toHaveValue('Not sent\nBefore');
  letGo();
  await expect(field).toHaveValue('Refused later\nNot sent\nBefore');
});

for (const way of ['letter by letter', 'with an input method']) {
  test(`text that the user types ${way} while the chats are being created continues in the first one`, async ({
    page,
    signIn,
  }) => {
    await signIn(STREAMED);
    await page.goto('/chat');
    await openWindow(page, 2);
    const letGo = await holdRequest(page, '/api/message/context');
    await askAll(page, 'Why is the sky blue?');
    // The question is shown while its chats are still held, so what is typed next is a new text.
    await expect(panesWindow(page).getByRole('article')).toContainText('Why is the sky blue?');
    await page.keyboard.type('And at ?');
    // Puts the caret before the question mark. The result is 'And at night?' only if the caret's
    // place moves to the new field along with the text.
    await page.keyboard.press('ArrowLeft');
    const keyboard = await page.context().newCDPSession(page);
    if (way === 'with an input method') {
      // Leaves the composition open while the panes arrive. The insertText call below replaces
      // 'ni' with 'night', so a leftover 'ni' would show in the final value.
      await keyboard.send('Input.imeSetComposition', { text: 'ni', selectionStart: 2, selectionEnd: 2 });
    }
    letGo();
    await expect(panes(page)).toHaveCount(2);
    await keyboard.send('Input.insertText', { text: 'night' });
    // Exactly one field for each pane: the shared one must be gone after the input has ended.
    await expect(panesWindow(page).getByTestId('chat_input')).toHaveCount(2);
    await expect(panes(page).first().getByTestId('chat_input')).toHaveValue('And at night?');
    await expect(panes(page).first().getByTestId('chat_input')).toBeFocused();
  });
}

test('a question whose chats are being created is restored after a reload, with its models', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await service.answer({ text: 'Certainly' });
  await page.goto('/chat');
  await openWindow(page, 3);
  // The requests reach the service, as the poll below shows, but the page doesn't get the answers.
  // So the chats are still being created from the page's point of view.
  await withholdResponse(page, '/api/message/context');
  await askAll(page, 'A long thought');
  const created = async () => (await service.requests('/api/message/context')).filter(({ body }) => body?.chatModel);
  await expect.poll(created).toHaveLength(3);
  const letGo = await holdRequest(page, '/assets/ModelWindow*.js');
  // The wait starts before the reload, because a request sent earlier than the wait would be
  // missed. The click below then happens while the dialog's script is still held.
  const isComing = page.waitForRequest('**/assets/ModelWindow*.js');
  await page.reload();
  await isComing;
  await page.getByTestId('chat_input').click();
  letGo();
  await expect(panesWindow(page).getByTestId('chat_input')).toHaveValue('A long thought');
  await expect(panesWindow(page).getByRole('listitem')).toHaveCount(3);

  await panesWindow(page).getByTestId('chat_input').press('Enter');
  await expect(panes(page).filter({ hasText: 'Certainly' })).toHaveCount(3);
  await cross(page).click();
  // The question was sent twice to three models, but the list must show three chats with its name,
  // not six.
  await expect(page.getByRole('link', { name: 'A long thought' })).toHaveCount(3);
});

test('the dialog for several models is empty again after the user has left the page', async ({ page, signIn }) => {
  test.slow();
  await signIn(STREAMED);
  await page.goto('/profile');
  const goToProfile = await markHistoryPosition(page);
  const goToChat = () => page.getByRole('banner').getByRole('link', { name: 'Tavrin' }).click();
  await goToChat();
  await openWindow(page, 2);
  await askAll(page, 'Hello');
  await expect(panes(page)).toHaveCount(2);
  await goToProfile();
  // Makes sure that the chat page is really gone before the test returns to it.
  await expect(page.getByTestId('chat_input')).toHaveCount(0);
  await goToChat();
  await openWindow(page, 2);
  // One field means the shared one. Two would be the panes of the earlier question.
  await expect(panesWindow(page).getByTestId('chat_input')).toHaveCount(1);
});

test('panes can be added and deleted: an empty one leaves no chat behind, and a deleted one can be restored', async ({
  page,
  service,
  signIn,
}) => {
  test.slow();
  await signIn(STREAMED);
  await service.answer({ text: 'Certainly' });
  await page.goto('/chat');
  await openWindow(page, 2);
  await askAll(page, 'Shall we?');
  await expect(panes(page).filter({ hasText: 'Certainly' })).toHaveCount(2);

  await page.getByTestId('add_pane').click();
  const picker = page.getByRole('dialog', { name: 'Choosing a model for chat' });
  // A double click must add one pane, not two: the two existing panes and the new one make 3.
  await page.getByTestId('model_switcher_gpt-4.1-nano').dblclick();
  await expect(picker).toContainText('3 / 6');
  await page.keyboard.press('Escape');
  await expect(panes(page)).toHaveCount(3);

  await panes(page).first().getByRole('button', { name: 'Delete' }).first().click();
  await expect(panes(page)).toHaveCount(2);
  await page.getByTestId('undo_deletion').click();
  await expect(panes(page)).toHaveCount(3);

  // The wait starts before the click, because the answer could come before a later wait. The
  // reload must follow the deletion, or the list could still contain the empty chat.
  const deletion = page.waitForResponse((response) => response.request().method() === 'DELETE');
  await cross(page).click();
  await expect(panesWindow(page)).toBeHidden();
  await deletion;
  await page.reload();
  await expect(page.getByRole('link', { name: 'Shall we?' })).toHaveCount(2);
  // Counts rows whatever their title, so an untitled chat left by the empty pane would be noticed.
  // Ids that start with a minus sign or 0 don't match.
  await expect(page.getByTestId(/^chat_row_[1-9]/)).toHaveCount(2);
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('one pane is visible at a time, and a button leads to the next one', async ({ page, service, signIn }) => {
    await signIn(STREAMED);
    await service.answer({ text: 'Certainly' });
    await page.goto('/chat');
    await openWindow(page, 3);
    await askAll(page, 'Shall we?');
    await expect(panes(page).filter({ hasText: 'Certainly' })).toHaveCount(3);
    await expect(panes(page).nth(0)).toBeInViewport({ ratio: 0.9 });
    await panesWindow(page).getByRole('button', { name: 'Next', exact: true }).last().click();
    await expect(panes(page).nth(1)).toBeInViewport({ ratio: 0.9 });
    const model = String(await panes(page).nth(1).getAttribute('aria-label'));
    const buttons = panesWindow(page).getByRole('navigation');
    await expect(buttons.getByTestId('chat_model_switcher_button')).toHaveText(model);
    // When the user closes the last pane, the one before it becomes visible.
    await panesWindow(page).getByRole('button', { name: 'Next', exact: true }).last().click();
    // Waits until the third pane is the current one. Otherwise "Close" could still act on the
    // second.
    await expect(buttons.getByTestId('chat_model_switcher_button')).not.toHaveText(model);
    await buttons.getByRole('button', { name: 'Close' }).click();
    await expect(panes(page)).toHaveCount(2);
    await expect(panes(page).nth(1)).toBeInViewport({ ratio: 0.9 });
  });

  test('after the window was wide for a while, "Delete" deletes the visible pane', async ({
    page,
    service,
    signIn,
  }) => {
    await signIn(STREAMED);
    await service.answer({ text: 'Certainly' });
    await page.goto('/chat');
    await openWindow(page, 2);
    await askAll(page, 'Shall we?');
    await expect(panes(page).filter({ hasText: 'Certainly' })).toHaveCount(2);
    const buttons = panesWindow(page).getByRole('navigation');
    await buttons.getByRole('button', { name: 'Next', exact: true }).click();
    const second = String(await panes(page).nth(1).getAttribute('aria-label'));
    await expect(buttons.getByTestId('chat_model_switcher_button')).toHaveText(second);
    // Firefox sends no scroll event when the new layout moves the panes.
    await page.evaluate(() => window.addEventListener('scroll', (event) => event.stopImmediatePropagation(), true));
    // The wide layout has no navigation buttons. Back in the narrow one, the first pane is
    // visible, although the second was the current one before. "Delete" must follow what is
    // visible, so the second remains.
    await page.setViewportSize({ width: 1200, height: 500 });
    await expect(buttons).toBeHidden();
    await page.setViewportSize({ width: 390, height: 844 });
    await expect(panes(page).first()).toBeInViewport({ ratio: 0.9 });
    await buttons.getByRole('button', { name: 'Delete' }).click();
    await expect(panes(page)).toHaveCount(1);
    await expect(panes(page)).toHaveAccessibleName(second);
  });
});

test('on a phone in landscape mode, each answer has enough room', async ({ page, service, signIn }) => {
  await page.setViewportSize({ width: 780, height: 439 });
  await signIn(STREAMED);
  // The blank line makes two paragraphs, so that each line can be found by its own text.
  await service.answer({ text: 'First line\n\nLast line', pieces: 1 });
  await page.goto('/chat');
  await openWindow(page, 5);
  await askAll(page, 'Tell me briefly');
  await expect(panes(page)).toHaveCount(5);
  const last = panes(page).last();
  await expectAnswer(last, 'Last line');
  // The wheel acts on what is under the mouse, so the mouse must be over the panes. The distance
  // is meant to bring the last pane into view.
  await panes(page).first().hover();
  await page.mouse.wheel(2000, 0);
  for (const line of ['First line', 'Last line']) {
    // This check doesn't scroll by itself. Both lines must fit entirely in the low window
    // together.
    await expect(last.getByText(line)).toBeInViewport({ ratio: 1 });
  }
});
