// Starts and ends sessions. A session is a random token in the cookie "token".
import { randomBytes } from 'node:crypto';
import type { Context, MiddlewareHandler } from 'hono';
import { deleteCookie, getCookie, setCookie } from 'hono/cookie';
import { ServiceFailure } from '../failure';
import type { Account, ServiceEnv, ServiceState } from '../state';

const COOKIE = 'token';
/** 400 days, because browsers store no cookie for longer. */
const LONGEST_COOKIE_LIFE = 400 * 24 * 60 * 60;

/** Signs the user in: sets the session cookie and returns its token. */
export function startSession(c: Context, state: ServiceState, account: Account): string {
  const token = randomBytes(32).toString('base64url');
  state.sessions.set(token, account.user.id);
  // Not HttpOnly, because the client reads this cookie, and removes it when the service refuses the session.
  setCookie(c, COOKIE, token, { path: '/', sameSite: 'Lax', maxAge: LONGEST_COOKIE_LIFE });
  return token;
}

/** Signs the user out in the browser that sends this request. */
export function endSession(c: Context, state: ServiceState): void {
  state.sessions.delete(getCookie(c, COOKIE) ?? '');
  deleteCookie(c, COOKIE, { path: '/' });
}

/** Signs the user out everywhere except in the browser that sends this request. */
export function endOtherSessions(c: Context, state: ServiceState, account: Account): void {
  const current = getCookie(c, COOKIE);
  for (const [token, id] of state.sessions) {
    if (id === account.user.id && token !== current) state.sessions.delete(token);
  }
}

/** Returns middleware that refuses requests without a valid session, and gives the account to the route's function. */
export function requireSession(state: ServiceState): MiddlewareHandler<ServiceEnv> {
  return async (c, next) => {
    const id = state.sessions.get(getCookie(c, COOKIE) ?? '');
    if (id === undefined) throw new ServiceFailure(401, 'signed_out');
    const account = state.accounts.get(id);
    if (!account) throw new ServiceFailure(404, 'unknown_user');
    c.set('account', account);
    await next();
  };
}
