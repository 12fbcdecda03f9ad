// Builds the client to run on this machine, without listing a thousand files in the terminal. If SERVICE_URL names a
// real service, the build uses the settings of a deployment. Otherwise the client uses the demo service, and the build
// uses the settings in .env.development.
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
