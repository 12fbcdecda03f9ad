// Tests several tabs of one browser: each has its own drafts and photos. After a tab is closed, its draft appears in
// another tab when the user opens the same chat there.
import type { BrowserContext, Page } from '@playwright/test';
import { countStoredFiles, expect, PHOTO, test } from './fixtures';

const composer = (page: Page) => page.getByTestId('chat_input');

/**
 * Returns the whole local storage as one string, so that tests can search for a draft without
 * knowing its key. Tabs of the same origin share this storage, so any open tab of the app can be
 * asked. JSON escapes quotes and line breaks, so a draft with these would not be found as typed.
 */
const keptEntries = (page: Page) => page.evaluate(() => JSON.stringify(localStorage));

/** Closes a browser tab once its draft is stored. A busy browser may end a closed page before the page can store it. */
async function closeWindow(page: Page) {
  // An empty composer passes at once, because every string contains the empty one.
  await expect.poll(() => keptEntries(page)).toContain(await composer(page).inputValue());
  // With `runBeforeUnload`, `close` doesn't wait until the page is closed, hence the wait for the
  // event. It starts first, so that the event can't be missed.
  await Promise.all([page.waitForEvent('close'), page.close({ runBeforeUnload: true })]);
}

/**
 * Closes all browser tabs. Returns a function that restores a tab, as browsers do: with address and session storage.
 */
async function endBrowser(context: BrowserContext, pages: Page[]) {
  // Reads addresses and session storage while the pages are still open. The result keeps the order
  // of `pages`, so the index given to the returned function is the position in that array.
  const windows = await Promise.all(
    pages.map(async (page) => ({
      url: page.url(),
      own: await page.evaluate(() => Object.entries<string>({ ...sessionStorage })),
    })),
  );
  await Promise.all(pages.map(closeWindow));
  return async (index: number) => {
    const { url = '', own = [] } = windows[index] ?? {};
    const page = await context.newPage();
    // Must come before `goto`: an init script runs before the scripts of each page loaded
    // afterwards, so the app finds the entries when it starts.
    await page.addInitScript((entries) => {
      // Fills only an empty storage, because the script runs again at every reload and would
      // otherwise overwrite what the app has changed since. The condition is evaluated once,
      // before the first entry is set, so all entries are copied.
      for (const [key, value] of sessionStorage.length === 0 ? entries : []) sessionStorage.setItem(key, value);
    }, own);
    await page.goto(url);
    return page;
  };
}

test('after the browser has restarted, each browser tab has its own draft again', async ({ page, context, signIn }) => {
  await signIn();
  const other = await context.newPage();
  const empty = await context.newPage();
  for (const window of [page, other, empty]) {
    await window.goto('/chat');
    // Drafts are stored under the id of their browser tab. Once the chat list is visible, the tab has its id.
    await expect(window.getByTestId('chat_row_0')).toBeVisible();
  }
  await composer(page).fill('Of the first');
  await composer(other).fill('Of the second');
  // The order differs from that of opening: index 0 is the empty tab, 1 the second and 2 the
  // first. The words in the loop below follow this order.
  const bringBack = await endBrowser(context, [empty, other, page]);
  // Restores the tabs one after the other. At first, one tab is open alone, and must not take the drafts of the others.
  for (const [index, words] of ['', 'Of the second', 'Of the first'].entries()) {
    const window = await bringBack(index);
    await expect(window.getByTestId('chat_row_0')).toBeVisible();
    await expect(composer(window)).toHaveValue(words);
  }
});

test('a duplicated browser tab takes nothing from the original one', async ({ page, context, service, signIn }) => {
  await signIn();
  await page.goto('/chat?chat_id=-2');
  // Starts to wait before the click, because the event could otherwise pass unnoticed. The same
  // holds for `opened` below.
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('add_photo').first().click();
  await (await chooser).setFiles(PHOTO);
  const field = (window: Page) => window.getByTestId('studio_prompt');
  await field(page).fill('Make it winter');
  const opened = context.waitForEvent('page');
  // A tab opened by a script starts with a copy of its opener's session storage, as a duplicated
  // tab does. `void` keeps `evaluate` from returning the new window.
  await page.evaluate(() => void window.open(window.location.href));
  const copy = await opened;
  await expect(field(copy)).toBeVisible();
  await expect(field(copy)).toHaveValue('');
  await field(copy).fill('A house');
  await copy.getByTestId('input_submit').click();
  await expect.poll(() => service.requests('/api/image/generate')).not.toHaveLength(0);

  // Reloads both tabs after the copy has sent its own text, so the original has to get its draft
  // from storage.
  await page.reload();
  await copy.reload();
  await expect(field(page)).toHaveValue('Make it winter');
  await page.getByTestId('input_submit').click();
  // The copy's text, without a photo, went to `/api/image/generate`. A request to this other
  // address shows that the original still has its photo after the reload.
  await expect.poll(() => service.requests('/api/file/recognize')).toHaveLength(1);
});

test('the draft of a closed browser tab appears in the tab that next opens its chat, and only in that chat', async ({
  page,
  context,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  await service.control('POST', '/chats', { token, count: 2 });
  await page.goto('/chat');
  // Matches rows whose id consists of digits, including `chat_row_0`, but none with a negative id.
  const chat = (window: Page, index: number) => window.getByTestId(/^chat_row_\d+$/).nth(index);
  await expect(chat(page, 1)).toBeVisible();
  const other = await context.newPage();
  await other.goto('/chat');
  await chat(other, 1).click();
  // The chat has to be open before the text is typed, or the draft could end up in a different
  // one.
  await expect(other).toHaveURL(/chat_id=\d{2,}|chat_id=[1-9]/);
  await composer(other).fill('Half a thought');
  await chat(page, 1).click();
  // The other tab is still open, so its draft must not appear here yet.
  await expect(composer(page)).toHaveValue('');
  // Leaves the chat, so that it is opened anew after the other tab has closed. That is when the
  // draft is taken over.
  await chat(page, 0).click();
  await closeWindow(other);
  await chat(page, 1).click();
  await expect(composer(page)).toHaveValue('Half a thought');
  await chat(page, 0).click();
  await expect(composer(page)).toHaveValue('');
});

/**
 * Attaches a text document, types a question and reloads the page. Returns when both are back in
 * the composer, still unsent, so that callers can go on from there.
 */
async function reloadWithDocument(page: Page, text: string) {
  await page.goto('/chat');
  await page
    .getByTestId('attach_file')
    .setInputFiles({ name: 'report.txt', mimeType: 'text/plain', buffer: Buffer.from(text) });
  await composer(page).fill('Sum it up');
  // The file must be in storage before the reload, which discards what the page only has in
  // memory.
  await expect.poll(() => countStoredFiles(page)).toBe(1);
  await page.reload();
  await expect(composer(page)).toHaveValue('Sum it up');
  await expect(page.getByText('TXT')).toBeVisible();
}

test('a document that is too long for local storage is restored with its draft', async ({ page, signIn }) => {
  await signIn();
  // 15 characters times 400,000 make 6,000,000, more than the roughly 5 million that browsers
  // allow in local storage.
  await reloadWithDocument(page, 'A long report. '.repeat(400_000));
});

test('a restored document is sent with its text', async ({ page, service, signIn }) => {
  await signIn({ settings: { isStreamingActive: true } });
  // The letters ö and ß take two bytes each in UTF-8, so the text only arrives intact if the
  // restored bytes are decoded correctly.
  await reloadWithDocument(page, 'Größe 42');
  await composer(page).press('Enter');
  // An array in `toMatchObject` must have the same length, so exactly one request is expected. Its
  // other fields are ignored.
  await expect
    .poll(() => service.requests('/api/message/streaming'))
    .toMatchObject([{ body: { text: 'Sum it up Größe 42' } }]);
});

test('a question about a picture from a link leaves the draft in the composer unchanged', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('attach_file').setInputFiles(PHOTO);
  const waiting = page.locator('form').getByRole('img', { name: PHOTO.name });
  await expect.poll(() => countStoredFiles(page)).toBe(1);
  // Loads the page anew while a photo is waiting in the composer. The question is then asked in
  // the dialog, and only the linked picture may be sent with it.
  await page.goto(`/chat?url=${encodeURIComponent('/api/showcase/images/flux_pro.jpg')}`);
  await page.getByRole('dialog').getByRole('textbox').fill('Which animal is it?');
  await page.getByRole('dialog').getByRole('button', { name: 'Send' }).click();
  await expect.poll(() => service.requests('/api/file/recognize')).toHaveLength(1);
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText(/The photo: [^;]*\./);
  await expect(waiting).toBeVisible();
});

test('a photo is restored even if the browser can only store bytes, and is deleted once its question is answered', async ({
  page,
  signIn,
}) => {
  await signIn();
  // Replaces `put` before the app's scripts run, also after the reload below.
  await page.addInitScript(() => {
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (value, key) {
      // A `File` is a `Blob` too, so both are refused. Bytes, such as an `ArrayBuffer`, still
      // reach the real method.
      if (value instanceof Blob) throw new DOMException('no files', 'DataCloneError');
      // `put` needs the object store as `this`, hence `call`.
      return put.call(this, value, key);
    };
  });
  await page.goto('/chat');
  await page.getByTestId('attach_file').setInputFiles(PHOTO);
  await composer(page).fill('Who is this?');
  await expect.poll(() => countStoredFiles(page)).toBe(1);
  await page.reload();
  await expect(page.getByRole('img', { name: PHOTO.name })).toBeVisible();
  await expect(composer(page)).toHaveValue('Who is this?');
  await composer(page).press('Enter');
  // The question and its answer.
  await expect(page.getByRole('article')).toHaveCount(2);
  await expect.poll(() => countStoredFiles(page)).toBe(0);
});

test('the stored draft and photo of a chat are deleted with the chat, but not if the deletion fails', async ({
  page,
  context,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  await service.control('POST', '/chats', { token, count: 1 });
  // Leaves out `chat_row_0` and negative ids. The actions on it need a single match, so the
  // account may have only one such chat.
  const chat = (window: Page) => window.getByTestId(/^chat_row_[1-9]/);
  const earlier = await context.newPage();
  await earlier.goto('/chat');
  await chat(earlier).click();
  await expect(earlier).toHaveURL(/chat_id=[1-9]/);
  await earlier.getByTestId('attach_file').setInputFiles(PHOTO);
  await composer(earlier).fill('Half a thought');
  await expect.poll(() => countStoredFiles(earlier)).toBe(1);
  // From here on, the draft and the photo exist only in the browser's storage.
  await closeWindow(earlier);

  const remove = async () => {
    await chat(page).hover();
    await page.getByRole('button', { name: 'Delete' }).click();
    // The last one, because the message about the deletion before may still be moving out.
    await expect(page.getByTestId('undo_deletion').last()).toBeVisible();
  };
  await page.goto('/chat');
  // Refuses one deletion only. The second call of `remove` is answered normally.
  await service.rule({ method: 'DELETE', path: '/api/message/context', status: 403, body: {}, times: 1 });
  await remove();
  await expect(chat(page)).toBeVisible();
  expect(await keptEntries(page)).toContain('Half a thought');
  expect(await countStoredFiles(page)).toBe(1);

  await remove();
  // The deletion goes on after the message has appeared, so this waits for it. The draft is
  // checked once, after the file is gone.
  await expect.poll(() => countStoredFiles(page)).toBe(0);
  expect(await keptEntries(page)).not.toContain('Half a thought');
});
