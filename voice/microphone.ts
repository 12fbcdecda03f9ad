// Whoever opens the microphone or anything else for a while names the signal that ends it, so nothing stays open.

/** Runs once the signal is given, at once when it has been given already. */
export function onAbort(signal: AbortSignal, release: () => void): void {
  if (signal.aborted) release();
  else signal.addEventListener('abort', release, { once: true });
}

/** Rejects when the user refuses, and when the signal came while the browser was asking. */
export async function openMicrophone(signal: AbortSignal): Promise<MediaStream> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  onAbort(signal, () => {
    for (const track of stream.getTracks()) track.stop();
  });
  signal.throwIfAborted();
  return stream;
}
