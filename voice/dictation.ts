// A spoken message: recorded, listened to again if one likes, and turned into text by the service.
import { create } from 'zustand';
import { errorMessageOf } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { onAbort } from './microphone';
import { stopReading } from './readAloud';
import { startRecorder } from './recorder';
import { transcribeVoice } from './voiceApi';

const LONGEST_SECONDS = 20 * 60;

interface Dictation {
  isRecording: boolean;
  seconds: number;
  /** The last finished recording, and the address at which it can be played. */
  recording: { file: File; url: string } | null;
  isSending: boolean;
}

const IDLE: Dictation = { isRecording: false, seconds: 0, recording: null, isSending: false };

export const dictationStore = create<Dictation>(() => IDLE);

const { getState, setState } = dictationStore;

/** Ends the dictation that is open, with everything that it holds and waits for. */
let open = new AbortController();
let finish: () => void = () => {};

/** Forgets the recording. What is still on its way is dropped when it arrives. */
export function closeDictation(): void {
  open.abort();
  finish = () => {};
  const { recording } = getState();
  if (recording) URL.revokeObjectURL(recording.url);
  setState(IDLE);
}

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

export function stopRecording(): void {
  if (getState().isRecording) finish();
}

function setRecording(sound: Blob): void {
  const file = new File([sound], 'audioFile.wav', { type: sound.type });
  setState({ ...IDLE, recording: { file, url: URL.createObjectURL(file) } });
  toasts.successToast(translate('common:audio_recorded'));
}

/** Resolves with what was said, or with nothing: then the recording stays, to be sent again. */
export async function transcribeRecording(): Promise<string | undefined> {
  stopRecording();
  const { recording, isSending } = getState();
  if (isSending) return;
  if (!recording) {
    toasts.errorToast(translate('common:no_audio'), 'top-right');
    return;
  }
  const { signal } = open;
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
  }
  setState({ isSending: false });
}

const REFUSALS = ['NotAllowedError', 'PermissionDeniedError'];

/** Why nothing is being recorded, and what the user can do. */
function recordingErrorText(failure: unknown): string {
  const text = String(failure);
  const { name = '', message = '' } = failure instanceof Error ? failure : {};
  if (text.includes('SecurityError')) {
    return `${translate('common:recording_error')}: ${translate('extension:security_policy')}`;
  }
  if (REFUSALS.includes(name) || message === 'Permission denied') return translate('common:access_microphone');
  return `${translate('common:recording_error')}: ${text}`;
}
