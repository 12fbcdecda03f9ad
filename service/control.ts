// Lets tests control the demo service: with rules that delay, replace or cut off responses, with prepared accounts, and
// with a record of all requests.
import { randomUUID } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import { type Context, Hono, type MiddlewareHandler } from 'hono';
import { z } from 'zod';
import { hashPassword } from './account/password';
import { startSession } from './account/sessions';
import { fillWithChats } from './demo/manyChats';
import { ServiceFailure } from './failure';
import { createSubscription, PERIOD_KEYS, PLAN_KEYS, PLANS } from './payment/plans';
import { readBody } from './request';
import { createAccount, type ServiceEnv, type ServiceState } from './state';
import type { UserRecord } from './types';

const ruleBody = z.strictObject({
  method: z.string().toUpperCase().optional(),
  /** Matches every path that begins with this text. The query belongs to the path. */
  path: z.string().startsWith('/'),
  /** Matches only this path, with any query. */
  exact: z.boolean().default(false),
  delayMs: z.number().min(0).default(0),
  status: z.number().int().min(200).max(599).optional(),
  /** A string is sent as text, everything else as JSON. */
  body: z.unknown().optional(),
  /**
   * `true` drops the connection before the service gets the request. A number drops it after this many bytes of the
   * response's body. With 0, the response counts as lost: the browser gets its status, but no body and no cookies.
   * Without the status, the browser would repeat the request by itself.
   */
  cut: z.union([z.literal(true), z.number().int().min(0)]).optional(),
  /** How many requests the rule applies to. Without `times`, it applies to all. */
  times: z.number().int().positive().default(Number.POSITIVE_INFINITY),
});

type Rule = z.infer<typeof ruleBody>;

const userBody = z.looseObject({
  password: z.string().default('control-password'),
  subscription: z
    .looseObject({
      type: z.enum(PLAN_KEYS),
      subscriptionPeriodType: z.enum([...PERIOD_KEYS, 'trial']).default('short'),
    })
    .optional(),
  settings: z.record(z.string(), z.unknown()).optional(),
});

const answerBody = z.strictObject({
  text: z.string().optional(),
  reasoning: z.string().optional(),
  questions: z.array(z.string()).optional(),
  pieces: z.number().int().positive().optional(),
  pieceMs: z.number().min(0).optional(),
  chunks: z.array(z.base64()).optional(),
  error: z.string().optional(),
  cutAfter: z.number().int().min(0).optional(),
  jobMs: z.number().min(0).optional(),
  times: z.number().int().positive().default(Number.POSITIVE_INFINITY),
});

const chatsBody = z
  .strictObject({
    /** The session token of the account that gets the chats. A test can give the `userId` instead. */
    token: z.string().optional(),
    userId: z.number().optional(),
    count: z.number().int().min(1).max(10_000).default(1),
    /** The number of messages in each chat. */
    messages: z.number().int().min(0).max(10_000).default(2),
  })
  .refine(({ count, messages }) => count * messages <= 1_000_000);

interface RecordedRequest {
  method: string;
  /** The request's path together with its query. */
  path: string;
  headers: Record<string, string>;
  body: unknown;
}

const RECORDED_HEADERS = ['accept-language', 'content-type', 'cookie', 'x-client-source'];
const MAX_RECORDED_REQUESTS = 5000;
const BODILESS = new Set([204, 205, 304]);

function pathOf(c: Context): string {
  const { pathname, search } = new URL(c.req.url);
  return pathname + search;
}

function isJson(c: Context): boolean {
  return c.req.header('content-type')?.includes('application/json') ?? false;
}

/** Sends this many bytes of the response, then drops the connection. */
function cutResponse(response: Response, bytes: number, drop: () => void): Response {
  const reader = response.body?.getReader();
  let left = bytes;
  const body = new ReadableStream<Uint8Array>({
    async pull(controller) {
      const { value } = left > 0 && reader ? await reader.read() : { value: undefined };
      if (value) {
        controller.enqueue(value.subarray(0, left));
        left -= value.length;
        return;
      }
      // Gives the sent bytes time to leave the machine. Otherwise they could be lost with the connection.
      await sleep(50);
      await reader?.cancel();
      drop();
      controller.close();
    },
  });
  const headers = new Headers(response.headers);
  headers.delete('content-length');
  if (bytes === 0) headers.delete('set-cookie');
  headers.set('transfer-encoding', 'chunked');
  return new Response(body, { status: response.status, headers });
}

/**
 * Returns the middleware and the routes that let tests change responses, create accounts and read recorded requests.
 */
export function createTestControl(state: ServiceState) {
  let rules: Rule[] = [];
  let requests: RecordedRequest[] = [];

  function takeRule(c: Context): Rule | undefined {
    const path = pathOf(c);
    const rule = rules.find(
      ({ method, path: wanted, exact }) =>
        (!method || method === c.req.method) && (exact ? path.split('?')[0] === wanted : path.startsWith(wanted)),
    );
    if (rule) rule.times -= 1;
    rules = rules.filter(({ times }) => times > 0);
    return rule;
  }

  const applyRules: MiddlewareHandler<ServiceEnv> = async (c, next) => {
    const headers = RECORDED_HEADERS.map((name) => [name, c.req.header(name)]).filter(([, value]) => value);
    requests.push({
      method: c.req.method,
      path: pathOf(c),
      headers: Object.fromEntries(headers),
      body: isJson(c) ? await c.req.json().catch(() => null) : null,
    });
    if (requests.length > MAX_RECORDED_REQUESTS) requests.shift();

    const rule = takeRule(c);
    if (!rule) return next();
    await sleep(rule.delayMs);
    const drop = () => c.env?.incoming?.socket.destroy();
    if (rule.cut === true) {
      drop();
      return c.body(null);
    }
    const { status = 200, body = {} } = rule;
    if (rule.status !== undefined || rule.body !== undefined) {
      const isText = typeof body === 'string';
      const text = isText ? body : JSON.stringify(body);
      c.res = new Response(BODILESS.has(status) ? null : text, {
        status,
        headers: { 'Content-Type': isText ? 'text/plain; charset=utf-8' : 'application/json' },
      });
    } else await next();
    if (typeof rule.cut === 'number') {
      const answer = cutResponse(c.res, rule.cut, drop);
      // Removes the old response first, because Hono would otherwise copy its headers to the new response.
      c.res = undefined;
      c.res = answer;
    }
  };

  const routes = new Hono<ServiceEnv>();

  routes.post('/rules', async (c) => {
    // The newest rule wins, so that a test can override what its preparation has set.
    rules.unshift(await readBody(c, ruleBody));
    return c.json({});
  });

  /** Removes all rules, and also the AI models' answers that tests have prepared. */
  routes.delete('/rules', (c) => {
    rules = [];
    state.answerScripts = [];
    return c.json({});
  });

  routes.post('/answers', async (c) => {
    state.answerScripts.unshift(await readBody(c, answerBody));
    return c.json({});
  });

  routes.post('/chats', async (c) => {
    const { token, userId, count, messages } = await readBody(c, chatsBody);
    const account = state.accounts.get(userId ?? state.sessions.get(token ?? '') ?? 0);
    if (!account) throw new ServiceFailure(404, 'unknown_user');
    return c.json({ chatIds: fillWithChats(account, count, messages) });
  });

  routes.post('/users', async (c) => {
    const { password, subscription, settings, ...fields } = await readBody(c, userBody);
    const email = `${randomUUID()}@tavrin.example`;
    const passwordHash = await hashPassword(password);
    // An even id, because users with an odd id would see the onboarding dialog.
    const id = state.nextAccountId + (state.nextAccountId % 2);
    const record = { id, email, ...(fields as Partial<UserRecord>) };
    const account = createAccount(state, record, passwordHash);
    const { user } = account;
    Object.assign(user.settings, settings);
    if (subscription) {
      const { type, subscriptionPeriodType, ...rest } = subscription;
      const period = subscriptionPeriodType === 'trial' ? 'short' : subscriptionPeriodType;
      user.subscription = { ...createSubscription(type, period, user.id), subscriptionPeriodType, ...rest };
      user.maxMessageContextLengthBySubscription = PLANS[type].messageLength;
    }
    return c.json({ token: startSession(c, state, account), user, email: user.email, password });
  });

  /**
   * Removes an account, but not its sessions. Requests with these sessions then get status 404, as with a closed
   * account.
   */
  routes.delete('/users/:id', (c) => {
    if (!state.accounts.delete(Number(c.req.param('id')))) throw new ServiceFailure(404, 'unknown_user');
    return c.json({});
  });

  routes.get('/requests', (c) => {
    const path = c.req.query('path') ?? '/';
    return c.json(requests.filter((request) => request.path.startsWith(path)));
  });

  routes.delete('/requests', (c) => {
    requests = [];
    return c.json({});
  });

  return { applyRules, routes };
}
