// Tests the Back button. On phones, users close dialogs and menus with it.
import type { Page } from '@playwright/test';
import { expect, PHOTO, test } from './fixtures';

// `hasTouch` is needed as well as the phone's size: Playwright's `tap()` throws in a context
// without touch.
test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

/** Goes back after `evaluate` has returned, because the call would fail if the browser left the page meanwhile. */
const back = (page: Page) => page.evaluate(() => void setTimeout(() => history.back()));
/**
 * Calls `history.forward()` without the timer that `back` uses, so it suits only steps that keep
 * the page loaded.
 */
const forward = (page: Page) => page.evaluate(() => history.forward());
/**
 * Without `exact`, Playwright would accept any name that contains "chat" in upper or lower case,
 * for example "New chat".
 */
const list = (page: Page) => page.getByRole('dialog', { name: 'Chat', exact: true });
const openList = (page: Page) => page.getByRole('button', { name: 'Chat', exact: true }).click();

/**
 * Sends a question in the open chat. Returns only when the address has a positive chat id:
 * `chat_id=7` and `chat_id=12` match, `chat_id=0` and `chat_id=-2` don't. Callers rely on this
 * wait, because they read `page.url()` right afterwards and compare later addresses with it.
 */
async function ask(page: Page, question: string) {
  await page.getByTestId('chat_input').fill(question);
  await page.getByTestId('input_submit').click();
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText(question);
  await expect(page).toHaveURL(/chat_id=[1-9]/);
}

test('Back closes one dialog after the other, then opens the previous page', async ({ page, signIn }) => {
  // Triples the time limit of this test.
  test.slow();
  await signIn();
  await page.goto('/chat');
  await ask(page, 'About rivers');
  const rivers = page.url();
  await openList(page);
  await list(page).getByRole('link', { name: 'New chat' }).click();
  await expect(list(page)).toBeHidden();
  await ask(page, 'About hills');
  const hills = page.url();

  await openList(page);
  await list(page).getByRole('button', { name: 'Actions' }).first().click();
  await page.getByRole('menuitem', { name: 'Share' }).click();
  // The list and the dialog opened from its menu. The next Back must close just the upper one, so
  // both the count and the list itself are checked after it.
  await expect(page.getByRole('dialog')).toHaveCount(2);
  await back(page);
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await expect(list(page)).toBeVisible();
  await back(page);
  await expect(list(page)).toBeHidden();
  // The address is the same as before the list was opened, so neither Back has left the chat.
  await expect(page).toHaveURL(hills);

  // After a dialog was closed without Back, the next Back opens the previous page at once.
  await openList(page);
  await page.keyboard.press('Escape');
  await expect(list(page)).toBeHidden();
  await openList(page);
  // The chat about rivers is now opened a second time, after the one about hills. The list was
  // opened twice since then, and closed once with Escape and once by this link. Neither may cost
  // the user an extra Back on the way to the hills.
  await list(page).getByRole('link', { name: 'About rivers' }).click();
  await expect(page).toHaveURL(rivers);
  await expect(list(page)).toBeHidden();
  await back(page);
  await expect(page).toHaveURL(hills);
  // The address alone could change while the old chat stays on the screen, so the text is checked
  // too.
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText('About hills');
  await forward(page);
  await expect(page).toHaveURL(rivers);
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText('About rivers');
});

test('Back closes an enlarged photo and stays in the chat, even if the chat was begun after a dialog was closed', async ({
  page,
  signIn,
}) => {
  await signIn();
  // Gives the history a known page before the chat. The last step expects to arrive there.
  await page.goto('/profile?tab=history');
  await page.goto('/chat');
  // Opens and closes the list while the chat has no id yet. The question below then begins the
  // chat, which is the order that the test's title describes.
  await openList(page);
  await page.keyboard.press('Escape');
  await expect(list(page)).toBeHidden();
  await page.locator('input[type=file]').first().setInputFiles(PHOTO);
  await ask(page, 'What is this?');
  const chat = page.url();

  const photo = page.getByRole('dialog', { name: 'Photo' });
  // The button and the dialog are both named "Photo". Only their roles tell them apart.
  const enlarge = () => page.getByRole('article').first().getByRole('button', { name: 'Photo' }).click();
  await enlarge();
  await expect(photo).toBeVisible();
  await back(page);
  await expect(photo).toBeHidden();
  await expect(page).toHaveURL(chat);
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText('What is this?');
  // The closed photo has left an entry in the browser's history. Forward leads to this entry, which shows the same
  // chat. From there, a single Back leaves the chat.
  await forward(page);
  await expect(page).toHaveURL(chat);
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText('What is this?');
  // A plain step of one entry would end at the same chat without the photo, and the user would see
  // no change. Therefore the address of the profile is expected after one Back.
  await back(page);
  await expect(page).toHaveURL(/\/profile\?tab=history$/);
});

test('Back closes a menu, and leaves the dialog under it open', async ({ page, signIn }) => {
  test.slow();
  await signIn();
  await page.goto('/profile?tab=history');
  await page.goto('/chat');
  await ask(page, 'About rivers');
  const rivers = page.url();
  // Has no name, so it stands for whichever menu is open. The checks would fail if two menus were
  // visible at once.
  const menu = page.getByRole('menu');

  for (const name of ['menu', 'Select language', 'Options']) {
    // A tap leaves no mouse pointer over the button. The end of this test covers a menu opened by
    // hovering, for which Back behaves differently.
    await page.getByRole('button', { name }).tap();
    await expect(menu).toBeVisible();
    await back(page);
    await expect(menu).toBeHidden();
  }
  await openList(page);
  // The second round shows that a menu can be opened in the list, and closed with Back, again
  // after the first Back.
  for (let time = 0; time < 2; time++) {
    await list(page).getByRole('button', { name: 'Actions' }).first().tap();
    await expect(menu).toBeVisible();
    await back(page);
    await expect(menu).toBeHidden();
    await expect(list(page)).toBeVisible();
  }
  await back(page);
  await expect(list(page)).toBeHidden();
  await expect(page).toHaveURL(rivers);

  // Back doesn't stop at a menu that is only open because the mouse is over its button.
  await page.getByRole('button', { name: 'menu' }).hover();
  await expect(menu).toBeVisible();
  await back(page);
  await expect(page).toHaveURL(/\/profile\?tab=history$/);
});

test('Back still works if the page was reloaded while a dialog was open', async ({ page, signIn }) => {
  test.slow();
  await signIn();
  await page.goto('/profile?tab=history');
  await page.goto('/chat');
  await openList(page);
  await expect(list(page)).toBeVisible();
  // A reload keeps the tab's history but discards the state of the page's scripts. The list's
  // state before the reload must not cost an extra Back.
  await page.reload();
  await expect(page.getByTestId('chat_input')).toBeVisible();
  await back(page);
  await expect(page).toHaveURL(/\/profile\?tab=history$/);
});

test('the list of chats opens in its normal state after Back has closed it during a selection or a renaming', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  await service.control('POST', '/chats', { token });
  await page.goto('/chat');
  const select = list(page).getByTestId('button_chat_filter_select');

  await openList(page);
  await select.tap();
  await back(page);
  await expect(list(page)).toBeHidden();
  await openList(page);
  await expect(select).toBeVisible();

  // Has no `first()`, unlike in the tests above, so it fails if the list has more than one such
  // button. Keep this in mind before adding chats to this test.
  await list(page).getByRole('button', { name: 'Actions' }).tap();
  await page.getByRole('menuitem', { name: 'Rename' }).tap();
  // Makes sure that the renaming has begun. Otherwise the last check, that there is no text field,
  // would prove nothing.
  await expect(list(page).getByRole('textbox')).toBeVisible();
  await back(page);
  await expect(list(page)).toBeHidden();
  await openList(page);
  await expect(select).toBeVisible();
  await expect(list(page).getByRole('textbox')).toBeHidden();
});
