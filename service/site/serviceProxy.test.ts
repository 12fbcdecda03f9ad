import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { serve } from '@hono/node-server';
import { afterEach, expect, it } from 'vitest';
import { createService } from '../app';
import type { FetchApp } from '../openService';
import { createServiceProxy, rewriteCookie } from './serviceProxy';

const openServers: { close(): unknown }[] = [];
afterEach(() => {
  // `splice(0)` empties the list as it returns the servers, so none is closed twice.
  for (const server of openServers.splice(0)) server.close();
});

async function listen(listener: RequestListener): Promise<string> {
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  const server = createServer(listener).listen(0, '127.0.0.1');
  openServers.push(server);
  await new Promise((resolve) => server.once('listening', resolve));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

function serveApp(app: FetchApp): Promise<string> {
  return new Promise((resolve) => {
    const server = serve({ fetch: app.fetch, port: 0, hostname: '127.0.0.1' }, ({ port }) =>
      resolve(`http://127.0.0.1:${port}`),
    );
    openServers.push(server);
  });
}

it('streams a response piece by piece, and closes the request to the service when the client leaves', async () => {
  let hasLeft = () => {};
  const left = new Promise<void>((resolve) => {
    hasLeft = resolve;
  });
  const service = await listen((_, response) => {
    // Writes without ending, so the response stays open until the other side closes it.
    response.writeHead(200, { 'content-type': 'text/event-stream' }).write('first');
    response.on('close', hasLeft);
  });
  const leaving = new AbortController();
  const answer = await fetch(`${await serveApp(createServiceProxy(service))}/api/message`, { signal: leaving.signal });
  const { value } = (await answer.body?.getReader().read()) ?? {};
  // The service has not ended its answer: the piece must come all the same.
  expect(new TextDecoder().decode(value)).toBe('first');
  leaving.abort();
  // Resolves only if the abort travels through the proxy to the service; otherwise the test times
  // out.
  await left;
});

it('forwards the request, and changes cookies and redirects to this origin', async () => {
  const service: string = await listen(async (request, response) => {
    // The byte count returns in the redirect's address, which proves that the whole upload
    // arrived.
    let size = 0;
    for await (const chunk of request) size += chunk.length;
    const { host, origin } = request.headers;
    response.writeHead(302, {
      location: `${service}/chat?size=${size}`,
      'set-cookie': ['token=abc; Domain=.example.org; Path=/; Secure; SameSite=None', 'lang=en'],
      'x-seen': JSON.stringify({ host, origin, url: request.url }),
    });
    response.end();
  });
  const own = await serveApp(createServiceProxy(`${service}/`));
  const answer = await fetch(`${own}/api/login?a=1`, {
    method: 'POST',
    headers: { origin: own },
    body: new Uint8Array(300_000),
    redirect: 'manual',
  });
  expect(answer.status).toBe(302);
  expect(answer.headers.get('location')).toBe(`${own}/chat?size=300000`);
  // The proxy runs on plain http here, so `Secure` goes as well as `Domain`. `SameSite=None`
  // becomes `Lax`, because browsers refuse `None` without `Secure`.
  expect(answer.headers.getSetCookie()).toEqual(['token=abc; Path=/; SameSite=Lax', 'lang=en']);
  expect(JSON.parse(answer.headers.get('x-seen') ?? '')).toEqual({
    host: new URL(service).host,
    origin: service,
    url: '/api/login?a=1',
  });
});

it('keeps "Secure" in a cookie if the pages use https', () => {
  expect(rewriteCookie('token=a; domain=x.org; Secure', true)).toBe('token=a; Secure');
});

it('responds with an error if the service does not respond', async () => {
  // Calls the app directly, without a server of its own. The failed connection becomes a 502
  // answer instead of a rejected promise.
  const answer = await createServiceProxy('http://127.0.0.1:1').request('/api/user');
  expect([answer.status, await answer.json()]).toMatchObject([502, { type: 'ServiceUnreachable' }]);
});

it('cuts off a response after the number of bytes in a control rule', async () => {
  const own = await serveApp(createService({ control: true, deliverEmail: () => {} }));
  const setRule = (cut: number | true) =>
    fetch(`${own}/control/rules`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ path: '/rss.xml', cut, times: 1 }),
    });
  await setRule(5);
  const reader = (await fetch(`${own}/rss.xml`)).body?.getReader();
  // Exactly five bytes arrive, and the next read fails rather than reporting a normal end.
  expect(new TextDecoder().decode((await reader?.read())?.value)).toBe('<?xml');
  await expect(reader?.read()).rejects.toThrow();
  await setRule(true);
  // With `true`, not even the headers arrive, so `fetch` itself rejects.
  await expect(fetch(`${own}/rss.xml`)).rejects.toThrow();
  // Each rule was set for one response, so this third request gets the full feed.
  expect((await fetch(`${own}/rss.xml`)).status).toBe(200);
});
