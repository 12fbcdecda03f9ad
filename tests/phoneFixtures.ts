// Runs the client as in the phone app: one server returns the client's files, and the service is on another host. The
// service sends the headers that docs/phone/README.md requires.
import { spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, readFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { type ServerType, serve } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import type { Page } from '@playwright/test';
import { Hono } from 'hono';
import { type FakePhoneSettings, installFakePhone } from '~/foundation/native/testing/fakePhone';
import { createServiceProxy } from '~/service/site/serviceProxy';
import { test as base, type Service } from './fixtures';

/** Two names for the same machine. Cookies ignore ports, so only another name counts as another host. */
const PAGES_HOST = 'localhost';
const SERVICE_HOST = '127.0.0.1';

async function open(app: Hono, hostname: string) {
  const server: ServerType = serve({ fetch: app.fetch, hostname, port: 0 });
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  return { address: `http://${hostname}:${port}`, close: () => server.close() };
}

/** Reads from docs/phone/README.md the headers that the service must send only to the phone app's pages. */
function sharedHeaders(pages: string): [name: string, value: string][] {
  const named = readFileSync('docs/phone/README.md', 'utf8').matchAll(/(Access-Control-[\w-]+): ([^`\n]+)/g);
  return [...named].map(([, name = '', value = '']) => [name, name.endsWith('Origin') ? pages : value]);
}

function sharedService({ address }: Service, pages: string): Hono {
  const { fetch } = createServiceProxy(address);
  return new Hono().all('*', async (c) => {
    const isPreflight = c.req.method === 'OPTIONS';
    const { body, status, headers } = isPreflight ? new Response(null, { status: 204 }) : await fetch(c.req.raw, c.env);
    const shared = new Headers(headers);
    if (c.req.header('X-Client-Source') === 'mobile') {
      shared.delete('Set-Cookie');
      for (const cookie of headers.getSetCookie()) {
        shared.append('Set-Cookie', `${cookie.replace(/; *(SameSite=\w+|Secure)/gi, '')}; SameSite=None; Secure`);
      }
    }
    if (c.req.header('Origin') === pages) for (const [name, value] of sharedHeaders(pages)) shared.set(name, value);
    return new Response(body, { status, headers: shared });
  });
}

function buildPages(folder: string, service: string) {
  const env = { ...process.env, BUILD_FOLDER: folder, VITE_SITE_URL: service };
  const { status } = spawnSync('npm', ['run', '--silent', 'demo'], {
    env,
    stdio: ['ignore', 'ignore', 'inherit'],
    shell: process.platform === 'win32',
  });
  if (status !== 0) throw new Error('The pages for the phone app could not be built.');
}

/** Like Capacitor, returns a file if the last part of the path contains a dot, and otherwise the start page. */
const pagesFrom = (folder: string) =>
  new Hono().use(
    serveStatic({
      root: `${folder}/client`,
      rewriteRequestPath: (path) => (/\.[^/]*$/.test(path) ? path : '/index.html'),
    }),
  );

interface PhoneServers {
  pages: string;
  service: string;
}

/** Creates a user and a fake phone on which this user is signed in. */
type StartPhone = (platform: FakePhoneSettings['platform'], record?: object) => ReturnType<Service['createUser']>;

/** Lets the fake phone set cookies for any host, as the native side of the application can. */
async function keepCookies(page: Page) {
  await page.exposeFunction('keepCookie', (url: string, name: string, value: string) => {
    const place = { domain: new URL(url).hostname, path: '/', secure: true, sameSite: 'None' as const };
    return page.context().addCookies([{ ...place, name, value, expires: value ? -1 : 1 }]);
  });
  await page.addInitScript(() => {
    const { keepCookie } = window as unknown as { keepCookie: (...cookie: string[]) => Promise<void> };
    const { methods } = window.fakePhone;
    methods['CapacitorCookies.setCookie'] = ({ url, key, value }) => keepCookie(url, key, value);
    methods['CapacitorCookies.deleteCookie'] = ({ url, key }) => keepCookie(url, key, '');
  });
}

export const test = base.extend<{ startPhone: StartPhone }, { phoneServers: PhoneServers }>({
  phoneServers: [
    async ({ workerService }, use, { parallelIndex }) => {
      const folder = `build/phone${parallelIndex}`;
      mkdirSync(`${folder}/client`, { recursive: true });
      const pages = await open(pagesFrom(folder), PAGES_HOST);
      const service = await open(sharedService(workerService, pages.address), SERVICE_HOST);
      buildPages(folder, service.address);
      await use({ pages: pages.address, service: service.address });
      pages.close();
      service.close();
    },
    { scope: 'worker', timeout: 300_000 },
  ],
  baseURL: async ({ phoneServers }, use) => use(phoneServers.pages),
  startPhone: async ({ page, service, phoneServers }, use) => {
    await use(async (platform, record) => {
      const ready = await service.createUser(record);
      await page.addInitScript(installFakePhone, {
        platform,
        preferences: { token: ready.token },
        // The news is loaded by the native side of the application, not by the page.
        downloads: { [`${phoneServers.service}/rss.xml`]: '<rss><channel /></rss>' },
      });
      await keepCookies(page);
      return ready;
    });
  },
});
