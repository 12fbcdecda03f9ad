// Puts the model lists for visitors into the client, one file for each language: the service may refuse to tell them
// to somebody without an account. They come from the service that the build knows: SERVICE_URL, or else the stand-in.
import { readdirSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { type Plugin, runnerImport } from 'vite';
import type { FetchApp } from '../openService';

const LOCALES = new URL('../../packages/shared/locales', import.meta.url);
const OPEN_SERVICE = fileURLToPath(new URL('../openService.ts', import.meta.url));

const languages = () =>
  readdirSync(LOCALES, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => name);

async function openService(env: NodeJS.ProcessEnv): Promise<FetchApp> {
  const { module } = await runnerImport<typeof import('../openService')>(OPEN_SERVICE, { logLevel: 'error' });
  return module.openService(env).app;
}

async function readLists(service: FetchApp, language: string): Promise<string> {
  async function read(path: string, field: string) {
    const request = new Request(`http://localhost/api/${path}`, { headers: { 'Accept-Language': language } });
    const answer = await service.fetch(request);
    const list = answer.ok && (await answer.json())[field];
    if (!list) throw new Error(`/api/${path} answered with status ${answer.status}`);
    return list;
  }
  const [textGroup, chat, image, video, assistant, realtime] = await Promise.all([
    read('models', 'modelsGroup'),
    read('models/v2', 'models'),
    read('models-image', 'modelsImage'),
    read('models-video', 'modelsVideo'),
    read('models-assistant', 'assistantModels'),
    read('models-realtime', 'realtimeModels'),
  ]);
  return JSON.stringify({ textGroup, lists: { chat, image, video, assistant, realtime } });
}

async function readAllLists(service: FetchApp): Promise<Map<string, string>> {
  const lists = new Map<string, string>();
  for (const language of languages()) lists.set(language, await readLists(service, language));
  return lists;
}

export function visitorModels(): Plugin {
  return {
    name: 'visitor-models',
    configureServer(server) {
      let service: Promise<FetchApp> | undefined;
      server.middlewares.use('/models', async (request, response, next) => {
        const language = /^\/([a-z]{2})\.json/.exec(request.url ?? '')?.[1];
        if (!language) return next();
        service ??= openService(process.env);
        try {
          const lists = await readLists(await service, language);
          response.setHeader('Content-Type', 'application/json').end(lists);
        } catch (failure) {
          next(failure);
        }
      });
    },
    async generateBundle() {
      if (this.environment.name !== 'client') return;
      const lists = await readAllLists(await openService(process.env)).catch(async (failure) => {
        if (!process.env.SERVICE_URL) throw failure;
        console.warn(
          `No model lists for visitors from ${process.env.SERVICE_URL}, the stand-in's are used: ${failure}`,
        );
        return readAllLists(await openService({}));
      });
      for (const [language, source] of lists) {
        this.emitFile({ type: 'asset', fileName: `models/${language}.json`, source });
      }
    },
  };
}
