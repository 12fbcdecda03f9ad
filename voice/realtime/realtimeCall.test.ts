// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { refetchUser } from '~/foundation/shell/user';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { readAloudStore } from '../readAloud';
import { type CallSettings, completeRealtimeSession, connectRealtimeSession, createRealtimeSession } from '../voiceApi';
import { closeCall, realtimeCallStore, startCall } from './realtimeCall';

// Vitest moves these calls above the imports, so realtimeCall.ts gets the mocked modules too. The
// mocked functions return undefined until `beforeEach` gives them results; `refetchUser` needs
// none, because `report` ignores what it returns.
vi.mock('../voiceApi');
vi.mock('~/foundation/shell/user');

class Connection extends EventTarget {
  /**
   * `connect` creates the connection itself, so tests reach it through this list. Index 0 belongs
   * to the first call of a test, index 1 to the second.
   */
  static all: Connection[] = [];
  channel = new EventTarget();
  connectionState = 'new';

  constructor() {
    super();
    Connection.all.push(this);
  }

  addTrack() {}
  createDataChannel = () => this.channel;
  /**
   * The text must not be empty, because `connect` throws a `CallError` for an offer without `sdp`.
   */
  createOffer = async () => ({ sdp: 'v=0 offer' });
  setLocalDescription = async () => {};
  setRemoteDescription = async () => {};
  close() {
    this.connectionState = 'closed';
  }

  /**
   * Listeners run synchronously, and `report` has no `await` before it calls
   * `completeRealtimeSession`. A test can therefore check the sent reports right after `tell`,
   * without waiting.
   */
  tell(event: object) {
    this.channel.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(event) }));
  }
}

const settings: CallSettings = { instructions: 'Talk', model: 'gpt-4o-realtime', voice: 'alloy' };

/** Imitates the browser's microphone, which fires "ended" only if the device disappears, not if the page stops it. */
class Microphone extends EventTarget {
  readyState = 'live';
  enabled = true;

  stop() {
    this.readyState = 'ended';
  }

  unplug() {
    this.stop();
    this.dispatchEvent(new Event('ended'));
  }
}

const microphones: Microphone[] = [];

beforeEach(() => {
  Connection.all = [];
  microphones.length = 0;
  toastStore.setState({ shown: [] });
  // Numbering restarts for each test, so the first call is always `s1` and the second `s2`.
  let sessions = 0;
  vi.mocked(createRealtimeSession).mockImplementation(async () => ({ sessionId: `s${++sessions}`, token: 'key' }));
  // The reset also drops recorded calls and results queued by an earlier test, which would
  // otherwise spoil exact comparisons of the calls.
  vi.mocked(connectRealtimeSession).mockReset().mockResolvedValue('v=0 answer');
  vi.mocked(completeRealtimeSession).mockReset().mockResolvedValue(10);
  vi.stubGlobal('RTCPeerConnection', Connection);
  vi.stubGlobal('navigator', {
    mediaDevices: {
      async getUserMedia() {
        const track = new Microphone();
        microphones.push(track);
        return { getTracks: () => [track], getAudioTracks: () => [track] };
      },
    },
  });
});
// The call and its store belong to the module and outlive a test, so an open call would leak into
// the next one.
afterEach(closeCall);

const openMicrophones = () => microphones.filter(({ readyState }) => readyState === 'live').length;
const phase = () => realtimeCallStore.getState().phase;

test('a call counts as connected only when its data channel is open', async () => {
  await startCall(settings);
  expect([phase(), toastStore.getState().shown]).toEqual(['starting', []]);
  Connection.all[0]?.channel.dispatchEvent(new Event('open'));
  expect([phase(), toastStore.getState().shown[0]?.title]).toEqual(['connected', 'assistant_ready']);
});

test('starting a call stops reading aloud', async () => {
  readAloudStore.setState({ speakingMessageId: 'a' });
  const starting = startCall(settings);
  // `startCall` stops the reading before its first `await`, so this holds while the call is still
  // starting.
  expect(readAloudStore.getState()).toEqual({});
  await starting;
});

test('late events of an earlier call are reported for that call', async () => {
  await startCall(settings);
  // Starting again aborts the first call's signal, but its message listener keeps `s1` and doesn't
  // check the signal.
  await startCall(settings);
  Connection.all[0]?.tell({ type: 'response.output_audio_transcript.done', transcript: 'Hello' });
  Connection.all[0]?.tell({ type: 'response.audio_transcript.done', transcript: 'Goodbye' });
  Connection.all[1]?.tell({ type: 'response.done', response: {} });
  const none = { inputTextTokens: 0, inputAudioTokens: 0, outputTextTokens: 0, outputAudioTokens: 0 };
  expect(vi.mocked(completeRealtimeSession).mock.calls).toEqual([
    ['s1', { transcript: 'Hello' }],
    ['s1', { transcript: 'Goodbye' }],
    ['s2', { tokens: none }],
  ]);
  expect([Connection.all[0]?.connectionState, openMicrophones()]).toEqual(['closed', 1]);
});

test('the account is loaded again after each report for which the service charges, even if the response is lost', async () => {
  // `beforeEach` doesn't clear this mock, so calls from earlier tests would be counted.
  vi.mocked(refetchUser).mockClear();
  await startCall(settings);
  Connection.all[0]?.tell({ type: 'response.output_audio_transcript.done', transcript: 'Hello' });
  Connection.all[0]?.tell({ type: 'response.done' });
  await vi.waitFor(() => expect(refetchUser).toHaveBeenCalledOnce());
  vi.mocked(completeRealtimeSession).mockRejectedValueOnce(new Error('The response is lost'));
  Connection.all[0]?.tell({ type: 'response.done' });
  await vi.waitFor(() => expect(refetchUser).toHaveBeenCalledTimes(2));
});

test('if responses arrive in the wrong order, the latest report decides how many requests are left', async () => {
  // The promise's executor runs at once, so the real `resolve` replaces this placeholder before
  // the test uses it.
  let answerFirst = (_requestsLeft: number) => {};
  const first = new Promise<number>((resolve) => (answerFirst = resolve));
  vi.mocked(completeRealtimeSession).mockReturnValueOnce(first).mockResolvedValueOnce(5);
  await startCall(settings);
  Connection.all[0]?.tell({ type: 'response.done' });
  Connection.all[0]?.tell({ type: 'response.done' });
  await vi.waitFor(() => expect(realtimeCallStore.getState().requestsLeft).toBe(5));
  // The first report has the lower number, and the second is already confirmed, so `report`
  // discards this 8 and the 5 stays.
  answerFirst(8);
  // Without this wait, the check below would run before `report` could handle the 8.
  await first;
  expect(realtimeCallStore.getState().requestsLeft).toBe(5);
});

test.each([
  ['the service refuses the connection', () => vi.mocked(connectRealtimeSession).mockRejectedValue(new Error('No'))],
  ['the connection is lost', () => {}],
])('nothing stays open when %s', async (_, prepare) => {
  prepare();
  await startCall(settings);
  const [connection] = Connection.all;
  // After a refusal the call is already idle and its connection closed; writing "failed" would
  // hide that from the check below. Only the lost connection, still "starting", needs the change.
  if (phase() !== 'idle') Object.assign(connection as object, { connectionState: 'failed' });
  connection?.dispatchEvent(new Event('connectionstatechange'));
  expect([phase(), openMicrophones(), connection?.connectionState]).toEqual(['idle', 0, 'closed']);
  // The array must match in length too, so a second message for the same failure would break the
  // test.
  expect(toastStore.getState().shown).toMatchObject([{ status: 'error' }]);
});

test('a call ends with a message when the microphone disappears', async () => {
  await startCall(settings);
  microphones[0]?.unplug();
  expect([phase(), Connection.all[0]?.connectionState]).toEqual(['idle', 'closed']);
  expect(toastStore.getState().shown[0]?.title).toBe('check_microphone_settings');
});
