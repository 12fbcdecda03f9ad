/*
 * Checks what people can do without an account, and what happens to their texts when they get one.
 * The first group asks questions and orders pictures in the free chat until a limit leads to the
 * invitation to sign up, then signs in and looks for the unsent texts in the full chat. The second
 * group opens shared chats, also with hostile content. Rules on the service stand in for used-up
 * limits, failures and special answers, and held requests fix the moment at which a response
 * arrives.
 */
import type { Page } from '@playwright/test';
import { expect, holdRequest, test } from './fixtures';

const composer = (page: Page) => page.getByTestId('chat_input');
const conversation = (page: Page) => page.getByRole('region', { name: 'Chat' });
const invitation = (page: Page) => page.getByRole('dialog', { name: 'Registration' });

/**
 * Doesn't wait for the answer. A caller that needs it has to wait for a change in the conversation
 * before it goes on.
 */
async function ask(page: Page, text: string) {
  await composer(page).fill(text);
  await composer(page).press('Enter');
}

test.describe('the free chat', () => {
  test('answers, and reads linked pages only with consent', async ({ page, service }) => {
    await page.goto('/free-chat');
    await expect(conversation(page)).toContainText('up to 10 questions');
    await ask(page, 'Why is the sky blue?');
    await expect(conversation(page).locator('[data-author=assistant]')).toContainText('Why is the sky blue');

    for (const [answer, links] of [
      ['Yes', ['https://example.com/a']],
      ['Skip', []],
    ] as const) {
      await ask(page, 'Sum up example.com/a');
      await expect(conversation(page)).toContainText('Add the website content to your request?');
      await page.getByTestId('answer_choice').filter({ hasText: answer }).click();
      // These two choices replace the question about consent once the answer is there. Without
      // this wait, the last recorded request could still be an earlier one.
      await expect(page.getByTestId('answer_choice')).toHaveText(['Rephrase', 'Continue']);
      // A request contains a list of messages, so the newest question is the last message of the
      // last request.
      const sent = (await service.requests('/api/promo-chat/messages')).at(-1)?.body?.messages as object[];
      expect(sent.at(-1)).toEqual({ role: 'user', content: 'Sum up example.com/a', linksToParse: links });
    }
  });

  test('shows a long answer from its beginning', async ({ page, service }) => {
    // Sixty extra paragraphs make the answer taller than the window, so its beginning and its end
    // can't be in view together.
    const answer = `The beginning\n\n${'More of it.\n\n'.repeat(60)}The end`;
    await service.rule({ path: '/api/promo-chat/messages', body: { answer } });
    await page.goto('/free-chat');
    await ask(page, 'Tell me a lot');
    // Checks only that the end exists, because it lies outside the view. Once it does, the whole
    // answer is on the page and its position can be judged.
    await expect(conversation(page).getByText('The end')).toBeAttached();
    await expect(conversation(page).getByText('The beginning')).toBeInViewport();
  });

  test('copies a formula as TeX, and the cells of a table unchanged', async ({ page, service }) => {
    // One formula stands in a paragraph and one in a table cell, hence the two `.katex` elements
    // below.
    const answer = 'Areas\n\n$x^2$.\n\n| Norm | of |\n|---|---|\n| $y_1$ | 2 |';
    await service.rule({ path: '/api/promo-chat/messages', body: { answer } });
    await page.goto('/free-chat');
    await ask(page, 'What is an area?');
    const text = conversation(page).locator('[data-author=assistant]');
    await expect(text.locator('.katex')).toHaveCount(2);
    await text.evaluate((element) => {
      const range = document.createRange();
      // The selection begins in the middle of the first formula.
      range.setStart(element.querySelector('.katex .mord') as Element, 0);
      range.setEndAfter(element.querySelector('table') as Element);
      // A browser may ignore an added range while another one is selected, so the old selection
      // has to go first.
      getSelection()?.removeAllRanges();
      getSelection()?.addRange(range);
    });
    await conversation(page).press('ControlOrMeta+C');
    await composer(page).press('ControlOrMeta+V');
    // The first formula is copied whole, although the selection begins inside it. Cells are
    // separated by tabs and rows by line breaks, so the last row becomes `$y_1$`, a tab and `2`.
    await expect(composer(page)).toHaveValue(/^\$x\^2\$\.\s+Norm\tof\n\$y_1\$\t2\s*$/);
    // Three clicks select a whole paragraph, and the selection ends only where the next paragraph begins.
    await text.getByText('Areas').click({ clickCount: 3 });
    await conversation(page).press('ControlOrMeta+C');
    await composer(page).fill('');
    await composer(page).press('ControlOrMeta+V');
    await expect(composer(page)).toHaveValue(/^Areas\s*$/);
    // Copying must not change the page itself, so both formulas are still displayed.
    await expect(text.locator('.katex')).toHaveCount(2);
  });

  test('shows the models without a request to the service, and lets a visitor retry', async ({ page, service }) => {
    // If the page did ask the service for the models, it would be refused. The last check of the
    // test shows that it doesn't even try.
    await service.rule({ path: '/api/models', status: 403, body: {} });
    // Doesn't use Playwright's option `times: 1`, because a route that ends by itself would also abort other requests
    // that are under way.
    let isFirst = true;
    await page.route('**/models/en.json', (route) => {
      // Chooses the answer before the flag changes: the first request is aborted, which brings up
      // the alert, and later ones go through.
      const answer = isFirst ? route.abort() : route.continue();
      isFirst = false;
      return answer;
    });
    await page.goto('/free-chat?mode=image');
    await page.getByRole('button', { name: /Flux Schnell/ }).click();
    await page.getByRole('alert').getByRole('button', { name: 'Repeat' }).click();
    await expect(page.getByRole('dialog').getByText('Midjourney 7')).toBeVisible();
    expect(await service.requests('/api/models')).toEqual([]);
  });

  test('invites visitors to sign up when no questions are left, but not before that is known', async ({
    page,
    service,
  }) => {
    // Lets the test skip the seconds after which the invitation appears or would appear.
    await page.clock.install();
    // 10 of 10 questions are used. `exact` keeps this rule away from `/api/promo-chat/messages`,
    // which has a rule of its own.
    await service.rule({ path: '/api/promo-chat', exact: true, body: { usageCount: 10, maxUsage: 10 } });
    await service.rule({
      path: '/api/promo-chat/messages',
      status: 403,
      body: { message: 'No questions left', type: 'PromoChatLimitReachedError' },
    });
    const letGo = await holdRequest(page, '/api/promo-chat');
    await page.goto('/free-chat');
    await expect(composer(page)).toBeVisible();
    // While the number of used questions is unknown, even 10 seconds must not bring up the
    // invitation. After the response, 3 seconds are enough.
    await page.clock.runFor(10_000);
    await expect(invitation(page)).toBeHidden();
    letGo();
    await expect(conversation(page)).toContainText('up to 10 questions');
    await page.clock.runFor(3000);
    await expect(invitation(page)).toBeVisible();
    await page.keyboard.press('Escape');
    // Once closed, the invitation must not come back by itself. A further question that the
    // service refuses opens it again.
    await page.clock.runFor(1000);
    await expect(invitation(page)).toBeHidden();

    await ask(page, 'One more');
    await page.clock.runFor(1000);
    await expect(invitation(page)).toBeVisible();
    await expect(page.getByText('No questions left').first()).toBeVisible();
    await expect(conversation(page)).toContainText('One more');
  });

  test('does not cover the button for a new account with the notice that recommends one', async ({ page, service }) => {
    // With a limit of one, the first question already uses up the allowance and brings up the
    // notice.
    await service.rule({ path: '/api/promo-chat', exact: true, body: { usageCount: 0, maxUsage: 1 } });
    await page.goto('/free-chat');
    await ask(page, 'Why is the sky blue?');
    await expect(page.getByTestId('answer_choice')).toHaveCount(2);
    await page.getByTestId('promt_modal').click();
    // Waits until the focus is inside the dialog, so that the Escape key is pressed in a dialog
    // that is ready for it.
    await expect(invitation(page).locator(':focus')).toHaveCount(1);
    await page.keyboard.press('Escape');
    const notice = await page.locator('[data-status=error]').boundingBox();
    const wayOn = await page.getByText('Create account', { exact: true }).first().boundingBox();
    // Vertical positions grow downwards. If the button starts at 100 and is 40 high, the notice
    // must start below 140. A missing button gives `Infinity`, so the test fails instead of
    // passing by accident.
    expect(notice?.y).toBeGreaterThan((wayOn?.y ?? Infinity) + (wayOn?.height ?? 0));
  });

  test('makes three pictures, then keeps the text until the visitor has an account', async ({ page, signIn }) => {
    await page.goto('/free-chat');
    await page.getByTestId('create_image_link').click();
    // Raises the number of pictures per order from one to two.
    await page.getByRole('button', { name: '+1' }).click();
    await ask(page, 'A lighthouse');
    await expect(page.getByTestId('media_grid').getByRole('img', { name: 'A lighthouse' })).toHaveCount(2);
    await page.reload();
    // Two pictures are made already, and two more would exceed the three that are free. The reload
    // in between shows that the count doesn't start again.
    await page.getByRole('button', { name: '+1' }).click();
    await ask(page, 'A harbour');
    await expect(invitation(page)).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(composer(page)).toHaveValue('A harbour');
    await signIn();
    await page.reload();
    // The free chat sends a signed-in user on to the picture chat, and the unsent text goes along.
    await expect(page).toHaveURL(/chat_id=-2$/);
    await expect(page.getByTestId('studio_prompt')).toHaveValue('A harbour');
  });

  test('the question of a new user stays in sight after a reload, although a text for a picture waits, too', async ({
    page,
    signIn,
  }) => {
    await page.goto('/free-chat');
    await composer(page).fill('Why is the sky blue?');
    await page.getByTestId('create_image_link').click();
    // Switching to pictures empties the composer, because the question and the text for a picture
    // are separate drafts.
    await expect(composer(page)).toHaveValue('');
    await composer(page).fill('A harbour');
    await signIn();
    // The first pass opens the chat and the second reloads it. Showing the question once must not
    // use it up.
    for (const open of [() => page.goto('/chat'), () => page.reload()]) {
      await open();
      await expect(composer(page)).toHaveValue('Why is the sky blue?');
    }
  });

  test('returns the text of a picture once if the visitor leaves before the picture is made', async ({
    page,
    service,
  }) => {
    await service.rule({ path: '/api/promo-chat/generate', status: 503, body: { message: 'No picture' } });
    // Keeps the order open until the visitor has left the page, so that the failure arrives while
    // the composer is gone.
    const letGo = await holdRequest(page, '/api/promo-chat/generate');
    await page.goto('/free-chat?mode=image');
    await ask(page, 'A lighthouse');
    await expect(composer(page)).toHaveValue('');
    await composer(page).fill('A harbour');
    await page.locator('a[href="/"]').click();
    await expect(page).toHaveURL(/sign-up/);
    letGo();
    await expect(page.getByText('No picture')).toBeVisible();
    await page.goBack();
    // The failed text comes back before the newer draft, on a line of its own. The comparison is
    // exact, so a text that returned twice would fail here.
    await expect(composer(page)).toHaveValue('A lighthouse\nA harbour');
  });

  test('shows a video, and keeps the text of a visitor who needs an account to order one', async ({ page, signIn }) => {
    await page.goto('/free-chat?mode=video&model=GPT_IMAGE');
    // The model in the address is dropped, and only the mode remains.
    await expect(page).toHaveURL(/mode=video$/);
    await expect(page.locator('video')).toHaveJSProperty('readyState', 4);
    await ask(page, 'A train at night');
    await expect(invitation(page)).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(composer(page)).toHaveValue('A train at night');
    await page.reload();
    await expect(composer(page)).toHaveValue('A train at night');
    await signIn();
    await page.goto('/chat');
    // Another tab of the same browser opens the film chat directly. The text must still turn up in
    // the first tab, where the visitor wrote it.
    const otherWindow = await page.context().newPage();
    await otherWindow.goto('/chat?chat_id=-5');
    await expect(composer(otherWindow)).toBeVisible();
    await expect(page).toHaveURL(/chat_id=-5/);
    await expect(composer(page)).toHaveValue('A train at night');
  });

  test('stays open after a sign-up in another browser tab, and opens the chat of the new user beside it', async ({
    page,
    context,
    service,
    signIn,
  }) => {
    // The client can't delete this cookie, because it has another path. The service refuses the session.
    const domain = new URL(service.address).hostname;
    await context.addCookies([{ name: 'token', value: 'expired', domain, path: '/free-chat' }]);
    await page.goto('/free-chat');
    const answers = conversation(page).locator('[data-author=assistant]');
    await ask(page, 'Why is the sky blue?');
    await expect(answers).toContainText(['Why is the sky blue']);
    await page.getByTestId('promt_modal').click();
    await expect(invitation(page)).toBeVisible();
    await page.keyboard.press('Escape');

    // Removes the expired cookie first, so that the session from `signIn` is the only one left in
    // the browser.
    await context.clearCookies({ name: 'token' });
    await signIn();
    await ask(page, 'And the sea?');
    // An expected list has to match the answers in number and order. The page was not reloaded, so
    // the old answer is still there beside the new one.
    await expect(answers).toContainText(['Why is the sky blue', 'And the sea']);
    await page.getByRole('button', { name: 'Create an image' }).click();
    await expect(page).toHaveURL(/\/free-chat\?mode=image$/);
    await page.goBack();
    await expect(answers).toContainText(['Why is the sky blue', 'And the sea']);
    await service.rule({ path: '/api/promo-chat/messages', status: 403, body: { message: 'No questions left' } });
    // Both questions are refused, so they remain unanswered and have to move to the new chat
    // together with the draft.
    for (const question of ['And the grass?', 'And the roots?']) {
      await ask(page, question);
      await expect(page.getByTestId('chat_error')).toBeVisible();
    }
    await composer(page).fill('And snow?');
    // Starts to listen before the click. Otherwise the new tab could open before anyone waits for
    // it.
    const opened = page.waitForEvent('popup');
    // This click also checks that no dialog is open, because a dialog would cover the button.
    await page.getByTestId('promt_modal').click();
    const chat = await opened;
    await expect(chat).toHaveURL(/\/chat$/);
    // The refused questions and the draft arrive in the order in which they were written, one per
    // line. The two answered questions stay behind.
    await expect(composer(chat)).toHaveValue('And the grass?\nAnd the roots?\nAnd snow?');
    // The texts are moved, not copied, so the same question doesn't wait in two places.
    await expect(composer(page)).toHaveValue('');
    await expect(answers).toContainText(['Why is the sky blue', 'And the sea']);
  });

  test('opens no dialog in the frame of another site', async ({ page, signIn }) => {
    await signIn();
    await page.goto('/free-chat?source=iframe');
    await page.getByTestId('promt_modal').click();
    // A notice inside the frame takes the place of the dialog that the same button opens
    // elsewhere.
    await expect(page.getByRole('status')).toContainText('Register to unlock');
    await expect(page.getByRole('dialog')).toHaveCount(0);
    const [images] = await Promise.all([page.waitForEvent('popup'), page.getByTestId('create_image_link').click()]);
    // The link opens the free chat in a new browser tab, outside of the other site's frame. There, a signed-in user is
    // redirected to the full chat.
    await expect(images).toHaveURL(/\/chat\?chat_id=-2$/);
  });
});

test.describe('a shared chat', () => {
  test('opens for everyone who has its link', async ({ page, browser, service, signIn }) => {
    await signIn({ settings: { isStreamingActive: true } });
    // The answer is Markdown. The page is expected to show `The moon pulls.` without asterisks,
    // and `Tides` as a heading.
    await service.answer({ text: '## Tides\n\nThe **moon** pulls.' });
    await page.goto('/chat');
    await ask(page, 'Tell me of tides');
    await expect(conversation(page)).toContainText('The moon pulls.');
    // Moves the pointer over the chat's link before the test looks for the button beside it.
    await page.getByRole('link', { name: 'Tell me of tides' }).hover();
    await page
      .getByRole('link', { name: 'Tell me of tides' })
      .locator('..')
      .getByRole('button', { name: 'Actions' })
      .click();
    await page.getByRole('menuitem', { name: 'Share' }).click();
    const link = await page.getByRole('dialog').getByRole('textbox').inputValue();
    expect(link).toMatch(/\/s\/[\w-]+$/);

    // A new context shares no cookies or storage with the first one, so this reader is not signed
    // in.
    const stranger = await browser.newContext();
    // The new context lacks the language setting, too. The names by which the locators find
    // elements are English.
    await stranger.addCookies([{ name: 'lang', value: 'en', url: service.address }]);
    const view = await stranger.newPage();
    await view.goto(link);
    await expect(conversation(view).getByRole('heading', { name: 'Tides' })).toBeVisible();
    await expect(conversation(view)).toContainText('Anonymous');
    await expect(composer(view)).toHaveCount(0);
    await conversation(view).locator('[data-author=assistant]').getByTestId('message_speech').click();
    await expect(invitation(view)).toBeVisible();
    await stranger.close();
  });

  test('shows an error if it is gone, and appears after a short failure of the service', async ({ page, service }) => {
    await page.goto('/s/no-such-chat');
    await expect(page.getByRole('heading', { name: '404' })).toBeVisible();

    const body = { id: 1, title: 'Tides', messages: [{ id: 1, type: 'assistant', text: 'The moon pulls.' }] };
    await service.rule({ path: '/api/message-share/', body });
    // One failure comes before the good answer. The test does nothing in between, so the chat
    // appears only if the page asks again by itself.
    await service.rule({ path: '/api/message-share/', status: 503, body: 'Restarting', times: 1 });
    await page.goto('/s/tides');
    await expect(conversation(page)).toContainText('The moon pulls.');
  });

  test('is harmless whatever it contains', async ({ page, service }) => {
    // Leaves a mark on the window if it is executed, whichever text or attribute it came from. The
    // last check looks for this mark.
    const run = 'window.wasRun=true';
    // Tries different ways into the page: raw HTML, links, both kinds of tables, formulas, a list
    // of sources, and code blocks. A new kind of content in messages should get an entry here.
    const hostile = [
      `<script>${run}</script><img src="x" onerror="${run}"><svg onload="${run}"></svg><iframe srcdoc="<script>parent.${run}</script>"></iframe>`,
      `[a](javascript:${run}) [b](JaVaScRiPt:${run}) [c](data:text/html,<script>${run}</script>) <a href="javascript:${run}">d</a> <javascript:${run}>`,
      `| a | b |\n|---|---|\n| <img src=x onerror="${run}"> | [e](javascript:${run}) |`,
      `<table><tr><td onclick="${run}"><a href="javascript:${run}">f</a></td></tr></table>`,
      `$\\href{javascript:${run}}{x}$ and $$\\htmlData{a=b}{\\includegraphics{javascript:${run}}}$$`,
      `Known since long [1].\n\nSources:\n1. javascript:${run}//https://example.com`,
      `\`\`\`html\n<script>${run}</script>\n\`\`\``,
      // Every JavaScript object inherits properties with these names.
      '```__proto__\n1\n```\n\n```constructor\n2\n```',
    ];
    const attachment = { uploadUrl: `javascript:${run}`, type: 'FILE', name: `"><img src=x onerror=${run}>` };
    const picture = { uploadUrl: `javascript:${run}`, type: 'IMAGE', name: 'a.png' };
    // Shows each text twice, as a question and as an answer, because the two may be displayed
    // differently. The ids stay unique: index 0 gives 1 and 2, index 7 gives 15 and 16.
    const messages = hostile.flatMap((text, index) => [
      { id: index * 2 + 1, type: 'user', text, files: [attachment, picture] },
      { id: index * 2 + 2, type: 'assistant', text, model: 'perplexity', file: attachment },
    ]);
    await service.rule({
      path: '/api/message-share/',
      body: { id: 1, title: hostile[0], model: 'perplexity', messages },
    });
    await page.goto('/s/hostile');
    // All 16 messages must be there, so a text that breaks the display can't pass as harmless.
    await expect(conversation(page).getByRole('article')).toHaveCount(messages.length);
    await conversation(page).getByRole('article').last().scrollIntoViewIfNeeded();
    // The check below reads the page once and doesn't retry, so the formulas have to be rendered
    // by then.
    await expect(conversation(page).locator('.katex').first()).toBeAttached();

    const dangers = await conversation(page).evaluate((list) => {
      // Counts event handlers, and address attributes that don't begin with `http:`, `https:`, `/`
      // or `#`. `onclick` is reported whatever its value, `href="#a"` is not, and
      // `href="javascript:"` is.
      const isDanger = ({ name, value }: Attr) =>
        name.startsWith('on') || (/^(href|src|srcdoc|xlink:href|action)$/.test(name) && !/^(https?:|\/|#)/.test(value));
      const elements = [...list.querySelectorAll('*')];
      const attributes = elements.flatMap((element) => [...element.attributes]).filter(isDanger);
      return [
        ...attributes.map(({ name, value }) => `${name}=${value}`),
        ...elements
          .filter((element) => element.matches('script, iframe, object, embed, form'))
          .map(({ tagName }) => tagName),
      ];
    });
    // Compares the findings themselves instead of their number, so a failure names the attribute
    // or element.
    expect(dangers).toEqual([]);
    // Also covers a script that has run and left no trace in the elements.
    expect(await page.evaluate(() => 'wasRun' in window)).toBe(false);
  });
});
