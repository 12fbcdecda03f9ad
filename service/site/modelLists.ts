// Fetches the model lists for visitors in each language of the client, from the demo service or from a real one.
import { readdirSync } from 'node:fs';
import type { FetchApp } from '../openService';

const LOCALES = new URL('../../packages/shared/locales', import.meta.url);
const LONGEST_WAIT_MS = 30_000;

/** The model lists for visitors in one language, in the format that the client expects. */
export interface VisitorModelLists {
  textGroup: object;
  lists: Record<string, { all?: unknown[] }>;
}

/** The lists by language. `saveModels.ts` writes them into a file. */
export type SavedLists = Record<string, VisitorModelLists>;

const languages = () =>
  readdirSync(LOCALES, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => name);

/** Requests the model lists for visitors from a service, in one language. */
export async function fetchModelLists(service: FetchApp, language: string, token?: string): Promise<VisitorModelLists> {
  const headers = { 'Accept-Language': language, ...(token && { Cookie: `token=${token}` }) };
  async function read(path: string, field: string): Promise<object> {
    const signal = AbortSignal.timeout(LONGEST_WAIT_MS);
    const answer = await service.fetch(new Request(`http://localhost/api/${path}`, { headers, signal }));
    const body = await answer.json().catch(() => undefined);
    const list = answer.ok && body?.[field];
    if (list) return list;
    // If the request contains a session token, the error leaves out the service's message, because the service may
    // repeat the token in this message.
    const reason = token ? '' : (body?.message ?? '');
    throw new Error(`/api/${path} gave no list (status ${answer.status}) ${reason}`.trim());
  }
  const [textGroup, chat, image, video, assistant, realtime] = await Promise.all([
    read('models', 'modelsGroup'),
    read('models/v2', 'models'),
    read('models-image', 'modelsImage'),
    read('models-video', 'modelsVideo'),
    read('models-assistant', 'assistantModels'),
    read('models-realtime', 'realtimeModels'),
  ]);
  return { textGroup, lists: { chat, image, video, assistant, realtime } };
}

/** Calls `read` for each language of the client. Throws if a language has no models. */
export async function readListsInAllLanguages(
  read: (language: string) => Promise<VisitorModelLists>,
): Promise<SavedLists> {
  const saved: SavedLists = {};
  for (const language of languages()) {
    saved[language] = await read(language);
    const hasModels = Object.values(saved[language].lists).some(({ all }) => all?.length);
    if (!hasModels) throw new Error(`all lists are empty for "${language}"`);
  }
  return saved;
}
