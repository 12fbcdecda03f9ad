import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { readAloudStore, stopReading, toggleReading } from './readAloud';

class Sound extends EventTarget {
  static played: Sound[] = [];
  static isBlocked = false;
  isPlaying = false;

  constructor(readonly address: string) {
    super();
  }

  async play() {
    if (Sound.isBlocked) throw new DOMException('Not without a press', 'NotAllowedError');
    this.isPlaying = true;
    Sound.played.push(this);
  }

  pause() {
    this.isPlaying = false;
  }
}

beforeEach(() => {
  Sound.played = [];
  Sound.isBlocked = false;
  toastStore.setState({ shown: [] });
  vi.stubGlobal('Audio', Sound);
});
afterEach(stopReading);

const addresses = () => Sound.played.map(({ address, isPlaying }) => [address, isPlaying]);

test('a press during playing only stops; the next one reads the other message', async () => {
  await toggleReading('a', async () => 'a.wav');
  await toggleReading('b', async () => 'b.wav');
  expect(addresses()).toEqual([['a.wav', false]]);
  await toggleReading('b', async () => 'b.wav');
  expect(readAloudStore.getState()).toEqual({ speakingMessageId: 'b' });
  Sound.played[1]?.dispatchEvent(new Event('ended'));
  expect(readAloudStore.getState()).toEqual({});
});

test('a press while a sound is on its way starts no second one, and a page that closes none at all', async () => {
  let answer = (_address: string) => {};
  const reading = toggleReading('a', () => new Promise((resolve) => (answer = resolve)));
  await toggleReading('b', async () => 'b.wav');
  stopReading();
  answer('a.wav');
  await reading;
  expect(addresses()).toEqual([]);
});

test('a sound that the browser blocks is not marked as playing', async () => {
  Sound.isBlocked = true;
  await toggleReading('a', async () => 'a.wav');
  expect(readAloudStore.getState()).toEqual({});
  expect(toastStore.getState().shown).toHaveLength(1);
});
