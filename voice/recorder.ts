import captureWorklet from './captureWorklet.js?url&no-inline';
import { onAbort, openMicrophone } from './microphone';
import { createWavWriter, type WavWriter } from './wav';

/**
 * Starts a recording, which ends when the signal is aborted. Calls `onGone` if the microphone disappears or the
 * recording is interrupted. `toFile` returns what was recorded so far, at any time.
 */
export async function startRecorder(signal: AbortSignal, onGone: () => void): Promise<Pick<WavWriter, 'toFile'>> {
  const context = new AudioContext();
  onAbort(signal, () => void context.close());
  const [microphone] = await Promise.all([
    openMicrophone(signal, onGone),
    context.audioWorklet.addModule(captureWorklet),
  ]);
  signal.throwIfAborted();
  // A browser may create the audio context suspended, but lets a page with an open microphone resume the context.
  await context.resume();
  // On an iPhone, a phone call or an alarm interrupts the context. The microphone stays open, but nothing is recorded.
  context.addEventListener('statechange', () => {
    if (!signal.aborted && context.state !== 'running') onGone();
  });

  const writer = createWavWriter(context.sampleRate);
  const capture = new AudioWorkletNode(context, 'capture', { channelCount: 1, channelCountMode: 'explicit' });
  capture.port.onmessage = ({ data }: MessageEvent<Float32Array>) => writer.add(data);
  context.createMediaStreamSource(microphone).connect(capture);
  return writer;
}
