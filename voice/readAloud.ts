// Reads messages aloud, one at a time for the whole page.
import { create } from 'zustand';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { onAbort } from './microphone';

interface ReadAloud {
  /** The client's ids of the message whose sound is on its way, and of the one that is heard. */
  loadingMessageId?: string;
  speakingMessageId?: string;
}

export const readAloudStore = create<ReadAloud>(() => ({}));

let reading = new AbortController();

export function stopReading(): void {
  reading.abort();
  readAloudStore.setState({}, true);
}

const isBeingReadAloud = (messageId: string): boolean => Object.values(readAloudStore.getState()).includes(messageId);

/** For a window that closes: nothing goes on speaking behind it. What another one reads isn't its own. */
export function stopReadingOf(messageId: string | undefined): void {
  if (messageId && isBeingReadAloud(messageId)) stopReading();
}

export const isSpeaking = (): boolean => readAloudStore.getState().speakingMessageId !== undefined;

/**
 * A press while something is heard only stops it, whichever message was meant. While a sound is on its way, a press on
 * another message means that one.
 */
export async function toggleReading(messageId: string, fetchSound: () => Promise<Blob | string>): Promise<void> {
  const { loadingMessageId, speakingMessageId } = readAloudStore.getState();
  if (loadingMessageId === messageId) return;
  if (loadingMessageId || speakingMessageId) stopReading();
  if (speakingMessageId) return;

  reading = new AbortController();
  const { signal } = reading;
  const audio = preparePlayer();
  readAloudStore.setState({ loadingMessageId: messageId });
  try {
    const sound = await fetchSound();
    if (signal.aborted) return;
    await play(audio, sound, signal);
    if (!signal.aborted) readAloudStore.setState({ speakingMessageId: messageId }, true);
  } catch (failure) {
    if (signal.aborted) return;
    stopReading();
    toastFailure(failure);
  }
}

let player: HTMLAudioElement | undefined;

/** In the press: Safari forgets that within seconds, but lets a player sound that was loaded in one, whatever it plays. */
function preparePlayer(): HTMLAudioElement {
  player ??= new Audio();
  player.load();
  return player;
}

/** Resolves when the sound begins, and rejects when the browser doesn't let it. */
function play(audio: HTMLAudioElement, sound: Blob | string, signal: AbortSignal): Promise<void> {
  const address = typeof sound === 'string' ? sound : URL.createObjectURL(sound);
  audio.src = address;
  audio.addEventListener('ended', stopReading);
  onAbort(signal, () => {
    audio.removeEventListener('ended', stopReading);
    audio.pause();
    audio.removeAttribute('src');
    if (sound instanceof Blob) URL.revokeObjectURL(address);
  });
  return audio.play();
}
