// Records a spoken message, which the service turns into text. The user can listen to the recording first.
import { create } from 'zustand';
import { errorMessageOf } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { keepScreenOn, onAbort } from './microphone';
import { stopReading } from './readAloud';
import { startRecorder } from './recorder';
import { transcribeVoice } from './voiceApi';

/** Limits the length of a recording. After this time, the recording stops by itself. */
const LONGEST_SECONDS = 20 * 60;

interface Dictation {
  isRecording: boolean;
  seconds: number;
  /** The last finished recording, and the address at which it can be played. */
  recording: { file: File; url: string } | null;
  isSending: boolean;
}

const IDLE: Dictation = { isRecording: false, seconds: 0, recording: null, isSending: false };

/** The state of the dictation: whether it is recording or sending, and the finished recording. */
export const dictationStore = create<Dictation>(() => IDLE);

const { getState, setState } = dictationStore;

/** Aborts the open dictation, with its recording and its requests. */
let open = new AbortController();
let finish: () => void = () => {};

/** Ends the dictation and deletes the recording. A response that arrives later is ignored. */
export function closeDictation(): void {
  open.abort();
  finish = () => {};
  const { recording } = getState();
  if (recording) URL.revokeObjectURL(recording.url);
  setState(IDLE);
}

/** Starts to record a spoken message. Deletes an earlier recording. */
export async function startRecording(): Promise<void> {
  closeDictation();
  stopReading();
  open = new AbortController();
  const dictation = open.signal;
  const recording = new AbortController();
  onAbort(dictation, () => recording.abort());
  try {
    const recorder = await startRecorder(recording.signal, stopRecording);
    setState({ isRecording: true });
    const clock = setInterval(countSecond, 1000);
    onAbort(recording.signal, () => clearInterval(clock));
    finish = () => {
      recording.abort();
      setRecording(recorder.toFile());
    };
  } catch (failure) {
    recording.abort();
    if (!dictation.aborted) toasts.errorToast(recordingErrorText(failure), 'top-right');
  }
}

function countSecond(): void {
  const { seconds } = getState();
  if (seconds >= LONGEST_SECONDS) stopRecording();
  else setState({ seconds: seconds + 1 });
}

/** Ends the recording and keeps it, so that the user can listen to it or send it. */
export function stopRecording(): void {
  if (getState().isRecording) finish();
}

function setRecording(sound: Blob): void {
  const file = new File([sound], 'audioFile.wav', { type: sound.type });
  setState({ ...IDLE, recording: { file, url: URL.createObjectURL(file) } });
  toasts.successToast(translate('common:audio_recorded'));
}

/**
 * Sends the recording to the service, and resolves with the spoken text. If that fails, resolves with undefined and
 * keeps the recording, so that the user can send it again.
 */
export async function transcribeRecording(): Promise<string | undefined> {
  stopRecording();
  const { recording, isSending } = getState();
  if (isSending) return;
  if (!recording) {
    toasts.errorToast(translate('common:no_audio'), 'top-right');
    return;
  }
  const { signal } = open;
  const sending = new AbortController();
  keepScreenOn(sending.signal);
  setState({ isSending: true });
  try {
    const text = await transcribeVoice(recording.file, signal);
    if (signal.aborted) return;
    if (text) return text;
    toasts.errorToast(translate('common:no_audio'), 'top-right');
  } catch (failure) {
    if (signal.aborted) return;
    const reason = errorMessageOf(failure);
    toasts.errorToast([translate('common:error_download_audio'), reason].filter(Boolean).join('. '), 'top-right');
  } finally {
    sending.abort();
  }
  setState({ isSending: false });
}

const REFUSALS = ['NotAllowedError', 'PermissionDeniedError'];

/** Returns the error message for a recording that couldn't start. */
function recordingErrorText(failure: unknown): string {
  const text = String(failure);
  const { name = '', message = '' } = failure instanceof Error ? failure : {};
  if (text.includes('SecurityError')) {
    return `${translate('common:recording_error')}: ${translate('extension:security_policy')}`;
  }
  if (REFUSALS.includes(name) || message === 'Permission denied') return translate('common:access_microphone');
  return `${translate('common:recording_error')}: ${text}`;
}
