// Reads messages aloud, only one at a time on the whole page.
import { create } from 'zustand';
import { toastFailure } from '~/foundation/ui/toasts/toasts';

interface ReadAloud {
  /** The client's id of the message whose sound is loading. */
  loadingMessageId?: string;
  /** The client's id of the message that is being read aloud. */
  speakingMessageId?: string;
}

/** Tells which message is being read aloud, and which one's sound is loading. */
export const readAloudStore = create<ReadAloud>(() => ({}));

let reading = new AbortController();

/** Stops the message that is being read aloud, or whose sound is loading. */
export function stopReading(): void {
  reading.abort();
  readAloudStore.setState({}, true);
}

const isBeingReadAloud = (messageId: string): boolean => Object.values(readAloudStore.getState()).includes(messageId);

/**
 * Stops reading aloud, but only if this message is being read or its sound is loading. Called when a chat closes,
 * because a message from another chat must not stop.
 */
export function stopReadingOf(messageId: string | undefined): void {
  if (messageId && isBeingReadAloud(messageId)) stopReading();
}

/** Tells whether a message is being read aloud. */
export const isSpeaking = (): boolean => readAloudStore.getState().speakingMessageId !== undefined;

/**
 * Starts or stops reading a message. While a sound plays, any press only stops it, even a press on another message.
 * While a sound is loading, a press on another message reads that message instead, and a press on the same message does
 * nothing.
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

/**
 * Returns a player that can play a sound later. Must be called during the click, because Safari only allows sound
 * within seconds after a click, unless the player was loaded during a click.
 */
function preparePlayer(): HTMLAudioElement {
  player ??= new Audio();
  player.load();
  return player;
}

/** Resolves when the sound begins. Rejects if the browser doesn't allow it. */
function play(audio: HTMLAudioElement, sound: Blob | string, signal: AbortSignal): Promise<void> {
  const address = typeof sound === 'string' ? sound : URL.createObjectURL(sound);
  audio.src = address;
  audio.addEventListener('ended', stopReading);
  signal.addEventListener('abort', () => {
    audio.removeEventListener('ended', stopReading);
    audio.pause();
    audio.removeAttribute('src');
    if (sound instanceof Blob) URL.revokeObjectURL(address);
  });
  return audio.play();
}
