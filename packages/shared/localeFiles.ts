// Serves the interface texts as /locales/<version>/<language>.json, so that a page loads only its own language, with
// one request.
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

const folder = fileURLToPath(new URL('./locales', import.meta.url));

const languages = () =>
  readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => name);

/** Returns all texts of a language as one JSON text without line breaks, grouped by source file. */
function readLanguage(language: string): string {
  const files = readdirSync(join(folder, language)).sort();
  return JSON.stringify(
    Object.fromEntries(
      files.map((file) => [basename(file, '.json'), JSON.parse(readFileSync(join(folder, language, file), 'utf8'))]),
    ),
  );
}

function versionOfTexts(): string {
  const hash = createHash('sha256');
  for (const language of languages()) hash.update(language).update(readLanguage(language));
  return hash.digest('hex').slice(0, 10);
}

/** Returns the Vite plugin that serves and builds the files with the interface texts. */
export function localeFiles(): Plugin {
  return {
    name: 'locale-files',
    config: (_, { command }) => ({
      define: { __LOCALES_VERSION__: JSON.stringify(command === 'build' ? versionOfTexts() : 'dev') },
    }),
    configureServer(server) {
      server.middlewares.use('/locales/dev', (request, response) => {
        const language = /^\/([a-z]+)\.json/.exec(request.url ?? '')?.[1] ?? '';
        if (!languages().includes(language)) {
          response.statusCode = 404;
          response.end();
          return;
        }
        response.setHeader('Content-Type', 'application/json');
        response.end(readLanguage(language));
      });
    },
    generateBundle() {
      if (this.environment.name !== 'client') return;
      const version = versionOfTexts();
      for (const language of languages()) {
        this.emitFile({
          type: 'asset',
          fileName: `locales/${version}/${language}.json`,
          source: readLanguage(language),
        });
      }
    },
  };
}
