// Opens the microphone. Functions in this folder that open a device or a connection take an `AbortSignal`, and close
// the device or connection when the signal is aborted.

/** Calls `release` when the signal is aborted, or at once if it is aborted already. */
export function onAbort(signal: AbortSignal, release: () => void): void {
  if (signal.aborted) release();
  else signal.addEventListener('abort', release, { once: true });
}

/**
 * Keeps the screen on until the signal is aborted, because a phone that locks itself ends recordings, calls and uploads.
 * When the page is hidden, browsers release the lock, so it is requested again afterwards.
 */
export function keepScreenOn(signal: AbortSignal): void {
  const request = () => {
    if (document.hidden) return;
    // Some browsers have no wake lock. Others refuse it, for example to save the battery.
    navigator.wakeLock?.request('screen').then(
      (lock) => onAbort(signal, () => void lock.release()),
      () => {},
    );
  };
  request();
  document.addEventListener('visibilitychange', request, { signal });
}

/**
 * Opens the microphone, and keeps the screen on meanwhile. Rejects if the user refuses, or if the signal was aborted
 * while the browser asked the user. Calls `onGone` if the microphone disappears, for example when the user unplugs a
 * headset, because otherwise the page would go on recording nothing.
 */
export async function openMicrophone(signal: AbortSignal, onGone: () => void): Promise<MediaStream> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  for (const track of stream.getTracks()) {
    track.addEventListener('ended', onGone);
    onAbort(signal, () => track.stop());
  }
  signal.throwIfAborted();
  keepScreenOn(signal);
  return stream;
}
