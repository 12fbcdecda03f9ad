// The local server that `npm start` runs after the build. Serves the client, and the demo service or a real one.
import { existsSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { type HttpBindings, serve } from '@hono/node-server';
import { Hono } from 'hono';
import { openService, SERVICE_PATH } from './openService';
import { exitWithError, explainListenError, readListenAddress } from './settings';
import { serveClientFiles } from './site/clientFiles';

const CLIENT = fileURLToPath(new URL('../build/client', import.meta.url));

if (!existsSync(CLIENT)) exitWithError('The client is not built yet. Run: npm start');

const place = readListenAddress(process.env);
const service = openService(process.env);
const client = serveClientFiles(CLIENT);

const app = new Hono<{ Bindings: HttpBindings }>().all('*', (c) => {
  const { fetch } = SERVICE_PATH.test(c.req.path) ? service.app : client;
  return fetch(c.req.raw, c.env);
});

const server = serve({ fetch: app.fetch, ...place }, (address) => {
  console.log(`\n  Tavrin:   http://${place.hostname}:${address.port}\n${service.notice}\n`);
});

server.on('error', (error) => exitWithError(explainListenError(error, place)));

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => {
    // Exits at once, because open streams would keep the process alive, and no data has to be saved.
    server.close();
    process.exit(0);
  });
}
