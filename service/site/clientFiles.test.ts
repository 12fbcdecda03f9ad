import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { SERVICE_PATH } from '../openService';
import { clientFiles } from './clientFiles';

it('goes on serving its build when another one replaces the folder', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'client-'));
  writeFileSync(join(folder, '__spa-fallback.html'), 'a page');
  writeFileSync(join(folder, 'a.js'), 'a script');
  const client = clientFiles(folder);
  rmSync(folder, { recursive: true });
  const read = async (path: string) => {
    const answer = await client.request(path);
    return answer.ok ? answer.text() : answer.status;
  };
  expect(await Promise.all(['/a.js', '/chat', '/b.js'].map(read))).toEqual(['a script', 'a page', 404]);
});

it.each([
  ['/api/user', true],
  ['/docs/privacy.pdf', true],
  ['/guides/telegram-assistant/', true],
  ['/price', true],
  ['/rss.xml', true],
  ['/prices', false],
  ['/chat', false],
])('%s is the service’s: %s', (path, isService) => {
  expect(SERVICE_PATH.test(path)).toBe(isService);
});
