// Tests that the client continues what an earlier release has stored in a browser. If a stored field, value or key gets
// another name, the client doesn't find it there: it loses the user's text, or sends again what is already paid for.
// The tests notice this for most fields on which money or text depends.
//
// The entries are what the client has written, as plain text, so that no renaming in the code changes them. Our users'
// browsers hold such entries. So if a test fails here, correct the code, never the entry.
import type { Page } from '@playwright/test';
import { expect, PHOTO, type Service, test } from './fixtures';

/**
 * Stands in window_id, in the keys of the drafts and in the windowId of the orders, so that all
 * entries of a test name the same browser tab.
 */
const TAB = '6624d70d-8723-4ebd-863a-74ddc3f79b59';
/**
 * The ids of the files link two places: a file is stored in IndexedDB under its id, and a draft or
 * an order refers to it by the same id.
 */
const CAT = 'c4dfeefc-fe79-4190-90b1-ea89e745f76c';
const DOG = '28f32451-7046-4cb2-9541-ab1173f6d4f8';
const REPORT = '4e5b322e-e010-4296-9986-292dc4d66cf3';
const MINUTE_MS = 60_000;

interface StoredEntries {
  local?: Record<string, string>;
  session?: Record<string, string>;
  /** Files in IndexedDB, by their ids. Stored in the form for private windows of Safari, because only that has fields. */
  files?: Record<string, { name: string; type: string; text: string }>;
}

/** Stores the entries of a user who has reloaded the page, or of a visitor. Must be called before a page is opened. */
async function storeEntries(page: Page, { local, session, files = {} }: StoredEntries, userId?: number) {
  // An address of the same site at which no page runs.
  await page.goto('/apple-touch-icon.png');
  // A visitor has no user id, so neither storage gets a page_owner.
  const owner = userId ? { page_owner: String(userId) } : {};
  // The entries of the test come last, so they replace a default with the same key.
  const own = { local: { ...owner, ...local }, session: { ...owner, window_id: `${TAB} ${Date.now()}`, ...session } };
  // This function runs in the browser and gets its arguments as serialized copies. That is why the
  // contents of files travel as text and become bytes only there.
  await page.evaluate(
    async ({ local, session, files }) => {
      for (const [key, value] of Object.entries(local)) localStorage.setItem(key, value);
      for (const [key, value] of Object.entries(session)) sessionStorage.setItem(key, value);
      const opening = indexedDB.open('photos', 1);
      // Runs only if the database doesn't exist yet at this version, which is the one moment when
      // an object store can be created.
      opening.onupgradeneeded = () => opening.result.createObjectStore('photos');
      await new Promise((resolve) => {
        opening.onsuccess = resolve;
      });
      const storing = opening.result.transaction('photos', 'readwrite');
      for (const [id, { name, type, text }] of Object.entries(files)) {
        // Turns each character into one byte, which reverses the latin1 text of photo(). "A long
        // report" becomes 13 bytes. Characters above code 255 would lose their upper bits, so
        // texts must not contain any.
        const bytes = Uint8Array.from(text, (character) => character.charCodeAt(0)).buffer;
        // The store has no key path, so the id must be passed as a separate key.
        storing.objectStore('photos').put({ name, type, lastModified: 1798564089117, bytes }, id);
      }
      // A put is certain only when its transaction is complete. Without this wait, the test could
      // open the chat before the files are there.
      await new Promise((resolve) => {
        storing.oncomplete = resolve;
      });
      // An open connection would block a later upgrade or deletion of the database.
      opening.result.close();
    },
    { ...own, files },
  );
}

/**
 * In latin1, each byte is exactly one character, so the picture survives as a string. UTF-8 would
 * replace the bytes that aren't valid text.
 */
const photo = (name: string) => ({ name, type: 'image/png', text: PHOTO.buffer.toString('latin1') });

/**
 * Compares the method and the exact path, so that requests for the status of a film, such as GET
 * /api/video/7, don't count as orders.
 */
const countPosts = async (service: Service, path: string) =>
  (await service.requests(path)).filter((request) => request.method === 'POST' && request.path === path).length;

/** Waits until the page asks again, so that the service has the result only after the page has searched for it once. */
async function waitForNextRequest(service: Service, path: string) {
  // Takes the present number as the starting point: if three requests have arrived so far, it
  // waits for a fourth.
  const { length } = await service.requests(path);
  await expect.poll(async () => (await service.requests(path)).length).toBeGreaterThan(length);
}

test('drafts are back in their composers, with their photos and the model for a film', async ({ page, signIn }) => {
  const { user } = await signIn();
  const draft = `{
    "savedAt": ${Date.now()},
    "draft": {
      "text": "Which animal is it?",
      "attached": { "pictures": ["${CAT}"], "aside": [], "document": null }
    }
  }`;
  // Unlike the first draft, this one has an "extra" part with the mode and the model. The model
  // isn't visible in the composer checks below, so the test sends the draft and reads the model
  // from the film that the service has made.
  const film = `{
    "savedAt": ${Date.now()},
    "draft": {
      "text": "The dog barks",
      "attached": { "pictures": ["${DOG}"], "aside": [], "document": null },
      "extra": { "isFirstMissing": false, "mode": "animate", "videoModel": "kling-v2/master" }
    }
  }`;
  // A key consists of a fixed word, the browser tab and the chat. The first draft belongs to a new
  // chat and must appear at /chat, the second to the chat that opens with chat_id=-2.
  const local = { [`chatInputDraft ${TAB} new 0`]: draft, [`chatInputDraft ${TAB} -2`]: film };
  await storeEntries(page, { local, files: { [CAT]: photo('cat.png'), [DOG]: photo('dog.png') } }, user.id);
  await page.goto('/chat');
  await expect(page.getByTestId('chat_input')).toHaveValue('Which animal is it?');
  await expect(page.locator('form').getByRole('img', { name: 'cat.png' })).toBeVisible();
  await page.goto('/chat?chat_id=-2');
  await expect(page.getByTestId('studio_prompt')).toHaveValue('The dog barks');
  await page.getByTestId('input_submit').click();
  // Asks the service directly, with the cookies of the page, and takes only the newest entry,
  // which must be the film just ordered. The order may still be under way, hence the polling.
  const newestMedia = () => page.request.post('/api/gallery', { data: { offset: 0, takeCount: 1 } });
  await expect
    .poll(async () => (await (await newestMedia()).json()).media)
    .toMatchObject([{ videoGenerationType: 'kling-v2/master' }]);
});

test('the model that was picked for a new chat is back with the text', async ({ page, signIn }) => {
  const { user } = await signIn();
  // This draft has no "attached" field, unlike the ones in the test above, and its text must come
  // back all the same.
  const draft = `{ "savedAt": ${Date.now()}, "draft": { "text": "Which animal is it?", "model": "gpt-5.2-high" } }`;
  await storeEntries(page, { local: { [`chatInputDraft ${TAB} new 0`]: draft } }, user.id);
  await page.goto('/chat');
  await expect(page.getByTestId('chat_input')).toHaveValue('Which animal is it?');
  await expect(page.getByTestId('chat_model_switcher_button')).toContainText('GPT-5.2 High');
});

test('a question that was sent gets its answer, and refused and unsent questions are back in the composer', async ({
  page,
  service,
  signIn,
}) => {
  const { user } = await signIn();
  const chat = await page.request.post('/api/message/context', { data: { title: 'Pets', chatModel: 'o3-pro' } });
  const { id: chatId } = await chat.json();
  // Sends a photo question straight to the service, without the page. The first call makes a
  // similar but different question, with one photo. The second call plays the stored question with
  // both photos, which reaches the service late.
  const ask = async (...images: string[]) => {
    const multipart = new FormData();
    for (const [name, value] of Object.entries({ mode: 'no_text', chatContextId: chatId, caption: 'Who is this?' }))
      multipart.set(name, String(value));
    // Uses append because set would replace the earlier image, and of two photos only the last
    // would be sent.
    for (const name of images) multipart.append('images', new File([PHOTO.buffer], name, { type: 'image/png' }));
    await page.request.post('/api/file/recognize', { multipart });
  };
  // On another device, the user has asked the refused question again, but without its document.
  await service.answer({ text: 'Which text?', times: 1 });
  await page.request.post('/api/message/streaming', { data: { text: 'Sum it up', chatId } });
  // The chat has a question with the same text as the unsent one, which is still a question of its own.
  await page.request.post('/api/message/streaming', { data: { text: 'In one sentence', chatId } });
  await ask('cat.png');
  // Must be read after all three questions have been asked, because the stored question below
  // refers to the newest message.
  const messages = await (await page.request.get(`/api/message/chat/${chatId}`)).json();
  // Three questions in three states: the refused and the preparing one must return to the
  // composer, while the sent one must stay in the chat and wait for its answer. Its "after" is the
  // id of the newest message, so the earlier question with the same caption but only the cat comes
  // before it and must not be taken for it.
  const draft = `{
    "savedAt": ${Date.now()},
    "draft": {
      "underWay": [
        {
          "after": 0,
          "id": "5d1feb3d-0be3-4d22-91c2-6bc65fcf533d",
          "state": "refused",
          "text": "Sum it up",
          "attached": {
            "pictures": [],
            "aside": [],
            "document": { "name": "report", "format": "TXT", "fileId": "${REPORT}", "textId": "${REPORT}" }
          },
          "sentAt": ${Date.now() - 7 * MINUTE_MS},
          "kind": "slow"
        },
        {
          "after": 0,
          "id": "0b1f1bd0-54c5-4d5b-8a39-55b0b4b0a9f1",
          "state": "preparing",
          "text": "In one sentence",
          "sentAt": ${Date.now() - 7 * MINUTE_MS},
          "kind": "slow"
        },
        {
          "after": ${messages.at(-1).id},
          "id": "6bb433a6-8575-458d-b79d-f5eb027ba7be",
          "state": "sent",
          "text": "Who is this?",
          "attached": { "pictures": ["${CAT}", "${DOG}"], "aside": [], "document": null },
          "sentAt": ${Date.now() - 6 * MINUTE_MS},
          "kind": "slow"
        }
      ]
    }
  }`;
  const files = {
    [CAT]: photo('cat.png'),
    [DOG]: photo('dog.png'),
    [REPORT]: { name: 'report.txt', type: 'text/plain', text: 'A long report' },
  };
  await storeEntries(page, { local: { [`chatInputDraft ${TAB} ${chatId}`]: draft }, files }, user.id);
  await page.goto(`/chat?chat_id=${chatId}`);
  const conversation = page.getByRole('region', { name: 'Chat' });
  // One of the two comes from the service, with one photo, and the other from the stored entry.
  await expect(conversation.getByText('Who is this?')).toHaveCount(2);
  // A browser tab with the earlier release may continue this question later. It reads what this page stores.
  await expect.poll(() => page.evaluate(() => Object.values(localStorage).join())).toContain('"state":"sent"');
  await waitForNextRequest(service, `/api/message/chat/${chatId}`);
  await ask('cat.png', 'dog.png');
  await expect(conversation).toContainText('The photo: a PNG picture, 1 KB; a PNG picture, 1 KB.');
  // Still two: the question from the service has taken the place of the stored one and isn't shown
  // beside it.
  await expect(conversation.getByText('Who is this?')).toHaveCount(2);
  await expect(page.getByTestId('chat_input')).toHaveValue('Sum it up\nIn one sentence');
  await expect(page.getByText('TXT', { exact: true })).toBeVisible();
  // Both requests come from ask(), so the page itself hasn't sent the stored question again.
  expect(await countPosts(service, '/api/file/recognize')).toBe(2);
  // Listens before the click, so that the request can't be missed. The pattern ends with the path,
  // so it doesn't match /api/message/streaming.
  const request = page.waitForRequest('**/api/message');
  await page.getByTestId('input_submit').click();
  // The two questions share one message, followed by the text of the document, which was stored
  // only as a file. The id of the document is sent along.
  expect((await request).postDataJSON()).toMatchObject({
    text: 'Sum it up\nIn one sentence A long report',
    fileId: REPORT,
  });
});

test('a paid picture is found in the gallery, and an unsent order is sent once, with its photo', async ({
  page,
  service,
  signIn,
}) => {
  const { user } = await signIn();
  // Orders a picture straight from the service, without the page, and returns its id.
  const order = async (text: string) => {
    const data = { text, generationType: 'FLUX', version: 'schnell', isImprovedPrompt: false };
    const [picture] = await (await page.request.post('/api/image/generate', { data })).json();
    return picture.id;
  };
  // This older picture has the same prompt as the stored order but is the newest one that the
  // order knew of, so it must not be taken for the result. The balloon is newer but has another
  // prompt. The page must therefore keep searching until the order further below.
  const newestId = await order('A lost kite');
  await order('A red balloon');
  // Two pictures of one order: the first has no "end" and must still be found, while the second is
  // already "made" and needs no more searching.
  const sent = `{
    "orderedAt": ${Date.now() - 1000},
    "id": "9764751e-2edc-41bf-a648-7c7ac17adb73",
    "orders": [
      {
        "prompt": "A lost kite",
        "maker": "Flux Schnell",
        "aspectRatio": "16:9",
        "task": { "kind": "create", "model": "FLUX-schnell", "isImprovedPrompt": false },
        "title": "Flux Schnell",
        "progressConfig": { "time": 12000, "step": 5 },
        "id": "a20db9c4-61a7-453c-b27d-2be47ca96fe3",
        "trace": {
          "mediaType": "image",
          "newestId": ${newestId},
          "orderedAt": ${Date.now()},
          "serviceAheadMs": -803,
          "workMs": 12000,
          "photoCount": 0,
          "prompt": "A lost kite"
        }
      },
      {
        "prompt": "A lost kite",
        "maker": "Flux Schnell",
        "aspectRatio": "16:9",
        "task": { "kind": "create", "model": "FLUX-schnell", "isImprovedPrompt": false },
        "title": "Flux Schnell",
        "progressConfig": { "time": 12000, "step": 5 },
        "id": "cb2b2971-e38b-4612-90fc-5ef7017f03ff",
        "trace": {
          "mediaType": "image",
          "newestId": ${newestId},
          "orderedAt": ${Date.now()},
          "serviceAheadMs": -803,
          "workMs": 12000,
          "photoCount": 0,
          "prompt": "A lost kite"
        },
        "end": "made"
      }
    ],
    "draft": {
      "text": "A lost kite",
      "textLeft": "",
      "photoIds": [],
      "mode": null,
      "shape": "16:9",
      "models": ["FLUX-schnell"]
    },
    "isElsewhere": false,
    "userId": ${user.id},
    "windowId": "${TAB}"
  }`;
  // This order has no "trace", unlike the sent ones above, and the page must send it. Its photo is
  // known only by the id in "photoIds".
  const unsent = `{
    "orderedAt": ${Date.now()},
    "id": "cdc324dd-2b8b-478f-b163-df5e834e6fe6",
    "orders": [
      {
        "prompt": "Make it winter",
        "maker": "Google Nano Banana",
        "aspectRatio": "16:9",
        "task": { "kind": "edit", "mode": "edit_google_nano_banana" },
        "title": "Change (Google Nano Banana)",
        "progressConfig": { "time": 25000, "step": 1 },
        "id": "ddbbe605-ee4c-470a-8b0b-87e159f1a907"
      }
    ],
    "draft": {
      "text": "Make it winter",
      "textLeft": "",
      "photoIds": ["${CAT}"],
      "mode": null,
      "shape": "16:9",
      "models": ["GOOGLE-nano-banana"]
    },
    "isElsewhere": false,
    "userId": ${user.id},
    "windowId": "${TAB}"
  }`;
  const local = {
    'unfinished_picture_9764751e-2edc-41bf-a648-7c7ac17adb73': sent,
    'unfinished_picture_cdc324dd-2b8b-478f-b163-df5e834e6fe6': unsent,
  };
  await storeEntries(page, { local, files: { [CAT]: photo('cat.png') } }, user.id);
  // Must be set before the page opens, because the page sends the unsent order by itself.
  await service.rule({ path: '/api/file/recognize', status: 403, body: { message: 'Not now' } });
  await page.goto('/chat?chat_id=-2');
  // The service refuses the unsent order, so its text and its photo return to the composer.
  await expect(page.getByTestId('studio_prompt')).toHaveValue('Make it winter');
  await expect(page.getByRole('button', { name: 'cat.png' }).first()).toBeVisible();
  await waitForNextRequest(service, '/api/gallery');
  // Only this picture fits the stored order: the prompt is the same and the id is newer than
  // newestId.
  await order('A lost kite');
  const pictures = page.getByTestId('media_grid');
  // Counts the older kite and the one that was just found. With no progress bar left, the stored
  // order is finished.
  await expect(pictures.getByRole('button', { name: 'A lost kite', exact: true })).toHaveCount(2);
  await expect(pictures.getByRole('progressbar')).toHaveCount(0);
  // Two orders before the page was opened and one after it, all made by the test. The page has
  // paid for none again.
  expect(await countPosts(service, '/api/image/generate')).toBe(3);
  expect(await countPosts(service, '/api/file/recognize')).toBe(1);
});

test('two paid films are found, one by its id and one in the gallery, and a refused one can be ordered again', async ({
  page,
  service,
  signIn,
}) => {
  const { user } = await signIn();
  // Makes a film straight at the service. Both calls use the same prompt and model, so only the
  // ids tell the two films apart.
  const order = async () => {
    const data = { promt: 'A train in the snow', modelVersion: 'seedance-v1/lite', duration: '5' };
    const { id } = await (await page.request.post('/api/video', { data })).json();
    // The service finishes a film after some requests for its status.
    for (let count = 0; count < 2; count += 1) await page.request.get(`/api/video/${id}`);
    return id;
  };
  const filmId = await order();
  await order();
  // Has the id of its film, so the page can ask for exactly this one. The newestId of 0 would
  // otherwise fit both films.
  const accepted = `{
    "orderedAt": ${Date.now() - MINUTE_MS},
    "prompt": "A train in the snow",
    "photos": [],
    "chosenModel": null,
    "duration": "5",
    "model": "seedance-v1/lite",
    "id": "f59744bf-84bd-449b-bb6d-f9cc9fefbd5b",
    "newestId": 0,
    "filmId": ${filmId},
    "isElsewhere": false,
    "userId": ${user.id},
    "windowId": "${TAB}"
  }`;
  // Has no filmId, because the response never came. Its newestId is the first film, so only the
  // second one, which was ordered later, can be its result.
  const unanswered = `{
    "orderedAt": ${Date.now()},
    "prompt": "A train in the snow",
    "photos": [],
    "chosenModel": null,
    "duration": "5",
    "model": "seedance-v1/lite",
    "id": "2a89d255-3875-4516-a4ab-8edcb0aa800e",
    "isElsewhere": false,
    "newestId": ${filmId},
    "userId": ${user.id},
    "windowId": "${TAB}"
  }`;
  // Already holds the refusal, so the page must show the message without asking the service. It is
  // also the only entry with an aspect ratio, which the repeated order must keep.
  const refused = `{
    "orderedAt": ${Date.now()},
    "prompt": "A kite in the wind",
    "photos": [],
    "chosenModel": null,
    "duration": "5",
    "aspectRatio": "9:16",
    "model": "seedance-v1/lite",
    "id": "c9c2a4b5-6a0f-4c64-a8d5-5e2f7c1f7a10",
    "isElsewhere": false,
    "newestId": ${filmId},
    "failure": { "statusCode": 403, "payload": { "message": "Not now" }, "isAnswered": true },
    "isWaiting": true,
    "userId": ${user.id},
    "windowId": "${TAB}"
  }`;
  const local = {
    'unfinished_film_c9c2a4b5-6a0f-4c64-a8d5-5e2f7c1f7a10': refused,
    'unfinished_film_f59744bf-84bd-449b-bb6d-f9cc9fefbd5b': accepted,
    'unfinished_film_2a89d255-3875-4516-a4ab-8edcb0aa800e': unanswered,
    [`claimed_media_video-${filmId}`]: String(Date.now()),
  };
  await storeEntries(page, { local }, user.id);
  await page.goto('/chat?chat_id=-5');
  await expect(page.locator('[data-author=assistant] video')).toHaveCount(2);
  // Both orders come from the test itself. The page has found the films without ordering them
  // again.
  expect(await countPosts(service, '/api/video')).toBe(2);
  const failure = page.locator('[data-author=assistant]').filter({ hasText: 'Not now' });
  await failure.getByRole('button', { name: 'Repeat' }).click();
  await expect.poll(() => countPosts(service, '/api/video')).toBe(3);
  const orders = (await service.requests('/api/video')).filter(({ method }) => method === 'POST');
  // The last order must carry the stored prompt and shape, since nobody has typed them on this
  // page.
  expect(orders.at(-1)?.body).toMatchObject({ promt: 'A kite in the wind', aspectRatio: '9:16' });
});

test('a payment whose response was lost is found in the account', async ({ page, service, signIn }) => {
  // The account already has the premium plan, while the stored "buyer" describes the account
  // before the payment, with the standard plan. This difference is what shows that the payment
  // went through.
  const { user } = await signIn({ subscription: { type: 'premium' } });
  const payment = `{
    "id": "9059c8b4-4967-40bf-a1ee-e9766215f973",
    "goods": { "kind": "plan", "plan": "premium" },
    "text": "Premium · 5 346 ₽",
    "dialog": "subscription",
    "payload": "card_4242",
    "state": "lost",
    "buyer": {
      "subscription": { "type": "standard", "subscriptionPeriodType": "short", "daysActive": 30 },
      "extraRequestsCount": 0
    }
  }`;
  await storeEntries(page, { local: { unfinished_payment: payment } }, user.id);
  // Doesn't wait until the page is loaded, because the message is shown for only three seconds.
  await page.goto('/chat', { waitUntil: 'commit' });
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  // The message must come from the state of the account, not from a second attempt to complete the
  // payment.
  expect(await countPosts(service, '/api/payment/subscription/complete')).toBe(0);
});

test('goods of an unverified payment are not sold again', async ({ page, service, signIn }) => {
  // The account has 2500 extra requests, but the entry remembers 0 from before the payment. So the
  // goods have arrived, and a click on the payment method must report "Paid" instead of starting a
  // new payment.
  const { user } = await signIn({ extraRequestsCount: 2500 });
  const payment = `{ "buyer": { "extraRequestsCount": 0 }, "since": ${Date.now()} }`;
  await storeEntries(page, { local: { unfinished_payment_requests_990: payment } }, user.id);
  await page.goto('/profile?tab=requests');
  await page.getByRole('button', { name: 'Purchase requests' }).click();
  await page.getByTestId('payment_method_new_card').click();
  await expect(page.getByText('Paid', { exact: true }).first()).toBeVisible();
  expect(await countPosts(service, '/api/payment/extra-requests/init')).toBe(0);
});

test('a sign-up continues at its step, with the e-mail address and the consent', async ({ page, service }) => {
  const signUp = '{ "step": "password", "email": "ann@tavrin.example", "isAdvertisingAccepted": false }';
  // Passes no user id, since a visitor who is signing up has none yet. The entry is in the session
  // storage, which belongs to one browser tab.
  await storeEntries(page, { session: { sign_up: signUp } });
  await page.goto('/auth/sign-up');
  // The password field must be there at once: the test never types an address or ticks a box, so
  // both must come from the entry.
  await page.getByTestId('sign_up_form_password').fill('a long password');
  await page.getByTestId('sign_up_form_submit').click();
  await page.getByTestId('sign_up_form_confirmation_code').fill('123456');
  await page.getByTestId('sign_up_form_submit_code').click();
  await expect(page).toHaveURL(/\/chat$/);
  const account = { email: 'ann@tavrin.example', isAdvertisingAccepted: false };
  // For a list, toMatchObject demands the same length and order, so there must be exactly two
  // requests. Within each body, it ignores fields that aren't named here.
  expect(await service.requests('/api/register')).toMatchObject([
    { body: account },
    { body: { email: account.email } },
  ]);
});
