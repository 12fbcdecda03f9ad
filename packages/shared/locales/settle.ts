/**
 * Some texts of the interface are settled: their wording must not change. This
 * script copies them into the catalogues beside this file, and so undoes
 * changes that somebody has made there by mistake:
 *
 *   npx tsx packages/shared/locales/settle.ts SETTLED_FOLDER [language …]
 *
 * SETTLED_FOLDER contains `<language>/<namespace>.json`. Without languages, the
 * script copies every language in SETTLED_FOLDER. It sorts the keys of each
 * catalogue.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

type Catalogue = Record<string, string>;

const catalogues = fileURLToPath(new URL('.', import.meta.url));

function foldersIn(path: string): string[] {
  return readdirSync(path, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map((entry) => entry.name);
}

function filesIn(path: string): string[] {
  return existsSync(path) ? readdirSync(path).filter((name) => name.endsWith('.json')) : [];
}

function read(path: string): Catalogue {
  return existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : {};
}

function sorted(texts: Catalogue): Catalogue {
  return Object.fromEntries(Object.entries(texts).sort(([a], [b]) => (a < b ? -1 : 1)));
}

function settle(settledFolder: string, language: string): void {
  const from = join(settledFolder, language);
  const to = join(catalogues, language);
  mkdirSync(to, { recursive: true });

  for (const file of new Set([...filesIn(from), ...filesIn(to)])) {
    const texts = sorted({ ...read(join(to, file)), ...read(join(from, file)) });
    writeFileSync(join(to, file), `${JSON.stringify(texts, null, 2)}\n`);
  }
}

const [settledFolder, ...chosen] = process.argv.slice(2);
if (!settledFolder) {
  console.error('usage: settle.ts SETTLED_FOLDER [language …]');
  process.exit(2);
}

const known = foldersIn(settledFolder);
const unknown = chosen.filter((language) => !known.includes(language));
if (unknown.length > 0) {
  console.error(`no settled texts for: ${unknown.join(', ')}`);
  process.exit(2);
}

for (const language of chosen.length > 0 ? chosen : known) settle(settledFolder, language);
