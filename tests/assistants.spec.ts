/*
 * Takes the editor for assistants through creating, changing, closing and reloading, in a real
 * browser and against a test service. The delicate cases lie in the time between a save and its
 * response: `holdRequest` stops the request, the test types, closes or reopens the editor
 * meanwhile, and only then lets the request go. The checks afterwards ask whether the response has
 * overwritten newer text or closed the wrong form. Several tests start from the address with
 * `chat_id=-3`, which opens the form for a new assistant. The last group puts the form for folders
 * through the same case.
 */
import type { Page } from '@playwright/test';
import { expect, holdRequest, reloadAndStay, test } from './fixtures';

// Slow, because a busy machine needs a long time to draw several dialogs over each other.
test.slow();

const conversation = (page: Page) => page.getByRole('region', { name: 'Chat' });
const submit = (page: Page) => page.getByTestId('assistant_submit');
/**
 * Nine digits, a colon and 35 characters, which the form accepts as a complete token.
 */
const BOT_TOKEN = `123456789:${'a'.repeat(35)}`;

test('a user can create an assistant and get its first answer', async ({ page, service, signIn }) => {
  await signIn({ assistantToken: 500 });
  await page.goto('/chat');
  await page.getByTestId('button_chat_filter_assistant').click();
  await page.getByTestId('assistant_create').click();

  await submit(page).click();
  await expect(page.getByText('This field is required')).toHaveCount(2);
  await page.getByTestId('assistant_name').fill('Porter');
  await page.getByTestId('assistant_instructions').fill('Help the guests of our house');
  await page.getByTestId('assistant_files').setInputFiles({
    name: 'house.txt',
    mimeType: 'text/plain',
    buffer: Buffer.from('Breakfast is served from seven.\nThe sauna closes at ten.'),
  });
  await page.getByTestId('assistant_add_link').click();
  await page.getByTestId('assistant_link').fill('example.com/menu');
  await page.getByTestId('assistant_link').press('Enter');
  await expect(page.getByRole('link', { name: 'https://example.com/menu' })).toBeVisible();

  // A complete token turns the bot on. Only then do the fields for the bot appear.
  await page.getByTestId('assistant_token').fill(BOT_TOKEN);
  // The space separates two ids, which are sent as the list ['12', '34'].
  await page.getByTestId('assistant_users').fill('12 34');
  await page.getByTestId('assistant_calendar').click();
  await page.getByTestId('assistant_calendar_email').fill('porter@house.example');
  await page.getByTestId('assistant_calendar_token').fill('abcdefghijklmnop');
  await expect(page.getByText('The calendar is active')).toBeVisible();

  // After a refusal, the form is unchanged.
  await service.rule({ path: '/api/assistant/init', status: 503, body: { message: 'Too busy' }, times: 1 });
  await submit(page).click();
  await expect(page.getByText('Too busy').first()).toBeVisible();
  await expect(page.getByTestId('assistant_instructions')).toHaveValue('Help the guests of our house');
  await expect(page.getByRole('link', { name: 'house.txt' })).toBeVisible();
  // The rule is used up, so the same form is accepted now. Both attempts are recorded, which is
  // why the body is taken from the last request below.
  await submit(page).click();

  await expect(conversation(page)).toContainText('Assistant - Porter');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByTestId('chat_input')).toBeFocused();
  const saved = (await service.requests('/api/assistant/init')).at(-1)?.body;
  expect(saved).toMatchObject({ telegramAccessIds: ['12', '34'], isTelegramBotActive: true, isCalendarActive: true });
  // The chat has no button for files, but takes those that the user drops.
  const files = await page.evaluateHandle(() => {
    // A `DataTransfer` exists only in the browser, so it is built there and handed to the event
    // through a handle.
    const data = new DataTransfer();
    data.items.add(new File(['Closed on Mondays'], 'sauna.txt'));
    return data;
  });
  await page.locator('[data-id="dndWeb"]').dispatchEvent('drop', { dataTransfer: files });
  // Waits until the file is attached. A question sent earlier could go without its `fileId`.
  await expect(page.getByText('TXT')).toBeVisible();
  await page.getByTestId('chat_input').fill('When does the sauna close?');
  await page.keyboard.press('Enter');
  await expect(conversation(page)).toContainText('Help the guests of our house');
  // This is the second line of house.txt, so the text of the uploaded file has reached the answer.
  await expect(conversation(page)).toContainText('The sauna closes at ten.');
  const sent = (await service.requests('/api/message')).map(({ body }) => body);
  expect(sent).toContainEqual(expect.objectContaining({ assistantId: expect.anything(), fileId: expect.anything() }));
});

test('an assistant cannot be saved while the device still fetches a chosen document', async ({ page, signIn }) => {
  await signIn({ assistantToken: 500 });
  await page.goto('/chat');
  await page.getByTestId('button_chat_filter_assistant').click();
  await page.getByTestId('assistant_create').click();
  // Simulates a file in a cloud folder, which the browser can read only after a while.
  await page.evaluate(() => {
    // `File` inherits this method from `Blob`. The assignment below puts a replacement on
    // `File.prototype`, so other blobs are read as before. It must be in place before the file is
    // chosen.
    const { arrayBuffer } = File.prototype;
    // Listens from now on, and stays pending until the test dispatches the event. Every later read
    // of a file waits for the same promise.
    const isDownloaded = new Promise((resolve) => window.addEventListener('downloaded', resolve, { once: true }));
    // An arrow function would not do, because `this` has to be the file that is read.
    File.prototype.arrayBuffer = function () {
      return isDownloaded.then(() => arrayBuffer.call(this));
    };
  });
  const buffer = Buffer.from('Breakfast is served from seven.');
  await page.getByTestId('assistant_files').setInputFiles({ name: 'house.txt', mimeType: 'text/plain', buffer });
  await expect(page.getByText('house.txt')).toBeVisible();
  // The name and the instructions are still empty, yet the button becomes enabled below. So only
  // the unread file disables it here.
  await expect(submit(page)).toBeDisabled();
  await page.evaluate(() => window.dispatchEvent(new Event('downloaded')));
  await expect(submit(page)).toBeEnabled();
  await expect(page.getByRole('link', { name: 'house.txt' })).toBeVisible();
});

test('a user can change an assistant, and the editor asks before it discards changes', async ({
  page,
  service,
  signIn,
}) => {
  const { user } = await signIn({ assistantToken: 500 });
  await service.control('POST', '/chats', { userId: user.id });
  await page.goto('/chat?chat_id=-3');
  await page.getByTestId('assistant_name').fill('Ann');
  await page.getByTestId('assistant_instructions').fill('Be kind');
  await page.getByTestId('assistant_add_link').click();
  // With a comma instead of a dot, no text can be fetched, and the form must stay open for the
  // correction.
  await page.getByTestId('assistant_link').fill('example,com/manners');
  await submit(page).click();
  await expect(page.getByText('Error parsing text from link').first()).toBeVisible();
  await page.getByTestId('assistant_link').fill('example.com/manners');
  // A click beside the field closes the field. The typed address stays, and counts as a change.
  await page.getByText('Sources', { exact: true }).click();
  await expect(page.getByTestId('assistant_link')).toBeHidden();
  await page.getByTestId('assistant_add_link').click();
  await expect(page.getByTestId('assistant_link')).toHaveValue('example.com/manners');
  await page.getByTestId('assistant_add_link').click();
  // With both texts empty, the typed address is the only change left. The question must appear all
  // the same.
  await page.getByTestId('assistant_name').fill('');
  await page.getByTestId('assistant_instructions').fill('');
  await page.keyboard.press('Escape');
  await expect(page.getByText('All changes will be lost')).toBeVisible();
  // This Escape answers the question with no, so the editor is open again and still keeps the
  // address.
  await page.keyboard.press('Escape');
  await page.getByTestId('assistant_name').fill('Ann');
  await page.getByTestId('assistant_instructions').fill('Be kind');
  // The user has typed an address, but hasn't added it to the assistant. The first click on the submit button only adds
  // the address, so that the user sees it. The second click creates the assistant.
  await submit(page).click();
  await expect(page.getByRole('link', { name: 'https://example.com/manners' })).toBeVisible();
  await submit(page).click();
  await expect(conversation(page)).toContainText('Assistant - Ann');
  // The click that added the link saved nothing: the first recorded request already contains it.
  expect((await service.requests('/api/assistant/init'))[0]?.body?.files).toHaveLength(1);

  // The page's address now names this assistant, not the form for a new one.
  await page.reload();
  await expect(conversation(page)).toContainText('Assistant - Ann');
  await page.getByTestId('chat_model_switcher_button').click();
  const editor = page.getByRole('dialog', { name: 'Change the assistant' });
  await page.getByTestId('assistant_name').fill('Bea');
  await reloadAndStay(page);
  await page.keyboard.press('Escape');
  await expect(page.getByText('All changes will be lost')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByText('All changes will be lost')).toBeHidden();
  await expect(page.getByTestId('assistant_name')).toHaveValue('Bea');
  await page.getByTestId('assistant_model').click();
  await page.getByTestId('model_switcher_gpt-4.1-mini').click();
  await submit(page).click();
  await expect(editor).toBeHidden();
  await expect(page.getByRole('link', { name: 'Bea' })).toBeVisible();
  await expect(page.getByTestId('chat_model_switcher_button')).toContainText('GPT-4.1 mini');
});

test('after a reload, the editor opens again with what the user has typed, but without tokens', async ({
  page,
  signIn,
}) => {
  await signIn({ assistantToken: 500 });
  // Agrees to the browser's own question about unsaved changes, so that the reloads go through.
  // Once a listener exists, it must answer each dialog, or the page stays blocked.
  page.on('dialog', (dialog) => dialog.accept());
  await page.goto('/chat?chat_id=-3');
  await page.getByTestId('assistant_name').fill('Ann');
  await page.getByTestId('assistant_instructions').fill('Be kind');
  await page.getByTestId('assistant_token').fill(BOT_TOKEN);
  await page.reload();
  await expect(page.getByTestId('assistant_name')).toHaveValue('Ann');
  // The name has survived the reload, but the token must not be stored with it.
  expect(await page.evaluate(() => JSON.stringify({ ...sessionStorage }))).not.toContain(BOT_TOKEN);
  await submit(page).click();
  await expect(conversation(page)).toContainText('Assistant - Ann');

  await page.getByTestId('chat_model_switcher_button').click();
  await page.getByTestId('assistant_instructions').fill('Be strict');
  await page.reload();
  await expect(page.getByTestId('assistant_instructions')).toHaveValue('Be strict');
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // Reloads once more, because only then does it show whether the discarded text would be
  // restored. The saved "Be kind" must appear.
  await page.reload();
  await page.getByTestId('chat_model_switcher_button').click();
  await expect(page.getByTestId('assistant_instructions')).toHaveValue('Be kind');
});

test('the editor shows what another browser tab has changed, and keeps what the user types while it saves', async ({
  page,
  context,
  signIn,
}) => {
  await signIn({ assistantToken: 500 });
  await page.goto('/chat?chat_id=-3');
  const instructions = page.getByTestId('assistant_instructions');
  await page.getByTestId('assistant_name').fill('Ann');
  await instructions.fill('Be kind');
  const create = await holdRequest(page, '/api/assistant/init');
  await submit(page).click();
  // Types at the end of the text while the save is held. The request carries "Be kind", so its
  // response must not replace the longer "Be kind and brief".
  await instructions.press('End');
  await instructions.pressSequentially(' and brief');
  create();
  await expect(page.getByText('Data updated').first()).toBeVisible();
  await expect(instructions).toHaveValue('Be kind and brief');
  const change = await holdRequest(page, '/api/assistant/update');
  await submit(page).click();
  // The user tries to leave while the editor saves. The question about unsaved changes closes once everything is saved.
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await expect(page.getByText('All changes will be lost')).toBeVisible();
  change();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByRole('link', { name: 'Ann' })).toHaveCount(1);

  const other = await context.newPage();
  await other.goto(page.url());
  await other.getByTestId('chat_model_switcher_button').click();
  await expect(other.getByTestId('assistant_instructions')).toHaveValue('Be kind and brief');
  await other.getByTestId('assistant_instructions').fill('Be strict');
  await submit(other).click();
  await expect(other.getByRole('dialog')).toHaveCount(0);

  // Holds back the fresh list, so that the editor opens with the outdated instructions. When the
  // list arrives, the untouched instructions follow it, while the name that the user has changed
  // stays "Bea".
  const list = await holdRequest(page, '/api/message/assistants');
  await page.getByTestId('chat_model_switcher_button').click();
  await page.getByTestId('assistant_name').fill('Bea');
  list();
  await expect(instructions).toHaveValue('Be strict');
  await expect(page.getByTestId('assistant_name')).toHaveValue('Bea');
});

test('a closing editor waits until it has saved, and if the user leaves anyway, it opens again with the sent text', async ({
  page,
  service,
  signIn,
}) => {
  const { user } = await signIn({ assistantToken: 500 });
  await service.control('POST', '/chats', { userId: user.id });
  await page.goto('/chat?chat_id=-3');
  const name = page.getByTestId('assistant_name');
  const instructions = page.getByTestId('assistant_instructions');
  const question = page.getByText('All changes will be lost');
  const opener = page.getByTestId('chat_model_switcher_button');
  await name.fill('Ann');
  await instructions.fill('Be kind');
  await submit(page).click();
  await expect(conversation(page)).toContainText('Assistant - Ann');

  await opener.click();
  await instructions.fill('Be brief');
  await service.rule({ path: '/api/assistant/update', status: 503, body: { message: 'Too busy' }, times: 1 });
  // The rule decides the response, and the hold decides when the request leaves. Escape thus comes
  // before the refusal, which must cancel the pending close and leave the text in the editor.
  const refuse = await holdRequest(page, '/api/assistant/update');
  await submit(page).click();
  await page.keyboard.press('Escape');
  refuse();
  await expect(page.getByText('Too busy').first()).toBeVisible();
  await expect(question).toBeHidden();
  await expect(instructions).toHaveValue('Be brief');

  // Needs a request that has been held before the call. Otherwise the save could end first, and
  // the editor would close without the question that "Yes" answers. The first Escape waits for the
  // save, the second brings up the question.
  const leaveAndReturn = async () => {
    await submit(page).click();
    await page.keyboard.press('Escape');
    await page.keyboard.press('Escape');
    await page.getByRole('button', { name: 'Yes' }).click();
    await expect(name).toBeHidden();
    await opener.click();
  };
  const first = await holdRequest(page, '/api/assistant/update');
  await leaveAndReturn();
  // The editor has opened again while the first save is still under way. The new name belongs to
  // the next save, whose body must also contain "Be brief" from the first one.
  await name.fill('Bea');
  first();
  await expect(page.getByRole('link', { name: 'Ann' })).toHaveCount(1);
  await submit(page).click();
  await expect(name).toBeHidden();
  const saved = (await service.requests('/api/assistant/update')).at(-1)?.body;
  expect(saved).toMatchObject({ name: 'Bea', instructions: 'Be brief' });

  await opener.click();
  await instructions.fill('Be wise');
  // Another message than above, so that the earlier one can't satisfy the check if it is still
  // visible.
  await service.rule({ path: '/api/assistant/update', status: 503, body: { message: 'Still busy' }, times: 1 });
  const refuseLater = await holdRequest(page, '/api/assistant/update');
  await leaveAndReturn();
  refuseLater();
  await expect(page.getByText('Still busy').first()).toBeVisible();
  // The refusal makes the sent text an unsaved change again, so a single Escape brings up the
  // question.
  await page.keyboard.press('Escape');
  await expect(question).toBeVisible();
});

// Each case supplies a change to make during the save and a check that it is still there
// afterwards. A new case only needs these two functions and a name.
for (const { what, change, isKept } of [
  {
    what: 'model',
    change: async (page: Page) => {
      await page.getByTestId('assistant_model').click();
      await page.getByTestId('model_switcher_gpt-4.1-mini').click();
    },
    isKept: (page: Page) => expect(page.getByTestId('assistant_model')).toContainText('GPT-4.1 mini'),
  },
  {
    what: 'link',
    change: async (page: Page) => {
      await page.getByTestId('assistant_add_link').click();
      // The address is typed but not added, so it exists only in the field.
      await page.getByTestId('assistant_link').fill('example.com/manners');
    },
    isKept: (page: Page) => expect(page.getByTestId('assistant_link')).toHaveValue('example.com/manners'),
  },
]) {
  test(`a ${what} that the user adds while an assistant is saved stays in the form for the next save`, async ({
    page,
    signIn,
  }) => {
    await signIn({ assistantToken: 500 });
    await page.goto('/chat?chat_id=-3');
    await page.getByTestId('assistant_name').fill('Ann');
    await page.getByTestId('assistant_instructions').fill('Be kind');
    const letGo = await holdRequest(page, '/api/assistant/init');
    await submit(page).click();
    // The held request doesn't contain this change. When it succeeds, the form must neither close
    // nor return to what was sent.
    await change(page);
    letGo();
    await expect(page.getByText('Data updated').first()).toBeVisible();
    await isKept(page);
  });
}

// Both forms name their elements by the same pattern, such as `folder_name` and `folder_submit`,
// so one test serves both. Only the opener doesn't fit the pattern and is given in full.
for (const { filter, form, opener, path } of [
  { filter: 'All', form: 'folder', opener: 'button_folder_create', path: '/api/folder' },
  { filter: 'Created Assistants', form: 'assistant', opener: 'assistant_create', path: '/api/assistant/init' },
]) {
  test(`the form for the next ${form} keeps its text when the previous one is saved late`, async ({ page, signIn }) => {
    await signIn({ assistantToken: 500 });
    await page.goto('/chat');
    await page.getByRole('button', { name: filter, exact: true }).click();
    const name = page.getByTestId(`${form}_name`);
    const fillIn = async (text: string) => {
      await page.getByTestId(opener).click();
      await name.fill(text);
      // An assistant can't be saved without instructions.
      if (form === 'assistant') await page.getByTestId('assistant_instructions').fill('Be kind');
    };
    await fillIn('First');
    const letGo = await holdRequest(page, path);
    await page.getByTestId(`${form}_submit`).click();
    await page.keyboard.press('Escape');
    if (form === 'assistant') {
      // The editor stays open until the assistant is saved. The user can close it earlier with a second attempt and a
      // confirmation.
      await page.keyboard.press('Escape');
      await page.getByRole('button', { name: 'Yes' }).click();
    }
    await expect(name).toBeHidden();
    await fillIn('Second');
    letGo();
    await expect(page.getByText('First', { exact: true }).first()).toBeVisible();
    // "First" on the page shows that the response has been handled. It must not have closed or
    // emptied the form, which now belongs to "Second".
    await expect(name).toHaveValue('Second');
    await page.getByTestId(`${form}_submit`).click();
    await expect(page.getByText('Second', { exact: true }).first()).toBeVisible();
  });
}
