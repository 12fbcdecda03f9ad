import type { ModelKind } from './modelIds';
import { modelsStore } from './modelsStore';

/** Returns the service's title of a model, even if the model is newer than this client. */
export const useListedModelTitle = (id: string, kind: ModelKind): string | undefined =>
  modelsStore(({ lists }) => lists?.[kind].all.find(({ model }) => model === id)?.title);
