// Creates a WAV file from the microphone's samples. One channel at 16 kHz is enough for speech: 20 minutes take 38 MB,
// and about 110 MB at the microphone's own rate.

const SPEECH_RATE = 16_000;
const HEADER_BYTES = 44;

/** Collects sound samples, and returns them as a WAV file. */
export interface WavWriter {
  add(samples: Float32Array): void;
  toFile(): Blob;
}

/** Returns an empty `WavWriter`. `inputRate` is the number of samples per second from the microphone. */
export function createWavWriter(inputRate: number): WavWriter {
  const rate = Math.min(inputRate, SPEECH_RATE);
  /** How many input samples become one output sample. */
  const step = inputRate / rate;
  const pieces: Int16Array<ArrayBuffer>[] = [];
  let count = 0;
  // The output sample that is being calculated. Its input samples may come from two blocks.
  let sum = 0;
  let parts = 0;
  let seen = 0;

  return {
    add(samples) {
      const piece = new Int16Array(Math.ceil(samples.length / step) + 1);
      let length = 0;
      for (const sample of samples) {
        sum += sample;
        parts += 1;
        seen += 1;
        if (seen < Math.round((count + length + 1) * step)) continue;
        const level = Math.max(-1, Math.min(1, sum / parts));
        piece[length++] = level * (level < 0 ? 0x8000 : 0x7fff);
        sum = 0;
        parts = 0;
      }
      pieces.push(piece.slice(0, length));
      count += length;
    },
    toFile: () => new Blob([headerOf(count, rate), ...pieces], { type: 'audio/wav' }),
  };
}

function headerOf(samples: number, rate: number): DataView<ArrayBuffer> {
  const header = new DataView(new ArrayBuffer(HEADER_BYTES));
  const write = (place: number, text: string) => {
    for (const [index, letter] of [...text].entries()) header.setUint8(place + index, letter.charCodeAt(0));
  };
  const dataBytes = samples * 2;
  write(0, 'RIFF');
  header.setUint32(4, HEADER_BYTES - 8 + dataBytes, true);
  write(8, 'WAVEfmt ');
  header.setUint32(16, 16, true);
  header.setUint16(20, 1, true); // uncompressed
  header.setUint16(22, 1, true); // one channel
  header.setUint32(24, rate, true);
  header.setUint32(28, rate * 2, true);
  header.setUint16(32, 2, true);
  header.setUint16(34, 16, true);
  write(36, 'data');
  header.setUint32(40, dataBytes, true);
  return header;
}
