// The service's model lists. A page asks for them when it opens; every screen reads them here.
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

export interface ModelsState extends Partial<TextModelGroups> {
  /** Absent until loaded. */
  lists?: Record<ModelKind, ModelList>;
  /** The lists were asked for in vain, and nobody is asking now. */
  hasFailed?: boolean;
}

export const modelsStore = create<ModelsState>(() => ({}));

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

/** The service may refuse its lists to visitors: for them, a copy comes with the build. */
const fetchVisitorModels = async (): Promise<ModelsState> =>
  JSON.parse(await fetchText(`/models/${encodeURIComponent(currentLanguage())}.json`));

let running: Promise<void> | undefined;
let latestSource = fetchModels;

async function load(source: () => Promise<ModelsState>): Promise<void> {
  latestSource = source;
  modelsStore.setState({ hasFailed: false });
  const ask = modelsStore.getState().lists ? retryUntilResponse : retryWithBackoff;
  try {
    modelsStore.setState(await ask(source));
  } catch (failure) {
    modelsStore.setState({ hasFailed: true });
    throw failure;
  }
}

/** Rejects when a list can't be had. With lists from an earlier page nobody waits: the new ones come in behind them. */
export function loadModels(source = fetchModels): Promise<void> {
  running ??= load(source).finally(() => {
    running = undefined;
  });
  if (!modelsStore.getState().lists) return running;
  running.catch((failure) => console.warn('Model lists not renewed', failure));
  return Promise.resolve();
}

export const loadVisitorModels = () => loadModels(fetchVisitorModels);

/** Once more, from where the page had asked for them. */
export const reloadModels = () => loadModels(latestSource);

const HOUR_MS = 3_600_000;

/** For the page: renews the text models' names and prices every hour while it is open. */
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
