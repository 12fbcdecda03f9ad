// The phone app's requests for updates, and its analytics. The demo service never has an update.
import { type Context, Hono } from 'hono';
import { z } from 'zod';
import { readBody } from '../request';
import type { ServiceEnv } from '../state';

const mobileEvent = z.object({
  distinctId: z.string(),
  event: z.string(),
  properties: z.record(z.string(), z.unknown()),
});

/**
 * Returns the routes for the phone app: for updates, of which there are none, and for reports about how the app is
 * used.
 */
export function appUpdateRoutes() {
  const routes = new Hono<ServiceEnv>();
  const noUpdate = (c: Context) => c.json({ updateAvailable: false });

  routes.get('/updates/live/check', noUpdate);
  routes.get('/updates/check', noUpdate);

  routes.post('/mobile/analytics', async (c) => {
    await readBody(c, mobileEvent);
    return c.json({});
  });

  routes.post('/mobile/analytics/signup', async (c) => {
    await readBody(c, mobileEvent.extend({ signup_method: z.enum(['email', 'vk', 'google']) }));
    return c.json({});
  });

  return routes;
}
