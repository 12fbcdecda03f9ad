// Tests accidental presses: some users double-click everything, hold a key too long, or type while a dialog opens.
import type { Locator, Page } from '@playwright/test';
import { expect, holdRequest as holdAnswers, PHOTO, pressEnterDeliberately, type Service, test } from './fixtures';
import { openPriceList, USER_WITHOUT_REQUESTS } from './priceList';

// With animations, because a dialog that closes then stays a moment longer.
test.use({ contextOptions: { reducedMotion: 'no-preference' } });

/**
 * Double-clicks. The second click comes after the first one has taken effect, when another element may be under the
 * mouse.
 */
async function pressTwice(page: Page, control: Locator, untilDone: () => Promise<unknown>) {
  // Places the mouse once and then uses raw presses. A second `click` on the control would look
  // for the control again, whereas this second press hits whatever has moved under the mouse.
  await control.hover();
  await page.mouse.down();
  await page.mouse.up();
  await untilDone();
  // With a click count of 2, the browser reports the second press as part of a double click, as it
  // does for a real one.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
}

/** Taps a control at a given time, so that two taps are as quick as a finger's even on a busy machine. */
const tap = (control: Locator, timeStamp: number) =>
  control.evaluate((element, timeStamp) => {
    // Each tap has a `detail` of 1, like two separate clicks, so only the time between them shows
    // that they belong together. The events bubble, because handlers may sit on an ancestor.
    const options = { bubbles: true, cancelable: true, pointerType: 'touch', detail: 1 };
    for (const type of ['pointerdown', 'click'])
      element.dispatchEvent(Object.defineProperty(new PointerEvent(type, options), 'timeStamp', { value: timeStamp }));
  }, timeStamp);

async function tapTwice(control: Locator, untilDone: () => Promise<unknown>) {
  // The taps are 200 ms apart by their time stamps, however long `untilDone` takes. The locator is
  // resolved again for the second tap, so after a deletion it finds the element that has moved up.
  // `untilDone` also runs after the second tap and so checks that nothing more has happened.
  for (const timeStamp of [1000, 1200]) {
    await tap(control, timeStamp);
    await untilDone();
  }
}

/** Holds a key. The second `down` is marked as a repeat, because the key hasn't been released. */
async function hold(page: Page, key: string, untilDone: () => Promise<unknown>) {
  // The key goes to whatever has the focus, so the repeated press can reach another element than
  // the first one did.
  await page.keyboard.down(key);
  await untilDone();
  await page.keyboard.down(key);
  await page.keyboard.up(key);
}

const words = (page: Page) => page.getByTestId('chat_input');

async function makePictures(page: Page, count: number) {
  // Orders the pictures one after the other, so that their numbers follow the order of creation.
  // The requests share the page's cookies, so the user must be signed in already.
  for (let number = 1; number <= count; number++) {
    const data = { text: `Picture ${number}`, generationType: 'FLUX', version: 'schnell', isImprovedPrompt: false };
    expect((await page.request.post('/api/image/generate', { data })).ok()).toBe(true);
  }
}

/** Attaches three photos to the only composer. Returns the crosses that remove them. */
async function attachPhotos(page: Page): Promise<Locator> {
  // The photos differ only in their names, by which the crosses are found.
  const photos = ['cat.png', 'dog.png', 'hen.png'].map((name) => ({ ...PHOTO, name }));
  await page.locator('input[type=file]').first().setInputFiles(photos);
  const crosses = page.getByRole('button', { name: /^Delete: .*png/ });
  await expect(crosses).toHaveCount(3);
  return crosses;
}

/**
 * Shows whether a stray click has deleted something, whatever kind of thing it was.
 */
const deletions = async (service: Service) =>
  (await service.requests('/api/')).filter(({ method }) => method === 'DELETE');

test('a double click deletes only one chat, and leaves the menu of a chat open', async ({ page, service, signIn }) => {
  const { token } = await signIn();
  await service.control('POST', '/chats', { token, count: 4 });
  await page.goto('/chat');
  const rows = page.locator('[data-chat-key]').filter({ has: page.getByRole('button', { name: 'Delete' }) });
  await expect(rows).toHaveCount(4);
  await rows.nth(1).hover();
  // After the first click, the next chat moves under the mouse, and the second click lands on its
  // button. Three rows must be left, not two.
  await pressTwice(page, rows.nth(1).getByRole('button', { name: 'Delete' }), () => expect(rows).toHaveCount(3));
  const menu = page.getByRole('menu', { name: 'Actions' });
  const opener = rows.nth(1).getByRole('button', { name: 'Actions' });
  await pressTwice(page, opener, () => expect(menu).toBeVisible());
  // The button toggles the menu, so a second click that counted would close it again. A later
  // single click must still do so.
  await expect(opener).toHaveAttribute('aria-expanded', 'true');
  await expect(rows).toHaveCount(3);
  await opener.click();
  await expect(menu).toHaveCount(0);
});

test('a press beside a menu only closes the menu, and does not choose the model that lies there', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('chat_model_switcher_button').click();
  const picker = page.getByRole('dialog');
  const model = picker.getByTestId(/^model_switcher_/).first();
  await picker.getByRole('button', { name: 'All companies' }).click();
  await expect(page.getByRole('menu')).toBeVisible();
  // The open menu covers the model, and Playwright would normally wait until nothing does. `force`
  // makes it click at that place anyway. The same click without a menu then chooses the model and
  // closes the picker.
  await model.click({ force: true });
  await expect(page.getByRole('menu')).toHaveCount(0);
  await expect(picker).toBeVisible();
  await model.click();
  await expect(picker).toBeHidden();
});

test('a double tap deletes only one chat', async ({ page, service, signIn }) => {
  const { token } = await signIn();
  await service.control('POST', '/chats', { token, count: 4 });
  await page.goto('/chat');
  const bins = page.locator('[data-chat-key]').getByRole('button', { name: 'Delete' });
  await expect(bins).toHaveCount(4);
  // `bins.nth(1)` means another chat after the first deletion, so a second tap that counted would
  // leave two chats.
  await tapTwice(bins.nth(1), () => expect(bins).toHaveCount(3));
});

test('a double click or a held Enter key opens a folder and leaves it open', async ({ page, signIn }) => {
  await signIn();
  // Creates the folder before the page opens, so that it is in the list from the start.
  expect((await page.request.post('/api/folder', { data: { name: 'Ferns' } })).ok()).toBe(true);
  await page.goto('/chat');
  const folder = page.getByRole('button', { name: 'Ferns', exact: true });
  const isOpen = (isOpen: boolean) => expect(folder).toHaveAttribute('aria-expanded', String(isOpen));
  await pressTwice(page, folder, () => isOpen(true));
  await isOpen(true);
  await folder.click();
  await isOpen(false);
  // The folder still has the focus from the click that closed it. The first press opens it, and
  // the repeat must not close it again.
  await hold(page, 'Enter', () => isOpen(true));
  await isOpen(true);
});

test('a double click orders only one picture, and presses none of the pictures behind the viewer', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  // Twelve pictures fill the grid, so that some lie behind the viewer, where the second click can
  // land when the viewer has closed.
  await makePictures(page, 12);
  await page.goto('/chat?chat_id=-2');
  const viewer = page.getByTestId('media_detail');
  await page.getByTestId('media_grid').getByRole('button', { name: 'Picture 12' }).click();
  await pressTwice(page, viewer.getByRole('button', { name: 'Repeat' }), () => expect(viewer).toHaveCount(0));
  await expect.poll(() => service.requests('/api/image/regenerate')).toHaveLength(1);
  // A second click that reached the grid could open another picture or press one of its buttons.
  // Neither a dialog nor a deletion may follow.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await deletions(service)).toEqual([]);

  // Users press this button several times on purpose, so each click must have an effect.
  await page.getByRole('button', { name: '+1' }).hover();
  // The rising click count makes the three presses look like a quick series. The quantity must go
  // from 1 to 4, so here the protection against double clicks must not apply.
  for (const clickCount of [1, 2, 3]) {
    await page.mouse.down({ clickCount });
    await page.mouse.up({ clickCount });
  }
  await expect(page.getByTestId('image_quantity')).toHaveText('4');
});

test('a double tap on a picture opens it, and orders nothing in the viewer', async ({ page, service, signIn }) => {
  await signIn();
  await makePictures(page, 1);
  await page.goto('/chat?chat_id=-2');
  const viewer = page.getByTestId('media_detail');
  const repeat = viewer.getByRole('button', { name: 'Repeat' });
  await tap(page.getByTestId('media_grid').getByRole('button', { name: 'Picture 1' }), 1000);
  // Comes 200 ms after the tap that opened the viewer, so it must be ignored and the viewer stays.
  // The tap at 2000 comes a full second after the opening and does order a picture.
  await tap(repeat, 1200);
  await expect(viewer).toBeVisible();
  await tap(repeat, 2000);
  await expect.poll(() => service.requests('/api/image/regenerate')).toHaveLength(1);
});

test('a double tap that removes a failed picture leaves the next one', async ({ page, service, signIn }) => {
  await signIn();
  await page.goto('/chat?chat_id=-2');
  await service.rule({ path: '/api/image/generate', status: 403, body: { message: 'Not now' } });
  const failed = page.getByTestId('refused_requests').getByRole('listitem');
  const field = page.getByTestId('studio_prompt');
  for (const [count, name] of ['A fox', 'A hare'].entries()) {
    // Holds back the answer until the field contains other text, so that the refusal arrives while
    // the user is already writing the next request.
    const letGo = await holdAnswers(page, '/api/image/generate');
    await field.fill(name);
    await page.getByTestId('input_submit').click();
    await field.fill('Another');
    letGo();
    // `entries` counts from 0, so one refused picture is expected after 'A fox' and two after 'A
    // hare'.
    await expect(failed).toHaveCount(count + 1);
  }
  // After the first tap, 'A hare' is first in the list, and the second tap hits its button. Its
  // entry must survive.
  await tapTwice(failed.first().getByRole('button', { name: 'Delete' }), () => expect(failed).toHaveCount(1));
  await expect(failed).toHaveText(/A hare/);
});

for (const { name, address } of [
  { name: 'a question', address: '/chat' },
  { name: 'a picture', address: '/chat?chat_id=-2' },
]) {
  test(`a user who removes photos by keyboard does not send ${name} with the other photos`, async ({
    page,
    signIn,
  }) => {
    await signIn();
    await page.goto(address);
    const crosses = await attachPhotos(page);
    await crosses.last().focus();
    // The numbers are the photos left after each press. The focus must move to a remaining cross
    // each time, because the pressed one disappears and the next Enter goes to the focused
    // element.
    for (const left of [2, 1, 0]) {
      await pressEnterDeliberately(page);
      await expect(crosses).toHaveCount(left);
      if (left > 0) await expect(crosses.last()).toBeFocused();
    }
  });
}

test('quick taps on the cross of the first photo remove one photo each', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/chat');
  const crosses = await attachPhotos(page);
  for (const left of [2, 1, 0]) {
    // Gives the taps the times 600, 800 and 1000. They are as close together as in `tapTwice`, but
    // here each one must count, because the user wants to remove several photos.
    await tap(crosses.first(), 1000 - 200 * left);
    await expect(crosses).toHaveCount(left);
  }
});

test('a double click never accepts a price', async ({ page, service, signIn }) => {
  await signIn(USER_WITHOUT_REQUESTS);
  // Turns off animations, because the button that opens the price list moves all the time.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openPriceList(page);
  const period = page.getByTestId('subscription_button_yearly');
  // When the periods appear, the second click falls on the new content of the dialog. If it chose
  // a period, an order would be sent, so the list of orders must be empty.
  await pressTwice(page, page.getByTestId('choose_plan_premium'), () => expect(period).toBeVisible());
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await service.requests('/api/payment/subscription/init')).toEqual([]);

  // When the user chooses an expensive model, a dialog opens, in which they must confirm the choice with "Yes". The
  // second click of a double click lands on "Yes", and must have no effect.
  await page.getByTestId('chat_model_switcher_button').click();
  const yes = page.getByRole('button', { name: 'Yes' });
  // Moves the mouse onto "Yes" between the two clicks, so that the second one hits it whatever the
  // layout. The dialog must stay open until the separate click below.
  await pressTwice(page, page.getByTestId('model_switcher_gpt-5-pro'), () => yes.hover());
  await expect(yes).toBeVisible();
  await yes.click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByTestId('chat_model_switcher_button')).toContainText('GPT-5 Pro');
});

test('a double tap on a plan does not choose its period, too', async ({ page, service, signIn }) => {
  await signIn(USER_WITHOUT_REQUESTS);
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openPriceList(page);
  await tap(page.getByTestId('choose_plan_premium'), 1000);
  // Only 200 ms after the choice of the plan, so it must have no effect. The tap at 2000 counts,
  // and the single order must therefore be for 'short' and not for 'yearly'.
  await tap(page.getByTestId('subscription_button_yearly'), 1200);
  await tap(page.getByTestId('subscription_button_short'), 2000);
  await expect(page.getByTestId('payment_method_new_card')).toBeVisible();
  const orders = await service.requests('/api/payment/subscription/init');
  expect(orders.map(({ body }) => body?.subscriptionPeriodType)).toEqual(['short']);
});

for (const { name, choose } of [
  {
    name: 'a model',
    choose: async (page: Page) => {
      await page.getByTestId('chat_model_switcher_button').click();
      // Focuses the model without choosing it, because the held Enter key is what must confirm it.
      await page.getByTestId('model_switcher_gpt-4.1-mini').focus();
    },
  },
  {
    name: 'the name of a folder',
    choose: async (page: Page) => {
      await page
        .getByRole('button', { name: /folder/i })
        .first()
        .click();
      await page.getByRole('dialog').getByRole('textbox').fill('Ferns');
    },
  },
]) {
  test(`an Enter key that is held to confirm ${name} sends no unfinished question`, async ({ page, signIn }) => {
    await signIn();
    await page.goto('/chat');
    await words(page).fill('Half a');
    await choose(page);
    // The first press confirms and closes the dialog, which returns the focus to the composer. The
    // repeat then arrives there, where Enter would normally send 'Half a'.
    await hold(page, 'Enter', () => expect(words(page)).toBeFocused());
    await page.keyboard.type(' question');
    await expect(words(page)).toHaveValue('Half a question');
    // A new press after the key was released must send the question, now complete.
    await page.keyboard.press('Enter');
    await expect(page.getByRole('article').first()).toContainText('Half a question');
  });
}

test('the user can go on typing after a double click on the send button or a click on the open chat', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  await expect(words(page)).toBeFocused();
  // Clicks the link of the chat that is already open. The test types without focusing the field
  // again, so the click must leave the focus in it or return it.
  await page.getByRole('link', { name: 'New chat' }).click();
  await page.keyboard.type('One');
  await pressTwice(page, page.getByTestId('input_submit'), () => expect(words(page)).toHaveValue(''));
  await page.keyboard.type('Two');
  await expect(words(page)).toHaveValue('Two');
});

test('the name of a new folder is not sent as a question if the user types it before its field appears', async ({
  page,
  service,
  signIn,
}) => {
  const { token } = await signIn();
  await service.control('POST', '/chats', { token, count: 1 });
  await page.goto('/chat');
  // A placeholder until the promise below is created. Its executor runs at once, so `deliver` is
  // the real function long before it is called.
  let deliver = () => {};
  const isDelivered = new Promise<void>((resolve) => {
    deliver = resolve;
  });
  // Holds back the code of the dialog, so that the user types while its field doesn't exist yet.
  await page.route(/ListDialogs/, async (route) => {
    await isDelivered;
    await route.continue();
  });
  // Clicks the button for a new folder once while an existing chat is open (`isElsewhere`), and once in a new chat.
  for (const isElsewhere of [true, false]) {
    // The pattern matches rows with a positive id, that is, saved chats. It leaves out the new
    // chat, whose id is 0, and the studio with its negative id.
    if (isElsewhere) await page.getByTestId(/^chat_row_[1-9]/).click();
    await page.getByTestId('button_folder_create').click();
    await expect(page).toHaveURL(/chat_id=0/);
    await page.keyboard.type('Ferns');
    await page.keyboard.press('Enter');
    // The typed letters must not land in the composer, where Enter would send them as a question.
    await expect(words(page)).toHaveValue('');
    await expect(page.getByRole('status').filter({ hasText: 'Loading' })).toBeVisible();
  }
  deliver();
  await expect(page.getByTestId('folder_name')).toBeFocused();
  // Looks for the method POST, because other kinds of requests to this address don't send a
  // question.
  expect(await service.requests('/api/message/context')).not.toContainEqual(
    expect.objectContaining({ method: 'POST' }),
  );
});

test('a dialog that opens by itself disappears while the user types, and comes back later', async ({
  page,
  signIn,
}) => {
  test.slow();
  // Without a Telegram id, the user gets the offer that opens by itself.
  await signIn({ telegramId: undefined });
  await page.goto('/chat');
  const offer = page.getByRole('dialog');
  // Presses a key as soon as the offer is on the page, even on a busy machine.
  await page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        // Watches from inside the page, because the observer runs right after the dialog is
        // inserted. A check from the test could come much later.
        const watch = new MutationObserver(() => {
          if (!document.querySelector('[role=dialog]')) return;
          watch.disconnect();
          // A synthetic event enters no text; it only tells the client that a key was pressed. The
          // expected value therefore comes entirely from the typing below.
          document.querySelector('textarea')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }));
          resolve();
        });
        watch.observe(document, { childList: true, subtree: true });
      }),
  );
  await page.keyboard.type('a letter to my landlord');
  await expect(words(page)).toHaveValue('a letter to my landlord');
  await expect(offer).toHaveCount(0);
  // The offer must return with the focus inside it. This can take a while after the last key,
  // which is one use for the longer time limit.
  await expect(offer.locator(':focus')).toHaveCount(1);
});

test('a double click on the button for dark mode switches only once', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/chat');
  // The button is named after what it will do, so this name exists only in dark mode. The double
  // click finds it by its test id instead, because the name changes with the first click.
  const dark = page.getByRole('button', { name: 'Switch to light mode' });
  await pressTwice(page, page.getByTestId('theme_toggle'), () => expect(dark).toBeVisible());
  await expect(dark).toBeVisible();
  await dark.click();
  await expect(dark).toHaveCount(0);
});

test('a double click on "Apply" opens the dialog for several models, although its code is still loading', async ({
  page,
  signIn,
}) => {
  await signIn();
  // Holds back the code of the next dialog until `load` is called, so both clicks happen before
  // that dialog can appear.
  const load = await holdAnswers(page, '/assets/ModelWindow-*.js');
  await page.goto('/chat');
  await page.getByTestId('chat_model_switcher_button').click();
  const picker = page.getByRole('dialog', { name: 'Selection of models for chat' });
  for (const place of [0, 1]) await picker.getByRole('checkbox').nth(place).check();
  // Without a pause, so that the second click comes while the picker is still closing.
  await picker.getByRole('button', { name: 'Apply' }).dblclick();
  load();
  await expect(page.getByRole('dialog', { name: 'Use multiple models' })).toBeVisible();
});
