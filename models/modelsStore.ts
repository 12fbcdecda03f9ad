// The service's model lists. A page asks for them when it opens; every screen reads them here.
import { useEffect } from 'react';
import { create } from 'zustand';
import type { ModelList } from '~/foundation/api/types';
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

export interface Models extends Partial<TextModelGroups> {
  /** Absent until loaded. */
  lists?: Record<ModelKind, ModelList>;
}

export const modelsStore = create<Models>(() => ({}));

export const useModels = (): Models => modelsStore();

const wantsSortedGroups = () => userStore.getState().user?.settings?.isSortedModels === true;

async function fetchModels(): Promise<void> {
  const request = { lang: currentLanguage() };
  const [groups, chat, image, video, assistant, realtime] = await Promise.all([
    fetchTextModelGroups(request.lang, wantsSortedGroups()),
    getTextModels(request),
    getImageModels(request),
    getVideoModels(request),
    getAssistantModels(request),
    getRealtimeModels(request),
  ]);
  modelsStore.setState({ ...groups, lists: { chat, image, video, assistant, realtime } });
}

let running: Promise<void> | undefined;

/** Rejects when a list can't be had. With lists from an earlier page nobody waits: the new ones come in behind them. */
export function loadModels(): Promise<void> {
  running ??= fetchModels().finally(() => {
    running = undefined;
  });
  if (!modelsStore.getState().lists) return running;
  running.catch((failure) => console.warn('Model lists not renewed', failure));
  return Promise.resolve();
}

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
