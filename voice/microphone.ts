// Whoever opens the microphone or anything else for a while names the signal that ends it, so nothing stays open.

/** Runs once the signal is given, at once when it has been given already. */
export function onAbort(signal: AbortSignal, release: () => void): void {
  if (signal.aborted) release();
  else signal.addEventListener('abort', release, { once: true });
}

/**
 * Rejects when the user refuses, and when the signal came while the browser was asking. Calls back when the microphone
 * goes away by itself, as a headset does: the page would go on listening to nobody.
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
