/*
 * Checks which message is read aloud when presses, loading sounds and the browser's autoplay rule
 * interact. A fake `Audio` class imitates that rule and logs each sound in `Player.played`, while
 * `Player.isPressed` stands for a click that the browser still remembers. Each test imports the
 * modules afresh through `openPage`, because the player and the current reading are kept in module
 * state.
 */
import { beforeEach, expect, test, vi } from 'vitest';

/** Sounds after a press, or when it was loaded in one. */
class Player extends EventTarget {
  static latest: Player | undefined;
  static isPressed = true;
  /**
   * The pairs are changed in place: `play` adds one with true, and `pause` turns the last one to
   * false. `[['a.wav', false]]` therefore means that one sound began and was stopped.
   */
  static played: [address: string, isPlaying: boolean][] = [];
  src = '';
  private isFree = false;

  constructor() {
    super();
    Player.latest = this;
  }

  load() {
    // Once freed, a player stays free, even if `load` is called again without a press.
    this.isFree ||= Player.isPressed;
  }

  async play() {
    if (!Player.isPressed && !this.isFree) throw new DOMException('Not without a press', 'NotAllowedError');
    Player.played.push([this.src, true]);
  }

  pause() {
    // There is no entry yet when a reading is stopped before any sound has begun.
    const playing = Player.played.at(-1);
    if (playing) playing[1] = false;
  }

  removeAttribute() {
    this.src = '';
  }
}

beforeEach(() => {
  // Without this, the next test would reuse the previous player, which may already be free, and
  // the autoplay tests would prove nothing.
  vi.resetModules();
  Player.played = [];
  Player.isPressed = true;
  vi.stubGlobal('Audio', Player);
});

/**
 * Both imports come after the reset, so `toastStore` is the same instance that `readAloud` writes
 * its failures to.
 */
const openPage = async () => ({
  ...(await import('./readAloud')),
  ...(await import('~/foundation/ui/toasts/toasts')),
});

test('the first press on another message only stops the sound, and the second one reads that message', async () => {
  const { readAloudStore, toggleReading } = await openPage();
  await toggleReading('a', async () => 'a.wav');
  await toggleReading('b', async () => 'b.wav');
  expect(Player.played).toEqual([['a.wav', false]]);
  await toggleReading('b', async () => 'b.wav');
  expect(readAloudStore.getState()).toEqual({ speakingMessageId: 'b' });
  Player.latest?.dispatchEvent(new Event('ended'));
  expect(readAloudStore.getState()).toEqual({});
});

test('a second press on a loading message is ignored, and a sound that arrives after stopping is not played', async () => {
  const { stopReading, toggleReading } = await openPage();
  let answer = (_address: string) => {};
  const reading = toggleReading('a', () => new Promise((resolve) => (answer = resolve)));
  // The first call has already marked 'a' as loading before its first await, so this one returns
  // without fetching 'again.wav'.
  await toggleReading('a', async () => 'again.wav');
  stopReading();
  answer('a.wav');
  await reading;
  expect(Player.played).toEqual([]);
});

test('if the user presses two messages while their sounds are loading, the last one is read', async () => {
  const { readAloudStore, toggleReading } = await openPage();
  let answer = (_address: string) => {};
  const reading = toggleReading('a', () => new Promise((resolve) => (answer = resolve)));
  // Aborts the reading of 'a' and starts its own. When 'a.wav' arrives later, its aborted signal
  // keeps it from reaching the shared player.
  await toggleReading('b', async () => 'b.wav');
  answer('a.wav');
  await reading;
  expect(Player.played).toEqual([['b.wav', true]]);
  expect(readAloudStore.getState()).toEqual({ speakingMessageId: 'b' });
});

test('a sound is played even if it takes longer to load than the browser remembers the click', async () => {
  const { toggleReading } = await openPage();
  await toggleReading('a', async () => {
    // The press expires during the fetch, but `toggleReading` loaded the player before fetching,
    // which freed it.
    Player.isPressed = false;
    return 'a.wav';
  });
  expect(Player.played).toEqual([['a.wav', true]]);
});

test('a sound that the browser blocks is not marked as playing', async () => {
  const { readAloudStore, toastStore, toggleReading } = await openPage();
  // Set before the call, so loading doesn't free the player either, and `play` rejects.
  Player.isPressed = false;
  await toggleReading('a', async () => 'a.wav');
  expect(readAloudStore.getState()).toEqual({});
  expect(toastStore.getState().shown).toHaveLength(1);
});
