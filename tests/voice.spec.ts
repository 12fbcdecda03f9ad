/*
 * Drives the chat page in a browser with a simulated microphone, and follows speech from the click
 * on a button to the text or the request that results. Where a test counts microphones,
 * `watchMicrophones` has to run before the page is opened, because it replaces a browser function
 * by means of an init script. That script collects the opened tracks on `window`, and
 * `openMicrophones` reads their state from there. The failures and delays of the service are also
 * prepared before the step that meets them.
 */
import type { Page } from '@playwright/test';
import { findBrowser } from './browser';
import { expect, expectAnswer, holdRequest, reloadAndStay, test } from './fixtures';

// Simulates a microphone that beeps, and allows its use without asking.
test.use({
  launchOptions: {
    executablePath: findBrowser(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
});

declare global {
  interface Window {
    /**
     * Tracks stay in the list after they are stopped, in the order of their opening. So `[false,
     * true]` means that the first one has ended and the second one is live.
     */
    microphones: MediaStreamTrack[];
    /** After `watchMicrophones(page, 'awaited')`, the page gets no microphone until the test calls this function. */
    allow?: () => void;
    /** Suspends the page's sound as a phone call does on an iPhone. */
    interrupt?: () => void;
  }
}

/**
 * Remembers every microphone that the page opens. `answer` is the user's answer to the browser's request for
 * permission.
 */
async function watchMicrophones(page: Page, answer: 'allowed' | 'refused' | 'awaited' = 'allowed') {
  // The function runs inside the browser on every page load, before the page's own scripts, and
  // can't see this file's variables. That is why `answer` is passed as an argument.
  await page.addInitScript((answer) => {
    window.microphones = [];
    const devices = navigator.mediaDevices;
    // Keeps the real function before it is replaced, or the replacement would call itself. It has
    // to be bound, because the browser refuses the call without its `MediaDevices` object.
    const open = devices.getUserMedia.bind(devices);
    devices.getUserMedia = async (constraints) => {
      if (answer === 'refused') throw new DOMException('Permission denied', 'NotAllowedError');
      // `window.allow` exists only once the page has asked for a microphone, so tests can also
      // wait for it as a sign of the request.
      if (answer === 'awaited') await new Promise<void>((resolve) => (window.allow = resolve));
      const stream = await open(constraints);
      // The tracks are noted before the page receives the stream, so a stream that the page stops
      // at once is listed too.
      window.microphones.push(...stream.getTracks());
      return stream;
    };
  }, answer);
}

/**
 * Gives one boolean for each track, because the tracks themselves can't leave the browser. A muted
 * track still counts as live; only a stopped one gives `false`.
 */
const openMicrophones = (page: Page) =>
  page.evaluate(() => window.microphones.map(({ readyState }) => readyState === 'live'));

/**
 * Locators search the page again at each use, so they can be made before the region or dialog
 * exists.
 */
const conversation = (page: Page) => page.getByRole('region', { name: 'Chat' });
const dictation = (page: Page) => page.getByRole('dialog', { name: 'Voice record' });

test('a spoken question is sent as text, and its answer can be read aloud and stopped', async ({
  page,
  service,
  signIn,
}) => {
  await watchMicrophones(page);
  await service.answer({
    text: 'Fry an egg. Boil some rice. Put the egg on the rice, and a little soy sauce on both.',
  });
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('chat_audio_record_microphone').click();
  // Waits until a second has been recorded, so that there is something to send.
  await expect(dictation(page)).toContainText('0 min : 1 sec');
  expect(await openMicrophones(page)).toEqual([true]);
  // Escape doesn't discard the recording at once. The user is asked first, because they may have pressed it by
  // accident.
  await page.keyboard.press('Escape');
  // Without `exact`, the name would also match other buttons that have "no" somewhere in their
  // name.
  await page.getByRole('button', { name: 'No', exact: true }).click();
  expect(await openMicrophones(page)).toEqual([true]);
  await dictation(page).getByRole('button', { name: 'Send' }).click();

  await expect(conversation(page)).toContainText('What can I cook for dinner in half an hour?');
  await expect(dictation(page)).toBeHidden();
  // This reads the state once, without retrying, so it has to follow the check that the dialog is
  // gone.
  expect(await openMicrophones(page)).toEqual([false]);

  // These words end the prepared answer, so the test goes on only when the whole text is there.
  await expectAnswer(page, 'soy sauce on both');
  const [question, answer] = [page.getByTestId('message_speech').first(), page.getByTestId('message_speech').last()];
  await answer.click();
  await expect(answer).toHaveAttribute('aria-pressed', 'true');
  // Each message has a button that reads it aloud. While one message is being read, all these buttons only stop the
  // sound.
  await question.click();
  await expect(answer).toHaveAttribute('aria-pressed', 'false');
  // Still one request: the click on the question stopped the sound and didn't ask for speech of
  // its own.
  expect(await service.requests('/api/speech')).toHaveLength(1);
});

test('after a refused transcription, the user can send the recording again, and a reload asks first', async ({
  page,
  service,
  signIn,
}) => {
  await signIn();
  // The failure applies to one request, so that the second click on Send below can succeed.
  await service.rule({ path: '/api/file/audio', status: 500, body: { message: 'Nobody listens' }, times: 1 });
  await page.goto('/chat');
  await page.getByTestId('chat_audio_record_microphone').click();
  // The button is pressed while the recording runs. This click ends the recording without sending
  // it, and the dialog then offers it in an audio player.
  await dictation(page).getByRole('button', { name: 'Voice record', pressed: true }).click();
  // Waits for the player to appear. A recording that the browser couldn't decode would set
  // `error`.
  await expect(dictation(page).locator('audio')).toHaveJSProperty('error', null);
  const send = dictation(page).getByRole('button', { name: 'Send' });
  await send.click();
  await expect(page.getByText('Error to download audio. Nobody listens').first()).toBeVisible();
  await reloadAndStay(page);
  // Works only if the dialog and its recording are still there after the attempt to reload.
  await send.click();
  await expect(conversation(page)).toContainText('What can I cook');
});

test('what is dictated before the chats have loaded waits in the composer, and is then asked in the open chat', async ({
  page,
  signIn,
}) => {
  await signIn();
  await page.goto('/chat');
  const composer = page.getByTestId('chat_input');
  await composer.fill('Hello');
  await composer.press('Enter');
  // The address now names the chat, so the reload below opens the same one.
  await expect(page).toHaveURL(/chat_id=\d{2}/);
  await expect(page.getByTestId('input_submit')).toBeEnabled();
  // Has to be in place before the reload, because the page sends this request while it loads. It
  // then stays unanswered until `letGo` is called.
  const letGo = await holdRequest(page, '/api/message/contexts/*');
  await page.reload();
  await page.getByTestId('chat_audio_record_microphone').click();
  await expect(dictation(page)).toContainText('0 min : 1 sec');
  await dictation(page).getByRole('button', { name: 'Send' }).click();
  await expect(composer).toHaveValue(/What can I cook/);
  letGo();
  await expect(conversation(page)).toContainText('What can I cook');
  // The earlier message beside the dictated one shows that the question went to the open chat and
  // not to a new one.
  await expect(conversation(page)).toContainText('Hello');
  await expect(composer).toHaveValue('');
});

test('if a phone call interrupts the recording, the recorded part is kept, and the user is told', async ({
  page,
  signIn,
}) => {
  await page.addInitScript(() => {
    const { resume } = AudioContext.prototype;
    // A `function` and not an arrow, because `this` has to be the audio context that the page
    // resumes. `interrupt` then suspends the context that was resumed last.
    AudioContext.prototype.resume = function () {
      window.interrupt = () => this.suspend();
      return resume.call(this);
    };
  });
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('chat_audio_record_microphone').click();
  await expect(dictation(page)).toContainText('0 min : 1 sec');
  await page.evaluate(() => window.interrupt?.());
  // The text may appear in more than one place, which `toBeVisible` on a single locator would
  // reject.
  await expect(page.getByText('Audio recorded')).not.toHaveCount(0);
  await expect(dictation(page).locator('audio')).toHaveJSProperty('error', null);
  await dictation(page).getByRole('button', { name: 'Send' }).click();
  await expect(conversation(page)).toContainText('What can I cook');
});

test('if the user refuses the microphone, the page says what to do, and the user can still type', async ({
  page,
  signIn,
}) => {
  await watchMicrophones(page, 'refused');
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('chat_audio_record_microphone').click();
  await expect(page.getByText('Error, allow access to the microphone').first()).toBeVisible();
  await page.keyboard.press('Escape');
  await page.getByTestId('chat_input').fill('Then I write');
  // The key goes to the focused element, which is the text field since `fill`.
  await page.keyboard.press('Enter');
  await expect(conversation(page)).toContainText('Then I write');
});

test('no microphone stays open if the user closes the dialog while the browser asks for permission', async ({
  page,
  signIn,
}) => {
  await watchMicrophones(page, 'awaited');
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('chat_audio_record_microphone').click();
  // Escape must not come before the page has asked, or the test would miss the case that it is
  // about.
  await page.waitForFunction(() => window.allow);
  await page.keyboard.press('Escape');
  await expect(dictation(page)).toBeHidden();
  await page.evaluate(() => window.allow?.());
  // The page receives its stream only now, after the dialog has closed, and has to stop it.
  // `[false]` proves both steps; an empty list would mean that no microphone was opened.
  await expect.poll(() => openMicrophones(page)).toEqual([false]);

  await page.getByTestId('chat_realtime_button').click();
  await page.evaluate(() => {
    // Removes the function left from the dictation. Otherwise the wait below would end at once,
    // before the call has asked for its microphone.
    window.allow = undefined;
  });
  await page.getByRole('button', { name: 'Start' }).click();
  await page.waitForFunction(() => window.allow);
  // The first Escape closes the settings, and the second one closes the dialog of the call below them.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: 'Start' })).toBeHidden();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.evaluate(() => window.allow?.());
  await expect.poll(() => openMicrophones(page)).toEqual([false, false]);
});

test('the text that the user types replaces the default instructions', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('chat_realtime_button').click();
  const instructions = page.getByRole('textbox', { name: 'Instruction' });
  // `keyboard.type` writes to whatever has the focus, so the field must have it first.
  await expect(instructions).toBeFocused();
  await page.keyboard.type('Speak slowly');
  await expect(instructions).toHaveValue('Speak slowly');
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.press('Backspace');
  await expect(instructions).toHaveValue(/voice assistant/);
  // The default instructions are in the field again, and they are selected. Backspace can't delete them, but typing
  // replaces them.
  await page.keyboard.press('Backspace');
  await page.keyboard.type('Sing');
  await expect(instructions).toHaveValue('Sing');
});

test('a voice call connects, shows the remaining requests, can be restarted, and leaves no microphone open', async ({
  page,
  service,
  signIn,
}) => {
  // Triples the time limit, because the test goes through two calls.
  test.slow();
  await watchMicrophones(page);
  await signIn();
  await page.goto('/chat');
  await page.getByTestId('chat_realtime_button').click();
  await page.getByRole('button', { name: 'Translator' }).click();
  await page.getByRole('button', { name: 'Start' }).click();
  await expect(page.getByText('The assistant is ready').first()).toBeVisible();
  await expect(page.getByText(/Remaining requests: \d+/)).toBeVisible();

  const microphone = page.getByRole('button', { name: 'Voice', pressed: true });
  await microphone.click();
  // Muting only disables the track, which stays open. With no microphone at all the value would be
  // `undefined`, and the check would fail.
  expect(await page.evaluate(() => window.microphones[0]?.enabled)).toBe(false);

  const call = page.getByRole('dialog', { name: 'Voice assistant' });
  await call.getByRole('button', { name: 'Settings' }).click();
  await expect(page.getByRole('button', { name: 'Continue', exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Coral' }).click();
  await page.getByRole('button', { name: 'Start' }).click();
  await expect(page.getByRole('button', { name: 'Start' })).toBeHidden();
  // The locator asks for a pressed button, so this shows that the new call starts unmuted although
  // the first one was muted.
  await expect(microphone).toBeVisible();
  expect(await openMicrophones(page)).toEqual([false, true]);

  const sessions = (await service.requests('/api/realtime/session')).map(({ body }) => body);
  // The lists must have the same length, so there were exactly two sessions. In each one, only the
  // properties named here are compared.
  expect(sessions).toMatchObject([
    { voice: 'alloy', model: 'gpt-4o-realtime', instructions: expect.stringContaining('professional translator') },
    { voice: 'coral' },
  ]);
  const used = { inputTextTokens: 40, inputAudioTokens: 60 };
  // The usage is reported at a moment that the test doesn't control, so it asks repeatedly, and
  // accepts the report at any position in the list.
  await expect
    .poll(async () => (await service.requests('/api/realtime/complete')).map(({ body }) => body))
    .toContainEqual(expect.objectContaining({ tokens: expect.objectContaining(used) }));

  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await openMicrophones(page)).toEqual([false, false]);

  // If the user chooses a voice but closes the settings without starting a call, the voice isn't stored.
  await page.getByTestId('chat_realtime_button').click();
  await expect(page.getByRole('button', { name: 'Coral', pressed: true })).toBeVisible();
  await page.getByRole('button', { name: 'Echo' }).click();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: 'Echo' })).toBeHidden();
  // The value is stored as JSON, hence the double quotes inside the string. Coral was stored when
  // the second call started.
  expect(await page.evaluate(() => localStorage.getItem('realtime_voice'))).toBe('"coral"');
});

test('a user whose plan has no voice calls learns that, and no microphone opens', async ({ page, service, signIn }) => {
  await watchMicrophones(page);
  await signIn();
  await service.rule({ path: '/api/realtime/session', status: 403, body: { message: 'This needs a plan.' } });
  await page.goto('/chat');
  await page.getByTestId('chat_realtime_button').click();
  await page.getByRole('button', { name: 'Start' }).click();
  await expect(page.getByRole('dialog', { name: 'Voice assistant' })).toContainText('This needs a plan.');
  // Empty, and not `[false]`: the microphone wasn't even opened for a moment before the refusal
  // arrived.
  expect(await openMicrophones(page)).toEqual([]);
});
