// Returns the names of models. The name of a chat model is the title from the service, otherwise the name that the
// client knows, otherwise the id.
import { useMemo } from 'react';
import type { GroupedTextModel, TextModelsGroup } from '~/foundation/api/types';
import {
  chatModels,
  imageModels,
  isChatModel,
  isImageModel,
  isVideoModel,
  type ModelKind,
  type ModelName,
  realtimeModels,
  videoModels,
} from './modelIds';
import { modelsStore } from './modelsStore';

const SEVERAL_IMAGE_MODELS = 'multi-model';

function findName(id: string, kind: ModelKind): ModelName | undefined {
  if (kind === 'image') return isImageModel(id) ? imageModels[id] : undefined;
  if (kind === 'video') return isVideoModel(id) ? videoModels[id] : undefined;
  if (kind === 'realtime') return new Map<string, ModelName>(Object.entries(realtimeModels)).get(id);
  return isChatModel(id) ? chatModels[id] : undefined;
}

/** Returns the long name that the client knows, with marks such as ⚡. Its wording can differ from the short name. */
export function getModelLongName(id: string, kind: ModelKind): string | undefined {
  const [name, marks = '', longWording = name] = findName(id, kind) ?? [];
  return name && longWording + marks;
}

/** Returns the name that the client knows, without marks such as ⚡, or an empty text for an unknown model. */
export function getShortChatModelName(id: string | null | undefined, kind: ModelKind): string {
  if (!id) return '';
  if (kind === 'image' && id === SEVERAL_IMAGE_MODELS) return 'Multi Model';
  return findName(id, kind)?.[0] ?? '';
}

/** Returns the text model with this id from the service's groups. */
export function findGroupedModel(groups: TextModelsGroup | undefined, id: string): GroupedTextModel | undefined {
  for (const group of Object.values(groups ?? {})) {
    const found = group?.models?.find(({ model }) => model === id);
    if (found) return found;
  }
}

const nameFrom = (groups: TextModelsGroup | undefined, id: string): string =>
  findGroupedModel(groups, id)?.titleWithoutIcon || getShortChatModelName(id, 'chat') || id;

/** Returns `modelNameOf`. The component renders again when the lists are refreshed. */
export function useChatModelNames() {
  const groups = modelsStore(({ textGroup }) => textGroup);
  return useMemo(() => ({ modelNameOf: (id: string) => nameFrom(groups, id) }), [groups]);
}

/**
 * Returns a chat model's name from the service, without marks such as ⚡. If the service has sent none, returns the name
 * that the client knows, or the id. For use outside of components.
 */
export const modelNameOf = (id: string): string => nameFrom(modelsStore.getState().textGroup, id);
