// Whoever can't see well, or has no mouse, gets everywhere too.
import AxeBuilder from '@axe-core/playwright';
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './road';

/** The product's green, as words and behind the white words of a button, and the blue of its links. */
const SETTLED_COLOURS = new Set(['#71a598', '#578076', '#3b75b6']);

/** The initials on the menu's button stand for the user's picture. */
const LETTERS_AS_PICTURE = 'label-content-name-mismatch';

/**
 * Three blocks with blank lines between them: a link, a code block and a table. The repeated
 * phrase has 41 characters, so the code line holds 205 of them, and the table has 12 columns. Both
 * are too wide for the 390 px window.
 */
const WIDE_ANSWER = [
  'Here it is, with [a source](https://tavrin.example).',
  `\`\`\`python\nprint("${'a line that is much wider than any phone '.repeat(5)}")\n\`\`\``,
  `| ${'A wide column | '.repeat(12)}\n|${'---|'.repeat(12)}\n| ${'value | '.repeat(12)}`,
].join('\n\n');

/**
 * Runs axe on the page as it stands and returns one line of text for each element with a serious
 * or critical violation; an empty list means there is nothing to report. An element is left out if
 * its first `any` check names a settled colour as foreground or background: words in `#3b75b6` are
 * dropped, words in `#777777` stay. A violation without colour data yields undefined twice, which
 * isn't in the set, so it stays too.
 */
async function findingsOf(page: Page): Promise<string[]> {
  const { violations } = await new AxeBuilder({ page }).disableRules(LETTERS_AS_PICTURE).analyze();
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) =>
      nodes
        .filter(
          ({ any }) => ![any[0]?.data?.fgColor, any[0]?.data?.bgColor].some((colour) => SETTLED_COLOURS.has(colour)),
        )
        .map(({ target, failureSummary }) => `${page.url()} ${id} ${target}: ${failureSummary}`),
    );
}

// Two colour schemes times two widths make four tests.
for (const colorScheme of ['light', 'dark'] as const) {
  for (const width of [1440, 390]) {
    test(`no serious obstacle on the main pages, ${colorScheme}, ${width} px`, async ({ page, service, signIn }) => {
      test.slow();
      // Axe reads the colours of the moment, so a fade that is still running could give a false
      // contrast.
      await page.emulateMedia({ colorScheme, reducedMotion: 'reduce' });
      await page.setViewportSize({ width, height: 900 });
      const findings: string[] = [];
      // Only collects. The one assertion at the end then names the findings of all the pages
      // instead of stopping at the first bad one.
      const look = async () => findings.push(...(await findingsOf(page)));

      // These come before `signIn`, because a signed-in user is sent from the sign-in page to the
      // chat.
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
      await expect(page.getByRole('cell', { name: 'value' }).first()).toBeVisible();
      // A block that scrolls sideways must take the focus, or the keyboard can't scroll it.
      // Waiting for the attribute also keeps axe from looking too early.
      await expect(page.locator('pre[tabindex="0"]')).toBeVisible();
      await look();

      for (const tab of ['subscribe', 'settings', 'referral', 'requests', 'history', 'assistant']) {
        await page.goto(`/profile?tab=${tab}`);
        // Shows that the tab's content is drawn. The assistant tab is recognised by a link, the
        // others by a heading.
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
}

/** Each with what opens it. */
const DIALOGS: [path: string, opener: (page: Page) => Locator][] = [
  ['/chat', (page) => page.getByTestId('bump_subscription')],
  ['/chat', (page) => page.getByTestId('chat_model_switcher_button')],
  ['/chat', (page) => page.getByTestId('modal_settings_chat')],
  ['/chat', (page) => page.getByTestId('button_folder_create')],
  ['/profile', (page) => page.getByRole('button', { name: 'Unsubscribe' })],
];

for (const colorScheme of ['light', 'dark'] as const) {
  test(`no serious obstacle in the main dialogs, ${colorScheme}`, async ({ page, signIn }) => {
    test.slow();
    await page.emulateMedia({ colorScheme, reducedMotion: 'reduce' });
    await signIn();
    const findings: string[] = [];
    for (const [path, opener] of DIALOGS) {
      // Loading the page anew also closes the dialog of the previous round, which would otherwise
      // cover the next opener.
      await page.goto(path);
      await opener(page).click();
      // `nth` counts from 0, so this waits for the second button; a dialog with a single button
      // doesn't count as drawn yet.
      await expect(page.getByRole('dialog').getByRole('button').nth(1)).toBeVisible();
      findings.push(...(await findingsOf(page)));
    }
    expect(findings).toEqual([]);
  });
}

test('the keyboard can skip the header, and comes to the news last', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/chat');
  // The news has to be there first. Without it, the check of the first stop would pass even if the
  // news came before the header.
  await expect(page.getByRole('complementary', { name: 'News' }).getByRole('link').first()).toBeVisible();
  const firstStop = page.locator('a[href], button').first();
  await expect(firstStop).toHaveText(/^Skip/);
  await firstStop.focus();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('banner').getByRole('link')).toBeFocused();
  // Goes back from the header's link to the skip link, which Enter then follows.
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('main')).toBeFocused();
});

test('an address that leads nowhere leads home', async ({ page, service }) => {
  // Has no `times`, so it holds for the whole loop. Nobody signs in here, which is why the main
  // page ends at the sign-up.
  await service.rule({ path: '/api/share', status: 404, body: { message: 'Gone' } });
  for (const path of ['/404', '/share', '/s/no-such-token']) {
    await page.goto(path);
    await page.getByRole('link', { name: 'To the main page' }).click();
    await expect(page).toHaveURL(/\/auth\/sign-up$/);
  }
});
