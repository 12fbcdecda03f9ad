// Opens the microphone. Functions in this folder that open a device or a connection take an `AbortSignal`, and close
// the device or connection when the signal is aborted.

/** Calls `release` when the signal is aborted, or at once if it is aborted already. */
export function onAbort(signal: AbortSignal, release: () => void): void {
  if (signal.aborted) release();
  else signal.addEventListener('abort', release, { once: true });
}

/**
 * Opens the microphone. Rejects if the user refuses, or if the signal was aborted while the browser asked the user.
 * Calls `onGone` if the microphone disappears, for example when the user unplugs a headset, because otherwise the page
 * would go on recording nothing.
 */
export async function openMicrophone(signal: AbortSignal, onGone: () => void): Promise<MediaStream> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  for (const track of stream.getTracks()) {
    track.addEventListener('ended', onGone);
    onAbort(signal, () => track.stop());
  }
  signal.throwIfAborted();
  return stream;
}
