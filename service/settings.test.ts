/*
 * Runs the settings check in a real child process for each case and matches its exit code and
 * stderr against a pattern. The cases run side by side, while a listener opened by the test itself
 * supplies a port that is certainly taken. The last pattern matches only empty text, so it stands
 * for accepted settings.
 */
import { execFile } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { expect, it } from 'vitest';

const CHECK = fileURLToPath(new URL('./checkSettings.ts', import.meta.url));

/**
 * Returns the exit code and the error message with which the check before the build refuses these settings. Returns an
 * empty text if the settings are valid.
 */
async function check(settings: NodeJS.ProcessEnv): Promise<string> {
  // The order matters: the defaults replace values from the developer's shell, and the case's own
  // settings replace the defaults. Port 0 keeps parallel checks from competing for one port.
  const env = { ...process.env, PORT: '0', HOST: '127.0.0.1', SERVICE_URL: '', ...settings };
  const run = promisify(execFile)(process.execPath, ['--import', 'tsx', CHECK], { env });
  return run.then(
    ({ stderr }) => stderr,
    ({ code, stderr }) => `${code}: ${stderr}`,
  );
}

it('reports a wrong setting in one line, with an example that works', async () => {
  const neighbour = createServer().listen(0, '127.0.0.1');
  await once(neighbour, 'listening');
  const { port } = neighbour.address() as { port: number };
  const cases: [NodeJS.ProcessEnv, RegExp][] = [
    [{ PORT: 'abc' }, /^1: PORT is "abc".* such as 3000\.\n$/],
    [{ PORT: '' }, /^1: PORT is "".* such as 3000\.\n$/],
    [{ PORT: '99999' }, /^1: PORT is "99999".* such as 3000\.\n$/],
    [{ PORT: String(port) }, /^1: Port \d+ is taken\. Set PORT to another.*\n$/],
    [{ SERVICE_URL: 'nonsense' }, /^1: SERVICE_URL is "nonsense".* such as https:.*\n$/],
    [{ SERVICE_URL: 'ftp://service.example' }, /^1: SERVICE_URL is "ftp:.* such as https:.*\n$/],
    [{ SERVICE_URL: 'https://service.example/base' }, /^$/],
  ];
  const lines = await Promise.all(cases.map(([settings]) => check(settings)));
  // Closed only after all checks have ended, because the taken port must stay taken until then.
  neighbour.close();
  for (const [index, [, expected]] of cases.entries()) expect(lines[index]).toMatch(expected);
});
