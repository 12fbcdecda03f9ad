// In place of a voice, which needs a model: a quiet tune with one note for each word.
const RATE = 8000;
const NOTE_SECONDS = 0.18;
const MOST_NOTES = 60;
const HEADER_BYTES = 44;
/** A pentatonic scale: any order of its notes sounds well. */
const SCALE = [261.6, 293.7, 329.6, 392, 440, 523.3];

function header(dataBytes: number): Buffer {
  const bytes = Buffer.alloc(HEADER_BYTES);
  bytes.write('RIFF', 0);
  bytes.writeUInt32LE(HEADER_BYTES - 8 + dataBytes, 4);
  bytes.write('WAVEfmt ', 8);
  bytes.writeUInt32LE(16, 16);
  bytes.writeUInt16LE(1, 20); // uncompressed
  bytes.writeUInt16LE(1, 22); // one channel
  bytes.writeUInt32LE(RATE, 24);
  bytes.writeUInt32LE(RATE * 2, 28);
  bytes.writeUInt16LE(2, 32);
  bytes.writeUInt16LE(16, 34);
  bytes.write('data', 36);
  bytes.writeUInt32LE(dataBytes, 40);
  return bytes;
}

export function playText(text: string): Uint8Array<ArrayBuffer> {
  const notes = (text.match(/\p{L}+/gu) ?? ['?']).slice(0, MOST_NOTES).map((word) => SCALE[word.length % SCALE.length]);
  const samplesPerNote = Math.round(RATE * NOTE_SECONDS);
  const sound = Buffer.alloc(notes.length * samplesPerNote * 2);
  notes.forEach((frequency = 0, note) => {
    for (let index = 0; index < samplesPerNote; index += 1) {
      const fade = Math.sin((Math.PI * index) / samplesPerNote);
      const level = Math.sin((2 * Math.PI * frequency * index) / RATE) * fade * 6000;
      sound.writeInt16LE(Math.round(level), (note * samplesPerNote + index) * 2);
    }
  });
  return new Uint8Array(Buffer.concat([header(sound.length), sound]));
}
