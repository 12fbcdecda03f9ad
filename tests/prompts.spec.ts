/*
 * Drives the chat page in a browser and follows a prompt through creation, choice by category,
 * removal from a chat, deletion, and use as the prompt of a folder. Each test signs in, opens the
 * dialog with the button that `inForce` finds or with the one in the folder form, and reads the
 * outcome from the button's text. Where the page alone can't show enough, the `service` fixture
 * refuses one save or lists the requests that arrived.
 */
import type { Page } from '@playwright/test';
import { expect, reloadAndStay, test } from './fixtures';

// Slow, because a busy machine needs a long time to draw several dialogs over each other.
test.slow();

/**
 * The folder form has a button with the same test id. `first()` keeps the locator to one element,
 * because Playwright refuses to click when several match.
 */
const inForce = (page: Page) => page.getByTestId('promt_modal').first();
const dialog = (page: Page) => page.getByRole('dialog', { name: 'Assign promt' });

test('a prompt can be created, found by its category, set for a chat and removed from it', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  await inForce(page).click();
  await page.getByTestId('prompt_new').click();
  await page.getByTestId('prompt_text').fill('Answer in verse');

  // Before the page reloads, the browser asks. If the user reloads nevertheless, the text stays, and nothing is cut off.
  await reloadAndStay(page);
  // The sentence with its final space has 17 characters, and 17 × 250 = 4250, which is 250 over
  // the limit shown in the counter.
  const longText = 'Answer in verse. '.repeat(250);
  await page.getByTestId('prompt_text').fill(longText);
  await expect(page.getByText('4250/4000')).toBeVisible();
  await page.reload();
  await inForce(page).click();
  await page.getByTestId('prompt_new').click();
  await expect(page.getByTestId('prompt_text')).toHaveValue(longText);
  await expect(page.getByTestId('prompt_create')).toBeDisabled();
  await page.getByTestId('prompt_text').fill('Answer in verse');

  // The text also stays when the service refuses to save the prompt.
  await service.rule({ path: '/api/promt', method: 'POST', status: 503, body: { message: 'Too busy' }, times: 1 });
  await page.getByTestId('prompt_create').click();
  await expect(page.getByText('Too busy').first()).toBeVisible();
  await expect(page.getByTestId('prompt_text')).toHaveValue('Answer in verse');
  // The refusal applied only once, so this second click succeeds with the same text, without
  // filling it in again.
  await page.getByTestId('prompt_create').click();
  await expect(dialog(page)).toBeHidden();
  await expect(inForce(page)).toHaveText('Answer in verse');

  // A prompt belongs to a chat, so the client has created a chat for it.
  await expect(page).toHaveURL(/chat_id=\d/);
  await page.reload();
  await expect(inForce(page)).toHaveText('Answer in verse');
  await inForce(page).click();
  await dialog(page).getByRole('button', { name: 'All categories' }).click();
  await page.getByRole('menuitemradio', { name: 'coding' }).click();
  // The new prompt is not in the chosen category, so its absence shows that the filter has worked
  // before another prompt is picked.
  await expect(dialog(page).getByText('Answer in verse')).toBeHidden();
  await dialog(page).getByText('Explain code line by line').click();
  await expect(dialog(page)).toBeHidden();
  await expect(inForce(page)).toContainText('Explain code line by line');

  // Opens the dialog again. There, a click on the chat's current prompt removes this prompt from the chat.
  await inForce(page).click();
  // `pressed: true` matches only an entry that is switched on, so the click can't choose a prompt
  // that isn't set.
  await dialog(page)
    .getByRole('button', { name: /Explain code/, pressed: true })
    .click();
  // A string given to `toHaveText` must match the whole text, so this is the button's label when
  // no prompt is set.
  await expect(inForce(page)).toHaveText('Promt');
  await page.keyboard.press('Escape');
  await expect(dialog(page)).toBeHidden();
});

test('a deleted prompt is also removed from its chat', async ({ page, service, signIn }) => {
  await signIn();
  await page.goto('/chat');
  await inForce(page).click();
  await page.getByTestId('prompt_new').click();
  await page.getByTestId('prompt_text').fill('Be brief');
  // `fill` leaves the focus in the field, so Enter goes there and creates the prompt without the
  // button.
  await page.keyboard.press('Enter');
  await expect(inForce(page)).toHaveText('Be brief');
  await inForce(page).click();
  await dialog(page).getByRole('listitem').filter({ hasText: 'Be brief' }).hover();
  await dialog(page).getByRole('button', { name: 'Delete' }).click();
  await expect(dialog(page).getByText('Be brief')).toBeHidden();
  await expect(inForce(page)).toHaveText('Promt');
  // The request may arrive after the page has changed, so the check is repeated. While no request
  // is listed, `at(-1)?.body` is undefined, which doesn't match, and the polling goes on.
  await expect
    .poll(async () => (await service.requests('/api/message/change-context-model')).at(-1)?.body)
    .toMatchObject({ promtId: null });
});

test('new chats in a folder have the prompt of the folder', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('button_folder_create').click();
  await page.getByTestId('folder_name').fill('Kitchen');
  const form = page.getByRole('dialog', { name: 'Create a folder' });
  await form.getByTestId('promt_modal').click();
  await dialog(page).getByText('Make dishes out of the things').click();
  await expect(form.getByTestId('promt_modal')).toContainText('Make dishes');
  // Choosing the prompt closes the inner dialog, and the focus has to land in the folder form
  // again, on its name field.
  await expect(page.getByTestId('folder_name')).toBeFocused();
  await page.getByTestId('folder_submit').click();
  await page.getByRole('button', { name: 'Kitchen' }).click();
  await page.getByRole('link', { name: 'New chat' }).last().click();
  await expect(inForce(page)).toContainText('Make dishes');
});
