// Builds the client for this machine, without listing a thousand files in the terminal. For the demo service the build
// uses the settings in .env.development, and for a real service those of a deployment.
import { spawnSync } from 'node:child_process';

const mode = process.env.SERVICE_URL ? 'production' : 'development';
console.log('Building the client …');
const { status } = spawnSync('vite', ['build', '--mode', mode, '--logLevel', 'error'], {
  // The standard output is ignored, because it only has codes that erase lines of the terminal. Errors go to the error
  // output.
  stdio: ['inherit', 'ignore', 'inherit'],
  shell: process.platform === 'win32',
});
process.exitCode = status ?? 1;
