/*
 * Checks the dictation store from the start of a recording to its transcription, with the recorder
 * and the voice service mocked and the timers faked. `startRecording` hands the mocked recorder a
 * signal and a callback, which `beforeEach` captures, so a test can see when the microphone is
 * released and can make it disappear. The store and the open dictation live in module state that
 * all these tests share, so `afterEach` closes the dictation.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { closeDictation, dictationStore, startRecording, transcribeRecording } from './dictation';
import { isSpeaking, toggleReading } from './readAloud';
import { startRecorder } from './recorder';
import { transcribeVoice } from './voiceApi';

// Replaces only `keepScreenOn`. The real `onAbort` must stay, because `startRecording` relies on
// it to clear its clock and to pass an abort on to the recorder.
vi.mock('./microphone', async (load) => ({ ...(await load<object>()), keepScreenOn() {} }));
vi.mock('./recorder');
vi.mock('./voiceApi');

let microphone: AbortSignal;
let unplug: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  toastStore.setState({ shown: [] });
  vi.mocked(startRecorder).mockImplementation(async (signal, onGone) => {
    microphone = signal;
    unplug = onGone;
    return { toFile: () => new Blob(['RIFF'], { type: 'audio/wav' }) };
  });
});

// Closing comes first, so that the clock of a recording that is still running is cleared while the
// fake timers that created it are installed.
afterEach(() => {
  closeDictation();
  vi.useRealTimers();
});

/**
 * Has just the members that `readAloud` uses on a player. `play` resolves at once, so
 * `toggleReading` gets as far as marking the message as speaking.
 */
class SilentPlayer extends EventTarget {
  load() {}
  async play() {}
  pause() {}
  removeAttribute() {}
}

const toasts = () => toastStore.getState().shown.map(({ title }) => title);

test('a recording stops by itself after 20 minutes, and is kept', async () => {
  await startRecording();
  // After 1,200 ticks the count has gone from 0 to 1200, but the limit is checked before counting,
  // so only tick 1,201 stops the recording.
  await vi.advanceTimersByTimeAsync(20 * 60_000);
  expect([dictationStore.getState().seconds, microphone.aborted]).toEqual([1200, false]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(microphone.aborted).toBe(true);
  expect(dictationStore.getState()).toMatchObject({
    isRecording: false,
    recording: { file: { name: 'audioFile.wav' } },
  });
  expect(toasts()).toEqual(['audio_recorded']);
});

test('reading aloud stops before the recording begins', async () => {
  vi.stubGlobal('Audio', SilentPlayer);
  await toggleReading('a', async () => 'a.wav');
  expect(isSpeaking()).toBe(true);
  const heard: boolean[] = [];
  vi.mocked(startRecorder).mockImplementationOnce(async () => {
    // Samples the state at the moment the recorder opens. A check after `startRecording` would
    // also pass if the reading stopped too late.
    heard.push(isSpeaking());
    return { toFile: () => new Blob() };
  });
  await startRecording();
  expect(heard).toEqual([false]);
});

test('the recording is kept when the microphone disappears', async () => {
  await startRecording();
  unplug();
  expect(microphone.aborted).toBe(true);
  expect(dictationStore.getState()).toMatchObject({ isRecording: false, recording: expect.anything() });
});

test('a response that arrives after the dialog has closed is ignored', async () => {
  let answer = (_text: string) => {};
  vi.mocked(transcribeVoice).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  await startRecording();
  // Not awaited, because the answer is still pending. The call runs synchronously up to that
  // request, so the recording has already been stopped on the next line.
  const sending = transcribeRecording();
  expect(microphone.aborted).toBe(true);
  closeDictation();
  answer('Too late');
  expect(await sending).toBeUndefined();
  expect(dictationStore.getState()).toMatchObject({ recording: null, isSending: false });
});

test('a recording without speech produces no text, and can be sent again', async () => {
  // An empty text counts as no speech: it leads to an error toast instead of a result, and the
  // file stays in the store.
  vi.mocked(transcribeVoice).mockResolvedValue('');
  await startRecording();
  expect(await transcribeRecording()).toBeUndefined();
  expect(dictationStore.getState()).toMatchObject({ isSending: false, recording: expect.anything() });
});

// The first case is recognised by its error name, the second by "SecurityError" in the error's
// string form, and the third matches neither, so its whole string form is appended.
test.each([
  [new DOMException('Permission denied', 'NotAllowedError'), 'access_microphone'],
  [new DOMException('Blocked', 'SecurityError'), 'recording_error: security_policy'],
  [new DOMException('No such device', 'NotFoundError'), 'recording_error: NotFoundError: No such device'],
])('%s is shown as %j', async (failure, text) => {
  vi.mocked(startRecorder).mockRejectedValue(failure);
  await startRecording();
  expect(toasts()).toEqual([text]);
  expect(dictationStore.getState().isRecording).toBe(false);
});
