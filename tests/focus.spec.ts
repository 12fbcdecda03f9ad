// Tests that users can go on typing after they have chosen something, without another click.
import type { Page } from '@playwright/test';
import { expect, holdRequest, pressEnterDeliberately, test } from './fixtures';

// Slow, because a busy machine needs a long time to draw several dialogs over each other.
test.slow();
// With animations, as for most users. A closing dialog then stays for a moment, and still has the focus.
test.use({ contextOptions: { reducedMotion: 'no-preference' } });

/**
 * Takes the first match, because Playwright refuses to click when a locator finds several buttons.
 * The click waits until a dialog is there, so the helper can be called right after the step that
 * opens one.
 */
const closeDialog = (page: Page) => page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click();

test('the text field gets the focus after a choice, or if the button that opened a dialog is gone', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  const words = page.getByTestId('chat_input');
  const switcher = page.getByTestId('chat_model_switcher_button');
  await words.fill('Hello');

  await switcher.click();
  // Escape goes to whatever has the focus, so the test first waits until the picker has taken over
  // the keyboard.
  await expect(page.getByRole('searchbox')).toBeFocused();
  await page.keyboard.press('Escape');
  // Leaving the picker without a choice returns the focus to its opener. A choice, tested next,
  // sends it to the text field instead.
  await expect(switcher).toBeFocused();
  await switcher.click();
  await page.getByTestId('model_switcher_gpt-4.1-mini').click();
  await expect(words).toBeFocused();

  // When the user applies several models, the picker closes, and a dialog with these models opens. The second time, the
  // dialog's code is already loaded, so the dialog opens while the picker is still there.
  for (let time = 0; time < 2; time++) {
    await switcher.click();
    const models = page.getByRole('dialog').getByRole('checkbox');
    // check() leaves a ticked box ticked, so the second round works whether or not the picker
    // still has the models from the first.
    await models.nth(0).check();
    await models.nth(1).check();
    await page.getByRole('button', { name: 'Apply' }).click();
    // The dialog has its own field with the test id chat_input, so the search is limited to the
    // dialog.
    await expect(page.getByRole('dialog').getByTestId('chat_input')).toBeFocused();
    // Each way of closing is tried once: Escape when time is 0, the Close button when time is 1.
    await (time === 0 ? page.keyboard.press('Escape') : closeDialog(page));
    // Has to come before the focus check. While the dialog exists, `words` matches two fields, and
    // strict mode rejects such a locator.
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await expect(words).toBeFocused();
  }

  await page.getByTestId('promt_modal').first().click();
  await page.getByRole('dialog').getByText('Explain code line by line').click();
  await expect(words).toBeFocused();
});

test('a deletion can be undone inside the drawer with the chats, and after a choice there, the text field has the focus', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  // The chat must exist before the page loads its list. The name "Chat 1", used below, belongs to
  // this single chat.
  await service.control('POST', '/chats', { token, count: 1 });
  await page.setViewportSize({ width: 1000, height: 700 });
  await page.goto('/chat');
  // Without `exact`, the name would also match longer ones that contain "Chat", such as "Chat 1".
  const list = page.getByRole('dialog', { name: 'Chat', exact: true });
  const openList = () => page.getByRole('button', { name: 'Chat', exact: true }).click();
  await openList();
  await list.getByRole('button', { name: 'Delete' }).click();
  // Looked up inside `list`, so the test fails if the undo button appears anywhere but in the
  // drawer.
  await list.getByTestId('undo_deletion').click();
  const chat = list.getByRole('link', { name: 'Chat 1' });
  await chat.click();
  await expect(list).toHaveCount(0);
  // This chat is already open now.
  await openList();
  // The drawer must close even though this choice does not change the open chat.
  await chat.click();
  await expect(list).toHaveCount(0);
  await expect(page.getByTestId('chat_input')).toBeFocused();
});

test('the focus stays on the button that runs a program, and moves to the text field after a question is repeated', async ({
  page,
  service,
  signIn,
}) => {
  await signIn({ settings: { isStreamingActive: true } });
  await page.goto('/chat');
  const words = page.getByTestId('chat_input');
  // Set before the question is sent. The fenced Python block in the reply is what brings the "Run"
  // button.
  await service.answer({ text: '```python\nprint(1)\n```' });
  await words.fill('Count to one');
  await words.press('Enter');
  const run = page.getByRole('button', { name: 'Run' });
  // The request is held before the press, so the busy state lasts until end() is called and the
  // next check cannot miss it.
  const end = await holdRequest(page, '/run-code');
  await pressEnterDeliberately(page, run);
  await expect(run).toHaveAttribute('aria-busy', 'true');
  end();
  await expect(run).toHaveAttribute('aria-busy', 'false');
  await expect(run).toBeFocused();

  // Fails one request only, so the question gets an error with a repeat button, and the repetition
  // then succeeds. The path fits the streaming setting passed to signIn above.
  await service.rule({ path: '/api/message/streaming', status: 500, body: {}, times: 1 });
  await words.fill('And to two');
  await words.press('Enter');
  await pressEnterDeliberately(page, page.getByTestId('error_repeat'));
  // The pressed button disappears here, so it cannot keep the focus as "Run" does.
  await expect(page.getByTestId('error_repeat')).toBeHidden();
  await expect(words).toBeFocused();
});

test('the user can type the next question right after a press on a reply below the messages', async ({
  page,
  service,
  signIn,
}) => {
  await signIn({ settings: { isStreamingActive: true, isPotentialQuestionsActive: true } });
  await page.goto('/chat');
  const words = page.getByTestId('chat_input');
  await service.answer({ text: 'A page', questions: ['What else?'] });
  await words.fill('Read example.com/a');
  await words.press('Enter');
  for (const reply of ['Skip', 'What else?', 'Continue']) {
    await page.getByRole('button', { name: reply, exact: true }).click();
    // Types into whatever has the focus. Calling fill() or press() on `words` would focus the
    // field itself and hide a failure.
    await page.keyboard.type('Next');
    await expect(words).toHaveValue('Next');
    // Empties the field for the next round, which would otherwise end with "NextNext".
    await words.clear();
  }
});

test('the user can go on typing after scrolling to the start of a long chat and back', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  const chats = { token, count: 1, messages: 20 };
  const { chatIds } = await service.control<{ chatIds: [number] }>('POST', '/chats', chats);
  await page.goto(`/chat?chat_id=${chatIds[0]}`);
  const words = page.getByTestId('chat_input');
  await words.fill('Half');
  // Each round adds a piece at the place of the focus: "Half", then "Half a", then "Half a
  // thought". A piece typed elsewhere would be missing from the final value.
  for (const [way, text] of [
    ['scroll_up', ' a'],
    ['scroll_down', ' thought'],
  ] as const) {
    await page.getByTestId(way).click();
    // The button disappears once the chat has scrolled to its start or end.
    await expect(page.getByTestId(way)).toBeHidden();
    await page.keyboard.type(text);
  }
  await expect(words).toHaveValue('Half a thought');
});

test('after the user discards a form, the button that opened it has the focus', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('button_chat_filter_assistant').click();
  const opener = page.getByTestId('assistant_create').first();
  await opener.click();
  await page.getByTestId('assistant_name').fill('Bob');
  await page.keyboard.press('Escape');
  // Escape does not discard a filled form at once, but first brings up a question. Both have to be
  // gone before the focus is checked.
  await page.getByRole('button', { name: 'Yes' }).press('Enter');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(opener).toBeFocused();
});

test('in the studio, the text field has the focus after each choice, so that Enter sends the text', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat?chat_id=-2');
  const words = page.getByTestId('studio_prompt');
  await words.fill('A lighthouse');

  // Matches only the beginning of the name, so the test does not depend on what follows it.
  await page.getByRole('button', { name: /^Aspect ratio/ }).click();
  await page.getByRole('menuitemradio', { name: '16:9' }).click();
  await expect(words).toBeFocused();
  await page.getByRole('button', { name: '+1' }).click();
  await expect(words).toBeFocused();
  await page.getByTestId('chat_model_switcher_button').click();
  // No model is chosen here, yet the text field is expected to get the focus, unlike after Escape
  // in the first test.
  await closeDialog(page);
  await expect(words).toBeFocused();
});

test('the text field gets the focus after the settings for films are closed', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/chat?chat_id=-5');
  await page.getByRole('button', { name: 'Video settings' }).click();
  await closeDialog(page);
  await expect(page.getByTestId('chat_input')).toBeFocused();
});

test('after the sign-up dialog, a visitor has the focus on its opener, or in the password field of the sign-in', async ({
  page,
}) => {
  await page.goto('/free-chat');
  // Nobody has signed in, so this button opens the sign-up dialog rather than a list of prompts.
  const opener = page.getByTestId('promt_modal');
  const address = page.getByTestId('sign_up_form_email');
  await opener.click();
  await expect(address).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(opener).toBeFocused();

  await opener.click();
  await address.fill('anna@example.com');
  await page.getByTestId('sign_in_form_link_sign_in').click();
  // The address typed for the sign-up is carried over to the sign-in, which leaves the password as
  // the field to fill in next.
  await expect(page.getByTestId('sign_in_form_email')).toHaveValue('anna@example.com');
  await expect(page.getByTestId('sign_in_form_password')).toBeFocused();
});
