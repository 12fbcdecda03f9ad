/*
 * Checks `createWavWriter` by reading back the bytes of the file it returns. `record` feeds a
 * generated tone to the writer in blocks, and `read` takes header fields and samples from their
 * fixed places. The tests then compare rate, length, loudness and pitch, and check the limits of a
 * sample.
 */
import { expect, test } from 'vitest';
import { createWavWriter } from './wav';

async function read(file: Blob) {
  const data = new DataView(await file.arrayBuffer());
  const text = (place: number) => String.fromCharCode(...[0, 1, 2, 3].map((index) => data.getUint8(place + index)));
  return {
    labels: [text(0), text(8), text(36)],
    fileBytes: data.getUint32(4, true) + 8,
    channels: data.getUint16(22, true),
    rate: data.getUint32(24, true),
    samples: new Int16Array(data.buffer, 44, data.getUint32(40, true) / 2),
  };
}

/** One second of a tone, in the pieces that a microphone sends. */
function record(rate: number, frequency = 440) {
  const writer = createWavWriter(rate);
  const tone = Float32Array.from({ length: rate }, (_, index) => Math.sin((2 * Math.PI * frequency * index) / rate));
  // 2048 isn't divisible by 3, the step at 48,000 Hz, so some output samples are averaged across
  // two blocks.
  for (let start = 0; start < rate; start += 2048) writer.add(tone.subarray(start, start + 2048));
  return writer.toFile();
}

test.each([
  [48_000, 16_000],
  [44_100, 16_000],
  [8000, 8000],
])('one second at %i Hz becomes one second at %i Hz with the same tone and loudness', async (inputRate, rate) => {
  const file = record(inputRate);
  const wav = await read(file);
  expect(wav).toMatchObject({ labels: ['RIFF', 'WAVE', 'data'], channels: 1, rate, fileBytes: file.size });
  expect(Math.abs(wav.samples.length - rate)).toBeLessThan(2);
  expect(Math.max(...wav.samples)).toBeGreaterThan(32_000);
  // Counts the rises from below zero, one per period, so about 440 in a second. The first sample
  // has no predecessor and isn't counted.
  const turns = wav.samples.filter((level, index) => level >= 0 && (wav.samples[index - 1] ?? 0) < 0).length;
  expect(Math.abs(turns - 440)).toBeLessThan(3);
});

test('samples that are too loud are limited to the maximum', async () => {
  // At this rate the step is 1, so each sample is converted alone, without averaging.
  const writer = createWavWriter(16_000);
  writer.add(Float32Array.of(2, -2, 1, -1, 0));
  expect([...(await read(writer.toFile())).samples]).toEqual([32_767, -32_768, 32_767, -32_768, 0]);
});
