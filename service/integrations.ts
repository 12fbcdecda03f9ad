// An outside drive connected to the account. Consent is given by the link itself: no provider is asked.
import { randomBytes } from 'node:crypto';
import { Hono } from 'hono';
import { z } from 'zod';
import { ServiceFailure } from './failure';
import { languageOf } from './language';
import { createOneTimeTokens } from './oneTimeTokens';
import { originOf, readBody } from './request';
import { requireSession } from './sessions';
import type { Account, ServiceEnv, ServiceState } from './state';

/**
 * Connects a drive to an account and reports, uses or removes that connection. The client asks for
 * a consent link, opening the link records the granted scopes for the account, and the status,
 * file and token routes then read that record. Both the pending consents and the connections
 * belong to one call of `integrationRoutes`, so two calls would not see each other's.
 */
const PROVIDER = 'google';
const SCOPES = [{ key: 'drive_files', scope: 'https://www.googleapis.com/auth/drive.file' }];

export function integrationRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const consents = createOneTimeTokens<{ account: Account; scopes: string[] }>();
  // Keyed by the account object itself, so an equal copy would not be found. An entry does not
  // keep its account in memory, and a restart forgets all connections.
  const connected = new WeakMap<Account, string[]>();
  const routes = new Hono<ServiceEnv>();

  function requireDrive(account: Account) {
    if (!connected.has(account)) throw new ServiceFailure(409, 'drive_not_connected');
  }

  routes.get('/integrations/config', signedIn, (c) => {
    const [title, description] =
      languageOf(c) === 'ru'
        ? ['Файлы', 'Чтение файлов, которые вы выберете']
        : ['Files', 'Reading the files that you choose'];
    return c.json([
      { provider: PROVIDER, title: 'Google Drive', scopes: SCOPES.map((scope) => ({ ...scope, title, description })) },
    ]);
  });

  routes.get('/integrations/status', signedIn, (c) => {
    const { account } = c.var;
    const scopes = connected.get(account);
    return c.json({ providers: scopes ? [{ provider: PROVIDER, scopes, email: account.user.email ?? '' }] : [] });
  });

  routes.post(`/integrations/${PROVIDER}/auth-url`, signedIn, async (c) => {
    const { scopeKeys } = await readBody(c, z.object({ scopeKeys: z.array(z.string()).min(1) }));
    // Unknown keys are dropped without an error: "drive_files" together with "other" gives one
    // scope.
    const scopes = SCOPES.filter(({ key }) => scopeKeys.includes(key)).map(({ scope }) => scope);
    const consent = consents.issue({ account: c.var.account, scopes });
    return c.json({ url: `${originOf(c)}/api/integrations/consent/${consent}` });
  });

  // Has no `signedIn` check, because the consent token already carries the account and the scopes
  // chosen for it.
  routes.get('/integrations/consent/:consent', (c) => {
    const consent = consents.take(c.req.param('consent'));
    // Sends the browser back to the profile page instead of throwing, since this address is opened
    // as a page and not called for JSON.
    if (!consent) return c.redirect('/profile?integration_error=expired');
    connected.set(consent.account, consent.scopes);
    return c.redirect(`/profile?integration_success=${PROVIDER}`);
  });

  routes.delete(`/integrations/${PROVIDER}`, signedIn, (c) => {
    // Deleting a connection that does not exist does nothing, so the request can be repeated.
    connected.delete(c.var.account);
    return c.json({});
  });

  routes.post('/integrations/files/process', signedIn, async (c) => {
    await readBody(
      c,
      z.object({ provider: z.string(), fileId: z.string(), fileName: z.string(), mimeType: z.string() }),
    );
    requireDrive(c.var.account);
    throw new ServiceFailure(502, 'drive_unreachable');
  });

  routes.get('/integrations/google/token', signedIn, (c) => {
    requireDrive(c.var.account);
    return c.json({ accessToken: randomBytes(24).toString('base64url') });
  });

  return routes;
}
