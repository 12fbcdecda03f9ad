import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

// Turns off the `localStorage` of Node.js 25 and newer, which would hide that of the simulated browser in unit tests.
const ownStorage = '--no-experimental-webstorage';

export default defineConfig({
  define: { __LOCALES_VERSION__: JSON.stringify('test') },
  resolve: { alias: { '~': fileURLToPath(new URL('.', import.meta.url)).replace(/\/$/, '') } },
  test: {
    setupFiles: ['tests/pageSetup.ts'],
    execArgv: process.allowedNodeEnvironmentFlags.has(ownStorage) ? [ownStorage] : [],
    include: ['**/*.test.{ts,tsx}'],
    testTimeout: 30_000,
    exclude: ['node_modules/**', 'build/**'],
    unstubGlobals: true,
  },
});
