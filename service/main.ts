// Serves the built client and the service on one origin: what `npm start` runs after the build.
import { existsSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { type HttpBindings, serve } from '@hono/node-server';
import { Hono } from 'hono';
import { openService, SERVICE_PATH } from './openService';
import { clientFiles } from './site/clientFiles';

const CLIENT = fileURLToPath(new URL('../build/client', import.meta.url));

function stopWith(message: string): never {
  console.error(message);
  process.exit(1);
}

if (!existsSync(CLIENT)) stopWith('The client is not built yet. Run: npm start');

const port = Number(process.env.PORT ?? 3000);
const hostname = process.env.HOST ?? 'localhost';
const service = openService(process.env);
const client = clientFiles(CLIENT);

const app = new Hono<{ Bindings: HttpBindings }>().all('*', (c) => {
  const { fetch } = SERVICE_PATH.test(c.req.path) ? service.app : client;
  return fetch(c.req.raw, c.env);
});

const server = serve({ fetch: app.fetch, port, hostname }, (address) => {
  console.log(`\n  Tavrin:   http://${hostname}:${address.port}\n${service.notice}\n`);
});

server.on('error', (error: NodeJS.ErrnoException) => {
  if (error.code === 'EADDRINUSE') stopWith(`Port ${port} is taken. Choose another: PORT=${port + 1} npm start`);
  stopWith(`The server cannot start: ${error.message}`);
});

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => {
    // Open streams would keep the process alive; nothing here outlasts it anyway.
    server.close();
    process.exit(0);
  });
}
