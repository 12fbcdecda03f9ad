import { mkdir, rm, utimes, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import type { Page } from '@playwright/test';
import {
  countStoredFiles,
  expect,
  expectAnswer,
  holdRequest,
  markHistoryPosition,
  PHOTO,
  pressEnterDeliberately,
  test,
  withholdResponse,
} from './fixtures';

const composer = (page: Page) => page.getByTestId('chat_input');
const conversation = (page: Page) => page.getByRole('region', { name: 'Chat' });

async function ask(page: Page, text: string) {
  await composer(page).fill(text);
  await composer(page).press('Enter');
}

const STREAMED = { settings: { isStreamingActive: true } };

test('a chat can be started, reloaded, renamed, moved to a folder, deleted and restored', async ({
  page,
  service,
  signIn,
}) => {
  test.slow();
  await signIn(STREAMED);
  const words = Array.from({ length: 60 }, (_, index) => `word${index}`);
  await service.answer({ text: words.join(' '), pieces: 60, pieceMs: 100 });
  await page.goto('/chat');
  await ask(page, 'Tell me sixty words');

  // The answer appears piece by piece.
  await expect(conversation(page)).toContainText('word5');
  await expect(conversation(page)).not.toContainText('word59');
  await expect(conversation(page)).toContainText('word59');

  await page.reload();
  await expect(conversation(page)).toContainText('Tell me sixty words');
  await expect(conversation(page)).toContainText('word59');

  const row = (title: string) => page.getByRole('link', { name: title });
  const choose = async (title: string, action: string) => {
    const item = page.getByRole('menuitem', { name: action });
    // Retries, because a row may still be moving when the mouse arrives. Before each attempt, checks whether the menu
    // is already open, because a click that exceeded its time limit may still have opened the menu.
    await expect(async () => {
      if (await item.isVisible()) return;
      await row(title).hover({ timeout: 1000 });
      await row(title).locator('..').getByRole('button', { name: 'Actions' }).click({ timeout: 1000 });
      await expect(item).toBeVisible({ timeout: 1000 });
    }).toPass();
    await item.click();
  };
  const remove = async (title: string) => {
    await row(title).hover();
    await row(title).locator('..').getByRole('button', { name: 'Delete' }).click();
  };
  await choose('Tell me sixty words', 'Rename');
  await page.getByRole('textbox', { name: 'Rename' }).fill('Sixty words');
  await page.keyboard.press('Enter');
  await expect(row('Sixty words')).toBeVisible();

  await page.getByTestId('button_folder_create').click();
  await page.getByTestId('folder_name').fill('Vocabulary');
  await page.getByTestId('folder_submit').click();
  const folder = page.getByRole('button', { name: 'Vocabulary' });
  await expect(folder).toBeVisible();
  await choose('Sixty words', 'Vocabulary');
  await folder.click();
  await expect(row('Sixty words')).toBeVisible();

  await remove('Sixty words');
  await expect(row('Sixty words')).toBeHidden();
  await page.getByTestId('undo_deletion').click();
  await row('Sixty words').click();
  await expect(conversation(page)).toContainText('word59');

  await page.reload();
  await expect(row('Sixty words')).toBeVisible();
  await expect(conversation(page)).toContainText('word59');

  // The page reloads while the deletion can still be undone, and the service deletes the chat slowly.
  await service.rule({ method: 'DELETE', path: '/api/message/context', delayMs: 5000 });
  await remove('Sixty words');
  await expect(page.getByTestId('undo_deletion')).toBeVisible();
  await page.reload();
  await expect(folder).toBeVisible();
  await expect(row('Sixty words')).toBeHidden();
});

test('a refused question stays where it can be sent again', async ({ page, service, signIn }) => {
  await signIn(STREAMED);
  await page.goto('/chat');
  await service.rule({ path: '/api/message/context', exact: true, method: 'POST', status: 503, body: {}, times: 1 });
  await ask(page, 'A long thought');
  await expect(page.getByRole('alert')).toBeVisible();
  await expect(composer(page)).toHaveValue('A long thought');

  await service.rule({ path: '/api/message/streaming', status: 500, body: { message: 'Out of order' }, times: 1 });
  await composer(page).press('Enter');
  await expect(page.getByText('Out of order')).toBeVisible();
  await expect(conversation(page)).toContainText('A long thought');

  // "Repeat" must stay below the question while the user presses Ctrl+Shift+K, and then opens and closes the dialog for
  // voice calls. Ctrl+Shift+K must not open a new chat, as Ctrl+K does. The dialog must not remove the chat's error
  // message.
  await page.keyboard.press('Control+Shift+K');
  await page.getByTestId('chat_realtime_button').click();
  const start = page.getByRole('button', { name: 'Start' });
  await start.focus();
  await page.keyboard.press('Escape');
  await expect(start).toBeHidden();
  await page.keyboard.press('Escape');
  await service.answer({ text: 'Thought through' });
  await page.getByRole('button', { name: 'Repeat' }).click();
  await expect(conversation(page)).toContainText('Thought through');
  await expect(page.getByText('Out of order')).toBeHidden();
});

for (const mishap of ['its answer is lost', 'it arrives after a reload']) {
  test(`the shown model answers, also after a request to change the model when ${mishap}`, async ({
    page,
    service,
    signIn,
  }) => {
    const { token } = await signIn({ currentChatModelWeb: 'gpt-4.1-mini' });
    const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token });
    const stored = async () => (await (await page.request.get(`/api/message/contexts/${chatIds[0]}`)).json()).chats[0];
    const switcher = page.getByTestId('chat_model_switcher_button');
    const path = '/api/message/change-context-model';
    await page.goto(`/chat?chat_id=${chatIds[0]}`);

    const isLost = mishap === 'its answer is lost';
    await service.rule(isLost ? { path, cut: 0 } : { path, cut: true, delayMs: 30_000 });
    await switcher.click();
    await page.getByTestId('model_switcher_claude-4.6-opus').click();
    await page.getByTestId('o1_modal_yes').click();
    await expect.poll(() => service.requests(path)).not.toEqual([]);
    if (!isLost) await page.reload();
    await expect(switcher).toHaveText('GPT-4.1 mini');
    await service.endRules();
    if (!isLost) await page.request.post(path, { data: (await service.requests(path))[0]?.body });
    expect((await stored()).model).toBe('claude-4.6-opus');

    await service.answer({ text: 'At the old price' });
    await ask(page, 'Who answers?');
    await expect(conversation(page)).toContainText('At the old price');
    // The service stores an answer only after it has sent the last word.
    await expect
      .poll(async () => (await stored()).messages.at(-1))
      .toMatchObject({ text: 'At the old price', model: 'gpt-4.1-mini' });
  });
}

test('the user can go on chatting after an answer has broken off', async ({ page, service, signIn }) => {
  await signIn(STREAMED);
  await service.answer({ text: 'One two three four five six', pieces: 6, pieceMs: 500, cutAfter: 3, times: 1 });
  await page.goto('/chat');
  await ask(page, 'Count to six');
  await expect(conversation(page)).toContainText('One two');
  await expect(conversation(page)).toContainText('An error occurred');

  await service.answer({ text: 'Seven eight' });
  await ask(page, 'Go on');
  await expect(conversation(page)).toContainText('Seven eight');
  await expect(conversation(page)).toContainText('Count to six');
});

test('an edited question gets a new answer, and a deleted question disappears with its answer', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await service.answer({ text: 'Second answer' });
  await service.answer({ text: 'First answer', times: 1 });
  await page.goto('/chat');
  await ask(page, 'First question');
  await expectAnswer(page, 'First answer');

  const question = (text: string) => page.getByRole('article').filter({ hasText: text });
  await question('First question').hover();
  await question('First question').getByTestId('message_edit').click();
  await page.getByRole('article').getByRole('textbox').fill('Second question');
  await service.rule({ method: 'DELETE', path: '/api/message', delayMs: 1000, times: 1 });
  await page.keyboard.press('Enter');
  await page.keyboard.type('And then', { delay: 50 });
  await expectAnswer(page, 'Second answer');
  await expect(conversation(page)).not.toContainText('First');
  await expect(composer(page)).toHaveValue('And then');

  await question('Second question').hover();
  await question('Second question').getByTestId('message_delete').click();
  await question('Second question').getByTestId('message_delete_confirm').click();
  await expect(page.getByRole('article')).toHaveCount(0);
  await page.reload();
  await expect(composer(page)).toBeVisible();
  await expect(conversation(page)).not.toContainText('Second');
});

test('the focus is never lost while a message is edited or deleted by keyboard', async ({ page, service, signIn }) => {
  await signIn(STREAMED);
  await service.answer({ text: 'An answer' });
  await page.goto('/chat');
  await ask(page, 'A question');
  await expectAnswer(page, 'An answer');
  const question = page.getByRole('article').first();
  const button = (name: string) => question.getByTestId(`message_${name}`);

  await pressEnterDeliberately(page, button('edit'));
  await expect(question.getByRole('textbox')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(button('edit')).toBeFocused();
  await pressEnterDeliberately(page);
  await pressEnterDeliberately(page, button('edit_cancel'));
  await expect(button('edit')).toBeFocused();
  await pressEnterDeliberately(page);
  await service.answer({ text: 'Another one' });
  await pressEnterDeliberately(page, question.getByRole('textbox'));
  await expect(composer(page)).toBeFocused();
  await expectAnswer(page, 'Another one');
  await expect(page.getByRole('article')).toHaveCount(2);

  await pressEnterDeliberately(page, button('delete'));
  await expect(button('delete_confirm')).toBeFocused();
  await pressEnterDeliberately(page, button('delete_cancel'));
  await expect(button('edit')).toBeFocused();
  await pressEnterDeliberately(page, button('delete'));
  const deletion = { method: 'DELETE', path: '/api/message', body: { message: 'Not now' } };
  await service.rule({ ...deletion, status: 403, times: 1 });
  await pressEnterDeliberately(page, button('delete_confirm'));
  await expect(page.getByText('Not now')).toBeVisible();
  await expect(button('delete_confirm')).toBeFocused();
  await pressEnterDeliberately(page);
  await expect(page.getByRole('article')).toHaveCount(0);
  await expect(composer(page)).toBeFocused();
});

test('an edited question that cannot be sent keeps its text, and a reload restores all unsent texts', async ({
  page,
  service,
  signIn,
}) => {
  test.slow();
  await signIn(STREAMED);
  await service.answer({ text: 'First answer', times: 1 });
  await page.goto('/chat');
  await ask(page, 'First question');
  await expectAnswer(page, 'First answer');
  await page.getByRole('article').first().hover();
  await page.getByTestId('message_edit').click();
  await service.rule({ path: '/api/message/streaming', status: 503, body: {} });
  await service.rule({ method: 'DELETE', path: '/api/message', status: 500, body: {}, times: 1 });
  const edit = page.getByRole('article').getByRole('textbox');
  await edit.fill('Second question');
  await page.keyboard.press('Enter');
  await expect(composer(page)).toBeFocused();
  // The edit has failed. Its text field gets the focus again, because the user has typed nothing since.
  await expect(edit).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Repeat' })).toBeVisible();
  await expect(conversation(page)).toContainText('Second question');

  await page.getByTestId('chat_row_0').click();
  await composer(page).fill('A new thought');
  const other = await page.context().newPage();
  await other.goto('/chat');
  await expect(other.getByTestId('chat_row_0')).toBeVisible();
  await composer(other).fill('Another window');
  await other.close({ runBeforeUnload: true });

  await page.reload();
  await expect(composer(page)).toHaveValue('A new thought');
  await page.getByRole('link', { name: 'Second question' }).click();
  await expect(composer(page)).toHaveValue('Second question');

  await service.endRules();
  await service.answer({ text: 'Second answer' });
  await composer(page).press('Enter');
  await expectAnswer(page, 'Second answer');
  await page.reload();
  await expectAnswer(page, 'Second answer');
  await expect(composer(page)).toHaveValue('');
});

/** Sends an edited question, and returns while the page still waits until the old question is deleted. */
async function sendEditSlowly(page: Page, text: string) {
  await page.getByRole('article').first().hover();
  await page.getByTestId('message_edit').click();
  await withholdResponse(page, '/api/message/');
  await page.getByRole('article').getByRole('textbox').fill(text);
  const deletion = page.waitForRequest((request) => request.method() === 'DELETE');
  await page.keyboard.press('Enter');
  await deletion;
}

test('the text of an edited question is restored if the page reloads before the old question is deleted', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await service.answer({ text: 'First answer' });
  await page.goto('/chat');
  await ask(page, 'First question');
  await expectAnswer(page, 'First answer');
  await sendEditSlowly(page, 'Second question');
  await page.reload();
  await expect(composer(page)).toHaveValue('Second question');
});

test('two browser tabs with the same chat keep separate drafts', async ({ page, service, signIn }) => {
  await signIn(STREAMED);
  await service.answer({ text: 'First answer' });
  await page.goto('/chat');
  await ask(page, 'First question');
  await expectAnswer(page, 'First answer');
  await composer(page).fill('Left in one window');
  const other = await page.context().newPage();
  await other.goto(page.url());
  await expect(conversation(other)).toContainText('First answer');
  await ask(other, 'Sent in the other');
  await expect(other.getByRole('article')).toHaveCount(4);
  await other.reload();
  await expect(conversation(other)).toContainText('Sent in the other');
  await expect(composer(other)).toHaveValue('');
  await page.reload();
  await expect(composer(page)).toHaveValue('Left in one window');
});

test('after a reload, the page still waits for the answer, and a chat is created only once', async ({
  page,
  service,
  signIn,
}) => {
  test.slow();
  await signIn({ settings: { isStreamingActive: false } });
  const sent = async (path: string) => (await service.requests(path)).filter((request) => request.path === path);
  await service.answer({ text: 'Worth the wait', jobMs: 10_000 });
  await page.goto('/chat');
  await withholdResponse(page, '/api/message/context');
  await ask(page, 'A long way');
  await expect.poll(() => sent('/api/message/context')).toHaveLength(1);
  await expect(async () => {
    await page.reload();
    await expect(page.getByRole('link', { name: 'A long way' })).toBeVisible({ timeout: 5000 });
  }).toPass();
  await expect(composer(page)).toHaveValue('A long way');
  await composer(page).press('Enter');
  await expect.poll(() => sent('/api/message')).toHaveLength(1);

  await page.reload();
  await expect(page.getByTestId('chat_loader')).toBeVisible();
  await expect(conversation(page)).toContainText('Worth the wait', { timeout: 40_000 });
  expect(await sent('/api/message')).toHaveLength(1);
  expect(await sent('/api/message/context')).toHaveLength(1);
  await expect(page.getByRole('link', { name: 'A long way' })).toHaveCount(1);
});

test('the text of a message that is being edited survives a reload', async ({ page, service, signIn }) => {
  await signIn(STREAMED);
  await service.answer({ text: 'First answer', times: 1 });
  await page.goto('/chat');
  await ask(page, 'First question');
  await expectAnswer(page, 'First answer');
  const edit = async () => {
    await page.getByRole('article').first().hover();
    await page.getByTestId('message_edit').click();
  };
  const field = page.getByRole('article').getByRole('textbox');
  await edit();
  await field.fill('A better question');
  // Waits until the edit is stored with the question's id. Before the page knows this id, it stores the edit with the
  // chat's draft.
  const kept = () => page.evaluate(() => JSON.stringify(localStorage));
  await expect.poll(kept).toMatch(/edit \d+[^}]*A better question/);
  await page.reload();
  await edit();
  await expect(field).toHaveValue('A better question');
  await field.press('Escape');
  await edit();
  await expect(field).toHaveValue('First question');
  await field.press('Escape');

  await service.rule({ path: '/api/message/streaming', status: 403, body: { message: 'Not now' } });
  await ask(page, 'Refused question');
  await expect(page.getByText('Not now')).toBeVisible();
  await page.getByRole('article').last().hover();
  await page.getByTestId('message_edit').last().click();
  await field.fill('In other words');
  await page.reload();
  await expect(composer(page)).toHaveValue('Refused question\nIn other words');
});

const photo = (page: Page) => page.locator('form').getByRole('img');

async function dropPicture(page: Page, name: string) {
  const dataTransfer = await page.evaluateHandle((name) => {
    const data = new DataTransfer();
    data.items.add(new File([name], name, { type: 'image/png' }));
    return data;
  }, name);
  await page.locator('[data-id="dndWeb"]').dispatchEvent('drop', { dataTransfer });
}

test('after a reload, the page waits for the answer about a photo, and restores question and photo if none arrives', async ({
  page,
  service,
  signIn,
}) => {
  test.slow();
  await signIn(STREAMED);
  const asked = () => service.requests('/api/file/recognize');
  await page.goto('/chat');
  await ask(page, 'Hello');
  await expect(page.getByRole('article')).toHaveCount(2);
  await page.getByTestId('attach_file').setInputFiles(PHOTO);
  await expect(photo(page)).toBeVisible();
  await service.rule({ path: '/api/file/recognize', delayMs: 4000 });
  await ask(page, 'Who is this?');
  await expect.poll(asked).toHaveLength(1);
  await page.reload();
  await expect(conversation(page)).toContainText('Who is this?');
  await expect(composer(page)).toHaveValue('');
  await expect(page.getByRole('article')).toHaveCount(4);

  await service.endRules();
  await page.getByTestId('attach_file').setInputFiles(PHOTO);
  await expect(photo(page)).toBeVisible();
  await service.rule({ path: '/api/file/recognize', delayMs: 4000, status: 503 });
  await ask(page, 'And this?');
  await expect.poll(asked).toHaveLength(2);
  await page.clock.install();
  await page.reload();
  await expect(conversation(page)).toContainText('And this?');
  // The service may still be working on the question. While this is possible, the question doesn't return to the
  // composer, because the user could send it again and pay twice.
  await expect(async () => {
    await page.clock.runFor(6 * 60_000);
    await page.reload();
    await expect(composer(page)).toHaveValue('And this?', { timeout: 10_000 });
  }).toPass();
  await expect(photo(page)).toBeVisible();
  expect(await asked()).toHaveLength(2);
});

test('a photo is stored even if the browser has closed the connection to its database', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('attach_file').setInputFiles(PHOTO);
  await expect.poll(() => countStoredFiles(page)).toBe(1);
  // Simulates Safari, which does this while the page is in the background.
  await page.evaluate(() => {
    const { transaction } = IDBDatabase.prototype;
    IDBDatabase.prototype.transaction = function (...names) {
      IDBDatabase.prototype.transaction = transaction;
      this.close();
      return this.transaction(...names);
    };
  });
  await page.getByTestId('attach_file').setInputFiles({ ...PHOTO, name: 'dog.png' });
  await expect(photo(page)).toHaveCount(2);
  await expect.poll(() => countStoredFiles(page)).toBe(2);
  await page.reload();
  await expect(photo(page)).toHaveCount(2);
});

test('an edited question is restored with its photo if the page reloads before the question is sent', async ({
  page,
  signIn,
}) => {
  await signIn(STREAMED);
  await page.goto('/chat');
  await page.getByTestId('attach_file').setInputFiles(PHOTO);
  await expect(photo(page)).toBeVisible();
  await ask(page, 'Who is this?');
  await expect(page.getByRole('article')).toHaveCount(2);
  await sendEditSlowly(page, 'Where is this?');
  for (let time = 0; time < 2; time += 1) {
    await page.reload();
    await expect(composer(page)).toHaveValue('Where is this?');
    await expect(photo(page)).toBeVisible();
  }
});

test('pictures can be pasted and dropped into a question that is edited in its own place, and removed there', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await page.goto('/chat');
  await ask(page, 'Who is this?');
  const question = page.getByRole('article').first();
  await question.hover();
  await question.getByTestId('message_edit').click();
  await question.getByRole('textbox').evaluate((field) => {
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File(['photo'], 'cat.png', { type: 'image/png' }));
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  });
  await expect(question.getByRole('img', { name: 'cat.png' })).toBeVisible();
  await dropPicture(page, 'dog.png');
  await expect(question.getByRole('img', { name: 'dog.png' })).toBeVisible();
  await expect(photo(page)).toHaveCount(2);
  await question.getByRole('button', { name: 'Delete: dog.png' }).click();
  await expect(question.getByRole('textbox')).toBeFocused();
  await question.getByTestId('input_submit').click();
  await expect.poll(() => service.requests('/api/file/recognize')).toHaveLength(1);
});

test('a refused question is restored after a reload, even if a later question begins with the same words', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await page.goto('/chat');
  await service.rule({ path: '/api/message/streaming', status: 403, body: { message: 'Not now' }, times: 1 });
  await ask(page, 'Tell me');
  await expect(page.getByText('Not now')).toBeVisible();
  await ask(page, 'Tell me about ferns');
  await expect(page.getByRole('article')).toHaveCount(3);
  await page.reload();
  await expect(page.getByRole('article')).toHaveCount(2);
  await expect(composer(page)).toHaveValue('Tell me');
});

test.describe('on a phone', () => {
  test.use({ userAgent: 'Mozilla/5.0 (iPhone)', viewport: { width: 390, height: 844 } });

  test('editing a question in the composer loses neither the edit and its photo nor the earlier draft', async ({
    page,
    service,
    signIn,
  }) => {
    await signIn(STREAMED);
    await service.answer({ text: 'First answer', pieces: 1 });
    await page.goto('/chat');
    await composer(page).fill('First question');
    await page.getByTestId('input_submit').click();
    await expectAnswer(page, 'First answer');
    // Waits until the page knows the question's id. Before that, the page stores an edit of the question with the
    // chat's draft, and after a reload the composer shows the edit below the draft.
    await expect.poll(() => service.requests('/api/message/chat/')).not.toHaveLength(0);
    await composer(page).fill('A thought');
    const expectPhoto = (name: string) => expect(photo(page)).toHaveAttribute('alt', name);
    const attach = async (name: string) => {
      await page.getByTestId('attach_file').setInputFiles({ ...PHOTO, name });
      await expectPhoto(name);
    };
    await attach('thought.png');
    const edit = () => page.getByTestId('message_edit').first().click();
    await edit();
    await expect(composer(page)).toHaveValue('First question');
    await expect(photo(page)).toHaveCount(0);
    await composer(page).fill('A better question');
    await attach('question.png');
    await page.getByRole('button', { name: 'menu' }).click();
    await page.getByTestId('burger_menu_header_item_gallery').click();
    await expect(page).toHaveURL(/images/);
    await page.goBack();
    await expect(composer(page)).toHaveValue('A thought');
    await edit();
    await expect(composer(page)).toHaveValue('A better question');
    await page.reload();
    await expect(composer(page)).toHaveValue('A better question');
    await expectPhoto('question.png');
    await page.getByTestId('message_edit_cancel').first().click();
    await expect(composer(page)).toHaveValue('A thought');
    await expectPhoto('thought.png');
  });
});

test('after the last chat of the list is deleted, the focus moves to the row beside it', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await service.answer({ text: 'First answer', times: 1 });
  await page.goto('/chat');
  await ask(page, 'First question');
  await expectAnswer(page, 'First answer');
  await page.getByTestId('chat_row_0').click();
  await page.getByRole('link', { name: 'First question' }).hover();
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByRole('link', { name: 'First question' })).toHaveCount(0);
  await expect(page.getByTestId('chat_row_0')).toBeFocused();
});

test('a file is sent with the next message, and dropping another file leaves the text unchanged', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await service.answer({ text: 'Forty-two' });
  await page.goto('/chat');
  await page
    .getByTestId('attach_file')
    .setInputFiles({ name: 'report.txt', mimeType: 'text/plain', buffer: Buffer.from('The number is 42') });
  await expect(page.getByText('TXT')).toBeVisible();
  await composer(page).fill('Which number?');

  const files = await page.evaluateHandle(() => {
    const data = new DataTransfer();
    data.items.add(new File(['more'], 'more.txt'));
    return data;
  });
  const dropZone = page.locator('[data-id="dndWeb"]');
  await dropZone.dispatchEvent('dragenter', { dataTransfer: files });
  await expect(page.getByText('You can drop the file here')).toBeVisible();
  await dropZone.dispatchEvent('drop', { dataTransfer: files });
  await expect(page.getByText('Delete the uploaded file to upload a new one')).toBeVisible();
  await expect(composer(page)).toHaveValue('Which number?');

  await composer(page).press('Enter');
  await expect(conversation(page)).toContainText('Forty-two');
  const [sent] = await service.requests('/api/message/streaming');
  expect(sent?.body).toMatchObject({ text: 'Which number? The number is 42', fileId: expect.anything() });
  await expect(page.getByText('TXT')).toBeHidden();
});

test('a dropped photo that is still loading belongs to the next question of the chat where it was dropped', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn(STREAMED);
  await service.control('POST', '/chats', { token, count: 1 });
  await page.goto('/chat');
  await page.getByTestId(/^chat_row_[1-9]/).click();
  await expect(page).toHaveURL(/chat_id=[1-9]/);
  const files = await page.evaluateHandle(() => {
    const data = new DataTransfer();
    data.items.add(new File(['photo'], 'cat.png', { type: 'image/png' }));
    // Simulates a file in a cloud folder, which the browser can read only after a while.
    const { arrayBuffer } = File.prototype;
    const isDownloaded = new Promise((resolve) => window.addEventListener('downloaded', resolve, { once: true }));
    File.prototype.arrayBuffer = function () {
      return isDownloaded.then(() => arrayBuffer.call(this));
    };
    return data;
  });
  await composer(page).fill('Who is this?');
  await page.locator('[data-id="dndWeb"]').dispatchEvent('drop', { dataTransfer: files });
  await composer(page).press('Enter');
  await expect(composer(page)).toHaveValue('Who is this?');

  await page.getByTestId('chat_row_0').click();
  await expect(composer(page)).toHaveValue('');
  await page.evaluate(() => window.dispatchEvent(new Event('downloaded')));
  await page.goBack();
  await expect(photo(page)).toBeVisible();
  await composer(page).press('Enter');
  await expect.poll(() => service.requests('/api/file/recognize')).toHaveLength(1);
  expect(await service.requests('/api/message/streaming')).toEqual([]);
});

test('a photo that is dropped before the chats have loaded goes with the question in the opening chat', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn(STREAMED);
  const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token, count: 1 });
  // The chats load only after the photo was dropped: their first request fails.
  await service.rule({ path: '/api/message/contexts', status: 503 });
  await page.goto(`/chat?chat_id=${chatIds[0]}`);
  await composer(page).fill('Who is this?');
  const files = await page.evaluateHandle(() => {
    const data = new DataTransfer();
    data.items.add(new File(['photo'], 'cat.png', { type: 'image/png' }));
    return data;
  });
  await page.locator('[data-id="dndWeb"]').dispatchEvent('drop', { dataTransfer: files });
  await expect(photo(page)).toBeVisible();
  await service.endRules();
  await expect(conversation(page).getByTestId('message_copy').first()).toBeAttached();
  await composer(page).press('Enter');
  await expect.poll(() => service.requests('/api/file/recognize')).toHaveLength(1);
});

test('a refused document offers a plan, and no repetition of the question before it', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await page.goto('/chat');
  await ask(page, 'First question');
  await expect(page.getByTestId('message_speech')).toBeVisible();
  const body = { message: 'Your plan reads no documents', type: 'NoAccessError' };
  await service.rule({ path: '/api/file/parse-file-formdata', status: 403, body });
  await page
    .getByTestId('attach_file')
    .setInputFiles({ name: 'report.txt', mimeType: 'text/plain', buffer: Buffer.from('The number is 42') });
  const error = page.getByTestId('chat_error');
  await expect(error).toContainText(body.message);
  await expect(error.getByTestId('bump_subscription')).toBeVisible();
  await expect(error.getByTestId('error_repeat')).toHaveCount(0);
  await ask(page, 'Second question');
  await expect(error).toHaveCount(0);
});

test('the page invites users to drop a file wherever they can attach one, also while an answer grows', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  await service.answer({ text: 'Word by word', pieces: 4, pieceMs: 5000 });
  await page.goto('/chat');
  const files = await page.evaluateHandle((name) => {
    const data = new DataTransfer();
    data.items.add(new File(['photo'], name, { type: 'image/png' }));
    return data;
  }, PHOTO.name);
  const dropZone = page.locator('[data-id="dndWeb"]');
  const invitation = page.getByText('You can drop the file here');
  await ask(page, 'Slowly');
  await expect(conversation(page)).toContainText('Word');
  await dropZone.dispatchEvent('dragenter', { dataTransfer: files });
  await expect(invitation).toBeVisible();
  await dropZone.dispatchEvent('drop', { dataTransfer: files });
  await expect(photo(page)).toBeVisible();

  await page.getByTestId('button_chat_filter_assistant').click();
  await expect(page.getByTestId('chat_input')).toHaveCount(0);
  await dropZone.dispatchEvent('dragenter', { dataTransfer: files });
  await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
  await expect(invitation).toHaveCount(0);
});

test('a picture of the page itself is not attached when it is dragged, unlike a picture from outside', async ({
  page,
  signIn,
}) => {
  await signIn(STREAMED);
  await page.goto('/chat');
  const logo = conversation(page).locator('img').first();
  await logo.dispatchEvent('dragstart');
  await dropPicture(page, 'logo.png');
  await logo.dispatchEvent('dragend');
  await dropPicture(page, 'cat.png');
  await expect(photo(page)).toHaveAttribute('alt', 'cat.png');
});

test('after the user turns the phone, the same line of a long table is still in view', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  const rows = Array.from({ length: 60 }, (_, row) => `| ${row} | ${'A note on this step. '.repeat(1 + (row % 9))} |`);
  await service.answer({ text: ['| Step | Note |', '|---|---|', ...rows, '', 'The end'].join('\n') });
  await page.setViewportSize({ width: 390, height: 844 });
  await page.goto('/chat');
  await ask(page, 'List the steps');
  await expectAnswer(page, 'The end');
  const row = conversation(page).getByRole('row').nth(40);
  await row.evaluate(async (row) => {
    const rest = new Promise((resolve) =>
      document.addEventListener('scrollend', resolve, { capture: true, once: true }),
    );
    row.scrollIntoView();
    await rest;
  });
  for (const [width, height] of [
    [844, 390],
    [390, 844],
  ] as const) {
    await page.setViewportSize({ width, height });
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
    const isRead = (row: Element) => {
      const edge = Number(row.closest('[data-scroller]')?.getBoundingClientRect().top) + 2;
      const { top, bottom } = row.getBoundingClientRect();
      return top <= edge && edge <= bottom;
    };
    await expect.poll(() => row.evaluate(isRead)).toBe(true);
  }
});

test('on a low screen, the beginning of the greeting is visible, and the page still scrolls to a new answer', async ({
  page,
  service,
  signIn,
}) => {
  await page.setViewportSize({ width: 780, height: 439 });
  await signIn(STREAMED);
  await page.goto('/chat');
  await expect(page.getByTestId('suggested_question').first()).toBeAttached();
  await expect(page.getByText(/^Hello/)).toBeInViewport({ ratio: 1 });

  await service.answer({ text: 'A short answer' });
  await ask(page, 'Tell me more');
  await expect(conversation(page).getByText('A short answer')).toBeInViewport({ ratio: 1 });
});

test('after the user turns the phone, the same lines of a long paragraph that has grown are still in view', async ({
  page,
  service,
  signIn,
}) => {
  await signIn(STREAMED);
  const words = Array.from({ length: 3000 }, (_, place) => `word${place + 1000}`);
  // When the phone is turned, the page keeps the element in view that the user reads. That must be the paragraph, and
  // not this bold word, which is an element, too, but far below the lines that the user reads.
  words[1400] = `**${words[1400]}**`;
  await service.answer({ text: words.join(' '), pieces: 2, pieceMs: 3000 });
  await page.setViewportSize({ width: 390, height: 844 });
  await page.goto('/chat');
  await ask(page, 'Tell me all');
  await expect(conversation(page)).toContainText('word2200');
  await conversation(page).evaluate(async (list) => {
    const rest = new Promise((resolve) => list.addEventListener('scrollend', resolve, { once: true }));
    list.scrollTop = list.scrollHeight / 2;
    await rest;
  });
  await expectAnswer(page, 'word3999');

  const readWord = () =>
    conversation(page).evaluate((list) => {
      const { left, top, width } = list.getBoundingClientRect();
      const { startContainer, startOffset = 0 } = document.caretRangeFromPoint(left + width / 2, top + 10) ?? {};
      return Number(/word(\d+) /.exec(startContainer?.textContent?.slice(startOffset) ?? '')?.[1]);
    });
  const read = await readWord();
  expect(read).toBeGreaterThan(1300);
  await page.setViewportSize({ width: 844, height: 390 });
  await expect.poll(async () => Math.abs((await readWord()) - read)).toBeLessThan(100);
});

test('a printed chat contains all of its messages', async ({ page, service, signIn }) => {
  const { token } = await signIn();
  const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token, messages: 60 });
  await page.goto(`/chat?chat_id=${chatIds[0]}`);
  await expect(conversation(page).getByRole('article').last()).toBeVisible();
  const paper = (await page.pdf()).toString('latin1');
  expect(paper.match(/\/Type \/Page\b/g)?.length).toBeGreaterThan(10);
  await expect(conversation(page).getByRole('article')).toHaveCount(60);
});

test('a web page from an answer runs isolated from our page', async ({ page, service, signIn }) => {
  await signIn(STREAMED);
  const script = 'try { document.cookie; parent.document } catch { document.body.append("locked in") }';
  await service.answer({ text: `\`\`\`html\n<p>Hello</p><script>${script}</script>\n\`\`\`` });
  await page.goto('/chat');
  await ask(page, 'Write a page');
  await page.getByRole('button', { name: 'Run' }).click();
  const preview = page.getByRole('complementary', { name: 'HTML preview' });
  await expect(preview.frameLocator('iframe').locator('body')).toContainText('locked in');
  const close = preview.getByRole('button', { name: 'Close' });
  await close.click();
  await expect(preview).toBeHidden();

  // On a phone, the preview covers the chat.
  await page.setViewportSize({ width: 390, height: 800 });
  const run = page.getByRole('button', { name: 'Run' });
  await run.press('Enter');
  await expect(close).toBeFocused();
  await pressEnterDeliberately(page);
  await expect(run).toBeFocused();
});

test('text that the user types while the chats load is kept', async ({ page, service, signIn }) => {
  await signIn();
  await service.rule({ path: '/api/folder', delayMs: 1000 });
  const folders = page.waitForResponse(/\/api\/folder$/);
  await page.goto('/chat');
  await composer(page).fill('An early thought');
  await folders;
  await composer(page).press('End');
  await composer(page).pressSequentially(', kept');
  await expect(composer(page)).toHaveValue('An early thought, kept');
});

for (const place of ['/chat', 'a folder']) {
  test(`a question that the user asks in ${place} while the chats load is sent as soon as they have loaded`, async ({
    page,
    service,
    signIn,
  }) => {
    await signIn(STREAMED);
    const made = await page.request.post('/api/folder', { data: { name: 'Work' } });
    const address = place === 'a folder' ? `/chat?folder_id=${(await made.json()).id}` : place;
    await service.answer({ text: 'Right away' });
    const letGo = await holdRequest(page, '/api/folder');
    await page.goto(address);
    await ask(page, 'An early question');
    letGo();
    await expect(conversation(page)).toContainText('Right away');
    await expect(composer(page)).toHaveValue('');
    expect(new URL(page.url()).searchParams.has('folder_id')).toBe(place === 'a folder');
  });
}

test('a new chat is complete after the user has visited another page', async ({ page, service, signIn }) => {
  await signIn(STREAMED);
  await service.answer({ text: 'Slowly does it' });
  const letGo = await holdRequest(page, '/api/message/context');
  await page.goto('/chat');
  await expect(page.getByTestId('chat_row_0')).toBeVisible();
  const created = page.waitForResponse(/\/api\/message\/context$/);
  await ask(page, 'A slow start');
  await expect(conversation(page)).toContainText('A slow start');
  await composer(page).fill('Half a thought');
  await page.getByRole('button', { name: 'menu' }).click();
  await page.getByRole('menuitem', { name: 'Invite a friend' }).click();
  letGo();
  await created;
  // The id of the new chat must not appear in the address of another page.
  await expect(page).toHaveURL(/\/profile\?tab=\w+$/);

  await page.goBack();
  await page.getByRole('link', { name: 'A slow start' }).click();
  await expect(conversation(page)).toContainText('Slowly does it');
  await expect(composer(page)).toHaveValue('Half a thought');
});

for (const { filter, opener, field } of [
  { filter: 'All', opener: 'button_folder_create', field: 'folder_name' },
  { filter: 'Created Assistants', opener: 'assistant_create', field: 'assistant_name' },
]) {
  test(`the dialog of ${opener} closes with its page, and can be opened again when the user comes back`, async ({
    page,
    signIn,
  }) => {
    test.slow();
    await signIn();
    await page.goto('/profile');
    const goToProfile = await markHistoryPosition(page);
    await page.getByRole('banner').getByRole('link', { name: 'Tavrin' }).click();
    await page.getByRole('button', { name: filter, exact: true }).click();
    await page.getByTestId(opener).click();
    await expect(page.getByTestId(field)).toBeVisible();
    await goToProfile();
    await expect(page).toHaveURL(/\/profile/);
    await expect(page.getByTestId(field)).toBeHidden();
    await page.getByRole('banner').getByRole('link', { name: 'Tavrin' }).click();
    await page.getByRole('button', { name: filter, exact: true }).click();
    await page.getByTestId(opener).click();
    await expect(page.getByTestId(field)).toBeVisible();
  });
}

test.describe('if the service refuses to send the chats', () => {
  // The page logs the error when it gives up loading the chats.
  test.use({ expectedError: /HttpError/ });

  for (const { status, target } of [
    { status: 500, target: /\/500$/ },
    { status: 403, target: /\/500$/ },
    { status: 401, target: /\/auth\/sign-(in|up)$/ },
  ]) {
    test(`with status ${status}, the client opens another page once`, async ({ page, context, service, signIn }) => {
      await signIn();
      await service.rule({ path: '/api/message/contexts', status, body: { message: 'No' } });
      if (status === 401) await service.rule({ path: '/api/user', exact: true, status, body: {} });
      await page.goto('/chat');
      await expect(page).toHaveURL(target);
      const hasSession = (await context.cookies()).some(({ name }) => name === 'token');
      expect(hasSession).toBe(status !== 401);
    });
  }
});

test('a chosen file is sent as it was, even if its date has changed since', async ({
  page,
  service,
  signIn,
}, testInfo) => {
  await signIn();
  const path = testInfo.outputPath('cat.png');
  await mkdir(dirname(path), { recursive: true });
  await writeFile(path, PHOTO.buffer);
  await page.goto('/chat');
  await page.getByTestId('attach_file').setInputFiles(path);
  await expect(photo(page)).toBeVisible();
  await utimes(path, 1, 1);
  await ask(page, 'Who is this?');
  await expect(page.getByRole('article')).toHaveCount(2);
  expect(await service.requests('/api/file/recognize')).toHaveLength(1);
});

test('a chosen photo that cannot be read is not attached, and the user is told', async ({ page, signIn }, testInfo) => {
  await signIn();
  const path = testInfo.outputPath('cat.png');
  await mkdir(dirname(path), { recursive: true });
  await writeFile(path, PHOTO.buffer);
  await page.goto('/chat');
  const chooser = page.getByTestId('attach_file');
  // The page notices the chosen file only after the file was deleted.
  await chooser.evaluate((input) =>
    input.addEventListener('change', (event) => event.stopPropagation(), { once: true }),
  );
  await chooser.setInputFiles(path);
  await rm(path);
  await chooser.dispatchEvent('change');
  await expect(page.getByText('Error uploading file')).toBeVisible();
  await expect(photo(page)).toHaveCount(0);
});

test('undo and redo only restore text that was typed in the same chat', async ({ page, service, signIn }) => {
  const { token } = await signIn();
  const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token, count: 2 });
  const goTo = (id: number | undefined) => page.locator(`a[href*="chat_id=${id}"]`).click();
  await page.goto(`/chat?chat_id=${chatIds[0]}`);
  const field = page.getByTestId('chat_input');
  const press = async (...keys: string[]) => {
    for (const key of keys) await field.press(key);
  };
  await field.pressSequentially('My secret');
  await press('Control+a', 'Control+c', 'Backspace', 'Control+z');
  await expect(field).toHaveValue('My secret');
  await press('Control+y');
  await expect(field).toHaveValue('');

  await goTo(chatIds[1]);
  await expect(page.getByText('show me a table').first()).toBeVisible();
  await press('Control+z', 'Control+y');
  await expect(field).toHaveValue('');
  await field.pressSequentially('Look: ');
  await press('Control+v');
  await expect(field).toHaveValue('Look: My secret');
  await press('Control+z');
  await expect(field).toHaveValue('Look: ');
  await press('Control+z', 'Control+z', 'Control+Shift+z');
  await expect(field).toHaveValue('Look: ');

  await press('Enter');
  await expect(field).toHaveValue('');
  await press('Control+z', 'Control+y');
  await expect(field).toHaveValue('');
});

test('the button for the start of a long chat leads there, even if the chat grows as the scrolling begins', async ({
  page,
  service,
  signIn,
}) => {
  await page.emulateMedia({ reducedMotion: 'no-preference' });
  const { token } = await signIn();
  const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token, messages: 60 });
  await page.goto(`/chat?chat_id=${chatIds[0]}`);
  const up = page.getByTestId('scroll_up');
  for (const place of ['afterbegin', 'beforeend'] as const) {
    await up.waitFor();
    await up.evaluate((button: HTMLElement, place) => {
      button.click();
      const drawn = '<div style="height: 200px"></div>';
      document.querySelector('[data-scroller] > div')?.insertAdjacentHTML(place, drawn);
    }, place);
    await expect(up).toBeHidden();
    await expect.poll(() => page.locator('[data-scroller]').evaluate(({ scrollTop }) => scrollTop)).toBe(0);
    await page.getByTestId('scroll_down').click();
  }
});
