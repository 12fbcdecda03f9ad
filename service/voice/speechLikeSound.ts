// Creates a sound with the rhythm and the vowels of a text, but without words, because real speech needs an AI model.

const SAMPLE_RATE = 8000;

const SYLLABLE_SECONDS = 0.16;
const PAUSE_SECONDS = 0.07;
const MOST_SYLLABLES = 90;
const LOUDNESS = 9000;
const HEADER_BYTES = 44;

/** The two main frequencies of each vowel, in hertz. */
const VOWELS: [letters: RegExp, low: number, high: number][] = [
  [/[aаяáà]/i, 750, 1250],
  [/[eеэé]/i, 480, 1900],
  [/[iyиыйí]/i, 300, 2300],
  [/[oоёó]/i, 480, 880],
  [/[uуюú]/i, 320, 750],
];
const SYLLABLE = /[aeiouyаеёиоуыэюяáéíóú]/gi;

function addSyllable(sound: Int16Array, start: number, length: number, letter: string, pitch: number): void {
  const [, low, high] = VOWELS.find(([letters]) => letters.test(letter)) ?? [/./, 500, 1500];
  const ring = (frequency: number, centre: number) => Math.exp(-(((frequency - centre) / 160) ** 2));
  const overtones = Array.from({ length: Math.floor(3000 / pitch) }, (_, index) => {
    const frequency = pitch * (index + 1);
    return { frequency, strength: 0.08 / (index + 1) + ring(frequency, low) * 0.5 + ring(frequency, high) * 0.25 };
  });
  for (let index = 0; index < length; index += 1) {
    const time = index / SAMPLE_RATE;
    let level = 0;
    for (const { frequency, strength } of overtones) level += strength * Math.sin(2 * Math.PI * frequency * time);
    const swell = Math.sin((Math.PI * index) / length) ** 0.6;
    sound[start + index] = Math.max(-32_768, Math.min(32_767, level * swell * LOUDNESS));
  }
}

/** Returns the samples of a sound that resembles the spoken text, but has no words. */
export function createSpeechLikeSound(text: string, pitch = 140): Int16Array<ArrayBuffer> {
  const words = (text.match(/\p{L}+/gu) ?? ['a']).map((word) => word.match(SYLLABLE) ?? ['a']);
  const syllables = words
    .flatMap((letters) => letters.map((letter, index) => ({ letter, isLast: index === letters.length - 1 })))
    .slice(0, MOST_SYLLABLES);
  const length = Math.round(SYLLABLE_SECONDS * SAMPLE_RATE);
  const pause = Math.round(PAUSE_SECONDS * SAMPLE_RATE);
  const sound = new Int16Array(syllables.length * length + syllables.filter(({ isLast }) => isLast).length * pause);
  let start = 0;
  syllables.forEach(({ letter, isLast }, place) => {
    // The pitch goes up and down in a sentence, and falls towards its end.
    const melody = 1 + 0.12 * Math.sin(place * 1.3) - (0.15 * place) / syllables.length;
    addSyllable(sound, start, length, letter, pitch * melody);
    start += length + (isLast ? pause : 0);
  });
  return sound;
}

/** Returns the sound as a WAV file. */
export function toWav(sound: Int16Array<ArrayBuffer>): Uint8Array<ArrayBuffer> {
  const bytes = Buffer.alloc(HEADER_BYTES + sound.byteLength);
  bytes.write('RIFF', 0);
  bytes.writeUInt32LE(bytes.length - 8, 4);
  bytes.write('WAVEfmt ', 8);
  bytes.writeUInt32LE(16, 16);
  bytes.writeUInt16LE(1, 20); // uncompressed
  bytes.writeUInt16LE(1, 22); // one channel
  bytes.writeUInt32LE(SAMPLE_RATE, 24);
  bytes.writeUInt32LE(SAMPLE_RATE * 2, 28);
  bytes.writeUInt16LE(2, 32);
  bytes.writeUInt16LE(16, 34);
  bytes.write('data', 36);
  bytes.writeUInt32LE(sound.byteLength, 40);
  bytes.set(new Uint8Array(sound.buffer), HEADER_BYTES);
  return new Uint8Array(bytes);
}
