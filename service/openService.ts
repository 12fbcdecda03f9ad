// Chooses what answers /api: the demo service, or the real service that SERVICE_URL names.
import { createService } from './app';
import { DEMO_EMAIL, TEAM_EMAIL } from './demo/demo';
import { readServiceUrl } from './settings';
import { createServiceProxy } from './site/serviceProxy';

/** The paths that the service answers. All others belong to the client. */
export const SERVICE_PATH = /^\/(api|control|docs|guides|price)(\/|$)|^\/rss\.xml$/;

/** Anything that answers requests, such as a Hono app. */
export interface FetchApp {
  fetch(request: Request, env?: object): Response | Promise<Response>;
}

interface OpenService {
  app: FetchApp;
  /** Printed in the terminal at the start. */
  notice: string;
}

/** Returns the demo service, or a proxy for the real service if SERVICE_URL is set. */
export function openService(env: NodeJS.ProcessEnv): OpenService {
  const serviceUrl = readServiceUrl(env);
  if (serviceUrl) return { app: createServiceProxy(serviceUrl), notice: `  Service:  ${serviceUrl}` };
  const demoPassword = env.DEMO_PASSWORD ?? 'tavrin-demo';
  const confirmationCode = env.CONFIRMATION_CODE ?? '123456';
  return {
    app: createService({ demoPassword, confirmationCode, control: env.CONTROL === '1' }),
    notice: [
      '  Service:  local demo service, everything is forgotten at the end',
      `  Sign in:  ${DEMO_EMAIL}  ${demoPassword}`,
      `  Business: ${TEAM_EMAIL}  ${demoPassword}`,
      `  Sign up:  any e-mail, confirmation code ${confirmationCode}`,
    ].join('\n'),
  };
}
