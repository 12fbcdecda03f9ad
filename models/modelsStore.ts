// The model lists from the service. A page loads them when it opens, and all components read them here.
import { useEffect } from 'react';
import { create } from 'zustand';
import type { ModelList } from '~/foundation/api/types';
import { fetchText } from '~/foundation/http/fetchText';
import { retryUntilResponse, retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { currentLanguage } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import type { ModelKind } from './modelIds';
import {
  fetchTextModelGroups,
  getAssistantModels,
  getImageModels,
  getRealtimeModels,
  getTextModels,
  getVideoModels,
  type TextModelGroups,
} from './modelsApi';

/** The model lists of all kinds, and the groups of the text models. */
export interface ModelsState extends Partial<TextModelGroups> {
  /** Undefined until the lists have loaded. */
  lists?: Record<ModelKind, ModelList>;
  /** The lists couldn't be loaded, and no request is running. */
  hasFailed?: boolean;
}

/** The model lists from the service. Components read them with `useModels`. */
export const modelsStore = create<ModelsState>(() => ({}));

/** Returns the model lists. The component renders again when they change. */
export const useModels = (): ModelsState => modelsStore();

const wantsSortedGroups = () => userStore.getState().user?.settings?.isSortedModels === true;

async function fetchModels(): Promise<ModelsState> {
  const request = { lang: currentLanguage() };
  const [groups, chat, image, video, assistant, realtime] = await Promise.all([
    fetchTextModelGroups(request.lang, wantsSortedGroups()),
    getTextModels(request),
    getImageModels(request),
    getVideoModels(request),
    getAssistantModels(request),
    getRealtimeModels(request),
  ]);
  return { ...groups, lists: { chat, image, video, assistant, realtime } };
}

/** Loads the copy of the lists that belongs to the build, because the service may refuse its lists to visitors. */
const fetchVisitorModels = async (): Promise<ModelsState> =>
  JSON.parse(await fetchText(`/models/${encodeURIComponent(currentLanguage())}.json`));

/** Adds an empty list for each one that the service has left out. */
function withMissingLists({ lists, ...groups }: ModelsState): ModelsState {
  const listOf = (kind: ModelKind): ModelList => ({
    actual: lists?.[kind]?.actual ?? [],
    all: lists?.[kind]?.all ?? [],
  });
  return {
    ...groups,
    lists: {
      chat: listOf('chat'),
      image: listOf('image'),
      video: listOf('video'),
      assistant: listOf('assistant'),
      realtime: listOf('realtime'),
    },
  };
}

let running: Promise<void> | undefined;
let latestSource = fetchModels;

async function load(source: () => Promise<ModelsState>): Promise<void> {
  latestSource = source;
  modelsStore.setState({ hasFailed: false });
  const ask = modelsStore.getState().lists ? retryUntilResponse : retryWithBackoff;
  try {
    modelsStore.setState(withMissingLists(await ask(source)));
  } catch (failure) {
    modelsStore.setState({ hasFailed: true });
    throw failure;
  }
}

/**
 * Loads the model lists into `modelsStore`. If the store already contains lists, resolves at once, and the new lists
 * replace them later. Otherwise waits for the lists, and rejects if they can't be loaded.
 */
export function loadModels(source = fetchModels): Promise<void> {
  running ??= load(source).finally(() => {
    running = undefined;
  });
  if (!modelsStore.getState().lists) return running;
  running.catch((failure) => console.warn('Model lists not renewed', failure));
  return Promise.resolve();
}

/** Loads the model lists for visitors, from a file that belongs to the build. */
export const loadVisitorModels = () => loadModels(fetchVisitorModels);

/** Loads the lists again from the same source. */
export const reloadModels = () => loadModels(latestSource);

const HOUR_MS = 3_600_000;

/** Refreshes the groups of text models, with their names and prices, every hour while the page is open. */
export function useModelsRefresh(): void {
  useEffect(() => {
    const renew = () =>
      fetchTextModelGroups(currentLanguage(), wantsSortedGroups()).then(
        (groups) => modelsStore.setState(groups),
        (failure) => console.warn('Model names not renewed', failure),
      );
    const timer = setInterval(renew, HOUR_MS);
    return () => clearInterval(timer);
  }, []);
}
