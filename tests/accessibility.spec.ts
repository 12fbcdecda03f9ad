// Tests that users who don't see well or have no mouse can use the client.
import AxeBuilder from '@axe-core/playwright';
import type { Locator, Page } from '@playwright/test';
import { expect, pressEnterDeliberately, recordAnnouncements, test } from './fixtures';

/**
 * We keep these colours, although axe finds too little contrast: the product's green as text, its green behind the
 * white text of a button, and the blue of links.
 */
const ACCEPTED_COLOURS = new Set(['#71a598', '#578076', '#3b75b6']);

/**
 * The rule of axe that a button's name must contain the text on the button. We don't check it, because the initials on
 * the menu's button only replace the user's picture.
 */
const LETTERS_AS_PICTURE = 'label-content-name-mismatch';

/**
 * Contains a link, a code line of about 200 characters and a table with 12 columns. The blank
 * lines between them let Markdown read three separate blocks, and the last two are too wide for
 * the narrow screen.
 */
const WIDE_ANSWER = [
  'Here it is, with [a source](https://tavrin.example).',
  `\`\`\`python\nprint("${'a line that is much wider than any phone '.repeat(5)}")\n\`\`\``,
  `| ${'A wide column | '.repeat(12)}\n|${'---|'.repeat(12)}\n| ${'value | '.repeat(12)}`,
].join('\n\n');

/**
 * Returns the serious accessibility problems of the page or of one part of it. Checks all rules in light mode, and in
 * dark mode only the contrast, because nothing else differs.
 */
async function findingsOf(page: Page, part = 'html'): Promise<string[]> {
  // In legacy mode, axe ignores frames and opens no page for its report, so it needs a fraction of the time.
  const reader = () => new AxeBuilder({ page }).setLegacyMode().include(part);
  // Needs a new builder for each mode, because a builder keeps the rules that were set on it.
  const modes = { light: reader().disableRules(LETTERS_AS_PICTURE), dark: reader().withRules('color-contrast') };
  const findings: string[] = [];
  // Turns off transitions and animations. Otherwise axe would measure colours that are still changing.
  await page.addStyleTag({
    content: '*, ::before, ::after { transition: none !important; animation: none !important }',
  });
  // Light comes first, so the page is left in dark mode. That doesn't disturb a later call on the
  // same page, because it sets the attribute again.
  for (const [mode, axe] of Object.entries(modes)) {
    // Switches the scheme through the attribute that Mantine's styles depend on, so the check
    // needs no button on the page.
    await page.locator('html').evaluate((root, mode) => root.setAttribute('data-mantine-color-scheme', mode), mode);
    const { violations } = await axe.analyze();
    for (const { id, impact, nodes } of violations) {
      if (impact !== 'serious' && impact !== 'critical') continue;
      for (const { any, target, failureSummary } of nodes) {
        // The contrast rule puts its two colours into the data of its first check. Other rules
        // have no such data, so both entries are undefined and the problem is reported. One
        // accepted colour is enough: white text on #578076 is skipped because of its background.
        const colours = [any[0]?.data?.fgColor, any[0]?.data?.bgColor];
        if (colours.some((colour) => ACCEPTED_COLOURS.has(colour))) continue;
        // Names the address, mode, rule and element, because the tests compare the whole list only
        // at their end, when the page has long changed.
        findings.push(`${page.url()} ${mode} ${id} ${target}: ${failureSummary}`);
      }
    }
  }
  return findings;
}

// The two widths stand for a desktop and a phone, which can have different layouts.
for (const width of [1440, 390]) {
  test(`the main pages have no serious accessibility problems at a width of ${width} px`, async ({
    page,
    service,
    signIn,
  }) => {
    test.slow();
    await page.setViewportSize({ width, height: 900 });
    const findings: string[] = [];
    // Collects the problems instead of failing at once, so that one run reports those of all
    // pages.
    const look = async () => findings.push(...(await findingsOf(page)));

    // These pages are visited before `signIn`, while nobody is signed in.
    for (const path of ['/auth/sign-in', '/auth/sign-up', '/free-chat', '/404']) {
      await page.goto(path);
      await expect(page.getByRole('main')).toBeVisible();
      await look();
    }

    await signIn();
    await service.answer({ text: WIDE_ANSWER, pieces: 1 });
    await page.goto('/chat');
    await page.getByTestId('chat_input').fill('Show me something wide');
    await page.getByTestId('input_submit').click();
    // Waits for the table and then for the code block's `tabindex`. Axe requires that the keyboard
    // can reach an area that scrolls, so a check before the attribute is set would report a
    // problem that is about to vanish.
    await expect(page.getByRole('cell', { name: 'value' }).first()).toBeVisible();
    await expect(page.locator('pre[tabindex="0"]')).toBeVisible();
    await look();

    for (const tab of ['subscribe', 'settings', 'referral', 'requests', 'history', 'assistant']) {
      await page.goto(`/profile?tab=${tab}`);
      // Waits for content, because axe would otherwise examine a page that is still loading. The
      // assistant's tab is recognised by a link, the others by a heading.
      await expect(
        page
          .getByRole('main')
          .getByRole(tab === 'assistant' ? 'link' : 'heading')
          .first(),
      ).toBeVisible();
      await look();
    }
    expect(findings).toEqual([]);
  });
}

test('the main dialogs have no serious accessibility problems', async ({ page, signIn }) => {
  test.slow();
  await signIn();
  const findings: string[] = [];
  const dialog = page.getByRole('dialog');
  const lookInto = async (opener: Locator) => {
    await opener.click();
    // A second button shows that the dialog has more than its first control. Without this wait,
    // axe could examine a dialog whose content is still missing.
    await expect(dialog.getByRole('button').nth(1)).toBeVisible();
    findings.push(...(await findingsOf(page, '[role="dialog"]')));
    await page.keyboard.press('Escape');
    // The dialog must be gone before the next opener is clicked. Otherwise `dialog` could match
    // two elements, or the old dialog could cover the opener.
    await expect(dialog).toHaveCount(0);
  };

  await page.goto('/chat');
  for (const id of ['bump_subscription', 'chat_model_switcher_button', 'modal_settings_chat', 'button_folder_create']) {
    await lookInto(page.getByTestId(id));
  }
  await page.goto('/profile');
  await lookInto(page.getByRole('button', { name: 'Unsubscribe' }));
  expect(findings).toEqual([]);
});

test('keyboard users can skip the header, reach the news last, and start at the content of each new page', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  await expect(page.getByRole('complementary', { name: 'News' }).getByRole('link').first()).toBeVisible();
  // The first link or button of the document must be the skip link. Tab leads from it to the link
  // in the header, Shift+Tab leads back, and Enter then jumps over the header to the main content.
  const firstStop = page.locator('a[href], button').first();
  await expect(firstStop).toHaveText(/^Skip/);
  await firstStop.focus();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('banner').getByRole('link')).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('main')).toBeFocused();

  await pressEnterDeliberately(page, page.getByRole('button', { name: 'menu' }));
  await pressEnterDeliberately(page, page.getByTestId('burger_menu_header_item_profile_subscribe'));
  await expect(page).toHaveURL(/\/profile/);
  // The address changes without a click of the mouse, and the focus must not stay on the menu item
  // that was pressed.
  await expect(page.getByRole('main')).toBeFocused();
});

/** Moves the focus to an element key by key, like a user without a mouse. */
async function goTo(target: Locator, key: 'Tab' | 'Shift+Tab' | 'ArrowDown' = 'Tab') {
  const page = target.page();
  // Waits for the element first, because keys pressed before it exists would use up the steps.
  await expect(target).toBeAttached();
  // Presses the key at least once, even if the target already has the focus. The limit of 60 turns
  // an unreachable element into a clear error instead of a timeout.
  for (let steps = 0; steps < 60; steps++) {
    await page.keyboard.press(key);
    if (await target.evaluate((element) => element === document.activeElement)) return;
  }
  throw new Error(`${key} never comes to ${target}.`);
}

test('a user can do everything in a chat by keyboard, and a screen reader announces each result', async ({
  page,
  context,
  service,
}) => {
  test.slow();
  const { keyboard } = page;
  const settings = { isStreamingActive: true };
  // Creates the user without signing in, because signing in by keyboard is part of the test.
  const { email, password } = await service.createUser({ settings });
  await service.answer({ text: 'By **foot**', pieces: 2 });
  await context.grantPermissions(['clipboard-write']);
  // At this width, the composer has the menu "Options".
  await page.setViewportSize({ width: 1280, height: 900 });
  // Starts recording before the first page opens. `said` grows while the test runs, which is why
  // the expectations poll it.
  const said = await recordAnnouncements(page);
  const composer = page.getByTestId('chat_input');
  const answer = page.getByRole('article').last();

  await page.goto('/auth/sign-in');
  await goTo(page.getByTestId('sign_in_form_email'));
  await keyboard.type(email);
  await goTo(page.getByTestId('sign_in_form_password'));
  await keyboard.type(password);
  await keyboard.press('Enter');
  // The composer must have the focus without a Tab, since the next line types straight into it.
  await expect(composer).toBeFocused();
  await keyboard.type('How do I get there?');
  await keyboard.press('Enter');
  // The answer comes in two pieces and with Markdown, but must be announced once, as a whole and
  // without the asterisks.
  await expect.poll(() => said).toEqual(['Thinking', 'By foot']);

  const options = page.getByRole('button', { name: 'Options', exact: true });
  // The button lies before the composer in the tab order, hence the backward steps. Inside the
  // menu, the arrow keys move the focus.
  await goTo(options, 'Shift+Tab');
  await keyboard.press('Enter');
  await goTo(page.getByTestId('model_select'), 'ArrowDown');
  await keyboard.press('Enter');
  await expect(page.getByRole('searchbox')).toBeFocused();
  await keyboard.press('Escape');
  // Escape must return the focus to the button that opened the menu. The next `goTo` continues
  // backwards from there.
  await expect(options).toBeFocused();

  await goTo(answer.getByTestId('message_copy'), 'Shift+Tab');
  await keyboard.press('Enter');
  await expect.poll(() => said.at(-1)).toBe('Copied!');
  await goTo(answer.getByTestId('message_delete'));
  await keyboard.press('Enter');
  // The focus must move to the confirmation by itself, because the button that was pressed gives
  // way to it. Cancelling keeps the answer, which the rest of the test needs.
  await expect(answer.getByTestId('message_delete_confirm')).toBeFocused();
  await goTo(answer.getByTestId('message_delete_cancel'));
  await keyboard.press('Enter');
  await goTo(page.getByTestId('message_edit'), 'Shift+Tab');
  await keyboard.press('Enter');
  // While the question is being edited, the answer that would be replaced is marked as deleted.
  // Escape ends the editing and keeps it.
  await expect(page.getByRole('deletion')).toHaveText('By foot');
  await keyboard.press('Escape');

  const chat = page.getByRole('link', { name: 'How do I get there?' });
  await goTo(page.getByRole('listitem').filter({ has: chat }).getByRole('button', { name: 'Delete' }), 'Shift+Tab');
  await keyboard.press('Enter');
  await expect(chat).toHaveCount(0);
  // After the deletion, the focus moves to the next chat. The announcement of the deletion must interrupt the screen
  // reader, which would otherwise read the next chat's title first.
  await expect(page.locator('[data-announcements]')).toHaveAttribute('aria-live', 'assertive');
  // Takes the deletion back while it is still pending. The chat must then be in the list again,
  // with its answer.
  await keyboard.press('ControlOrMeta+z');
  await goTo(chat, 'Shift+Tab');
  await keyboard.press('Enter');
  await expect(answer).toContainText('By foot');
  const undoable = expect.stringMatching(/^The chat is being deleted\. Cancel: (ctrl|cmd) \+ z$/);
  // Skips the three announcements that were checked above: 'Thinking', 'By foot' and 'Copied!'.
  // The comparison is exact, so a missing, repeated or additional announcement fails.
  await expect.poll(() => said.slice(3)).toEqual(['Delete: Confirm', 'Delete: 1', undoable, 'Cancel: Done']);
});

test('in a long chat, a screen reader announces the cost of a message with the text field, and each time it changes', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token });
  const said = await recordAnnouncements(page);
  const composer = page.getByTestId('chat_input');
  await page.goto(`/chat?chat_id=${chatIds[0]}`);
  // Uses two different numbers, because the second round must show that a changed cost is
  // announced again and not just the first one.
  for (const decreasedRequestCount of [17, 18]) {
    const path = '/api/message/context/calculate';
    // Each rule applies once, so the answer of the first round can't be used up by the second.
    await service.rule({ path, body: { requestLengthCoefficient: 3, decreasedRequestCount }, times: 1 });
    await composer.pressSequentially('More words. ');
    const cost = `Given the context length, requests will be deducted - ${decreasedRequestCount}`;
    await expect(composer).toHaveAccessibleDescription(cost);
    await expect.poll(() => said.at(-1)?.trim()).toBe(cost);
  }
});

for (const system of ['Macintosh', 'Windows NT 10.0']) {
  test.describe(system, () => {
    test.use({ userAgent: `Mozilla/5.0 (${system})` });

    test('Alt and an arrow key open the next chat, unless they move the cursor in the text', async ({
      page,
      service,
      signIn,
    }) => {
      const { token } = await signIn();
      const { chatIds } = await service.control<{ chatIds: number[] }>('POST', '/chats', { token, count: 4 });
      // The list runs in the opposite order to `chatIds`: the test starts at the fourth chat, and
      // each arrow down leads to the one created before it. The first id is left out.
      const [, last, next, first] = chatIds;
      await page.goto(`/chat?chat_id=${first}`);
      await expect(page.getByTestId(`chat_row_${next}`)).toBeVisible();
      const input = page.getByTestId('chat_input');
      await input.fill('Two\nparagraphs');
      await input.press('Alt+ArrowDown');
      // On a Mac, Alt and an arrow key move the cursor by a paragraph, so the first press must not
      // leave the chat while the field has text. If it did, the press in the empty field would go
      // one chat too far, and the next expectation would fail.
      if (system === 'Macintosh') {
        await input.fill('');
        await input.press('Alt+ArrowDown');
      }
      // The word boundary keeps an id such as 12 from matching 123.
      await expect(page).toHaveURL(new RegExp(`chat_id=${next}\\b`));
      await input.press('Alt+ArrowDown');
      await expect(page).toHaveURL(new RegExp(`chat_id=${last}\\b`));
    });
  });
}

test.describe("in Windows' high contrast", () => {
  // With forced colours, the browser replaces the page's own colours with a few system colours, so
  // two states that differ only in their own shades can become the same.
  test.use({ contextOptions: { forcedColors: 'active', reducedMotion: 'reduce' } });

  test('open, chosen and switched-on elements look different from the others', async ({ page, service, signIn }) => {
    const { token } = await signIn();
    await service.control('POST', '/chats', { token, count: 1 });
    const surface = (element: Locator) => element.evaluate((node) => getComputedStyle(node).backgroundColor);
    // Compares two elements of the same kind in different states. Their backgrounds only have to
    // differ, since the actual colours depend on the system.
    const tell = async (one: Locator, other: Locator) => expect(await surface(one)).not.toBe(await surface(other));

    await page.goto('/chat');
    const rows = page.locator('[data-chat-key] a');
    await expect(rows).toHaveCount(2);
    await tell(rows.first(), rows.last());
    await tell(page.getByTestId('button_chat_filter_all'), page.getByTestId('button_chat_filter_site'));
    await page.goto('/profile?tab=settings');
    await tell(
      page.getByRole('switch', { checked: true }).first(),
      page.getByRole('switch', { checked: false }).first(),
    );
  });
});

test('the page for an invalid address has a link to the main page', async ({ page, service }) => {
  // Lets the service answer 404 for shared chats, so that the two sharing addresses end on the
  // same page as an unknown address. Nobody is signed in, so the link leads on to the sign-up
  // page.
  await service.rule({ path: '/api/share', status: 404, body: { message: 'Gone' } });
  for (const path of ['/404', '/share', '/s/no-such-token']) {
    await page.goto(path);
    await page.getByRole('link', { name: 'To the main page' }).click();
    await expect(page).toHaveURL(/\/auth\/sign-up$/);
  }
});
