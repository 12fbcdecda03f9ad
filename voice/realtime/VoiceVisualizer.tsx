// A circle that grows with the model's voice. Without a call, it pulses slowly.
import { useEffect, useRef } from 'react';
import { useColorMode } from '~/foundation/ui/colors/colorMode';
import { breathingCircle, type Circle, speakingCircle } from './circles';

const SIZE = 200;
/**
 * Must be a power of two. The analyser returns half as many bins, so 256 gives 128.
 */
const FFT_SIZE = 256;

/** Draws the circle. `stream` is the model's voice, or null without a call. */
export function VoiceVisualizer({ stream }: { stream: MediaStream | null }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const { colorMode } = useColorMode();

  useEffect(() => {
    const context = canvas.current?.getContext('2d');
    if (!context) return;
    const startedAt = performance.now();
    const voice = stream && listenTo(stream);
    // `frame` is renewed on each pass, so that the cleanup cancels the frame that is pending and
    // not the first one.
    let frame = requestAnimationFrame(function draw(now) {
      drawCircle(context, voice ? speakingCircle(voice.bins()) : breathingCircle((now - startedAt) / 1000, colorMode));
      frame = requestAnimationFrame(draw);
    });
    return () => {
      cancelAnimationFrame(frame);
      // Frees the audio resources; each new stream or colour mode opens another context.
      voice?.close();
    };
  }, [stream, colorMode]);

  return <canvas ref={canvas} width={SIZE} height={SIZE} />;
}

function listenTo(stream: MediaStream) {
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  analyser.fftSize = FFT_SIZE;
  // The analyser isn't connected to an output, so it only measures the voice and doesn't play it a
  // second time.
  context.createMediaStreamSource(stream).connect(analyser);
  // One array serves all frames: each call of `bins` overwrites the values that the previous call
  // returned.
  const bins = new Uint8Array(analyser.frequencyBinCount);
  return {
    bins() {
      analyser.getByteFrequencyData(bins);
      return bins;
    },
    close: () => void context.close(),
  };
}

function drawCircle(context: CanvasRenderingContext2D, { radius, color }: Circle): void {
  // A canvas keeps its pixels, so without this a shrinking circle would stay hidden inside the
  // larger earlier ones.
  context.clearRect(0, 0, SIZE, SIZE);
  context.fillStyle = color;
  context.beginPath();
  context.arc(SIZE / 2, SIZE / 2, radius, 0, 2 * Math.PI);
  context.fill();
}
