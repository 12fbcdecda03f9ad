// The routes for dictation and realtime calls.
import { randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import { z } from 'zod';
import { withBusinessPlan } from '../account/business';
import { requireSession } from '../account/sessions';
import { ServiceFailure } from '../failure';
import { languageOf } from '../language';
import { REALTIME_MODELS } from '../model/modelTables';
import { spendRequests } from '../payment/spending';
import { readBody, readForm } from '../request';
import type { Account, ServiceEnv, ServiceState } from '../state';
import { createSpeechLikeSound, toWav } from './speechLikeSound';
import { answerCall, type CallScript } from './voicePeer';

/** The text that each dictation returns, because the demo service has no model that understands speech. */
const DICTATED_TEXT = { en: 'What can I cook for dinner in half an hour?', ru: 'Что приготовить на ужин за полчаса?' };

const TALK = {
  en: {
    greeting: 'Hello! I am the voice of the local service. I have a melody but no words.',
    answer: 'I have heard you. A real service would answer now.',
  },
  ru: {
    greeting: 'Привет! Я голос локального сервиса. У меня есть мелодия, но нет слов.',
    answer: 'Я вас услышал. Настоящий сервис сейчас бы ответил.',
  },
};

/**
 * The keys are also the list of valid voices: `callBody` and `isVoice` both use them, so a voice
 * added here is accepted everywhere in these routes. The values are in hertz.
 */
const PITCHES = { alloy: 190, ash: 110, ballad: 150, coral: 210, echo: 125, sage: 200, shimmer: 220, verse: 135 };

/**
 * `Object.hasOwn` and not `in`, because `in` would also accept inherited names such as
 * `constructor`, which the pattern of the sound route lets through.
 */
const isVoice = (name: string): name is keyof typeof PITCHES => Object.hasOwn(PITCHES, name);

const TOKENS_FOR_A_REQUEST = 100;
const LONGEST_RECORDING = 64 * 1024 * 1024;

interface Call extends CallScript {
  account: Account;
  key: string;
}

/**
 * The session route uses only `voice`. The other two fields are just checked, and instructions
 * that consist of blanks fail because they are trimmed first.
 */
const callBody = z.object({
  instructions: z.string().trim().min(1),
  model: z.enum(REALTIME_MODELS.map(({ model }) => model)),
  voice: z.enum(Object.keys(PITCHES) as [keyof typeof PITCHES]),
});

/**
 * Without the minimum of 0, a negative count could cancel out other tokens in the sum that is
 * charged.
 */
const count = z.number().int().min(0);
const reportBody = z.object({
  sessionId: z.string(),
  transcript: z.string().optional(),
  tokens: z
    .object({ inputTextTokens: count, inputAudioTokens: count, outputTextTokens: count, outputAudioTokens: count })
    .optional(),
});

async function requireWav(file: unknown): Promise<void> {
  if (!(file instanceof File)) throw new ServiceFailure(400, 'bad_request');
  if (file.size > LONGEST_RECORDING) throw new ServiceFailure(413, 'file_too_big');
  // Bytes 0 to 3 must be `RIFF` and bytes 8 to 11 `WAVE`. The four bytes between them hold a size
  // and are ignored. Latin-1 turns each byte into exactly one character, so no size value can
  // disturb the comparison.
  const start = Buffer.from(await file.slice(0, 12).arrayBuffer()).toString('latin1');
  if (!start.startsWith('RIFF') || !start.endsWith('WAVE')) throw new ServiceFailure(415, 'not_a_recording');
}

/** Returns the routes for dictation and for voice calls with a model. */
export function voiceRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const calls = new Map<string, Call>();
  const routes = new Hono<ServiceEnv>();

  // Compares accounts by identity, so `account` must be the same object that the session route
  // stored. An unknown id gives undefined, which also differs, so a caller can't tell a foreign
  // call from a missing one.
  function findCall(sessionId: string, account: Account): Call {
    const call = calls.get(sessionId);
    if (call?.account !== account) throw new ServiceFailure(404, 'unknown_call');
    return call;
  }

  routes.post('/file/audio', signedIn, async (c) => {
    const form = await readForm(c);
    await requireWav(form.get('voice'));
    return c.json({ text: DICTATED_TEXT[form.get('lang') === 'ru' ? 'ru' : 'en'] });
  });

  routes.get('/storage/tavrin/common/sound/:file{[a-z]+(_en)?\\.mp3}', (c) => {
    // `echo_en.mp3` gives `echo` and `en`. `echo.mp3` gives only `echo`, so `isEnglish` is
    // undefined and the sample is Russian.
    const [name = '', isEnglish] = c.req.param('file').replace('.mp3', '').split('_');
    if (!isVoice(name)) throw new ServiceFailure(404, 'not_found');
    const sample = createSpeechLikeSound(TALK[isEnglish ? 'en' : 'ru'].greeting, PITCHES[name]);
    return c.body(toWav(sample), 200, { 'Content-Type': 'audio/wav' });
  });

  routes.post('/realtime/session', signedIn, async (c) => {
    const { voice } = await readBody(c, callBody);
    const { account } = c.var;
    if (!withBusinessPlan(state, account).subscription) throw new ServiceFailure(403, 'no_plan');
    const sessionId = randomUUID();
    const key = randomUUID();
    // The spread puts `greeting` and `answer` beside `pitch`, so the stored call can be passed to
    // `answerCall` as its script. The language is fixed here and doesn't change when the call
    // connects.
    calls.set(sessionId, { account, key, pitch: PITCHES[voice], ...TALK[languageOf(c) === 'ru' ? 'ru' : 'en'] });
    return c.json({ token: key, sessionId });
  });

  routes.post('/realtime/connection', signedIn, async (c) => {
    const body = z.object({ sessionId: z.string(), connectionKey: z.string(), sdp: z.string().startsWith('v=0') });
    const { sessionId, connectionKey, sdp } = await readBody(c, body);
    const call = findCall(sessionId, c.var.account);
    if (call.key !== connectionKey) throw new ServiceFailure(403, 'forbidden');
    // This `token` is the SDP answer for the browser, while the `token` of the session route is
    // the connection key.
    return c.json({ token: await answerCall(sdp, call) });
  });

  routes.post('/realtime/complete', signedIn, async (c) => {
    const { sessionId, tokens } = await readBody(c, reportBody);
    const { account } = c.var;
    findCall(sessionId, account);
    if (tokens) {
      // All four kinds of tokens count the same. Each report is rounded up on its own: 0 tokens
      // cost nothing, 1 to 100 cost one request, and 101 cost two.
      const used = Object.values(tokens).reduce((sum, number) => sum + number, 0);
      spendRequests(state, account, Math.ceil(used / TOKENS_FOR_A_REQUEST), 'realtime');
    }
    // Read after the spending, so that the answer already includes this report. An account without
    // a plan gets 0.
    return c.json({ leftAnswersCount: withBusinessPlan(state, account).subscription?.leftAnswersCount ?? 0 });
  });

  return routes;
}
