// The routes that tell how many requests an account has left, and what it has spent requests on.
import { type Context, Hono } from 'hono';
import { z } from 'zod';
import { withBusinessPlan } from '../account/business';
import { requireSession } from '../account/sessions';
import { readBody } from '../request';
import type { ServiceEnv, ServiceState } from '../state';
import { endOfSubscription } from './plans';

const DAY_MS = 24 * 60 * 60 * 1000;

/**
 * A period is a number of days and can be a fraction, so 0.5 asks for the last twelve hours.
 */
const historyPage = z.object({
  period: z.number().positive().default(7),
  offset: z.number().int().min(0).default(0),
  limit: z.number().int().positive().max(200).default(50),
});

/**
 * Gives midnight UTC on the first day of the next month. In December the month index becomes 12,
 * which `Date.UTC` carries into January of the next year.
 */
function startOfNextMonth(): Date {
  const now = new Date();
  return new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + 1));
}

/** Returns the routes that tell how many requests an account has left, and what it has spent requests on. */
export function requestUsageRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();

  routes.get('/user/answers-count/v2', signedIn, (c) => {
    const { account } = c.var;
    const { subscription, extraRequestsCount, freeRequestsLimit } = withBusinessPlan(state, account);
    // A plan with 0 requests left reports 0, because `??` falls back to the free allowance only if
    // there is no subscription.
    return c.json({
      leftAnswersCount: subscription?.leftAnswersCount ?? Math.max(0, freeRequestsLimit - account.freeRequestsUsed),
      extraRequestsCount,
      endDate: (subscription ? endOfSubscription(subscription) : startOfNextMonth()).toISOString(),
    });
  });

  function answerHistory(c: Context<ServiceEnv>, { period, offset, limit }: z.infer<typeof historyPage>) {
    const since = Date.now() - period * DAY_MS;
    // The filter keeps the stored order, newest first, because `spendRequests` adds entries at the
    // front.
    const rows = c.var.account.requestHistory.filter(({ createdAt }) => Date.parse(createdAt) >= since);
    // With 120 matching rows and a limit of 50, offset 50 gives `hasMore` true (120 > 100) and
    // offset 100 gives false.
    return c.json({ data: rows.slice(offset, offset + limit), hasMore: rows.length > offset + limit });
  }

  // Parsing an empty object fills in the defaults: seven days, the first 50 entries.
  routes.get('/user/requests-count', signedIn, (c) => answerHistory(c, historyPage.parse({})));
  routes.post('/user/requests-count', signedIn, async (c) => answerHistory(c, await readBody(c, historyPage)));

  return routes;
}
