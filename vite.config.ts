import { fileURLToPath } from 'node:url';
import { reactRouter } from '@react-router/dev/vite';
import { defineConfig } from 'vite';
import { localeFiles } from './packages/shared/localeFiles.ts';
import { serviceInDev } from './service/site/devServer.ts';
import { visitorModels } from './service/site/visitorModels.ts';

export default defineConfig({
  plugins: [serviceInDev(), localeFiles(), visitorModels(), reactRouter()],
  resolve: { alias: { '~': fileURLToPath(new URL('.', import.meta.url)).replace(/\/$/, '') } },
  environments: {
    client: {
      build: {
        rolldownOptions: {
          output: {
            // What every page loads goes into one file: thirty small ones compress worse.
            codeSplitting: { groups: [{ name: 'frame', test: /\/(pages\/root|frame\/layout\/PageLayout)\.tsx$/ }] },
          },
        },
      },
    },
  },
  server: { port: Number(process.env.PORT ?? 3000), strictPort: true },
});
