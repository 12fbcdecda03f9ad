// Forwards requests to a real service, so that the client's pages and the service have the same origin.
import { type IncomingMessage, request as requestHttp } from 'node:http';
import { request as requestHttps } from 'node:https';
import { Readable } from 'node:stream';
import type { ReadableStream as NodeReadableStream } from 'node:stream/web';
import { type Context, Hono } from 'hono';
import { languageOf } from '../language';

/** These headers describe a single connection, so a proxy must not forward them. */
const HOP_BY_HOP = [
  'connection',
  'keep-alive',
  'proxy-authenticate',
  'proxy-authorization',
  'proxy-connection',
  'te',
  'trailer',
  'transfer-encoding',
  'upgrade',
];

function withoutHopByHop(headers: Headers): Headers {
  const kept = new Headers(headers);
  const named = headers.get('connection')?.split(',') ?? [];
  for (const name of [...HOP_BY_HOP, ...named.map((part) => part.trim()).filter(Boolean)]) kept.delete(name);
  return kept;
}

/** Changes a cookie of the service so that it belongs to our own host, and also works without https. */
export function rewriteCookie(cookie: string, isHttps: boolean): string {
  return cookie
    .split(';')
    .map((part) => part.trim())
    .filter((part) => !/^domain=/i.test(part) && (isHttps || !/^secure$/i.test(part)))
    .map((part) => (isHttps ? part : part.replace(/^samesite=none$/i, 'SameSite=Lax')))
    .join('; ');
}

function headersForService(c: Context, own: URL, service: URL): Record<string, string> {
  const headers = withoutHopByHop(c.req.raw.headers);
  headers.set('host', service.host);
  // Replaces our origin by the service's, because the service may compare these headers with its own address. The
  // origins of other sites stay unchanged.
  if (headers.get('origin') === own.origin) headers.set('origin', service.origin);
  const referer = headers.get('referer');
  if (referer?.startsWith(`${own.origin}/`)) headers.set('referer', service.origin + referer.slice(own.origin.length));
  return Object.fromEntries(headers);
}

function headersForBrowser(answer: IncomingMessage, own: URL, service: URL): Headers {
  const headers = new Headers();
  for (const [name, values] of Object.entries(answer.headersDistinct)) {
    for (const value of values ?? []) headers.append(name, value);
  }
  const kept = withoutHopByHop(headers);
  kept.delete('set-cookie');
  for (const cookie of headers.getSetCookie())
    kept.append('set-cookie', rewriteCookie(cookie, own.protocol === 'https:'));
  const location = kept.get('location');
  if (location && URL.canParse(location) && new URL(location).origin === service.origin) {
    kept.set('location', own.origin + location.slice(service.origin.length));
  }
  return kept;
}

function unreachable(c: Context): Response {
  const message = languageOf(c) === 'ru' ? 'Сервис не отвечает.' : 'The service does not answer.';
  return c.json({ message, type: 'ServiceUnreachable' }, 502);
}

/** Returns a Hono app that forwards all requests to the service at this address. */
export function createServiceProxy(address: string): Hono {
  const service = new URL(address);
  const base = service.pathname.replace(/\/$/, '');
  const request = service.protocol === 'https:' ? requestHttps : requestHttp;

  return new Hono().all('*', (c) => {
    const own = new URL(c.req.url);
    return new Promise<Response>((resolve) => {
      const passed = request(new URL(base + own.pathname + own.search, service), {
        method: c.req.method,
        headers: headersForService(c, own, service),
        signal: c.req.raw.signal,
      });
      passed.on('error', () => resolve(unreachable(c)));
      passed.on('response', (answer) => {
        const status = answer.statusCode ?? 502;
        const hasBody = c.req.method !== 'HEAD' && ![204, 205, 304].includes(status);
        // If the service's response breaks off, the stream passes the error on, and our response breaks off, too.
        const body = hasBody ? (Readable.toWeb(answer) as ReadableStream<Uint8Array>) : null;
        if (!hasBody) answer.resume();
        resolve(new Response(body, { status, headers: headersForBrowser(answer, own, service) }));
      });
      const { body } = c.req.raw;
      if (!body) return passed.end();
      const upload = Readable.fromWeb(body as NodeReadableStream<Uint8Array>);
      upload.on('error', () => passed.destroy());
      upload.pipe(passed);
    });
  });
}
