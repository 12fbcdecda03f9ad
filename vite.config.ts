import { fileURLToPath } from 'node:url';
import { reactRouter } from '@react-router/dev/vite';
import { createLogger, defineConfig, type Plugin } from 'vite';
import { codeGroups } from './packages/shared/codeGroups.ts';
import { localeFiles } from './packages/shared/localeFiles.ts';
import { serviceDevPlugin } from './service/site/devServer.ts';
import { visitorModelsPlugin } from './service/site/visitorModels.ts';

/** Every `import()` of the built client goes through our own loader, which a lost network doesn't break for good. */
const codeLoader = (): Plugin => ({
  name: 'code-loader',
  enforce: 'pre',
  load: {
    filter: { id: /vite\/preload-helper/ },
    handler: () => `export { loadCode as __vitePreload } from '~/foundation/http/codeFiles'`,
  },
});

/** Two builds look like any other, and whoever puts them on a web server finds out from his users. */
const purposeOfBuild = (): Plugin => ({
  name: 'purpose-of-build',
  buildApp: {
    order: 'post',
    async handler() {
      const { SERVICE_URL, VISITOR_MODELS_FILE, VITE_SITE_URL } = process.env;
      if (VITE_SITE_URL) console.log('With VITE_SITE_URL set, this build is for the phone app only.');
      if (!SERVICE_URL && !VISITOR_MODELS_FILE) {
        console.log(
          'Visitors are shown the invented models of the demo service: SERVICE_URL names a service that has real ones.',
        );
      }
    },
  },
});

/** The router's package leads bundlers to its development build, whose warnings nobody would see. */
const quietRouter = (): Plugin => ({
  name: 'quiet-router',
  apply: 'build',
  transform: {
    filter: { id: /react-router[\\/]dist[\\/]development/, code: 'ENABLE_DEV_WARNINGS = true' },
    handler: (code) =>
      code
        .replace('ENABLE_DEV_WARNINGS = true', 'ENABLE_DEV_WARNINGS = false')
        .replaceAll(/^function warning(?:Once)?\(/gm, '/* @__NO_SIDE_EFFECTS__ */ $&'),
  },
});

/** By its bundle's id the phone application knows whether the service has a newer one. The service takes it from this file. */
const bundleInfo = (): Plugin => ({
  name: 'bundle-info',
  generateBundle() {
    if (this.environment.name !== 'client') return;
    const source = JSON.stringify({ bundleId: String(Date.now()) });
    this.emitFile({ type: 'asset', fileName: 'bundle-info.json', source });
  },
});

/**
 * The router sets an old option of Vite's several times on each start, and Vite says so each time: nobody here can do
 * anything about it. Before a line that repeats the last one Vite clears the terminal, hence another that nobody sees.
 */
const { warn } = console;
const unseen = createLogger('info', { console: { ...console, log: () => {} } });
console.warn = (...words) => {
  if (String(words[0]).includes('`envFile` option is deprecated')) unseen.info('');
  else warn(...words);
};

export default defineConfig({
  // The settings in .env.development are the stand-in's: in front of a real service `npm run dev` takes a deployment's.
  mode: process.env.SERVICE_URL ? 'production' : undefined,
  plugins: [
    codeLoader(),
    quietRouter(),
    serviceDevPlugin(),
    localeFiles(),
    bundleInfo(),
    visitorModelsPlugin(),
    reactRouter(),
    purposeOfBuild(),
  ],
  resolve: { alias: { '~': fileURLToPath(new URL('.', import.meta.url)).replace(/\/$/, '') } },
  environments: {
    client: {
      // Known beforehand, what the pages need is prepared in one go, and the first visit doesn't load again and again.
      optimizeDeps: { entries: ['pages/*.tsx'] },
      build: {
        // The README names them, too.
        target: ['chrome111', 'edge111', 'firefox114', 'safari16.4'],
        // A file without others below it is named too, so that the loader can fetch it first.
        modulePreload: { resolveDependencies: (file, files) => (files.length > 0 ? files : [file]) },
        rolldownOptions: {
          output: {
            codeSplitting: { groups: codeGroups },
          },
        },
      },
    },
  },
  server: { port: Number(process.env.PORT ?? 3000), host: process.env.HOST || 'localhost', strictPort: true },
});
