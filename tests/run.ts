// Runs all checks for `npm test`, the quick ones first. Stops at the first check that fails.
import { spawnSync } from 'node:child_process';
import { findBrowser, installBrowser } from './browser';

const CHECKS = ['types', 'lint', 'unit', 'demo', 'browser'];

if (!findBrowser() && !installBrowser()) {
  console.error(
    'The browser tests need Chromium or Chrome. Install one, or name it: BROWSER_PATH=/path/to/it npm test',
  );
  process.exit(1);
}

for (const check of CHECKS) {
  console.log(`\n— ${check}`);
  const { status } = spawnSync('npm', ['run', '--silent', check], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) {
    console.error(`\nFailed: npm run ${check}`);
    process.exit(status ?? 1);
  }
}
