// Adds the model lists for visitors to the client, one file for each language, because the service may refuse to send
// them to visitors. The lists come from a saved file, from the service at SERVICE_URL, or from the demo service.
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { type Plugin, runnerImport } from 'vite';
import { exitWithError } from '../settings.ts';
import { fetchModelLists, readListsInAllLanguages, type SavedLists, type VisitorModelLists } from './modelLists.ts';

const OPEN_SERVICE = fileURLToPath(new URL('../openService.ts', import.meta.url));

async function openService(env: NodeJS.ProcessEnv) {
  const { module } = await runnerImport<typeof import('../openService')>(OPEN_SERVICE, { logLevel: 'error' });
  return module.openService(env).app;
}

type ReadLists = (language: string) => Promise<VisitorModelLists>;

function openSavedLists(file: string): ReadLists {
  const saved: SavedLists = JSON.parse(readFileSync(file, 'utf8'));
  return async (language) => {
    const lists = saved[language];
    if (!lists?.textGroup || !lists.lists) throw new Error(`${file} holds none for "${language}"`);
    return lists;
  };
}

async function openLists({ VISITOR_MODELS_FILE: file, ...env }: NodeJS.ProcessEnv): Promise<ReadLists> {
  if (file) return openSavedLists(file);
  const service = await openService(env);
  return (language) => fetchModelLists(service, language);
}

/**
 * Reads the model lists that a build shows to visitors. Throws if they can't be read, so that the build fails. Without
 * the real lists, the client could show models that don't exist.
 */
export async function readListsForBuild(env: NodeJS.ProcessEnv): Promise<SavedLists> {
  try {
    return await readListsInAllLanguages(await openLists(env));
  } catch (failure) {
    const advice = 'see "Model lists" in docs/deployment.md';
    throw new Error(`No model lists for visitors, ${advice}: ${(failure as Error).message}`);
  }
}

/** Returns the Vite plugin that adds the model lists for visitors to the client. */
export function visitorModelsPlugin(): Plugin {
  let lists: SavedLists = {};
  return {
    name: 'visitor-models',
    configureServer(server) {
      let read: Promise<ReadLists> | undefined;
      server.middlewares.use('/models', async (request, response, next) => {
        const language = /^\/([a-z]{2})\.json/.exec(request.url ?? '')?.[1];
        if (!language) return next();
        read ??= openLists(process.env);
        try {
          const lists = await (await read)(language);
          response.setHeader('Content-Type', 'application/json').end(JSON.stringify(lists));
        } catch (failure) {
          next(failure);
        }
      });
    },
    // Runs before the long part of the build. If the lists can't be read, ends the process at once, because Vite would
    // report the error as a fault in the code.
    async buildStart() {
      if (this.environment.mode !== 'build' || this.environment.name !== 'client') return;
      lists = await readListsForBuild(process.env).catch((failure: Error) => exitWithError(failure.message));
    },
    generateBundle() {
      if (this.environment.name !== 'client') return;
      for (const [language, source] of Object.entries(lists)) {
        this.emitFile({ type: 'asset', fileName: `models/${language}.json`, source: JSON.stringify(source) });
      }
    },
  };
}
