/*
 * Runs the saving script as a child process against a local server that refuses with 401 and
 * repeats the cookie header in its message. A token with an inner line break must stop the script
 * early, while a trailing one is trimmed and the request goes out.
 */
import { execFile } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { expect, it, onTestFinished } from 'vitest';

const SAVE = fileURLToPath(new URL('./saveModels.ts', import.meta.url));

it.each([
  ['secret\nsecret', /SESSION_TOKEN holds a line break/],
  ['secret\n', /status 401/],
])('reports what failed, and never prints the token %j', async (SESSION_TOKEN, complaint) => {
  const service = createServer(({ headers }, response) =>
    response.writeHead(401).end(JSON.stringify({ message: `No such session: ${headers.cookie}` })),
  ).listen(0, '127.0.0.1');
  onTestFinished(() => void service.close());
  await once(service, 'listening');
  const SERVICE_URL = `http://127.0.0.1:${(service.address() as AddressInfo).port}`;

  const env = { ...process.env, SERVICE_URL, SESSION_TOKEN };
  const run = promisify(execFile)(process.execPath, ['--import', 'tsx', SAVE, 'models.json'], { env });
  // A non-zero exit rejects with an error that also carries stdout and stderr, so both outcomes
  // can be read alike.
  const { stdout, stderr } = await run.catch((failure) => failure);
  expect(stdout + stderr).not.toContain('secret');
  expect(stderr).toMatch(complaint);
});
