// The free chat, in which each visitor can ask a few questions.
import { randomUUID } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { z } from 'zod';
import { writeAnswer } from '../answer/answers';
import { ServiceFailure } from '../failure';
import { drawPicture } from '../media/drawnPicture';
import { storePicture } from '../media/pictures';
import { DEFAULT_MODELS } from '../model/modelTables';
import { FREE_PLAN } from '../payment/plans';
import { readBody } from '../request';
import type { ServiceEnv, ServiceState } from '../state';

/**
 * Messages and pictures share this allowance. The tenth request still passes, because the stored
 * count is then 9; the eleventh is refused.
 */
const MOST_QUESTIONS = 10;
const COOKIE = 'visitor';

const turns = z.array(
  z.object({ role: z.enum(['user', 'assistant']), content: z.string(), linksToParse: z.array(z.string()).optional() }),
);

/** Returns the routes of the free chat for visitors. */
export function promoChatRoutes(state: ServiceState) {
  /** The number of questions and pictures for which each visitor has asked, by the id in the visitor's cookie. */
  const usage = new Map<string, number>();
  const routes = new Hono<ServiceEnv>();

  // Throws at the limit before it changes the count or the cookie. Both POST routes call it after
  // their input checks, so a refused message or description costs the visitor nothing.
  function countQuestion(c: Context): void {
    const known = getCookie(c, COOKIE) ?? '';
    // An id counts only if `usage` already holds it. A request without a cookie, or with an id
    // from before a restart, gets a new UUID, so text that a client makes up never becomes a key.
    const visitor = usage.has(known) ? known : randomUUID();
    const count = usage.get(visitor) ?? 0;
    if (count >= MOST_QUESTIONS) throw new ServiceFailure(403, 'free_chat_used', 'PromoChatLimitReachedError');
    usage.set(visitor, count + 1);
    setCookie(c, COOKIE, visitor, { path: '/', sameSite: 'Lax', httpOnly: true });
  }

  // Only reads: a visitor without an entry sees 0, and neither an entry nor a cookie is created.
  routes.get('/promo-chat', (c) =>
    c.json({ usageCount: usage.get(getCookie(c, COOKIE) ?? '') ?? 0, maxUsage: MOST_QUESTIONS }),
  );

  routes.post('/promo-chat/messages', async (c) => {
    const { messages } = await readBody(c, z.object({ messages: turns }));
    const last = messages.at(-1);
    // Also refuses an empty list, because `last` is then undefined and its role cannot equal
    // 'user'.
    if (last?.role !== 'user' || !last.content.trim()) throw new ServiceFailure(400, 'empty_message');
    if (last.content.length > FREE_PLAN.messageLength) {
      throw new ServiceFailure(403, 'long_message', 'MaximumLengthMessageError');
    }
    countQuestion(c);
    // Only the newest message is passed on as text. The earlier ones matter just for their number:
    // with three messages, `turn` is 2.
    const { text } = writeAnswer({
      text: last.content,
      model: DEFAULT_MODELS.currentChatModelWeb,
      turn: messages.length - 1,
      links: last.linksToParse,
    });
    return c.json({ answer: text });
  });

  routes.post('/promo-chat/generate', async (c) => {
    const { description } = await readBody(c, z.object({ description: z.string().trim().min(1, 'empty_message') }));
    countQuestion(c);
    return c.json({ answer: storePicture(state, drawPicture(description)) });
  });

  return routes;
}
