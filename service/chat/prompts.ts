// The routes for saved prompts: those that the service offers, and the user's own.
import { Hono } from 'hono';
import { z } from 'zod';
import { requireSession } from '../account/sessions';
import { ServiceFailure } from '../failure';
import { readBody } from '../request';
import type { ServiceEnv, ServiceState } from '../state';
import { nextId } from './chatBook';
import { COMMON_PROMPTS, findCommonPrompt } from './commonPrompts';

/**
 * Trimming comes first, so outer spaces count towards neither bound. A text of 4000 characters
 * passes, one of 4001 fails with the same code as an empty one.
 */
const promptText = z.string().trim().min(1, 'prompt_length').max(4000, 'prompt_length');

/** Returns the routes that list, save and delete prompts. */
export function promptRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();

  // The user's own prompts come first, in the order in which they were saved, because a Map keeps
  // its insertion order.
  routes.get('/promt', signedIn, (c) =>
    c.json({ promts: [...c.var.account.chatBook.prompts.values(), ...COMMON_PROMPTS] }),
  );

  routes.post('/promt', signedIn, async (c) => {
    const { text } = await readBody(c, z.object({ text: promptText }));
    const promt = { id: nextId(), text, textEn: '', isCommon: false, category: 'custom' };
    // The key must equal the prompt's own id, since the DELETE route looks prompts up by that id.
    c.var.account.chatBook.prompts.set(promt.id, promt);
    return c.json({ promt });
  });

  routes.delete('/promt', signedIn, async (c) => {
    const { promtId } = await readBody(c, z.object({ promtId: z.number() }));
    if (findCommonPrompt(promtId)) throw new ServiceFailure(403, 'forbidden');
    // One call both removes the prompt and tells whether it was there, so deleting the same id
    // twice gives 404 the second time.
    if (!c.var.account.chatBook.prompts.delete(promtId)) throw new ServiceFailure(404, 'unknown_prompt');
    return c.json({});
  });

  return routes;
}
