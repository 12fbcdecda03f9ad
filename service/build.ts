// Builds the client for this machine and says nothing of a thousand files.
// In front of the stand-in it takes the settings of .env.development, in front of a real service a deployment's.
import { spawnSync } from 'node:child_process';

/** The router's own tools say this on each start; nobody here can do anything about it. */
const NOISE = /^The `envFile` option is deprecated.*\r?\n?/gm;

const mode = process.env.SERVICE_URL ? 'production' : 'development';
console.log('Building the client …');
const { status, stderr } = spawnSync('react-router', ['build', '--mode', mode, '--logLevel', 'error'], {
  stdio: ['inherit', 'inherit', 'pipe'],
  encoding: 'utf8',
  shell: process.platform === 'win32',
});
process.stderr.write(stderr?.replace(NOISE, '') ?? '');
process.exitCode = status ?? 1;
