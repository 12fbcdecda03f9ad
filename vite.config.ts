import { fileURLToPath } from 'node:url';
import { reactRouter } from '@react-router/dev/vite';
import { createLogger, defineConfig, type Plugin } from 'vite';
import { codeGroups } from './packages/shared/codeGroups.ts';
import { localeFiles } from './packages/shared/localeFiles.ts';
import { serviceDevPlugin } from './service/site/devServer.ts';
import { visitorModelsPlugin } from './service/site/visitorModels.ts';

/** Sends each `import()` of the built client through our own loader, which can retry after a lost connection. */
const codeLoader = (): Plugin => ({
  name: 'code-loader',
  enforce: 'pre',
  load: {
    filter: { id: /vite\/preload-helper/ },
    handler: () => `export { loadCode as __vitePreload } from '~/foundation/http/codeFiles'`,
  },
});

/** Warns if a build is only for the phone app, or if it shows visitors the invented models of the demo service. */
const warnOfSpecialBuilds = (): Plugin => ({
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

/**
 * Functions of the router that never run in this client: for data that a server loads, for routes that the client learns
 * later, for links that load pages in advance, and for observers of the router.
 */
const UNUSED_IN_ROUTER = [
  'fetchAndDecodeViaTurboStream',
  'singleFetchActionStrategy',
  'singleFetchLoaderFetcherStrategy',
  'singleFetchLoaderNavigationStrategy',
  'getPatchRoutesOnNavigationFunction',
  'useFogOFWarDiscovery',
  'getPartialManifest',
  'PrefetchPageLinks',
  'RSCErrorHandler',
  'getRouteInstrumentationUpdates',
  'instrumentClientSideRouter',
];

/**
 * Makes the router's code smaller. Its package gives bundlers the development build, which includes warnings. The build
 * stops if an update of the router no longer has one of the unused functions.
 */
const smallRouter = (): Plugin => ({
  name: 'small-router',
  apply: 'build',
  transform: {
    filter: { id: /react-router[\\/]dist[\\/]development/, code: 'ENABLE_DEV_WARNINGS = true' },
    handler(code) {
      const quiet = code
        .replace('ENABLE_DEV_WARNINGS = true', 'ENABLE_DEV_WARNINGS = false')
        .replaceAll(/^function warning(?:Once)?\(/gm, '/* @__NO_SIDE_EFFECTS__ */ $&')
        // Otherwise the bundler keeps components that the client doesn't use.
        .replaceAll(/^\w+\.displayName = .*/gm, '')
        .replaceAll(/^var \w+ = (?=\w+\.forwardRef\()/gm, '$&/* @__PURE__ */ ');
      return UNUSED_IN_ROUTER.reduce((rest, name) => {
        const [before, after, ...more] = rest.split(new RegExp(`^(?:async )?function ${name}\\([^]*?^}$`, 'm'));
        if (after === undefined || more.length > 0) this.error(`The router has no function "${name}" any more.`);
        return `${before}function ${name}() {}${after}`;
      }, quiet);
    },
  },
});

/**
 * Writes the build's id into a file. The service reads the id of the newest build there. The phone app sends the id of
 * its own build when it checks for updates.
 */
const bundleInfo = (): Plugin => ({
  name: 'bundle-info',
  generateBundle() {
    if (this.environment.name !== 'client') return;
    const source = JSON.stringify({ bundleId: String(Date.now()) });
    this.emitFile({ type: 'asset', fileName: 'bundle-info.json', source });
  },
});

/**
 * Hides a warning that Vite logs several times, because the router sets a deprecated option. When Vite logs the same
 * text twice in a row, it clears the terminal, even if the text is hidden. So after each hidden warning, `unseen` makes
 * Vite log an empty text, which is hidden, too.
 */
const { warn } = console;
const unseen = createLogger('info', { console: { ...console, log: () => {} } });
console.warn = (...words) => {
  if (String(words[0]).includes('`envFile` option is deprecated')) unseen.info('');
  else warn(...words);
};

export default defineConfig({
  // .env.development is for the demo service. With a real service, `npm run dev` uses the settings of a deployment.
  mode: process.env.SERVICE_URL ? 'production' : undefined,
  plugins: [
    codeLoader(),
    smallRouter(),
    serviceDevPlugin(),
    localeFiles(),
    bundleInfo(),
    visitorModelsPlugin(),
    reactRouter(),
    warnOfSpecialBuilds(),
  ],
  resolve: { alias: { '~': fileURLToPath(new URL('.', import.meta.url)).replace(/\/$/, '') } },
  environments: {
    client: {
      // Vite prepares the libraries of all pages at once. Otherwise the first page would reload for each new library.
      optimizeDeps: { entries: ['pages/*.tsx'] },
      build: {
        // The README also lists these versions.
        target: ['chrome111', 'edge111', 'firefox114', 'safari16.4'],
        // Our loader fetches the listed files before it runs an `import()`. Vite's list is empty if the imported file
        // needs no other files. Then this adds the imported file itself.
        modulePreload: { resolveDependencies: (file, files) => (files.length > 0 ? files : [file]) },
        rolldownOptions: {
          output: {
            codeSplitting: { groups: codeGroups },
            // The chat page carries the names of all files that may load later, so most names are only a hash.
            chunkFileNames: ({ isDynamicEntry }) => `assets/${isDynamicEntry ? '[name]-' : ''}[hash].js`,
            assetFileNames: ({ names }) => `assets/${/\.css$/.test(names[0] ?? '') ? '' : '[name]-'}[hash][extname]`,
          },
        },
      },
    },
  },
  server: { port: Number(process.env.PORT ?? 3000), host: process.env.HOST || 'localhost', strictPort: true },
});
