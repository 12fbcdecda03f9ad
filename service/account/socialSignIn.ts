// The sign-in through other sites. The demo service can't ask them who the user is, so each sign-in creates an
// account.
import { createHash, randomBytes, randomInt } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { z } from 'zod';
import { ServiceFailure } from '../failure';
import { readBody } from '../request';
import { createAccount, type ServiceEnv, type ServiceState } from '../state';
import type { UserRecord } from '../types';
import { createOneTimeTokens } from './oneTimeTokens';
import { startSession } from './sessions';

const HOME = '/chat';
const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

type Provider = 'google' | 'yandex' | 'vk' | 'telegram';

function visitorOf(provider: Provider): Partial<UserRecord> {
  const identifier = String(randomInt(100_000_000, 999_999_999));
  if (provider === 'vk') return { firstname: 'VK visitor', vkId: identifier };
  if (provider === 'telegram') {
    return { firstname: 'Telegram visitor', telegramId: identifier, telegramUsername: `visitor_${identifier}` };
  }
  return { firstname: 'Visitor', email: `${provider}.${identifier}@tavrin.example` };
}

/** Returns the routes for signing in with an account of Google, Yandex, Telegram or VK. */
export function socialSignInRoutes(state: ServiceState) {
  const vkSignIns = createOneTimeTokens<true>();
  const routes = new Hono<ServiceEnv>();

  function signIn(c: Context, provider: Provider) {
    const account = createAccount(state, visitorOf(provider));
    return { token: startSession(c, state, account), user: account.user };
  }

  const redirects: [path: string, provider: Provider][] = [
    ['/login/google', 'google'],
    ['/login/google-international', 'google'],
    ['/login/yandex', 'yandex'],
    ['/oauth2/redirect/telegram', 'telegram'],
  ];
  for (const [path, provider] of redirects) {
    routes.get(path, (c) => {
      signIn(c, provider);
      return c.redirect(HOME);
    });
  }

  routes.get('/vk/oauth2', (c) => {
    const verifier = randomBytes(32).toString('base64url');
    const state = Array.from({ length: 16 }, () => LETTERS[randomInt(LETTERS.length)]).join('');
    vkSignIns.issue(true, state);
    return c.json({ code_challenge: createHash('sha256').update(verifier).digest('base64url'), state });
  });

  routes.post('/vk/oauth2/redirect/', async (c) => {
    const body = await readBody(
      c,
      z.object({ code: z.string().min(1), device_id: z.string().min(1), state: z.string() }),
    );
    if (!vkSignIns.take(body.state)) throw new ServiceFailure(400, 'sign_in_expired');
    signIn(c, 'vk');
    return c.json({ redirectPath: HOME });
  });

  routes.post('/oauth2/redirect/google-onetap', async (c) => {
    await readBody(c, z.object({ credential: z.string().min(1) }));
    signIn(c, 'google');
    return c.json({ redirectPath: HOME });
  });

  routes.post('/login/google-native', async (c) => {
    await readBody(c, z.object({ idToken: z.string().min(1) }));
    return c.json(signIn(c, 'google'));
  });

  return routes;
}
