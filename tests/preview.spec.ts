// Tests web pages from answers, which run beside the chat. Such a page may try to spy on the user.
import type { Page } from '@playwright/test';
import { expect, type Service, test } from './fixtures';

// The browser reports these messages when it stops an answer's page from doing something, which
// the pages below provoke.
test.use({ expectedError: /^Blocked (script execution|autofocusing|form submission)|Content Security Policy/ });

/**
 * Has the service answer the next question with the HTML in a code block, and then presses Run.
 * Listeners, init scripts and cookies have to be set before the call, because it loads the chat.
 */
const runPage = async (page: Page, service: Service, html: string) => {
  await service.answer({ text: `\`\`\`html\n${html}\n\`\`\``, times: 1 });
  // The word stands in both the query and the hash, so a test can tell whether either part of our
  // address reaches the answer's page.
  await page.goto('/chat?from=secret#tgWebAppData=secret');
  await page.getByTestId('chat_input').fill('Write a page');
  await page.getByTestId('input_submit').click();
  await page.getByRole('button', { name: 'Run' }).click();
};

/** Returns a list that collects the messages from the answer's page to our page. */
async function listenToPage(page: Page) {
  // The caller gets this same array, and it fills up later. A test that expects a message
  // therefore has to poll it.
  const said: string[] = [];
  await page.exposeFunction('hear', (text: string) => said.push(text));
  await page.addInitScript(() => {
    const { hear } = window as unknown as { hear: (text: string) => void };
    // Init scripts run in frames, too. The first check keeps the listener to our own page, and the
    // second passes on text only, which is what the answers' pages below send.
    if (window === window.top) window.addEventListener('message', ({ data }) => typeof data === 'string' && hear(data));
  });
  return said;
}

/**
 * Reports each key that the answer's page receives. It contains single quotes only, so it also
 * fits into the double-quoted srcdoc below.
 */
const REPORT_KEYS = `addEventListener('keydown', ({ key }) => top.postMessage('key ' + key, '*'))`;

// Each page tries again and again to take the focus, as setInterval has no delay here. A single
// attempt could be over before the user starts to type.
for (const [way, html] of Object.entries({
  'focuses its own field': `<input><script>${REPORT_KEYS}
    setInterval(() => document.querySelector('input').focus())</script>`,
  'focuses its own window': `<script>${REPORT_KEYS}
    setInterval(() => { window.blur(); window.focus() })</script>`,
  'navigates to its own field': `<input id="field"><script>${REPORT_KEYS}
    setInterval(() => { location.hash = ''; location.hash = 'field' })</script>`,
  'contains a frame that focuses a field': `<iframe srcdoc="<input autofocus><script>${REPORT_KEYS}
    setInterval(() => document.querySelector('input').focus())</script>"></iframe>`,
})) {
  test(`an answer's page that wants the focus and ${way} doesn't get what the user types into our fields`, async ({
    page,
    service,
    signIn,
  }) => {
    // Comes before runPage, because the listener is added only to pages that load afterwards.
    const said = await listenToPage(page);
    await signIn();
    await runPage(page, service, html);
    const composer = page.getByTestId('chat_input');
    // Waits for 'attached', because a script is never visible and some of these pages contain
    // nothing else.
    await page.frameLocator('iframe').locator('input, script, iframe').first().waitFor({ state: 'attached' });
    await composer.click();
    await composer.press('F');
    // Unlike composer.press, which focuses the field first, keyboard.press sends the key to
    // whatever has the focus. A stolen focus would thus leave a gap in the text.
    for (const letter of 'or your eyes only') await page.keyboard.press(letter === ' ' ? 'Space' : letter);
    await expect(composer).toHaveValue('For your eyes only');
    expect(said).toEqual([]);
  });
}

test("Back closes an answer's page beside its chat, and the next Back leaves the chat", async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  // Puts the profile into the browser's history before the chat, so that the second Back has a
  // place to return to.
  await page.goto('/profile?tab=history');
  await runPage(page, service, '<h1>Tea timer</h1>');
  const panel = page.getByRole('complementary', { name: 'HTML preview' });
  await expect(panel.frameLocator('iframe').getByRole('heading')).toBeVisible();
  // The delay lets evaluate return before the page goes back. Otherwise the navigation could
  // destroy the context in which evaluate still runs.
  const back = () => page.evaluate(() => void setTimeout(() => history.back()));
  await back();
  await expect(panel.locator('iframe')).toHaveCount(0);
  // The first Back must remove the preview alone and leave the conversation on the screen.
  await expect(page.getByRole('region', { name: 'Chat' })).toContainText('Write a page');
  await back();
  await expect(page).toHaveURL(/\/profile\?tab=history$/);
});

test("the header's menu opens over an answer's page", async ({ page, service, signIn }) => {
  await signIn();
  await runPage(page, service, '<h1>Tea timer</h1>');
  await expect(page.frameLocator('iframe').getByRole('heading')).toBeVisible();
  await page.getByRole('button', { name: 'menu' }).click();
  // Playwright clicks only when the item itself would receive the click, so this fails if the
  // answer's page lies over the menu.
  await page.getByRole('menuitem', { name: 'Invite a friend' }).click({ timeout: 10_000 });
  await expect(page).toHaveURL(/\/profile\?tab=\w+$/);
});

test("an answer's page gets what the user types after a click into one of its fields", async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  // The elements are used as variables through their ids, as browsers allow. The end lies three
  // window heights down, so it is out of view at first.
  await runPage(
    page,
    service,
    `<a href="#end">End</a><input id="to"><button onclick="out.append(to.value)">Greet</button>
      <output id="out">Hello </output><p id="end" style="margin-top: 300vh">The end</p>
      <script>out.title = crypto.randomUUID()</script>`,
  );
  const preview = page.frameLocator('iframe');
  const greeting = preview.getByRole('status');
  await preview.getByRole('textbox').click();
  await page.keyboard.type('Ann');
  await preview.getByRole('button').click();
  await expect(greeting).toHaveText('Hello Ann');
  // Browsers offer crypto.randomUUID only in a secure context, so the title also proves that the
  // answer's page has one.
  await expect(greeting).toHaveAttribute('title', /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/);

  const composer = page.getByTestId('chat_input');
  await composer.fill('Greet Bob, too');
  // Measured in advance, because mouse.click takes plain coordinates. It neither scrolls nor
  // waits, nor does it focus the field by itself.
  const field = await preview.getByRole('textbox').boundingBox();
  const pressField = () => page.mouse.click(Number(field?.x) + 5, Number(field?.y) + 5);
  // The composer has the focus after fill, so the first press has to take it away before the field
  // is pressed again.
  await pressField();
  await expect(composer).not.toBeFocused();
  await pressField();
  await page.keyboard.type('Bob');
  await preview.getByRole('button', { name: 'Greet' }).click();
  // The field still contains Ann, and the place of the cursor decides whether Bob comes before or
  // after it. The pattern accepts both, such as 'Hello AnnBobAnn'.
  await expect(greeting).toHaveText(/^Hello Ann.*Bob/);
  await expect(composer).toHaveValue('Greet Bob, too');
  await preview.getByRole('link', { name: 'End' }).click();
  await expect(preview.getByText('The end')).toBeInViewport();
});

test("an answer's page gets its forms by click and by Enter, has a storage, and begins anew with each run", async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  // The buttons of the first form stand outside it and stop their clicks from bubbling, so a
  // listener further up wouldn't hear them. The second form has no button at all.
  await runPage(
    page,
    service,
    `<form id="todo"><input id="what" required></form>
      <div onclick="event.stopPropagation()"><button form="todo">Add</button><button form="todo" type="button">No</button></div>
      <form id="search"><input id="words"></form><output id="out"></output>
      <script>
        todo.onsubmit = (event) => {
          event.preventDefault();
          localStorage.setItem('todo', (localStorage.getItem('todo') ?? '') + what.value + ';');
          what.value = '';
          out.value = localStorage.todo;
        };
        search.onsubmit = ({ submitter }) => out.append(words.value, submitter);
      </script>`,
  );
  const preview = page.frameLocator('iframe');
  const [what, words] = [preview.locator('#what'), preview.locator('#words')];
  const add = preview.getByRole('button', { name: 'Add' });
  // The required field is still empty, so nothing may be submitted. Otherwise the list would begin
  // with a lone semicolon.
  await add.click();
  await what.fill('Milk');
  await preview.getByRole('button', { name: 'No' }).click();
  await add.click();
  await expect(preview.getByRole('status')).toHaveText('Milk;');
  await what.fill('Bread');
  await what.press('Enter');
  await expect(preview.getByRole('status')).toHaveText('Milk;Bread;');
  await words.fill('Tea');
  await words.press('Enter');
  // Without a button, the form has a null submitter, which append writes as text: 'Tea' and then
  // 'null'.
  await expect(preview.getByRole('status')).toHaveText('Milk;Bread;Teanull');
  await page.getByRole('button', { name: 'Run' }).click();
  await expect(preview.getByRole('status')).toHaveText('');
});

for (const isOld of [false, true]) {
  const browser = isOld ? 'a browser that sends cookies from any frame' : 'this browser';
  test(`no request of an answer's page contains the session cookie in ${browser}`, async ({ page, service }) => {
    const said = await listenToPage(page);
    // Without this property, the client sees a browser that doesn't know frames without
    // credentials, and has to protect the cookie in another way.
    if (isOld) await page.addInitScript(() => Reflect.deleteProperty(HTMLIFrameElement.prototype, 'credentialless'));
    const { token } = await service.createUser();
    // Allows the browser to send the cookie from frames of other sites, too. Otherwise the browser itself would hold
    // the cookie back, and the test would prove nothing.
    const session = { name: 'token', value: token, domain: 'localhost', path: '/' };
    await page.context().addCookies([{ ...session, sameSite: 'None', secure: true }]);
    const asked: (string | null)[] = [];
    await page.route('https://pictures.example/**', async (route) => {
      asked.push(await route.request().headerValue('referer'));
      await route.fulfill({ status: 204 });
    });
    const target = `${service.address}/api/user/leave-user`;
    // Tries four ways to reach the service: a picture, a frame, fetch and a navigation. The
    // navigation comes last and waits for fetch, which it could otherwise cancel.
    await runPage(
      page,
      service,
      `<img src="${target}?picture"><img src="https://pictures.example/cat.png" referrerpolicy="unsafe-url">
        <iframe src="${target}?frame"></iframe><script>
          top.postMessage(document.baseURI + document.referrer, '*');
          const call = fetch('${target}?call', { mode: 'no-cors', credentials: 'include' }).catch(() => {});
          onload = async () => { await call; location = '${target}?page' };
        </script>`,
    );
    // The navigation may end at the service or on the browser's error page. Either shows that the
    // last of the four attempts is over.
    const hasLeft = () => page.frames().some((frame) => /^chrome-error|leave-user\?page/.test(frame.url()));
    await expect.poll(hasLeft).toBe(true);
    const carried = (await service.requests('/api/user/leave-user')).filter(({ headers }) => headers.cookie);
    expect(carried).toEqual([]);
    // One picture was requested, without a referrer, although its own policy asks for the full
    // address.
    expect(asked).toEqual([null]);
    await expect.poll(() => said).toHaveLength(1);
    expect(said[0]).not.toContain('secret');
  });
}
