// Chooses what answers /api: the stand-in, or the real service named by SERVICE_URL.
import { createService } from './app';
import { DEMO_EMAIL, TEAM_EMAIL } from './demo/demo';
import { readServiceUrl } from './settings';
import { createServiceProxy } from './site/serviceProxy';

/** What the service answers; everything else is the client. */
export const SERVICE_PATH = /^\/(api|control|docs|guides|price)(\/|$)|^\/rss\.xml$/;

export interface FetchApp {
  fetch(request: Request, env?: object): Response | Promise<Response>;
}

interface OpenService {
  app: FetchApp;
  /** What the person at the terminal needs to know. */
  notice: string;
}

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
