import type { ModelKind } from './modelIds';
import { modelsStore } from './modelsStore';

/** What the service calls a model, also one that it has added since this client was built. */
export const useListedModelTitle = (id: string, kind: ModelKind): string | undefined =>
  modelsStore(({ lists }) => lists?.[kind].all.find(({ model }) => model === id)?.title);
