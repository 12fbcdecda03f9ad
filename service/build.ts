// Builds the client for this machine and says nothing of a thousand files.
// In front of the stand-in it takes the settings of .env.development, in front of a real service a deployment's.
import { spawnSync } from 'node:child_process';

const mode = process.env.SERVICE_URL ? 'production' : 'development';
console.log('Building the client …');
const { status } = spawnSync('vite', ['build', '--mode', mode, '--logLevel', 'error'], {
  // Errors come on the other stream: this one would only carry codes that erase lines of the terminal.
  stdio: ['inherit', 'ignore', 'inherit'],
  shell: process.platform === 'win32',
});
process.exitCode = status ?? 1;
