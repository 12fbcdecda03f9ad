import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  define: { __LOCALES_VERSION__: JSON.stringify('test') },
  resolve: { alias: { '~': fileURLToPath(new URL('.', import.meta.url)).replace(/\/$/, '') } },
  test: {
    setupFiles: ['tests/pageSetup.ts'],
    include: ['**/*.test.{ts,tsx}'],
    testTimeout: 30_000,
    exclude: ['node_modules/**', 'build/**'],
    unstubGlobals: true,
  },
});
