import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { SERVICE_PATH } from '../openService';
import { serveClientFiles } from './clientFiles';

function serveBuild() {
  const folder = mkdtempSync(join(tmpdir(), 'client-'));
  writeFileSync(join(folder, '__spa-fallback.html'), 'a page');
  writeFileSync(join(folder, 'a.js'), 'a script');
  const client = serveClientFiles(folder);
  rmSync(folder, { recursive: true });
  return client;
}

it('still serves the old build when a new one replaces the folder', async () => {
  const client = serveBuild();
  const read = async (path: string) => {
    const answer = await client.request(path);
    return answer.ok ? answer.text() : answer.status;
  };
  expect(await Promise.all(['/a.js', '/chat', '/b.js'].map(read))).toEqual(['a script', 'a page', 404]);
  // The address of a shared chat can end like a file name, but still leads to the page.
  expect(await read('/s/eyJhbGciOi.eyJjaGF0.c2lnbmVk')).toBe('a page');
});

it.each([
  ['/api/user', true],
  ['/docs/privacy.pdf', true],
  ['/guides/telegram-assistant/', true],
  ['/price', true],
  ['/rss.xml', true],
  ['/prices', false],
  ['/chat', false],
])('%s belongs to the service: %s', (path, isService) => {
  expect(SERVICE_PATH.test(path)).toBe(isService);
});

it.each([
  ['/free-chat?source=iframe', true],
  ['/free-chat/?mode=image&utm_source=feed&source=iframe&variant=new', true],
  ['/free-chat', false],
  // Other sites must not show the next two URLs in a frame. The client reads only the first `source`, which isn't
  // "iframe". So it would open a signed-in user's chats in the frame, and the site could trick the user into clicks.
  ['/free-chat?source=x&source=iframe', false],
  ['/free-chat?%73ource=x&source=iframe', false],
  ['/chat?source=iframe', false],
  ['/chat?next=/free-chat?source=iframe', false],
])('any site can show %s in a frame: %s', async (path, isAllowed) => {
  const policy = (await serveBuild().request(path)).headers.get('content-security-policy');
  expect(policy).toBe(`frame-ancestors ${isAllowed ? '*' : "'self' https://web.telegram.org"}`);
});
