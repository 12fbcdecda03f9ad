/*
 * Tests dictation and realtime calls, mostly through `app.request`, which hands a request to the
 * app without a network port. `app` is replaced before each test, so a test has to create its own
 * users with `signIn`. The client that `signIn` returns sends its user's cookie, so one test can
 * act as two users. The last test skips the routes and calls `answerCall` directly.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { createService } from '../app';
import { answerCall } from './voicePeer';

type App = ReturnType<typeof createService>;
let app: App;

beforeEach(() => {
  app = createService({ deliverEmail: () => {}, control: true });
});

async function signIn(record: object) {
  const json = { method: 'POST', headers: { 'content-type': 'application/json' } };
  const { token } = await (await app.request('/control/users', { ...json, body: JSON.stringify(record) })).json();
  const headers = { cookie: `token=${token}` };
  return {
    post: (path: string, body: object) =>
      app.request(path, { ...json, headers: { ...json.headers, ...headers }, body: JSON.stringify(body) }),
    dictate(recording: string) {
      // No content type is set for the form, because the request derives it together with the
      // boundary between the parts. A fixed header would lack that boundary.
      const body = new FormData();
      body.append('voice', new File([recording], 'audioFile.wav'));
      body.append('lang', 'en');
      return app.request('/api/file/audio', { method: 'POST', headers, body });
    },
  };
}

const CALL = { instructions: 'Talk', model: 'gpt-4o-realtime', voice: 'echo' };

it('accepts only WAV recordings', async () => {
  const ada = await signIn({});
  expect(await (await ada.dictate('RIFF\0\0\0\0WAVEfmt ')).json()).toEqual({ text: expect.stringMatching(/\?$/) });
  expect((await ada.dictate('ID3 a song')).status).toBe(415);
});

it('accepts calls only from users with a plan, and only in their own session', async () => {
  const ada = await signIn({ subscription: { type: 'standard' } });
  const eve = await signIn({});
  expect((await eve.post('/api/realtime/session', CALL)).status).toBe(403);
  expect((await ada.post('/api/realtime/session', { ...CALL, voice: 'nobody' })).status).toBe(400);

  const { sessionId, token } = await (await ada.post('/api/realtime/session', CALL)).json();
  const connection = { sessionId, connectionKey: token, sdp: 'v=0' };
  // Eve sends the right session id and key, but the owner of a call is checked before its key, so
  // she gets 404 and not 403.
  expect((await eve.post('/api/realtime/connection', connection)).status).toBe(404);
  expect((await ada.post('/api/realtime/connection', { ...connection, connectionKey: 'guess' })).status).toBe(403);
});

it('takes requests for the used tokens', async () => {
  const ada = await signIn({ subscription: { type: 'standard', leftAnswersCount: 10 } });
  const { sessionId } = await (await ada.post('/api/realtime/session', CALL)).json();
  const report = (body: object) => ada.post('/api/realtime/complete', { sessionId, ...body });
  expect(await (await report({ transcript: 'Hello' })).json()).toEqual({ leftAnswersCount: 10 });
  // 100 + 100 + 1 + 0 = 201 tokens, which round up to 3 requests, so 10 becomes 7.
  const tokens = { inputTextTokens: 100, inputAudioTokens: 100, outputTextTokens: 1, outputAudioTokens: 0 };
  expect(await (await report({ tokens })).json()).toEqual({ leftAnswersCount: 7 });
});

it('starts no timer for a call that was not connected', async () => {
  // Only the interval functions are faked, so that other timers and promises inside `answerCall`
  // still run.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  try {
    const talk = { greeting: 'Hello', answer: 'Yes', pitch: 100 };
    await expect(answerCall('v=0\r\nm=audio', talk)).rejects.toThrow();
    expect(vi.getTimerCount()).toBe(0);
  } finally {
    vi.useRealTimers();
  }
});
