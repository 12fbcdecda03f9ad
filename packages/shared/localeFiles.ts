// Serves the text catalogues as plain files under /locales/<version>/<language>/<namespace>.json,
// one piece for each, so that a page fetches only the language that it speaks.
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

const folder = fileURLToPath(new URL('./locales', import.meta.url));

const catalogueNames = () =>
  readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .flatMap(({ name: language }) => readdirSync(join(folder, language)).map((file) => `${language}/${file}`))
    .sort();

function versionOfCatalogues(): string {
  const hash = createHash('sha256');
  for (const name of catalogueNames()) hash.update(name).update(readFileSync(join(folder, name)));
  return hash.digest('hex').slice(0, 10);
}

export function localeFiles(): Plugin {
  return {
    name: 'locale-files',
    config: (_, { command }) => ({
      define: { __LOCALES_VERSION__: JSON.stringify(command === 'build' ? versionOfCatalogues() : 'dev') },
    }),
    configureServer(server) {
      server.middlewares.use('/locales/dev', (request, response) => {
        const name = /^\/([a-z]+\/[a-z_]+\.json)/.exec(request.url ?? '')?.[1];
        const path = name && join(folder, name);
        if (!path || !existsSync(path)) {
          response.statusCode = 404;
          response.end();
          return;
        }
        response.setHeader('Content-Type', 'application/json');
        response.end(readFileSync(path));
      });
    },
    generateBundle() {
      if (this.environment.name !== 'client') return;
      const version = versionOfCatalogues();
      for (const name of catalogueNames()) {
        // Written again without its line breaks: the files are read by people only in the repository.
        const source = JSON.stringify(JSON.parse(readFileSync(join(folder, name), 'utf8')));
        this.emitFile({ type: 'asset', fileName: `locales/${version}/${name}`, source });
      }
    },
  };
}
